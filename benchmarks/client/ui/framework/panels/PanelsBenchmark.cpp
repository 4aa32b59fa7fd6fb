/*
 * Times two ways to bring up a panel of 200 widgets: showing it again after it was hidden, and
 * copying its objects. Bag writes the panel as JSON, shows it once and hides it, so the first
 * loading stays out of the measurement. Both loops stop the clock while they undo a pass.
 */
#include <benchmark/benchmark.h>

#include "engine/graphics/RecordingBackend.h"
#include "engine/ui/Interface.h"
#include "tests/support/lua/LuaCallRecorder.h"
#include "tests/support/panels/PanelWorld.h"

using namespace engine;

namespace {

// A panel of 200 widgets: 100 slots, each with a name.
struct Bag {
    PanelWorld world;
    Ombrin::LuaCallRecorder lua;

    Bag() {
        RecordingBackend::Use().KeepNothing();
        std::string slots;
        // Lays the slots out in rows of ten: slot 23 lands at x = 3 * 64 - 300 = -108 and y = 2 *
        // 44 - 200 = -112. Doubled braces give single ones in the JSON.
        for (int i = 0; i < 100; ++i)
            slots += Format(R"({0}{{"name": "slot{1}", "components": [{{"type": "engine.RectTransform", "fields": {{
                "anchoredPosition": [{2}, {3}], "size": [60, 40]}}}}, {{"type": "engine.Image"}}], "children": [{{
                "name": "name", "components": [{{"type": "engine.Text", "fields": {{"text": "Sword {1}"}}}}]}}]}})",
                            i == 0 ? "" : ",", i, i % 10 * 64 - 300, i / 10 * 44 - 200);
        world.Add("BagPanel", "\"children\": [" + slots + "]");
        world.Start(R"(panel_list { panel_info { name: "BagPanel" layer: 1 } })");
        world.Show("BagPanel");
        world.Show("BagPanel", false);
    }
};

void OpenPanelAgain(benchmark::State& state) {
    Bag bag;
    for (auto _ : state) {
        bag.world.panels.ShowUIPanel("BagPanel", true);
        Interface::Update();
        state.PauseTiming();
        bag.world.Show("BagPanel", false);
        state.ResumeTiming();
    }
    state.SetLabel("target: 500 us");
}
BENCHMARK(OpenPanelAgain)->Unit(benchmark::kMicrosecond);

// What it costs to make the panel's objects from its package.
void CopyPanel(benchmark::State& state) {
    Bag bag;
    bag.world.Show("BagPanel");
    const Ref<Object> panel = Object::Find("BagPanel");
    for (auto _ : state) {
        const Ref<Object> copy = panel->Copy(panel->GetTransform().Parent());
        Interface::Update();
        state.PauseTiming();
        // Without this the copies would pile up under the same parent and make each later update
        // dearer.
        copy->DestroyNow();
        state.ResumeTiming();
    }
    state.SetLabel("target: 2000 us");
}
BENCHMARK(CopyPanel)->Unit(benchmark::kMicrosecond);

}

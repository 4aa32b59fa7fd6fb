/*
 * Times adding one more clone of a list row to a panel that starts with 0 or 10,000 of them. The
 * panel is built from a JSON template and shown first; its Row and List objects are then found,
 * and each pass clones the row for the list and hands the clone to the panel's widgets.
 */
#include <benchmark/benchmark.h>

#include "client/api/panels/PanelFunctions.h"
#include "engine/base/Log.h"
#include "engine/graphics/RecordingBackend.h"
#include "tests/support/lua/LuaCallRecorder.h"
#include "tests/support/panels/PanelWorld.h"

using namespace engine;

namespace {

// One more copy of a template, beside those that the panel has already.
void CopyTemplate(benchmark::State& state) {
    LogCapture quiet;
    PanelWorld world;
    Ombrin::LuaCallRecorder lua;
    RecordingBackend::Use().KeepNothing();
    world.Add("ListPanel", R"("children": [{"name": "List"}, {"name": "Row", "active": false, "children": [
        {"name": "Name", "components": [{"type": "engine.Text"}]},
        {"name": "Buy", "components": [{"type": "engine.Button"}]}]}])");
    world.Start(R"(panel_list { panel_info { name: "ListPanel" layer: 1 } })");
    world.Show("ListPanel");
    const Ref<Object> panel = Object::Find("ListPanel");
    const Ref<Voltis::PanelWidgets> widgets = panel->GetComponent<Voltis::PanelWidgets>();
    const Ref<Object> row = panel->GetTransform().Find("Row")->GetObject(),
                      list = panel->GetTransform().Find("List")->GetObject();
    const auto copy = [&] { benchmark::DoNotOptimize(Ombrin::AddPart(*widgets, Ombrin::Clone(*row, *list, {}))); };
    for (std::int64_t i = 0; i < state.range(0); ++i)
        copy();
    for (auto _ : state)
        copy();
    state.SetLabel("target: the last as fast as the first");
}
// The count is fixed because each pass leaves its copy behind: the larger run goes from 10,000
// copies to 10,500, so the size barely changes while it is measured.
BENCHMARK(CopyTemplate)->Unit(benchmark::kMicrosecond)->Arg(0)->Arg(10'000)->Iterations(500);

}

/*
 * Times one round of the scripts' beats on a looper without listeners, and checks that the rounds
 * leave no Lua memory behind. Beats.lua is run first, then the looper gets the machine and is
 * started, and a step calls its phases in the order of a frame.
 */
#include <benchmark/benchmark.h>

#include "client/lua/host/LuaLooper.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/object/Object.h"
#include "tests/support/folders/Folders.h"

// What the scripts' beats cost in a frame when nobody listens: one fixed step, the frame and its late part.
static void FrameOfEmptyBeats(benchmark::State& state) {
    constexpr int Many = 100'000;
    const engine::LogCapture quiet;
    const auto lua = std::make_shared<Ombrin::LuaState>();
    lua->Run({engine::ReadFile(SourceFolder() + "/content/scripts/Beats.lua").value()}, "=Beats");
    const auto looper = engine::Object::Create("scripts")->AddComponent<Voltis::LuaLooper>();
    looper->SetScripts(lua);
    looper->Started();
    const auto step = [&] {
        looper->FixedStep();
        looper->EachFrame();
        // Waiting coroutines are resumed between the frame and its late part.
        lua->ResumeWaiting();
        looper->LateInFrame();
    };
    const auto usedAfterMany = [&] {
        for (int i = 0; i < Many; ++i)
            step();
        lua->CollectGarbage();
        return static_cast<double>(lua->UsedBytes());
    };
    for (auto _ : state)
        step();
    // The first 100,000 steps settle what is allocated once; only what the second 100,000 add is
    // reported.
    const double before = usedAfterMany();
    state.counters["grown bytes"] = usedAfterMany() - before;
    state.SetLabel("target: 2000 ns, no growth");
}
BENCHMARK(FrameOfEmptyBeats);

#include <benchmark/benchmark.h>

#include "client/lua/host/LuaLooper.h"
#include "engine/base/Log.h"
#include "engine/object/Object.h"

// What the scripts' beats cost in a frame when nobody listens: one fixed step, the frame and its late part.
static void FrameOfEmptyBeats(benchmark::State& state) {
    const engine::LogCapture quiet;
    const auto lua = std::make_shared<Ombrin::LuaState>();
    lua->Run({R"(
        local function Beat()
            return setmetatable({}, {__call = function(beat, ...)
                for i = 1, #beat do beat[i](...) end
            end})
        end
        UpdateBeat, LateUpdateBeat, FixedUpdateBeat = Beat(), Beat(), Beat()
    )"},
             "=beats");
    const auto looper = engine::Object::Create("scripts")->AddComponent<Voltis::LuaLooper>();
    looper->SetScripts(lua);
    looper->Started();
    for (auto _ : state) {
        looper->FixedStep();
        looper->EachFrame();
        lua->ResumeWaiting(0.02);
        looper->LateInFrame();
    }
    state.SetLabel("target: 2000 ns");
}
BENCHMARK(FrameOfEmptyBeats);

#include <benchmark/benchmark.h>

#include "client/api/ClientApi.h"
#include "engine/base/Log.h"

using namespace Ombrin;

namespace {

// What a start pays for the client's names.
void AddClient(benchmark::State& state) {
    engine::LogCapture quiet;
    for (auto _ : state) {
        LuaState lua;
        AddClientToScripts(lua);
    }
}
BENCHMARK(AddClient)->Unit(benchmark::kMillisecond);

// Calls as scripts write them, by their whole names; the figure is that of one.
void CallClient(benchmark::State& state, const std::string& call) {
    constexpr int Batch = 1000;
    engine::LogCapture quiet;
    LuaState lua;
    AddClientToScripts(lua);
    const auto loop = lua.Run<LuaFunction>(
        {"local path = 'panels/bag.bundle' return function(count) for i = 1, count do " + call + " end end"},
        "=benchmark");
    while (state.KeepRunningBatch(Batch))
        loop.Call(Batch);
}
BENCHMARK_CAPTURE(CallClient, time, "Voltis.CallCorvaneFromLua.GetServerTime()");
BENCHMARK_CAPTURE(CallClient, constant, "local name = Voltis.AppConst.TimerInterval");
BENCHMARK_CAPTURE(CallClient, gate, "Voltis.CallCorvaneFromLua.RegisterCallLuaMethod(1)");
BENCHMARK_CAPTURE(CallClient, text_result, "Voltis.CallCorvaneFromLua.GetFileName(path, nil)");

}

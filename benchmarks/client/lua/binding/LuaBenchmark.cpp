/*
 * Times calls across the border between C++ and Lua in both directions, and checks that they leave
 * no memory behind. Scripts sets up one machine with native functions in Test and script functions
 * in Module. The first three benchmarks call from C++ into Lua; LuaCallsNative runs loops written
 * in Lua that call back into C++.
 */
#include <benchmark/benchmark.h>

#include "client/lua/binding/LuaState.h"

using namespace Ombrin;
using Voltis::Util::Call;
using Voltis::Util::Invoke;

namespace {

struct Lamp : engine::Mortal {
    int Turn(int degrees) { return degrees + 1; }
};

// One machine with a few functions on both sides.
struct Scripts {
    // Declared first, so it catches what is logged from the making of the machine until after its
    // end.
    engine::LogCapture quiet;
    LuaState lua;
    Lamp lamp;

    Scripts() {
        LuaModule test = lua.Globals().Module("Test");
        test.Add({
            {"Add", [](int a, int b) { return a + b; }},
            {"Position",
             [](int) {
                 return std::vector<float>{1, 2, 3};
             }},
            {"Lamp", [this](int) { return &lamp; }},
            {"Hold", [](const LuaFunction& function) { return function.IsAlive(); }},
        });
        test.Class<Lamp>("LampClass", {{"Turn", &Lamp::Turn}});
        // The natives must be registered before this chunk runs, because it copies Add, Position
        // and Lamp into locals. Loops that use the locals skip the lookup by name; CallByName
        // finds Test and then Add anew in each round, which shows what that costs.
        lua.Run({R"(
            Module = {}
            function Module.Three(a, b, c) Module.last = a end
            function Module.Level() return 12 end
            local Add, Position, Lamp = Test.Add, Test.Position, Test.Lamp
            function CallAdd(count) for i = 1, count do Add(i, 2) end end
            function CallByName(count) for i = 1, count do Test.Add(i, 2) end end
            function CallMethod(count) local lamp = Lamp(1) for i = 1, count do lamp:Turn(i) end end
            function TakeArray(count) for i = 1, count do Position(1) end end
            function TakeObject(count) for i = 1, count do Lamp(1) end end
            function GiveFunction(count) for i = 1, count do Test.Hold(function() return i end) end end
        )"},
                "=benchmark");
        lua.Start();
    }
};

// Memory that is still in use after `calls` more of them.
template <class F>
double Growth(Scripts& scripts, F calls) {
    // Frees what was dropped before collecting, so that the collection can take it along and only
    // what is still held is counted.
    const auto usedAfter = [&] {
        calls();
        scripts.lua.FreeDropped();
        scripts.lua.CollectGarbage();
        return static_cast<double>(scripts.lua.UsedBytes());
    };
    // The first run is for warming up: buffers and tables that grow once are in both figures and
    // cancel out. Only what the second run adds counts as growth.
    const double before = usedAfter();
    return usedAfter() - before;
}

constexpr int Many = 100'000;
constexpr const char* OfCalls = "target: 100 ns, no growth";

void NativeCallsLua(benchmark::State& state) {
    Scripts scripts;
    // One whole number, one fraction and one truth value, so three kinds of argument are
    // converted.
    const auto call = [](int i) { Call("Module", "Three", i, 2.5f, true); };
    for (auto _ : state)
        call(1);
    // Measured after the timed loop, so the 200,000 extra calls don't touch its figure.
    state.counters["grown bytes"] = Growth(scripts, [&] {
        for (int i = 0; i < Many; ++i)
            call(i);
    });
    state.SetLabel("target: 300 ns, no growth");
}
BENCHMARK(NativeCallsLua);

void NativeCallsLuaWithTextAndResult(benchmark::State& state) {
    Scripts scripts;
    const std::string text = "UIWardrobePanel";
    // Level takes no parameters, so Lua drops the text and the 3; what is measured is passing them
    // and reading back 12.
    for (auto _ : state)
        benchmark::DoNotOptimize(Invoke<int>("Module", "Level", text, 3));
}
BENCHMARK(NativeCallsLuaWithTextAndResult);

void NativeCallsHeldFunction(benchmark::State& state) {
    Scripts scripts;
    // Found once, before the timing, so the passes hold the bare call without finding it by name.
    const LuaFunction function = scripts.lua.Find("Module.Three");
    for (auto _ : state)
        function.Call(1, 2, 3);
}
BENCHMARK(NativeCallsHeldFunction);

// The script's loop runs `Batch` calls; the figure is that of one.
void LuaCallsNative(benchmark::State& state, const char* name, const char* target = "") {
    constexpr int Batch = 1000;
    Scripts scripts;
    const LuaFunction loop = scripts.lua.Find(name);
    while (state.KeepRunningBatch(Batch)) {
        loop.Call(Batch);
        // Within the timing on purpose: the release of what the calls dropped belongs to their
        // price.
        scripts.lua.FreeDropped();
    }
    // A single call of the loop makes all 100,000 calls, so entering it hardly counts.
    state.counters["grown bytes"] = Growth(scripts, [&] { loop.Call(Many); });
    state.SetLabel(target);
}
BENCHMARK_CAPTURE(LuaCallsNative, function, "CallAdd", OfCalls);
BENCHMARK_CAPTURE(LuaCallsNative, function_by_name, "CallByName", OfCalls);
BENCHMARK_CAPTURE(LuaCallsNative, method, "CallMethod", OfCalls);
BENCHMARK_CAPTURE(LuaCallsNative, array_result, "TakeArray");
BENCHMARK_CAPTURE(LuaCallsNative, object_result, "TakeObject");
BENCHMARK_CAPTURE(LuaCallsNative, function_argument, "GiveFunction");

}

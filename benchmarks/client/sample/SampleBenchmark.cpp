#include <benchmark/benchmark.h>

#include "engine/frame/Frame.h"
#include "engine/graphics/Graphics.h"
#include "engine/opengl/OpenGl.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/sample/SampleWorld.h"

using namespace engine;

namespace {

// All that a player's machine does for a picture of 1280 x 720, up to the last pixel.
void FrameOfTheSampleWorld(benchmark::State& state) {
    SampleWorld world(SourceFolder() + "/content");
    Graphics::Use(MakeOffscreenOpenGl());
    world.Enter();
    const auto draw = [] {
        Frame::Step(1.0 / 30);
        benchmark::DoNotOptimize(Screen::Frame().ReadPixels({0, 0, 1, 1}));
    };
    for (int frame = 0; frame < 30; ++frame)
        draw();
    for (auto _ : state)
        draw();
    state.SetLabel("target: 33 ms");
}
BENCHMARK(FrameOfTheSampleWorld)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

}

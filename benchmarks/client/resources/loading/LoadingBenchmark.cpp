/*
 * Times the resource loader at two extremes: opening a package whose ten needs another package has
 * already asked for, and a frame with nothing to load. Both write their packages into a
 * PackageWorld and start it before the clock runs.
 */
#include <benchmark/benchmark.h>

#include "client/resources/loading/ResourceManager.h"
#include "tests/support/resources/PackageWorld.h"

using namespace Ombrin::Common;
using namespace Ombrin::Common::Resource;

// From the request to the callback and back, all frames of it, waiting for the background included.
static void LoadPackageWithOpenNeeds(benchmark::State& state) {
    state.SetLabel("target: 1 ms");
    PackageWorld world;
    std::vector<std::string> needs;
    for (int i = 0; i < 10; ++i) {
        needs.push_back("need" + std::to_string(i));
        world.WriteObject(needs.back());
    }
    world.WriteObject("panel", {}, needs);
    world.WriteObject("other", {}, needs);
    world.Start();
    // Shares its ten needs with the panel. The task is held past the loop, and the ten steps after
    // it give it time to load before the first pass.
    const LoadingTaskPtr other =
        ResourceProcessor::GetInstance().CreateResLoadingTask("other", "other", {}, EAssetType::EAsset_UI);
    world.Step(10);
    for (auto _ : state) {
        const LoadingTaskPtr task =
            ResourceProcessor::GetInstance().CreateResLoadingTask("panel", "panel", {}, EAssetType::EAsset_UI);
        // The task is asked once per step, so a pass always costs whole steps.
        while (!task->isDone())
            world.Step();
    }
}
BENCHMARK(LoadPackageWithOpenNeeds)->Unit(benchmark::kMicrosecond);

static void FrameThatLoadsNothing(benchmark::State& state) {
    state.SetLabel("target: 2 us");
    PackageWorld world;
    for (int i = 0; i < 500; ++i)
        world.WriteObject(std::to_string(i));
    world.Start();
    ResourceManager::s_EnableUnload = false;
    for (auto _ : state) {
        world.Step();
        ResourceManager::Update();
    }
}
BENCHMARK(FrameThatLoadsNothing);

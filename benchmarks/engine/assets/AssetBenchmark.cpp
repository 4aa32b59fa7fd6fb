/*
 * Measures opening packages from files, loading object templates out of a package, sweeping loaded
 * assets, and a frame with nothing to load. The packages are built before the timed loops, so that
 * making them does not count. The last three benchmarks open the package of pictures first, since
 * the template text names an asset in it. The work leaves its state in shared services, which
 * EndServices clears once a measurement no longer needs them.
 */
#include <benchmark/benchmark.h>

#include "engine/assets/AssetTypes.h"
#include "engine/assets/ObjectTemplate.h"
#include "engine/assets/PackageFile.h"
#include "engine/assets/PackageStore.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "tests/support/ScratchFolder.h"

using namespace engine;

namespace {

class Shine : public Component {
public:
    Ref<Asset> picture;
    float strength = 1;
    static void Fields(FieldList& fields) {
        fields.Add("picture", &Shine::picture);
        fields.Add("strength", &Shine::strength);
    }
};

constexpr int ManyPackages = 2'000;

// A tree of 50 objects with 100 components that refer to a picture of another package.
std::string TemplateText() {
    // The same two components go into the root and into each of the 49 children: 50 x 2 = 100.
    std::string components;
    for (int i = 0; i < 2; ++i)
        components += std::string(i ? "," : "") +
                      R"({"type":"(anonymous namespace).Shine","fields":{"picture":"pictures:a","strength":2}})";
    std::string children;
    for (int i = 0; i < 49; ++i)
        children +=
            std::string(i ? "," : "") + R"({"name":"part","position":[1,2,3],"components":[)" + components + "]}";
    return R"({"name":"root","components":[)" + components + R"(],"children":[)" + children + "]}";
}

Ref<Package> OpenPictures() {
    AddAssetTypes();
    // Shine is registered before a template is loaded, since the template text names it by its
    // type.
    Types::Add<Shine>();
    return PackageStore::OpenBytes(MakePackage("pictures", {{"a.bytes", "picture"}}));
}

// The rate is count x iterations / time, and kInvert turns it over into the time for one item:
// 2,000 packages in 40 ms show as 20 us.
void CountEach(benchmark::State& state, int count) {
    state.counters["each"] =
        benchmark::Counter(count, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}

}

static void OpenPackageFiles(benchmark::State& state) {
    state.SetLabel("2,000 packages of 20 KB");
    const ScratchFolder folder;
    const std::string content(20'000, 'x');
    std::vector<std::string> paths;
    for (int i = 0; i < ManyPackages; ++i) {
        paths.push_back(folder / std::to_string(i));
        AppendToFile(paths.back(), MakePackage(std::to_string(i), {{"main.bytes", content}, {"more.txt", "more"}}));
    }
    for (auto _ : state) {
        for (const std::string& path : paths)
            benchmark::DoNotOptimize(PackageStore::Open(path));
        // Ending the services is kept out of the time. Without it the next round would meet
        // packages that are open already.
        state.PauseTiming();
        EndServices();
        state.ResumeTiming();
    }
    CountEach(state, ManyPackages);
}
BENCHMARK(OpenPackageFiles)->Unit(benchmark::kMillisecond);

static void LoadTemplate(benchmark::State& state) {
    state.SetLabel("target: 1 ms, dependencies open");
    OpenPictures();
    const std::string bytes = MakePackage("tree", {{"tree.object", TemplateText()}});
    for (auto _ : state) {
        const Ref<Package> package = PackageStore::OpenBytes(bytes);
        benchmark::DoNotOptimize(package->LoadAll());
        package->Close(LoadedAssets::Destroy);
        // This frame and the close above it lie within the timed loop, so the result covers the
        // whole life of the tree and not just its loading.
        Frame::Step(0.001);
    }
    EndServices();
}
BENCHMARK(LoadTemplate)->Unit(benchmark::kMicrosecond);

static void SweepAssets(benchmark::State& state) {
    state.SetLabel("5,000 assets, 200 of them such templates");
    OpenPictures();
    std::vector<PackageContent> trees;
    for (int i = 0; i < 200; ++i)
        trees.push_back({std::to_string(i) + ".object", TemplateText()});
    for (int i = 0; i < 4'800; ++i)
        trees.push_back({std::to_string(i) + ".bytes", "x"});
    // The result of LoadAll is held until the function ends, so that repeated sweeps meet the same
    // 200 + 4,800 assets.
    const auto held = PackageStore::OpenBytes(MakePackage("trees", trees))->LoadAll();
    for (auto _ : state)
        benchmark::DoNotOptimize(Assets::SweepNow());
    EndServices();
}
BENCHMARK(SweepAssets)->Unit(benchmark::kMillisecond);

static void FrameThatLoadsNothing(benchmark::State& state) {
    state.SetLabel("target: 2 us");
    OpenPictures();
    for (auto _ : state)
        Frame::Step(0.001);
    EndServices();
}
BENCHMARK(FrameThatLoadsNothing);

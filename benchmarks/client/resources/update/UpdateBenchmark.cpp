/*
 * Compares the client's own update of 2000 small packages with a parallel download of the same
 * packages by curl, from the same local server. LargeUpdate brings a client into the game on a
 * first release and then publishes a second one that holds the packages. Both benchmarks delete
 * the scenes folder before each pass, so that the packages have to be fetched again. FetchWithCurl
 * has to run first, because UpdateResources divides its own time by the seconds gathered there.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdlib>

#include "client/resources/update/UpdateController.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/update/ClientRun.h"

using namespace Ombrin;

namespace {

constexpr int Packages = 2000;
constexpr std::size_t PackageSize = 20'000;
constexpr int FramesASecond = 60;

std::string Name(int number) {
    return engine::Format("scenes/{0}.bundle", number);
}

// A client that has started, and a server with many small packages.
struct LargeUpdate {
    LargeUpdate() {
        engine::SetLogSink([](engine::LogLevel, std::string_view) {});
        const Release first = MakeTestRelease({}, 1);
        device.Install(first, "1.0.0");
        device.updates.Publish(first, 1);
        Release release;
        // The content is cut to at most 20,000 bytes, so a pass moves up to 40 MB.
        for (int number = 0; number < Packages; ++number)
            release.packages[Name(number)] = PackageContent(Name(number), 2, PackageSize).substr(0, PackageSize);
        // Taken here because the release is moved away when it is published below.
        list = release.List();
        client.emplace(device);
        client->ReachesTheGame();
        // Published after the client has reached the game, so that its start does not already meet
        // the second release.
        device.updates.Publish(std::move(release), 2);
    }
    ~LargeUpdate() {
        // The client goes first, so that what it logs while it ends still falls into the silent
        // sink.
        client.reset();
        engine::SetLogSink({});
    }

    Installation device{SourceFolder()};
    std::optional<ClientRun> client;
    FileList list;
};

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Both run equally often.
double s_curlSeconds = 0;

void FetchWithCurl(benchmark::State& state) {
    LargeUpdate update;
    const std::string folder = update.device.folder / "data/DataAndroid/";
    for (auto _ : state) {
        state.PauseTiming();
        engine::DeleteFolder(folder + "scenes");
        // curl does not make missing folders for its output, so the empty folder has to be there.
        engine::MakeFolder(folder + "scenes");
        std::string config;
        // Two lines for each package: number 7 is read from /resources/DataAndroid/scenes/7.bundle
        // and saved as scenes/7.bundle below the data folder.
        for (int number = 0; number < Packages; ++number)
            config += engine::Format("url = {0}/resources/DataAndroid/{1}\noutput = {2}{1}\n",
                                     update.device.server.Address(), Name(number), folder);
        engine::ReplaceFile(folder + "curl", config);
        const std::string command = "curl --silent --parallel --parallel-max 40 --config " + folder + "curl";
        state.ResumeTiming();
        const double start = Now();
        if (std::system(command.c_str()) != 0)
            state.SkipWithError("curl is not installed");
        s_curlSeconds += Now() - start;
    }
    state.SetItemsProcessed(state.iterations() * Packages);
}
BENCHMARK(FetchWithCurl)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

// From the first request to the saved file list, every package checked and in its place.
void UpdateResources(benchmark::State& state) {
    LargeUpdate update;
    engine::Clock::SetTargetFrameRate(FramesASecond);
    double seconds = 0;
    for (auto _ : state) {
        state.PauseTiming();
        engine::DeleteFolder(update.device.folder / "data/DataAndroid/scenes");
        // Empty until the callback brings a code, which is what keeps Frame::Run going. The
        // callback holds a reference to it, so it has to outlive the run.
        std::optional<int> ended;
        state.ResumeTiming();
        const double start = Now();
        UpdateController::instance().ForceDownloadRes(update.list.List(),
                                                      engine::Delegate<void(int)>([&](int code) { ended = code; }));
        engine::Frame::Run([&] { return !ended; });
        seconds += Now() - start;
        if (*ended != 0)
            state.SkipWithError("some packages did not arrive");
    }
    state.SetItemsProcessed(state.iterations() * Packages);
    // With 3 seconds here and 2 for curl the label reads "1.50 times FetchWithCurl". Both sums
    // cover five passes.
    state.SetLabel(engine::Format("{0:F2} times FetchWithCurl, target: 1.5", seconds / s_curlSeconds));
}
BENCHMARK(UpdateResources)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

}

/*
 * Compares the engine's own downloads with the curl program on the same work: 2000 files of 20,000
 * bytes, served by this process. DownloadPackages keeps its calls in a fixed set of slots, looks
 * at them in each pass and drives them with Web::Update; DownloadWithCurl writes all addresses and
 * outputs to a list and runs curl once over it. Both get a new folder while the timing is paused,
 * and are measured in real time.
 */
#include <atomic>
#include <cstdlib>

#include <benchmark/benchmark.h>

#include "devserver/web/HttpServer.h"
#include "engine/base/Format.h"
#include "engine/digest/Digest.h"
#include "engine/files/File.h"
#include "engine/web/Web.h"
#include "tests/support/ScratchFolder.h"

using namespace engine;

namespace {

constexpr int Packages = 2000;
constexpr std::size_t AtOnce = 40;

// What an update fetches: many small packages, forty at a time, into an empty folder.
struct Update {
    const std::string content = std::string(20'000, 'x');
    // The answer doesn't depend on the request, so one MD5 serves for all packages. The lambda
    // keeps this, so an Update must stay where it was built. As content is declared before the
    // server, it is made first and destroyed last.
    HttpServer server{[this](const HttpRequest&) { return HttpAnswer{.body = content}; }};
    std::string Address(int number) const { return Format("{0}/{1}.bundle", server.Address(), number); }
    static std::string Path(const ScratchFolder& scratch, int number) {
        return Format("{0}/data/{1}.bundle", scratch.Path(), number);
    }
};

void DownloadPackages(benchmark::State& state) {
    const Update update;
    std::optional<ScratchFolder> scratch;
    const std::string md5 = Md5Of(update.content);
    for (auto _ : state) {
        state.PauseTiming();
        scratch.reset();
        scratch.emplace();
        std::vector<WebCall> calls(AtOnce);
        int next = 0, landed = 0;
        state.ResumeTiming();
        // Each pass is a short frame.
        while (landed < Packages) {
            for (WebCall& call : calls) {
                if (call && !call.IsDone())
                    continue;
                if (call && !call.Result().IsFine())
                    state.SkipWithError(call.Result().error.c_str());
                // A failed call counts as landed too; otherwise the loop would wait for 2000
                // without end.
                landed += call ? 1 : 0;
                // Emptied even when nothing is left to fetch, or the same finished call would be
                // counted again in the next pass. A slot that is free takes the next package at
                // once.
                call = WebCall();
                if (next == Packages)
                    continue;
                call = Web::Download({.address = update.Address(next),
                                      .path = Update::Path(*scratch, next),
                                      .size = static_cast<std::int64_t>(update.content.size()),
                                      .md5 = md5});
                next += 1;
            }
            Web::Update();
            std::this_thread::sleep_for(std::chrono::microseconds(500));
        }
    }
    state.SetItemsProcessed(state.iterations() * Packages);
    state.SetLabel("target: 0.7 of DownloadWithCurl");
}
BENCHMARK(DownloadPackages)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

void DownloadWithCurl(benchmark::State& state) {
    const Update update;
    std::optional<ScratchFolder> scratch;
    for (auto _ : state) {
        state.PauseTiming();
        scratch.reset();
        scratch.emplace();
        std::string list;
        for (int number = 0; number < Packages; ++number)
            list += Format("url = {0}\noutput = {1}\n", update.Address(number), Update::Path(*scratch, number));
        ReplaceFile(*scratch / "list", list);
        // The 40 here has to follow AtOnce, or the two benchmarks no longer compare like with
        // like.
        const std::string command = "curl --silent --parallel --parallel-max 40 --config " + *scratch / "list";
        state.ResumeTiming();
        if (std::system(command.c_str()) != 0)
            state.SkipWithError("curl is not installed");
    }
    state.SetItemsProcessed(state.iterations() * Packages);
}
BENCHMARK(DownloadWithCurl)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

}

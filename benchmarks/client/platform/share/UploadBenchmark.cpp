/*
 * Measures how fast FileUploader sends a 100 MiB file, next to the same upload by the curl
 * command. Film writes the file and starts Counter, a small HTTP server on a thread of its own
 * that reads a request to its end and then answers "ok". Upload compares the answer with that
 * word, so a timed pass ends when the server has seen the end of the form.
 */
#include <atomic>
#include <cstdlib>
#include <thread>

#include <benchmark/benchmark.h>

#include "client/platform/share/FileUploader.h"
#include "engine/base/Format.h"
#include "engine/files/File.h"
#include "engine/socket/Socket.h"
#include "tests/support/ScratchFolder.h"

using namespace engine;

namespace {

constexpr std::size_t FileSize = 100 << 20;

// Takes one upload after the other and keeps nothing of it but the count.
class Counter {
public:
    // The flag must be set before the join: Run and Take look at it between waits of 10 ms, and
    // without it the thread would go on accepting.
    ~Counter() {
        m_isEnding = true;
        m_thread.join();
    }
    std::string Address() const { return Format("http://127.0.0.1:{0}/", m_listener.Port()); }

private:
    void Run() {
        while (!m_isEnding) {
            if (auto socket = m_listener.Accept(milliseconds(10)))
                Take(*socket);
        }
    }
    void Take(Socket& socket) {
        std::vector<char> buffer(1 << 18);
        std::size_t count = 0;
        // Holds the last 8 bytes across reads, so that an ending split between two of them is
        // still found. The count is needed as well: headers that end in "0\r\n\r\n", as a length
        // of 104857600 would, look like the last chunk.
        std::string last;
        // A form ends with two dashes, and what comes in chunks with an empty one.
        while (count < FileSize || !(last.ends_with("--\r\n") || last.ends_with("0\r\n\r\n"))) {
            const std::size_t size = socket.Receive(buffer.data(), buffer.size(), milliseconds(10));
            if (!socket.IsConnected() || m_isEnding)
                return;
            const std::string_view bytes(buffer.data(), size);
            if (count == 0 && bytes.find("100-continue") != std::string_view::npos)
                socket.Send("HTTP/1.1 100 Continue\r\n\r\n");
            count += size;
            last += bytes.substr(size - std::min<std::size_t>(size, 8));
            last.erase(0, last.size() - std::min<std::size_t>(last.size(), 8));
        }
        socket.Send("HTTP/1.1 200 OK\r\nContent-Length: 2\r\nConnection: close\r\n\r\nok");
        // Run drops the socket once this returns, so the reply gets up to a second to leave.
        socket.WaitSent(milliseconds(1000));
    }

    Listener m_listener;
    std::atomic<bool> m_isEnding = false;
    // Declared last, so that the listener and the flag exist before the thread uses them.
    std::thread m_thread{[this] { Run(); }};
};

struct Film {
    ScratchFolder folder;
    const std::string path = folder / "film.mp4";
    Counter counter;

    Film() { ReplaceFile(path, std::string(FileSize, 'x')); }
};

void Upload(benchmark::State& state) {
    const Film film;
    const Ombrin::FileUploader uploader;
    for (auto _ : state) {
        if (uploader.Upload({film.counter.Address(), "file", film.path, {}, {}}) != "ok")
            state.SkipWithError("the file did not arrive");
    }
    state.SetBytesProcessed(state.iterations() * static_cast<std::int64_t>(FileSize));
    state.SetLabel("target: 0.5 of UploadWithCurl");
}
BENCHMARK(Upload)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

void UploadWithCurl(benchmark::State& state) {
    const Film film;
    const std::string command =
        Format("curl --silent --output /dev/null --form file=@{0} {1}", film.path, film.counter.Address());
    for (auto _ : state) {
        if (std::system(command.c_str()) != 0)
            state.SkipWithError("curl is not installed");
    }
    state.SetBytesProcessed(state.iterations() * static_cast<std::int64_t>(FileSize));
}
BENCHMARK(UploadWithCurl)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

}

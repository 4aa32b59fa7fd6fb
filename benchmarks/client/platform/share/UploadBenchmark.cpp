#include <atomic>
#include <cstdlib>
#include <thread>

#include <benchmark/benchmark.h>

#include "client/platform/share/FileUploader.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/socket/Socket.h"
#include "tests/support/ScratchFolder.h"

using namespace engine;

namespace {

constexpr std::size_t FileSize = 100 << 20;

// Takes one upload after the other and keeps nothing of it but the count.
class Counter {
public:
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
        std::string head;
        std::size_t left = 0;
        bool isBody = false;
        while (socket.IsConnected() && !m_isEnding) {
            const std::size_t count = socket.Receive(buffer.data(), buffer.size(), milliseconds(10));
            if (isBody) {
                left -= std::min(left, count);
            } else {
                head.append(buffer.data(), count);
                const std::size_t end = head.find("\r\n\r\n");
                if (end == std::string::npos)
                    continue;
                const std::string lines = ToLower(head.substr(0, end));
                left = std::strtoull(lines.c_str() + lines.find("content-length:") + 15, nullptr, 10);
                left -= std::min(left, head.size() - end - 4);
                isBody = true;
                if (lines.find("100-continue") != std::string::npos)
                    socket.Send("HTTP/1.1 100 Continue\r\n\r\n");
            }
            if (left > 0)
                continue;
            socket.Send("HTTP/1.1 200 OK\r\nContent-Length: 2\r\nConnection: close\r\n\r\nok");
            socket.WaitSent(milliseconds(1000));
            return;
        }
    }

    Listener m_listener;
    std::atomic<bool> m_isEnding = false;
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

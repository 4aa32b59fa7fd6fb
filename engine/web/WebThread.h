#pragma once

#include <atomic>
#include <mutex>
#include <thread>

#include "engine/web/Transfer.h"

namespace engine {

class CurlCall;

// The thread that carries all requests.
class WebThread {
public:
    static WebThread& Get();
    ~WebThread();

    void Start(std::shared_ptr<Transfer> transfer);
    void Wake();
    // What is done since the last call and has a callback.
    std::vector<std::shared_ptr<Transfer>> TakeDone();

private:
    WebThread();
    void Run();
    void StartNew();
    // False when the request has ended already: a local file answered it, or nobody may.
    bool NeedsServer(Transfer& transfer);
    void Ask(const std::shared_ptr<Transfer>& transfer);
    void ReadMessages();
    // Ends what is late or not wanted any more, and goes on with what was held back.
    void LookAfterCalls();
    void Drop(CurlCall& call);
    void Complete(const std::shared_ptr<Transfer>& transfer);
    int MillisecondsToWait() const;

    void* m_multi;
    std::vector<std::unique_ptr<CurlCall>> m_calls;
    std::mutex m_lock;
    std::vector<std::shared_ptr<Transfer>> m_new, m_done;
    std::atomic<bool> m_isEnding = false;
    std::thread m_thread;
};

}

#pragma once

#include <atomic>
#include <mutex>
#include <thread>

#include "engine/web/FileThread.h"
#include "engine/web/Transfer.h"

namespace engine {

class CurlCall;

// The thread that carries all requests, and one beside it for what takes long on the disk.
class WebThread {
public:
    static WebThread& Get();
    static bool HasStarted() { return s_hasStarted; }
    ~WebThread();

    void Start(std::shared_ptr<Transfer> transfer);
    void Wake();
    // What is done since the last call and has a callback.
    std::vector<std::shared_ptr<Transfer>> TakeDone();

private:
    WebThread();
    void Run();
    void StartNew();
    void Begin(const std::shared_ptr<Transfer>& transfer);
    // As many of those that have turns as may run.
    void StartWaiting();
    void GoOn(const std::shared_ptr<Transfer>& transfer, NextStep next);
    void ReadMessages();
    // Ends what is late or not wanted any more, and goes on with what was held back.
    void LookAfterCalls();
    void Drop(CurlCall& call);
    void Complete(const std::shared_ptr<Transfer>& transfer);
    int MillisecondsToWait() const;

    static inline std::atomic<bool> s_hasStarted = false;

    void* m_multi;
    std::vector<std::unique_ptr<CurlCall>> m_calls;
    // Those that have turns: how many are among the calls, and which come next.
    std::size_t m_turnCount = 0;
    std::vector<std::shared_ptr<Transfer>> m_waiting;
    std::mutex m_lock;
    std::vector<std::shared_ptr<Transfer>> m_new, m_done;
    // So that a frame without news takes no lock.
    std::atomic<bool> m_hasDone = false;
    std::atomic<bool> m_isEnding = false;
    FileThread m_files;
    std::thread m_thread;
};

}

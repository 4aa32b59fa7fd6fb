#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace engine {

// Does one piece of work after the other; at its end, what is left.
class FileThread {
public:
    FileThread();
    ~FileThread();
    void Post(std::function<void()> work);

private:
    void Run();

    std::mutex m_lock;
    std::condition_variable m_hasNews;
    std::deque<std::function<void()>> m_work;
    bool m_isEnding = false;
    std::thread m_thread;
};

}

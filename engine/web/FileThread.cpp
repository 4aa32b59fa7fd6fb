/*
 * Runs posted work on a single thread, in the order it came. Post adds to the queue under the
 * lock; Run sleeps until there is work or an end, and leaves only once the queue is empty.
 */
#include "engine/web/FileThread.h"

#include <pthread.h>

namespace engine {

FileThread::FileThread() : m_thread([this] { Run(); }) {
    ::pthread_setname_np(m_thread.native_handle(), "web files");
}

FileThread::~FileThread() {
    {
        const std::lock_guard guard(m_lock);
        m_isEnding = true;
    }
    m_hasNews.notify_one();
    m_thread.join();
}

void FileThread::Post(std::function<void()> work) {
    {
        const std::lock_guard guard(m_lock);
        m_work.push_back(std::move(work));
    }
    m_hasNews.notify_one();
}

void FileThread::Run() {
    std::unique_lock guard(m_lock);
    while (true) {
        m_hasNews.wait(guard, [this] { return m_isEnding || !m_work.empty(); });
        if (m_work.empty())
            return;
        const auto work = std::move(m_work.front());
        m_work.pop_front();
        // Post can add more while this piece runs.
        guard.unlock();
        work();
        guard.lock();
    }
}

}

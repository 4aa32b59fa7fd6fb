/*
 * Runs the loop that passes the system's reports and posted work to the links. Post queues work
 * and wakes the loop through an eventfd, while Watch changes the epoll set directly from any
 * thread. Reports carry an attempt number, which m_links turns into a link. Links call in here
 * with their own lock held, so m_lock must be free whenever a link is called.
 */
#include <pthread.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/resource.h>
#include <unistd.h>

#include "engine/socket/Link.h"

namespace engine {

// The number of the wake-up call among the attempts, which start at 1.
constexpr std::uint64_t Wake = 0;

SocketThread& SocketThread::Get() {
    static auto* thread = new SocketThread;
    return *thread;
}

SocketThread::SocketThread()
    : m_poll(::epoll_create1(EPOLL_CLOEXEC)), m_wake(::eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
    epoll_event event = {EPOLLIN, {.u64 = Wake}};
    ::epoll_ctl(m_poll.Number(), EPOLL_CTL_ADD, m_wake.Number(), &event);
    // A load test holds a thousand connections, as many files as a process may usually open.
    rlimit files;
    if (::getrlimit(RLIMIT_NOFILE, &files) == 0 && files.rlim_cur < files.rlim_max) {
        // A limit of 1024 with a maximum of 4096 becomes 4096; with a maximum of a million it
        // becomes 65536. A higher present limit stays.
        files.rlim_cur = std::max(files.rlim_cur, std::min<rlim_t>(files.rlim_max, 65536));
        ::setrlimit(RLIMIT_NOFILE, &files);
    }
    std::thread thread([this] { Run(); });
    m_number = thread.get_id();
    ::pthread_setname_np(thread.native_handle(), "socket");
    thread.detach();
}

void SocketThread::Post(std::function<void()> work) {
    {
        std::lock_guard guard(m_lock);
        m_posted.push_back(std::move(work));
    }
    ::eventfd_write(m_wake.Number(), 1);
}

void SocketThread::Watch(int file, std::uint64_t attempt, std::shared_ptr<Socket::Link> link, std::uint32_t before,
                         std::uint32_t now) {
    std::lock_guard guard(m_lock);
    epoll_event event = {now, {.u64 = attempt}};
    // The map holds a link for as long as it is watched, and so keeps it alive.
    if (now == 0)
        m_links.erase(attempt);
    else
        m_links.insert_or_assign(attempt, std::move(link));
    ::epoll_ctl(m_poll.Number(), now == 0 ? EPOLL_CTL_DEL : before == 0 ? EPOLL_CTL_ADD : EPOLL_CTL_MOD, file, &event);
}

void SocketThread::DoPosted() {
    eventfd_t count;
    ::eventfd_read(m_wake.Number(), &count);
    // The counter is reset before the swap. Work posted after the swap writes to it again and gets
    // another round.
    std::vector<std::function<void()>> posted;
    {
        std::lock_guard guard(m_lock);
        posted.swap(m_posted);
    }
    for (const auto& work : posted)
        work();
}

void SocketThread::Run() {
    std::array<epoll_event, 64> events;
    while (true) {
        const int count = ::epoll_wait(m_poll.Number(), events.data(), events.size(), -1);
        for (int index = 0; index < count; ++index) {
            const epoll_event& event = events[static_cast<std::size_t>(index)];
            if (event.data.u64 == Wake) {
                DoPosted();
                continue;
            }
            // The copy keeps the link alive through Ready. A report whose watch has gone meanwhile
            // finds nothing and is dropped.
            std::shared_ptr<Socket::Link> link;
            {
                std::lock_guard guard(m_lock);
                const auto found = m_links.find(event.data.u64);
                if (found != m_links.end())
                    link = found->second;
            }
            if (link)
                link->Ready(event.data.u64, event.events);
        }
    }
}

}

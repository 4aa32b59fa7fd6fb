#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

#include <netinet/in.h>
#include <sys/socket.h>

#include "engine/base/Descriptor.h"
#include "engine/socket/Socket.h"

namespace engine {

struct SocketAddress {
    sockaddr_storage address = {};
    socklen_t length = 0;
};

// What a socket and the socket thread share.
class Socket::Link : public std::enable_shared_from_this<Socket::Link> {
public:
    void Connect(const std::string& host, int port, SocketEvents events, SocketBuffers buffers);
    void Accepted(Descriptor file, SocketEvents events);
    void Close();
    void CloseAndWait();

    SocketState State() const;
    std::string Error() const;
    bool WaitConnected(milliseconds limit) const;
    bool Send(std::string_view bytes);
    std::size_t Unsent() const;
    bool WaitSent(milliseconds limit) const;
    std::size_t Receive(char* buffer, std::size_t size, milliseconds limit);
    void SetReceiving(bool isOn);

    // These run on the socket thread. `attempt` names the connection that they are for; by now it may be another.
    void Begin(std::uint64_t attempt, std::vector<SocketAddress> addresses);
    void Ready(std::uint64_t attempt, std::uint32_t what);

private:
    using Guard = std::unique_lock<std::mutex>;
    using File = std::shared_ptr<const Descriptor>;

    std::uint64_t Reset(SocketState state, SocketEvents events);
    void TryNextAddress(Guard& guard);
    void FinishAttempt(Guard& guard);
    void SendRest();
    void ReceiveAll(Guard& guard);
    void End(SocketState state, int code);
    void EndAfterReceiving(ssize_t result, int code);
    // Runs an event without the lock. False when the connection is another afterwards.
    bool Tell(Guard& guard, const std::function<void()>& event);
    void TellEnd(Guard& guard);
    void DropFile();
    bool IsReceiving() const { return m_events->received && !m_isHeldBack; }
    // Has the socket thread watch a connection for just what is waited for.
    void Watch();
    void WatchFor(std::uint32_t what);

    mutable std::mutex m_lock;
    mutable std::condition_variable m_changed;
    std::uint64_t m_attempt = 0;
    SocketState m_state = SocketState::None;
    int m_error = 0, m_sendError = 0;
    std::shared_ptr<const SocketEvents> m_events;
    SocketBuffers m_buffers;
    // Kept open by whoever is using it, so that its number cannot become another file's meanwhile.
    File m_file;
    std::uint32_t m_watched = 0;
    std::vector<SocketAddress> m_addresses;
    std::string m_unsent;
    std::size_t m_sent = 0;
    bool m_isTelling = false;
    bool m_isHeldBack = false;
};

// The one thread that serves all connections. Runs from the first use on and is never ended: look-ups may outlive
// everything else.
class SocketThread {
public:
    static SocketThread& Get();

    std::uint64_t NewAttempt() { return ++m_lastAttempt; }
    bool IsCurrent() const { return std::this_thread::get_id() == m_number; }
    void Post(std::function<void()> work);
    // From `before` to `now`, in the system's terms; 0 is not to watch.
    void Watch(int file, std::uint64_t attempt, std::shared_ptr<Socket::Link> link, std::uint32_t before,
               std::uint32_t now);

private:
    SocketThread();
    void Run();
    void DoPosted();

    Descriptor m_poll, m_wake;
    std::mutex m_lock;
    std::unordered_map<std::uint64_t, std::shared_ptr<Socket::Link>> m_links;
    std::vector<std::function<void()>> m_posted;
    std::atomic<std::uint64_t> m_lastAttempt = 0;
    std::thread::id m_number;
};

}

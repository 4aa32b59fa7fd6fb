/*
 * Carries one TCP connection at a time from look-up to end. Callers' threads and the socket thread
 * share a Link under m_lock: callers start, send and close, while the socket thread enters through
 * Begin once addresses are found and through Ready when the system reports the descriptor. Each
 * connection has an attempt number, and work that arrives with an older one is dropped. Events run
 * with the lock released, so whatever follows Tell must check that the connection is still the
 * same.
 */
#include "engine/socket/Link.h"

#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/epoll.h>

#include "engine/base/Log.h"

namespace engine {

namespace {

// An impossible port gives the same empty list as a failed look-up, so callers need just one test.
// Port 65616, for instance, would otherwise become 80.
std::vector<SocketAddress> Resolve(const std::string& host, int port, int flags) {
    addrinfo hints = {};
    hints.ai_socktype = SOCK_STREAM;
    hints.ai_flags = flags | AI_NUMERICSERV;
    addrinfo* found = nullptr;
    std::vector<SocketAddress> addresses;
    // The system would take the number's lower 16 bits.
    if (port != static_cast<std::uint16_t>(port) ||
        ::getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) != 0)
        return addresses;
    for (const addrinfo* entry = found; entry; entry = entry->ai_next) {
        SocketAddress& address = addresses.emplace_back();
        // The copy outlives freeaddrinfo, and sockaddr_storage has room for either family's
        // address.
        std::copy_n(reinterpret_cast<const char*>(entry->ai_addr), entry->ai_addrlen,
                    reinterpret_cast<char*>(&address.address));
        address.length = entry->ai_addrlen;
    }
    ::freeaddrinfo(found);
    return addresses;
}

void SetOption(const Descriptor& file, int level, int option, int value) {
    ::setsockopt(file.Number(), level, option, &value, sizeof value);
}

bool IsForLater(int code) {
    return code == EAGAIN || code == EWOULDBLOCK || code == EINTR;
}

}

bool IsIpAddress(const std::string& host) {
    return !Resolve(host, 0, AI_NUMERICHOST).empty();
}

// Needs m_lock. It leaves the descriptor, the queue and the watch alone: Connect has cleared them
// through Close, and Accepted starts with a new link.
std::uint64_t Socket::Link::Reset(SocketState state, SocketEvents events) {
    m_attempt = SocketThread::Get().NewAttempt();
    m_state = state;
    m_error = m_sendError = 0;
    m_isHeldBack = false;
    m_events = std::make_shared<const SocketEvents>(std::move(events));
    return m_attempt;
}

void Socket::Link::Connect(const std::string& host, int port, SocketEvents events, SocketBuffers buffers) {
    Close();
    std::uint64_t attempt;
    {
        const Guard guard(m_lock);
        attempt = Reset(SocketState::Connecting, std::move(events));
        m_buffers = buffers;
    }
    // Holding the link keeps it alive even if its socket goes during a look-up; the attempt number
    // then tells Begin that the result is no longer wanted.
    const auto begin = [link = shared_from_this(), attempt](std::vector<SocketAddress> addresses) {
        SocketThread::Get().Post(
            [link, attempt, found = std::move(addresses)]() mutable { link->Begin(attempt, std::move(found)); });
    };
    auto addresses = Resolve(host, port, AI_NUMERICHOST);
    if (!addresses.empty())
        begin(std::move(addresses));
    else // A look-up can take many seconds and cannot be broken off.
        std::thread([begin, host, port] { begin(Resolve(host, port, 0)); }).detach();
}

void Socket::Link::Accepted(Descriptor file, SocketEvents events) {
    SetOption(file, IPPROTO_TCP, TCP_NODELAY, 1);
    const Guard guard(m_lock);
    Reset(SocketState::Connected, std::move(events));
    m_file = std::make_shared<const Descriptor>(std::move(file));
    Watch();
}

void Socket::Link::Close() {
    const Guard guard(m_lock);
    // End comes first, because the socket thread's entry is removed under the attempt number. The
    // 0 set afterwards matches no attempt, so late work is turned away.
    End(SocketState::None, 0);
    m_attempt = 0;
}

void Socket::Link::CloseAndWait() {
    Close();
    std::shared_ptr<const SocketEvents> events;
    Guard guard(m_lock);
    // A socket may be destroyed by its own event. Waiting on the socket thread would then be
    // waiting for itself.
    if (m_isTelling && !SocketThread::Get().IsCurrent())
        m_changed.wait(guard, [this] { return !m_isTelling; });
    // What they hold ends here, not on the socket thread.
    events.swap(m_events);
    // Destroying the functions may run foreign code, which must not find the lock held.
    guard.unlock();
}

// Needs m_lock. Unsent bytes are dropped, and both kinds of waiters wake: WaitConnected and
// WaitSent then see a state other than Connected and return false.
void Socket::Link::End(SocketState state, int code) {
    m_state = state;
    m_error = code;
    m_unsent.clear();
    m_sent = 0;
    m_addresses.clear();
    DropFile();
    m_changed.notify_all();
}

void Socket::Link::DropFile() {
    if (!m_file)
        return;
    // The watch goes while the descriptor is still open, as epoll needs its number. The shutdown
    // also wakes a Receive that is polling with its own hold on the file, which resetting m_file
    // would not close.
    WatchFor(0);
    ::shutdown(m_file->Number(), SHUT_RDWR);
    m_file.reset();
}

SocketState Socket::Link::State() const {
    const Guard guard(m_lock);
    return m_state;
}

std::string Socket::Link::Error() const {
    const Guard guard(m_lock);
    return m_error ? std::generic_category().message(m_error) : std::string();
}

bool Socket::Link::WaitConnected(milliseconds limit) const {
    Guard guard(m_lock);
    m_changed.wait_for(guard, limit, [this] { return m_state != SocketState::Connecting; });
    return m_state == SocketState::Connected;
}

std::size_t Socket::Link::Unsent() const {
    const Guard guard(m_lock);
    // The queue may still begin with bytes that are sent: 100 queued with 40 sent leaves 60.
    return m_unsent.size() - m_sent;
}

bool Socket::Link::WaitSent(milliseconds limit) const {
    Guard guard(m_lock);
    m_changed.wait_for(guard, limit, [this] { return m_unsent.empty(); });
    // An empty queue alone proves nothing, since End and a send error empty it too. True means
    // that the system has taken the bytes, not that the other side has them.
    return m_unsent.empty() && m_state == SocketState::Connected && !m_sendError;
}

bool Socket::Link::Send(std::string_view bytes) {
    const Guard guard(m_lock);
    if (m_state != SocketState::Connected || m_sendError)
        return false;
    m_unsent += bytes;
    // The sizes are equal only if nothing was queued before. Otherwise the new bytes wait behind
    // the older ones for EPOLLOUT, which keeps the order.
    if (m_unsent.size() == bytes.size())
        SendRest();
    return !m_sendError;
}

void Socket::Link::SendRest() {
    while (m_sent < m_unsent.size()) {
        const ssize_t sent =
            ::send(m_file->Number(), m_unsent.data() + m_sent, m_unsent.size() - m_sent, MSG_DONTWAIT | MSG_NOSIGNAL);
        if (sent < 0 && !IsForLater(errno)) {
            // What the other side sent before is still to be received; the end shows behind it.
            m_sendError = errno;
            // Counting all as sent empties the queue, so EPOLLOUT is no longer watched and
            // WaitSent wakes. The state stays Connected until receiving meets the end.
            m_sent = m_unsent.size();
        } else if (sent < 0) {
            break;
        } else {
            m_sent += static_cast<std::size_t>(sent);
        }
    }
    // What is sent goes once it is the larger part, so that little is moved.
    if (m_sent * 2 >= m_unsent.size()) {
        // With 1000 bytes queued, 400 sent stay in place, but at 500 they go and 500 move up. A
        // fully sent queue always ends up empty here, which the tests for an empty m_unsent rely
        // on.
        m_unsent.erase(0, m_sent);
        m_sent = 0;
    }
    if (m_unsent.empty())
        m_changed.notify_all();
    Watch();
}

std::size_t Socket::Link::Receive(char* buffer, std::size_t size, milliseconds limit) {
    File file;
    {
        const Guard guard(m_lock);
        // The copy keeps the descriptor open during the wait, which runs without the lock so that
        // sending and closing need not wait for it.
        file = m_file;
        if (m_state != SocketState::Connected || size == 0)
            return 0;
    }
    if (limit.count() > 0) {
        pollfd wait = {file->Number(), POLLIN, 0};
        ::poll(&wait, 1, static_cast<int>(limit.count()));
    }
    const ssize_t received = ::recv(file->Number(), buffer, size, MSG_DONTWAIT);
    // Taken at once, as locking may change errno.
    const int code = errno;
    if (received > 0)
        return static_cast<std::size_t>(received);
    const Guard guard(m_lock);
    // Meanwhile the socket may have been closed or connected anew; the result of the old file must
    // not end the new connection.
    if (file == m_file)
        EndAfterReceiving(received, code);
    return 0;
}

void Socket::Link::SetReceiving(bool isOn) {
    const Guard guard(m_lock);
    m_isHeldBack = !isOn;
    // While connecting, Watch would replace the EPOLLOUT that reports the outcome. FinishAttempt
    // applies the setting then.
    if (m_state == SocketState::Connected)
        Watch();
}

void Socket::Link::EndAfterReceiving(ssize_t result, int code) {
    // A failure that sending has met already is not told to receiving again.
    if (result == 0 && m_sendError && m_sendError != EPIPE)
        End(SocketState::Failed, m_sendError);
    else if (result == 0)
        End(SocketState::Closed, 0);
    else if (!IsForLater(code))
        End(SocketState::Failed, code);
}

void Socket::Link::Begin(std::uint64_t attempt, std::vector<SocketAddress> addresses) {
    Guard guard(m_lock);
    if (attempt != m_attempt)
        return;
    m_addresses = std::move(addresses);
    // Reversed so that pop_back takes the addresses in the order the look-up gave them.
    std::ranges::reverse(m_addresses);
    if (m_addresses.empty()) {
        End(SocketState::NotFound, 0);
        TellEnd(guard);
    } else {
        TryNextAddress(guard);
    }
}

void Socket::Link::TryNextAddress(Guard& guard) {
    int code = 0;
    // Each failure overwrites the last, so Error tells of the address that was tried last.
    while (!m_addresses.empty()) {
        const SocketAddress next = m_addresses.back();
        m_addresses.pop_back();
        Descriptor file(::socket(next.address.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
        if (!file) {
            code = errno;
            continue;
        }
        SetOption(file, IPPROTO_TCP, TCP_NODELAY, 1);
        // Buffer sizes are set before connecting, because TCP settles its window scaling in the
        // handshake.
        if (m_buffers.send)
            SetOption(file, SOL_SOCKET, SO_SNDBUF, m_buffers.send);
        if (m_buffers.receive)
            SetOption(file, SOL_SOCKET, SO_RCVBUF, m_buffers.receive);
        // One that does not answer gives way to the next after three seconds, not after two minutes.
        if (!m_addresses.empty())
            SetOption(file, IPPROTO_TCP, TCP_SYNCNT, 1);
        if (::connect(file.Number(), reinterpret_cast<const sockaddr*>(&next.address), next.length) == 0 ||
            errno == EINPROGRESS) {
            m_file = std::make_shared<const Descriptor>(std::move(file));
            // Even a connection made at once goes through EPOLLOUT, so that FinishAttempt is the
            // one place that tells of success here.
            WatchFor(EPOLLOUT);
            return;
        }
        code = errno;
    }
    End(SocketState::Failed, code);
    TellEnd(guard);
}

void Socket::Link::Ready(std::uint64_t attempt, std::uint32_t what) {
    Guard guard(m_lock);
    // End keeps the attempt number, so a late event for an ended connection is recognised by the
    // missing file.
    if (attempt != m_attempt || !m_file)
        return;
    if (m_state == SocketState::Connecting) {
        FinishAttempt(guard);
        return;
    }
    if (what & (EPOLLOUT | EPOLLERR | EPOLLHUP))
        SendRest();
    if (IsReceiving() && what & (EPOLLIN | EPOLLERR | EPOLLHUP))
        ReceiveAll(guard);
}

void Socket::Link::FinishAttempt(Guard& guard) {
    int code = 0;
    socklen_t length = sizeof code;
    ::getsockopt(m_file->Number(), SOL_SOCKET, SO_ERROR, &code, &length);
    if (code == 0) {
        // The state is set before the event runs, so that `connected` can already send.
        m_state = SocketState::Connected;
        Watch();
        m_changed.notify_all();
        Tell(guard, m_events->connected);
    } else if (m_addresses.empty()) {
        End(SocketState::Failed, code);
        TellEnd(guard);
    } else {
        DropFile();
        TryNextAddress(guard);
    }
}

void Socket::Link::ReceiveAll(Guard& guard) {
    // One buffer serves every connection: the socket thread hands on one block at a time.
    static std::array<char, 64 * 1024> buffer;
    // The rest comes with the next round, so that one busy connection does not hold up the others.
    for (int turn = 0; turn < 4 && IsReceiving(); ++turn) {
        const ssize_t received = ::recv(m_file->Number(), buffer.data(), buffer.size(), MSG_DONTWAIT);
        if (received <= 0) {
            EndAfterReceiving(received, errno);
            if (m_state != SocketState::Connected)
                TellEnd(guard);
            return;
        }
        const auto events = m_events;
        const std::string_view bytes(buffer.data(), static_cast<std::size_t>(received));
        if (!Tell(guard, [&] { events->received(bytes); }) || bytes.size() < buffer.size())
            return;
    }
}

bool Socket::Link::Tell(Guard& guard, const std::function<void()>& event) {
    const std::uint64_t attempt = m_attempt;
    if (event) {
        // The event may connect anew and so replace m_events, which holds the very function that
        // is running.
        const auto kept = m_events;
        m_isTelling = true;
        guard.unlock();
        Guarded("socket", event);
        guard.lock();
        m_isTelling = false;
        m_changed.notify_all();
    }
    return attempt == m_attempt && m_file;
}

void Socket::Link::TellEnd(Guard& guard) {
    if (m_events->ended)
        Tell(guard, [events = m_events, state = m_state] { events->ended(state); });
}

void Socket::Link::Watch() {
    // A socket can nearly always be written to, so watching EPOLLOUT with an empty queue would
    // wake the thread without end.
    WatchFor((IsReceiving() ? EPOLLIN : 0u) | (m_unsent.empty() ? 0u : EPOLLOUT));
}

void Socket::Link::WatchFor(std::uint32_t what) {
    if (what != m_watched)
        SocketThread::Get().Watch(m_file->Number(), m_attempt, shared_from_this(), m_watched, what);
    m_watched = what;
}

}

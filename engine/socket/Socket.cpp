/*
 * Passes the calls of a Socket on to its shared Link and opens the listening side. The Link is
 * separate so that the socket thread can hold it while the Socket is moved or destroyed. A
 * Listener binds in its constructor, and each Accept wraps one waiting connection in a new Socket.
 */
#include "engine/socket/Socket.h"

#include <stdexcept>

#include <poll.h>

#include "engine/socket/Link.h"

namespace engine {

Socket::Socket() : m_link(std::make_shared<Link>()) {}
Socket::Socket(Socket&&) noexcept = default;

Socket& Socket::operator=(Socket&& other) noexcept {
    // The old link moves into a local, whose destructor closes it on return and waits for an event
    // that is still running.
    const Socket old(std::move(*this));
    m_link = std::move(other.m_link);
    return *this;
}

Socket::~Socket() {
    // A socket that has been moved from has no link.
    if (m_link)
        m_link->CloseAndWait();
}

void Socket::Connect(const std::string& host, int port, SocketEvents events, SocketBuffers buffers) {
    m_link->Connect(host, port, std::move(events), buffers);
}
bool Socket::WaitConnected(milliseconds limit) const {
    return m_link->WaitConnected(limit);
}
SocketState Socket::State() const {
    return m_link->State();
}
std::string Socket::Error() const {
    return m_link->Error();
}
bool Socket::Send(std::string_view bytes) {
    return m_link->Send(bytes);
}
std::size_t Socket::Unsent() const {
    return m_link->Unsent();
}
bool Socket::WaitSent(milliseconds limit) const {
    return m_link->WaitSent(limit);
}
std::size_t Socket::Receive(char* buffer, std::size_t size, milliseconds limit) {
    return m_link->Receive(buffer, size, limit);
}
void Socket::SetReceiving(bool isOn) {
    m_link->SetReceiving(isOn);
}
void Socket::Close() {
    m_link->Close();
}

struct Listener::Door {
    Descriptor file;
};

Listener::Listener(int port)
    : m_door(new Door{Descriptor(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0))}) {
    const int file = m_door->file.Number(), yes = 1;
    ::setsockopt(file, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t length = sizeof address;
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    // getsockname writes the bound address back, which gives the real port when 0 was asked for.
    if (::bind(file, plain, length) != 0 || ::listen(file, SOMAXCONN) != 0 || ::getsockname(file, plain, &length) != 0)
        throw std::runtime_error("cannot listen on port " + std::to_string(port) + ": " +
                                 std::generic_category().message(errno));
    m_port = ntohs(address.sin_port);
}

Listener::Listener(Listener&&) noexcept = default;
Listener::~Listener() = default;

std::optional<Socket> Listener::Accept(milliseconds limit, SocketEvents events) {
    // A limit of 0 just looks, and a negative one waits without end. The result is not needed: the
    // listening descriptor does not block, so accept4 fails at once when nobody is there.
    pollfd wait = {m_door->file.Number(), POLLIN, 0};
    ::poll(&wait, 1, static_cast<int>(limit.count()));
    Descriptor file(::accept4(m_door->file.Number(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
    if (!file)
        return std::nullopt;
    Socket socket;
    socket.m_link->Accepted(std::move(file), std::move(events));
    return socket;
}

}

#include "devserver/game/DeafPort.h"

#include <netinet/in.h>
#include <sys/socket.h>

DeafPort::DeafPort() : m_listener(::socket(AF_INET, SOCK_STREAM, 0)), m_only(::socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    auto* const plain = reinterpret_cast<sockaddr*>(&address);
    socklen_t length = sizeof address;
    ::bind(m_listener.Number(), plain, length);
    ::getsockname(m_listener.Number(), plain, &length);
    m_number = ntohs(address.sin_port);
    // There is room for one that waits to be taken, and nobody ever takes it: the system leaves all others waiting.
    ::listen(m_listener.Number(), 0);
    ::connect(m_only.Number(), plain, length);
}

#pragma once

#include "engine/socket/Socket.h"

// The other side of a connection, byte by byte, for tests. Everything waits for as long as it takes, which is no time
// at all when the test is right.
class TestPeer {
public:
    int Port() const { return m_listener.Port(); }
    // Takes the next connection; the one before is closed.
    void Accept();
    void Send(std::string_view bytes) { m_socket.Send(bytes); }
    // The next bytes, as many as that.
    std::string Receive(std::size_t count);
    // The next request of the game connection: its id and its body.
    std::pair<std::int32_t, std::string> ReceiveRequest();
    // Whether the other side has closed, or does so now.
    bool IsLeft();
    void Close() { m_socket.Close(); }

    // Head and body of a response as the game's servers write it.
    static std::string Response(std::int32_t id, std::string_view body = {});

private:
    engine::Listener m_listener;
    engine::Socket m_socket;
};

// Runs frames that take no time on the game's clock until this is so. False, with a failure, when it never is.
bool StepUntil(const std::function<bool()>& isSo);

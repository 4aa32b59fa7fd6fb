#pragma once

#include <chrono>

// TCP connections. One thread serves all of them: it connects, sends what did not fit at once and, where somebody
// listens, receives. A connection needs no thread of its own, and no frame.
namespace engine {

using std::chrono::milliseconds;

enum class SocketState {
    None, // not connected yet, or closed from this side
    Connecting,
    Connected,
    Closed,   // from the other side, in an orderly way
    NotFound, // the name has no address
    Failed,   // refused, unreachable or lost; Error has the reason
};

// What happens, told as it happens. All run on the socket thread, one after the other, so they have to be brief. They
// may do anything with the socket.
struct SocketEvents {
    std::function<void()> connected;
    // The bytes are valid during the call. Without this function they wait for Receive.
    std::function<void(std::string_view bytes)> received;
    // The last event: Closed, NotFound or Failed. None comes for what is closed from this side. Without `received` it
    // tells only of failed attempts; Receive finds the later end.
    std::function<void(SocketState state)> ended;
};

// The system's buffers in bytes; 0 leaves them as they are.
struct SocketBuffers {
    int send = 0, receive = 0;
};

// One connection after the other, closed when this goes; no event runs afterwards. Any thread may call anything. Small
// messages are never held back to be joined.
class Socket {
public:
    Socket();
    Socket(Socket&&) noexcept;
    Socket& operator=(Socket&& other) noexcept;
    ~Socket();

    // Closes the present connection and returns at once. The name is looked up meanwhile, and its addresses are tried
    // one after the other.
    void Connect(const std::string& host, int port, SocketEvents events = {}, SocketBuffers buffers = {});
    // Waits for the outcome, but no longer than this. True when connected.
    bool WaitConnected(milliseconds limit) const;

    SocketState State() const;
    bool IsConnected() const { return State() == SocketState::Connected; }
    std::string Error() const;

    // Takes all of the bytes: what the system cannot send now follows by itself. False when the connection has ended.
    bool Send(std::string_view bytes);
    std::size_t Unsent() const;
    bool WaitSent(milliseconds limit) const;

    // How many bytes came; 0 when none did within the limit. State tells then whether the connection has ended, which
    // shows only after its last byte.
    std::size_t Receive(char* buffer, std::size_t size, milliseconds limit = {});

    // While this is off, what comes for `received` stays with the system, and the other side has to wait. The end waits
    // too. Each connection begins with it on.
    void SetReceiving(bool isOn);

    // Drops what is unsent. An event that has begun may still be running when this returns, but none begins.
    void Close();

private:
    friend class Listener;
    friend class SocketThread;
    class Link;

    std::shared_ptr<Link> m_link;
};

// Whether a host is given by its number, so that no name has to be looked up.
bool IsIpAddress(const std::string& host);

// Takes connections from this machine, for tests and the development server.
class Listener {
public:
    // Port 0 takes any that is free. Throws when the port is taken.
    explicit Listener(int port = 0);
    Listener(Listener&&) noexcept;
    ~Listener();

    int Port() const { return m_port; }
    // The next connection; none when nobody came within the limit.
    std::optional<Socket> Accept(milliseconds limit = {}, SocketEvents events = {});

private:
    struct Door;
    std::unique_ptr<Door> m_door;
    int m_port = 0;
};

}

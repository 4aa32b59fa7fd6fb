#pragma once

#include <atomic>
#include <mutex>

#include "engine/socket/Socket.h"

namespace Ombrin::Net {

enum class ConnectionStatus { NONE, TRY_CONNECTING, CONNECTED, CONNECT_FAILED, CLOSED };

// Why a connection was closed, by the number that the log shows.
enum class CloseTag {
    Requested = 0,
    Replaced = 1,
    // The name leads nowhere.
    NoAddress = 2,
    // What came could not be handed on, or is no frame.
    ReceiveFailed = 5,
    // The other side closed, or the link broke.
    Ended = 7,
    InvalidData = 8,
};

// The one game connection, which goes from server to server. Bytes are received on the socket thread; how a connection
// begins and ends is told on the main thread, from DoFrameUpdate.
class TcpClient {
public:
    struct Listener {
        // Once for each Connect, unless it is closed silently before.
        std::function<void(bool isConnected)> ConnectedNotify;
        // Once for each loud close and for each connection that ends by itself.
        std::function<void()> ConnectionClosedNotify;
        // On the socket thread. False when the bytes make no sense, which closes the connection.
        std::function<bool(std::string_view bytes)> OnReceiveDataNotify;
        // After each close, on the thread that closes: what is left of the connection can go.
        std::function<void()> ClearData;
    };
    explicit TcpClient(Listener listener) : m_listener(std::move(listener)) {}

    void Connect(const std::string& ip, int port);
    // Any thread. Nobody is told of a silent close.
    void Close(bool silence, CloseTag tag);
    // For good: once this returns nobody is told anything more.
    void Stop();
    // Any thread. Dropped when there is no connection.
    void SendData(std::string_view frame);
    // Any thread. While this is off the server has to wait with what it sends.
    void SetReceiving(bool isOn) { m_socket.SetReceiving(isOn); }
    void DoFrameUpdate();

    ConnectionStatus Status() const;
    // From when the connection is told until its end is.
    bool IsConnected() const;
    // Nothing more will come, and it is not told yet: somebody has to close it.
    bool IsEnded() const;
    bool IsSending() const { return m_socket.Unsent() > 0; }
    // Bytes of all connections.
    std::int64_t ReceivedCount() const { return m_receivedCount; }
    std::int64_t SentCount() const { return m_sentCount; }

private:
    void OnConnected(int attempt);
    void OnReceived(int attempt, std::string_view bytes);
    void OnEnded(int attempt, engine::SocketState state);
    // None when the bytes were taken.
    std::optional<CloseTag> HandOn(std::string_view bytes) const;
    // With the lock. False when there was no connection.
    bool End(ConnectionStatus status, CloseTag tag);

    Listener m_listener;
    std::atomic<std::int64_t> m_receivedCount = 0, m_sentCount = 0;

    // Held while received bytes are handed on, so that none arrive after a close.
    mutable std::mutex m_lockObj;
    ConnectionStatus m_status = ConnectionStatus::NONE;
    // Names the present connection: what comes late for an earlier one is dropped.
    int m_socketTag = 0;
    std::string m_host;
    bool m_isEnded = false;
    bool m_connectingResultNotified = true;
    engine::Socket m_socket;
};

}

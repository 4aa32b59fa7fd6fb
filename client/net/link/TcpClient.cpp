/*
 * Runs one socket at a time, hands what it receives to the listener on the socket thread, and
 * tells the outcome on the thread that calls DoFrameUpdate. The socket's callbacks change the
 * status under m_lockObj and carry the number of their attempt, so that those of a replaced
 * connection fall away. DoFrameUpdate later turns the status into notices, the outcome of the
 * attempt before its end. When an established connection ends by itself only a flag is raised: the
 * status stays CONNECTED until Close is called.
 */
#include "client/net/link/TcpClient.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace Ombrin::Net {

namespace {

// Milliseconds of a clock that does not jump when the system time is set: fit for comparing log
// lines, not for the time of day.
std::int64_t Tick() {
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
}

}

void TcpClient::Connect(const std::string& ip, int port) {
    Close(true, CloseTag::Replaced);
    const std::string host(engine::Trim(ip));
    if (host.empty())
        engine::LogWarning("ip is null ;{0}; {1}", port, Tick());
    else
        engine::LogInfo("Try Connect {0} ;{1}; {2}", host, port, Tick());
    int attempt;
    {
        const std::lock_guard lock(m_lockObj);
        attempt = ++m_socketTag;
        m_host = host;
        m_status = ConnectionStatus::TRY_CONNECTING;
        m_isEnded = false;
        m_connectingResultNotified = false;
    }
    // Started after the state is set and the lock released, so a callback that comes at once finds
    // TRY_CONNECTING and its own number. If attempt 1 is replaced by attempt 2, a late OnReceived
    // for 1 returns without touching anything.
    m_socket.Connect(host, port,
                     {.connected = [this, attempt] { OnConnected(attempt); },
                      .received = [this, attempt](std::string_view bytes) { OnReceived(attempt, bytes); },
                      .ended = [this, attempt](engine::SocketState state) { OnEnded(attempt, state); }},
                     {.send = 32768, .receive = 262144});
}

void TcpClient::Close(bool silence, CloseTag tag) {
    {
        const std::lock_guard lock(m_lockObj);
        if (!End(silence ? ConnectionStatus::NONE : ConnectionStatus::CLOSED, tag))
            return;
    }
    m_listener.ClearData();
}

bool TcpClient::End(ConnectionStatus status, CloseTag tag) {
    const bool wasOpen = m_status == ConnectionStatus::TRY_CONNECTING || m_status == ConnectionStatus::CONNECTED;
    // Written even when nothing was open, so DoFrameUpdate still tells of a loud Close of an idle
    // client, though Close then skips ClearData.
    m_status = status;
    if (status == ConnectionStatus::NONE)
        m_connectingResultNotified = true;
    if (wasOpen) {
        engine::LogInfo("Socket close,tag={0},{1}", tag, Tick());
        m_socket.Close();
    }
    return wasOpen;
}

void TcpClient::Stop() {
    Close(true, CloseTag::Requested);
    m_socket = engine::Socket();
}

void TcpClient::SendData(std::string_view frame) {
    if (m_socket.Send(frame))
        m_sentCount += static_cast<std::int64_t>(frame.size());
}

void TcpClient::OnConnected(int attempt) {
    const std::lock_guard lock(m_lockObj);
    // Close leaves the number as it is, so the status has to be checked as well.
    if (attempt != m_socketTag || m_status != ConnectionStatus::TRY_CONNECTING)
        return;
    engine::LogInfo("Connected success {0}", Tick());
    m_status = ConnectionStatus::CONNECTED;
}

void TcpClient::OnReceived(int attempt, std::string_view bytes) {
    {
        const std::lock_guard lock(m_lockObj);
        if (attempt != m_socketTag || m_status != ConnectionStatus::CONNECTED)
            return;
        m_receivedCount += static_cast<std::int64_t>(bytes.size());
        // The listener runs with m_lockObj held. The mutex is not recursive, so the listener must
        // not call Connect, Close or Status from here; ClearData waits until the lock is released.
        const std::optional<CloseTag> failure = HandOn(bytes);
        if (!failure)
            return;
        End(ConnectionStatus::CLOSED, *failure);
    }
    m_listener.ClearData();
}

std::optional<CloseTag> TcpClient::HandOn(std::string_view bytes) const {
    try {
        if (m_listener.OnReceiveDataNotify(bytes))
            return std::nullopt;
        engine::LogError("Invalid package length!");
        return CloseTag::InvalidData;
    } catch (...) {
        engine::LogError("{0}", engine::CurrentErrorText());
        return CloseTag::ReceiveFailed;
    }
}

void TcpClient::OnEnded(int attempt, engine::SocketState state) {
    const std::lock_guard lock(m_lockObj);
    if (attempt != m_socketTag)
        return;
    if (m_status == ConnectionStatus::CONNECTED) {
        if (state == engine::SocketState::Failed)
            engine::LogError("Socket recv Error {0},{1}", m_socket.Error(), Tick());
        m_isEnded = true;
    } else if (m_status == ConnectionStatus::TRY_CONNECTING) {
        if (state == engine::SocketState::NotFound) {
            engine::LogError("Invalid server IP:{0}", m_host);
            End(ConnectionStatus::CONNECT_FAILED, CloseTag::NoAddress);
        } else {
            engine::LogError("Connect fail:{0}, {1}", Tick(), m_socket.Error());
            m_status = ConnectionStatus::CONNECT_FAILED;
        }
    }
}

void TcpClient::DoFrameUpdate() {
    bool isConnected, isOutcome;
    {
        const std::lock_guard lock(m_lockObj);
        if (m_status == ConnectionStatus::NONE || m_status == ConnectionStatus::TRY_CONNECTING)
            return;
        isConnected = m_status == ConnectionStatus::CONNECTED;
        isOutcome = !std::exchange(m_connectingResultNotified, true);
        // A failed attempt takes two frames: first ConnectedNotify(false) with the status kept,
        // then NONE and ConnectionClosedNotify. NONE is set before that notice, so a Connect made
        // inside it is not overwritten.
        if (!isConnected && !isOutcome)
            m_status = ConnectionStatus::NONE;
    }
    // Told without the lock, since a listener that calls Connect or Close would need it.
    if (isOutcome)
        m_listener.ConnectedNotify(isConnected);
    else if (!isConnected)
        m_listener.ConnectionClosedNotify();
}

ConnectionStatus TcpClient::Status() const {
    const std::lock_guard lock(m_lockObj);
    return m_status;
}

bool TcpClient::IsConnected() const {
    const std::lock_guard lock(m_lockObj);
    return m_status == ConnectionStatus::CONNECTED && m_connectingResultNotified;
}

bool TcpClient::IsEnded() const {
    const std::lock_guard lock(m_lockObj);
    return m_isEnded && m_status == ConnectionStatus::CONNECTED;
}

}

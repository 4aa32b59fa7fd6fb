/*
 * Runs one polled socket connection. Connect only starts the attempt; Update, called repeatedly,
 * notices success, reads what has arrived, cuts it into frames for the SerializationManager and
 * notices the end. Two flags carry the state: m_isConnecting during an attempt, and socketStatus
 * once it has succeeded. Both changes are logged and raised as events.
 */
#include "client/net/pool/NetClient.h"

#include <stdexcept>

#include "client/core/base/ClientEventManager.h"
#include "engine/base/Log.h"

namespace GameBase {

using namespace Ombrin::Common::ClientEvent;
using namespace Ombrin::Net;

NetClient::NetClient(std::string host, int port, int index)
    : netClientId(index), currentHost(std::move(host)), currentPort(port) {
    // A bad host fails here, at construction, and not at the first Connect.
    if (!engine::IsIpAddress(currentHost))
        throw std::invalid_argument(currentHost + " is no address");
}

std::string NetClient::Describe() const {
    return engine::Format("netClientId>>{0}>>currentHost>>{1}>>port>>{2}>>status{3}", netClientId, currentHost,
                          currentPort, socketStatus == Ready ? "Ready" : "NotConnet");
}

void NetClient::Connect() {
    if (socketStatus == Ready || m_isConnecting)
        return;
    m_isConnecting = true;
    tcpSession.Connect(currentHost, currentPort);
}

void NetClient::Close() {
    socketStatus = NotConnet;
    m_isConnecting = false;
    tcpSession.Close();
    m_received.Clear();
}

bool NetClient::CanSend() const {
    if (!IsSocketOk())
        engine::LogError(" socket处于未连接的状态{0}", Describe());
    return IsSocketOk();
}

void NetClient::Update() {
    if (m_isConnecting && tcpSession.IsConnected()) {
        m_isConnecting = false;
        socketStatus = Ready;
        Tell(CENetClientConnect, "连接成功");
    }
    if (socketStatus == Ready)
        Receive();
    // Only an attempt or a live connection can be over. Close resets both flags, so an ended
    // connection is not reported again at the next Update.
    const bool isOver = (m_isConnecting || socketStatus == Ready) && !tcpSession.IsConnected() &&
                        tcpSession.State() != engine::SocketState::Connecting;
    if (isOver || m_received.BadLength()) {
        // Logged before Close, which resets the status that is tested and described here.
        if (socketStatus == Ready && tcpSession.State() == engine::SocketState::Failed)
            engine::LogInfo("连接error,关闭socket：{0}", Describe());
        Close();
        Tell(CENetClientClose, "连接关闭");
    }
}

void NetClient::Receive() {
    // One buffer serves all clients, so they must be updated on the same thread.
    static std::array<char, 64 * 1024> buffer;
    // Four blocks of 64 KB let a client read at most 256 KB in one call.
    for (int turn = 0; turn < BlocksAFrame; ++turn) {
        const std::size_t count = tcpSession.Receive(buffer.data(), buffer.size());
        if (count == 0)
            break;
        m_received.Append({buffer.data(), count});
        // One block may hold several frames. Each is copied into a string of its own, as it is
        // handled only later, in SerializationManager::Update.
        while (const auto frame = m_received.Next())
            SerializationManager::Instance().PushMsg(std::string(*frame));
    }
    // Only logged here; Update tests the same length afterwards and closes the connection.
    if (const auto badLength = m_received.BadLength())
        engine::LogError("total len <= 0 close->{0}", *badLength);
}

void NetClient::Tell(std::int32_t event, const char* what) {
    engine::LogInfo("{0}{1}", what, Describe());
    ClientEventManager::RaiseLater(event, {engine::Ref<engine::Mortal>(*this)});
}

}

#include "client/net/robot/RobotNetwork.h"

#include "engine/base/Log.h"

namespace Ombrin {

namespace {

constexpr engine::milliseconds ConnectPatience(5000);

}

bool RobotNetwork::ConnectServer(const std::string& hostName, int port) {
    m_socket.Connect(hostName, port);
    m_sendMsgSeq = 0;
    if (m_socket.WaitConnected(ConnectPatience))
        return true;
    engine::LogError("A robot cannot connect to {0}:{1}: {2}", hostName, port, m_socket.Error());
    return false;
}

void RobotNetwork::DisconnectServer() {
    m_socket.Close();
    m_received.Clear();
}

bool RobotNetwork::SendMessage(std::int32_t msgId, const Record& message) {
    // All robots run on the main thread.
    static std::string frame;
    frame.assign(Net::HEAD_UP_TOTAL_SIZE, '\0');
    AppendEncoded(message, frame);
    Net::RequestHead{m_version, m_sendMsgSeq, m_sendMsgSeq, msgId}.WriteTo(frame);
    ++m_sendMsgSeq;
    return SendMessage(frame);
}

bool RobotNetwork::Update(const Receiver& onMessage) {
    static std::array<char, ReceiveBuffLength> buffer;
    // The rest comes in the next frame, so that no server holds it up.
    m_received.Append({buffer.data(), m_socket.Receive(buffer.data(), buffer.size())});
    while (const auto frame = m_received.Next())
        onMessage(Net::MessageIdOf(*frame), Net::BodyOf(*frame));
    if (!m_received.BadLength() && m_socket.IsConnected())
        return true;
    engine::LogError("Recv:{0} Socket Error:{1}", m_received.BadLength().value_or(0), m_socket.Error());
    return false;
}

}

#include "client/net/bitstream/ThreadReviceConnection.h"

#include "engine/base/Log.h"

namespace XjNetwork {

using engine::SocketState;

namespace {

constexpr int FramesAStep = 10;
constexpr int SYS_SEND_BUF_SIZE = 32768;
// What the network adds to the bytes of a packet, for the totals.
constexpr int PacketOverhead = 40;

}

bool ThreadReviceConnection::BeginConnectServer(const std::string& hostname, int port) {
    if (_NetState == State_Initialized)
        return false;
    if (_NetState == State_Connected)
        DisconnectServer(0);
    engine::LogInfo("connect hostname == {0}port == {1}", hostname, port);
    _NetState = State_Initialized;
    m_socket.Connect(hostname, port, {}, {.send = SYS_SEND_BUF_SIZE});
    return true;
}

bool ThreadReviceConnection::UpdateConnection() {
    if (_NetState == State_Initialized)
        return FinishConnecting();
    if (_NetState != State_Connected)
        return true;
    for (int count = 0; count < FramesAStep && _NetState == State_Connected; ++count) {
        const std::optional<std::string_view> frame = NextFrame();
        if (!frame)
            break;
        m_receivedMessage.LoadBytes(frame->substr(MemStream::Head));
        OnNewMessage(m_receivedMessage);
    }
    return _NetState == State_Connected;
}

bool ThreadReviceConnection::FinishConnecting() {
    const SocketState state = m_socket.State();
    if (state == SocketState::Connecting)
        return true;
    if (state == SocketState::Connected) {
        _NetState = State_Connected;
        _TotalRecvLength = _TotalSendLength = 0;
        m_received.Clear();
        OnConnectedServer();
        return true;
    }
    engine::LogWarning("Connect fail : {0}", m_socket.Error());
    _NetState = NS_Null;
    OnConnectedServerFailed();
    return false;
}

std::optional<std::string_view> ThreadReviceConnection::NextFrame() {
    static std::array<char, 64 * 1024> buffer;
    while (true) {
        if (const auto frame = m_received.Next()) {
            if (frame->size() > MemStream::Head)
                return frame;
            // A frame without a payload says that the server has nothing more to say.
            Disconnected(State_DisconRecvErr1);
            return std::nullopt;
        }
        if (const auto badLength = m_received.BadLength()) {
            engine::LogWarning("RecvCallback error : a frame of {0} bytes", *badLength);
            Disconnected(State_DisconRecvErr2);
            return std::nullopt;
        }
        const std::size_t count = m_socket.Receive(buffer.data(), buffer.size());
        if (count == 0) {
            if (!m_socket.IsConnected())
                Disconnected(m_socket.State() == SocketState::Closed ? State_DisconRecvErr1 : State_DisconRecvErr2);
            return std::nullopt;
        }
        _TotalRecvLength += static_cast<std::int64_t>(count) + PacketOverhead;
        m_received.Append({buffer.data(), count});
    }
}

BitMemStream& ThreadReviceConnection::GetSendMsg() {
    _SendTmpStream.Reset();
    return _SendTmpStream;
}

bool ThreadReviceConnection::SendSockMsg(BitMemStream& msg) {
    if (_NetState == State_ClientClose)
        return true;
    if (_NetState != State_Connected)
        return false;
    const std::string_view frame = msg.FixMsg();
    s_NetSendDelegate(frame);
    if (!m_socket.Send(frame)) {
        engine::LogError("Send msg error : {0}", m_socket.Error());
        Disconnected(State_DisconSendErr1);
        return false;
    }
    _TotalSendLength += static_cast<std::int64_t>(frame.size()) + PacketOverhead;
    return true;
}

void ThreadReviceConnection::Disconnected(NetState state) {
    if (_NetState > State_Connected)
        return;
    Close(state);
    OnDisconnected(state);
}

void ThreadReviceConnection::DisconnectServer(int /*reason*/) {
    engine::LogInfo("Client disconnect server!");
    Close(State_ClientClose);
}

void ThreadReviceConnection::Close(NetState state) {
    _NetState = state;
    m_socket.Close();
    m_received.Clear();
}

}

/*
 * Runs a client connection on two threads. BeginConnectServer starts it, and the game then calls
 * UpdateConnection repeatedly, which finishes connecting, hands queued messages to OnNewMessage
 * and reports a loss. The receiving thread reads the socket, cuts the bytes into frames and fills
 * _RecvQueue; used streams come back through _TmpRecvQueue. An end seen by that thread is only
 * noted in m_informState, and the game's side closes the connection. m_lock keeps closing apart
 * from a running Receive.
 */
#include "client/net/bitstream/ThreadReviceConnection.h"

#include "engine/base/Log.h"

namespace XjNetwork {

using engine::SocketState;

namespace {

constexpr int FramesAStep = 10;
constexpr int SYS_SEND_BUF_SIZE = 32768;
// What the network adds to the bytes of a packet, for the totals.
constexpr int PacketOverhead = 40;
constexpr std::chrono::milliseconds Pause(10);

}

ThreadReviceConnection::~ThreadReviceConnection() {
    m_isEnding = true;
    if (m_receiveThread.joinable())
        m_receiveThread.join();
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
    Stream message;
    for (int count = 0; count < FramesAStep && GetOneMessage(message); ++count) {
        OnNewMessage(*message);
        ReturnRecvMsg(std::move(message));
    }
    // Looked at after the messages, so that up to ten of those already queued are handed out
    // before the end is reported.
    const NetState notice = m_informState;
    if (notice == NS_Null)
        return true;
    Disconnected(notice);
    return false;
}

bool ThreadReviceConnection::FinishConnecting() {
    const SocketState state = m_socket.State();
    if (state == SocketState::Connecting)
        return true;
    if (state != SocketState::Connected) {
        engine::LogWarning("Connect fail : {0}", m_socket.Error());
        _NetState = NS_Null;
        OnConnectedServerFailed();
        return false;
    }
    // Cleared before the state changes: after a reconnect the thread is already running and adds
    // to the totals once it sees State_Connected.
    _TotalRecvLength = _TotalSendLength = 0;
    _NetState = State_Connected;
    OnConnectedServer();
    if (!m_receiveThread.joinable())
        m_receiveThread = std::thread([this] {
            while (!m_isEnding) {
                if (!Receive())
                    std::this_thread::sleep_for(Pause);
            }
        });
    return true;
}

bool ThreadReviceConnection::Receive() {
    const std::lock_guard lock(m_lock);
    if (_NetState != State_Connected || m_informState != NS_Null)
        return false;
    // Frames left from a time without room go first, before more is read.
    QueueFrames();
    // While too much waits the server waits, until the game has taken some.
    if (m_informState != NS_Null || !HasRoom())
        return false;
    std::array<char, 64 * 1024> buffer;
    const std::size_t count = m_socket.Receive(buffer.data(), buffer.size());
    m_received.Append({buffer.data(), count});
    const SocketState state = m_socket.State();
    // A count of 0 on a socket still connected only means that nothing has come; the thread then
    // pauses.
    if (count > 0) {
        _TotalRecvLength += static_cast<std::int64_t>(count) + PacketOverhead;
    } else if (state == SocketState::Closed) {
        engine::LogInfo("Receive 0 bytes from socket!");
        NoticeDisconnected(State_DisconRecvErr1);
    } else if (state != SocketState::Connected) {
        engine::LogWarning("RecvCallback error : {0}", m_socket.Error());
        NoticeDisconnected(State_DisconRecvErr2);
    }
    return count > 0;
}

void ThreadReviceConnection::QueueFrames() {
    while (HasRoom()) {
        const std::optional<std::string_view> frame = m_received.Next();
        if (!frame)
            break;
        // A frame without a payload says that the server has nothing more to say.
        if (frame->size() == MemStream::Head) {
            NoticeDisconnected(State_DisconRecvErr1);
            return;
        }
        Stream message = GetRecvMsg();
        message->LoadBytes(frame->substr(MemStream::Head));
        // Counted before the push, because the game may take the message and subtract its length
        // at once.
        m_waitingBytes += message->LengthR();
        _RecvQueue.Push(std::move(message));
    }
    if (const auto badLength = m_received.BadLength()) {
        engine::LogWarning("RecvCallback error : a frame of {0} bytes", *badLength);
        NoticeDisconnected(State_DisconRecvErr2);
    }
}

ThreadReviceConnection::Stream ThreadReviceConnection::GetRecvMsg() {
    Stream message;
    if (!_TmpRecvQueue.Pop(message))
        message = std::make_unique<BitMemStream>(true);
    // A reused stream stands wherever its last reader stopped, and LoadBytes keeps the position.
    message->Clear();
    message->SetInOut(true);
    return message;
}

bool ThreadReviceConnection::GetOneMessage(Stream& msg) {
    if (!_RecvQueue.Pop(msg))
        return false;
    m_waitingBytes -= msg->LengthR();
    return true;
}

void ThreadReviceConnection::ReturnRecvMsg(Stream msg) {
    if (msg->BufferLengthR() <= LargestKept)
        _TmpRecvQueue.Push(std::move(msg));
}

void ThreadReviceConnection::NoticeDisconnected(NetState state) {
    // Receive holds m_lock here and CloseAndJoin takes it too, so this only leaves a note for
    // UpdateConnection.
    m_informState = state;
}

BitMemStream& ThreadReviceConnection::GetSendMsg() {
    // One stream serves all sends, so a message has to be sent before the next is asked for.
    _SendTmpStream.Reset();
    _SendTmpStream.SetInOut(false);
    return _SendTmpStream;
}

bool ThreadReviceConnection::SendSockMsg(BitMemStream& msg) {
    // After the end, or while one waits to be reported, the message is dropped and the caller
    // still gets true.
    if (_NetState > State_Connected || m_informState != NS_Null)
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
    // Closing comes first, so that OnDisconnected may begin a new connection without having it
    // closed again.
    CloseAndJoin(state);
    OnDisconnected(state);
}

void ThreadReviceConnection::DisconnectServer(int /*reason*/) {
    engine::LogInfo("Client disconnect server!");
    CloseAndJoin(State_ClientClose);
}

// The thread is not joined: it goes on, finds the state changed and idles until the next
// connection.
void ThreadReviceConnection::CloseAndJoin(NetState state) {
    const std::lock_guard lock(m_lock);
    _NetState = state;
    // An old notice would otherwise end the next connection.
    m_informState = NS_Null;
    m_socket.Close();
    m_received.Clear();
    ResetCacheQueue();
}

void ThreadReviceConnection::ResetCacheQueue() {
    // Taking the messages out one by one also brings m_waitingBytes back down.
    for (Stream message; GetOneMessage(message);)
        ReturnRecvMsg(std::move(message));
}

}

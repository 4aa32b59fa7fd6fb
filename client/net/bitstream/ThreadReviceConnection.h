#pragma once

#include "client/net/bitstream/BitMemStream.h"
#include "client/net/codec/FrameCutter.h"
#include "client/net/pipeline/ISimpleNet.h"
#include "engine/socket/Socket.h"

namespace XjNetwork {

enum NetState {
    NS_Null = 0,
    State_Initialized = 1, // connecting
    State_Connected = 2,
    State_ConnectFailed = 4,
    State_DisconRecvErr1 = 16, // the other side has closed
    State_DisconRecvErr2 = 32, // receiving failed
    State_DisconSendErr1 = 64,
    State_ClientClose = 256,
};

// A connection whose frames are a 32-bit length, which counts itself, and a payload. UpdateConnection does everything,
// once a frame of the game: what it does not take waits in the system's buffers, and holds back the server. Main thread
// only.
class ThreadReviceConnection {
public:
    virtual ~ThreadReviceConnection() = default;

    // False while another attempt is under way.
    bool BeginConnectServer(const std::string& hostname, int port);
    // Tells of a connection that is made, else hands on up to ten frames. False when it told of a failure or an end.
    bool UpdateConnection();
    // False without a connection.
    bool SendSockMsg(BitMemStream& msg);
    // Ends the connection, and tells of it once.
    void Disconnected(NetState state);
    // Without telling.
    virtual void DisconnectServer(int reason);

    bool IsConnected() const { return _NetState == State_Connected && m_socket.IsConnected(); }
    NetState State() const { return _NetState; }
    // The one stream that is sent from, empty.
    BitMemStream& GetSendMsg();
    // Bytes of this connection, as the network counts them.
    std::int64_t GetTotalRecvLength() const { return _TotalRecvLength; }
    std::int64_t GetTotalSendLength() const { return _TotalSendLength; }

    Ombrin::Net::NetSendDelegate s_NetSendDelegate;

protected:
    virtual void OnConnectedServer() {}
    virtual void OnConnectedServerFailed() {}
    virtual void OnDisconnected(NetState /*state*/) {}
    // The stream is good for the time of the call.
    virtual void OnNewMessage(BitMemStream& /*stream*/) {}

private:
    static constexpr std::size_t LargestFrame = 16 << 20;

    bool FinishConnecting();
    std::optional<std::string_view> NextFrame();
    void Close(NetState state);

    engine::Socket m_socket;
    NetState _NetState = NS_Null;
    Ombrin::Net::FrameCutter m_received{MemStream::Head, LargestFrame};
    BitMemStream m_receivedMessage{true};
    BitMemStream _SendTmpStream{false};
    std::int64_t _TotalRecvLength = 0, _TotalSendLength = 0;
};

}

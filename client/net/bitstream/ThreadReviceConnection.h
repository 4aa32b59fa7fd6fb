#pragma once

#include <mutex>
#include <thread>

#include "client/net/bitstream/BitMemStream.h"
#include "client/net/bitstream/SafeQueue.h"
#include "client/net/codec/FrameCutter.h"
#include "client/net/pipeline/ISimpleNet.h"
#include "engine/socket/Socket.h"

namespace XjNetwork {

enum NetState {
    NS_Null = 0,
    State_Initialized = 1, // connecting
    State_Connected = 2,
    State_ConnectFailed = 4,
    State_DisconTimeout = 8,
    State_DisconRecvErr1 = 16, // the other side has closed
    State_DisconRecvErr2 = 32, // receiving failed
    State_DisconSendErr1 = 64,
    State_DisconSendErr2 = 128,
    State_ClientClose = 256,
    State_Disonnected = 1024,
};

// A connection whose frames are a 32-bit length, which counts itself, and a payload. A thread of its own receives them;
// UpdateConnection hands them on, once a frame of the game. All the rest is for the main thread.
class ThreadReviceConnection {
public:
    ThreadReviceConnection() = default;
    virtual ~ThreadReviceConnection();

    // False while another attempt is under way.
    bool BeginConnectServer(const std::string& hostname, int port);
    // Tells of a connection that is made, else hands on up to ten frames. False when it told of a failure or an end.
    bool UpdateConnection();
    // False without a connection. One that is closed drops the frame without a word.
    bool SendSockMsg(BitMemStream& msg);
    // Ends the connection, and tells of it once. Frames that wait are lost.
    void Disconnected(NetState state);
    // Without telling.
    virtual void DisconnectServer(int reason);

    bool IsConnected() const { return _NetState == State_Connected && m_socket.IsConnected(); }
    NetState State() const { return _NetState; }
    // The one stream that is sent from, empty.
    BitMemStream& GetSendMsg();
    // How many frames wait to be handed on.
    int WaitingCount() const { return static_cast<int>(_RecvQueue.Count()); }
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
    static constexpr std::size_t QUEUE_SIZE = 400, RECV_QUEUE_CACHE_SIZE = 100;
    static constexpr std::size_t LargestFrame = 16 << 20;
    // Bytes of frames that may wait for the game, and the largest stream that is worth keeping.
    static constexpr std::int64_t MostWaiting = 8 << 20;
    static constexpr int LargestKept = 64 << 10;
    // Streams go round: filled by the thread, emptied here, and given back for the next frame.
    using Stream = std::unique_ptr<BitMemStream>;

    bool FinishConnecting();
    // Waits for what is being received.
    void CloseAndJoin(NetState state);
    void ResetCacheQueue();
    bool GetOneMessage(Stream& msg);
    void ReturnRecvMsg(Stream msg);

    // These run on the thread. The first is false when there is nothing to do.
    bool Receive();
    bool HasRoom() const { return _RecvQueue.HasIdle() && m_waitingBytes < MostWaiting; }
    void QueueFrames();
    Stream GetRecvMsg();
    void NoticeDisconnected(NetState state);

    engine::Socket m_socket;
    std::atomic<NetState> _NetState = NS_Null;
    BitMemStream _SendTmpStream{false};
    std::atomic<std::int64_t> _TotalRecvLength = 0, _TotalSendLength = 0;

    SafeQueue<Stream> _RecvQueue{QUEUE_SIZE};
    SafeQueue<Stream> _TmpRecvQueue{RECV_QUEUE_CACHE_SIZE};
    std::atomic<std::int64_t> m_waitingBytes = 0;

    // Held while something is received, so that nothing of a connection comes after its end.
    std::mutex m_lock;
    Ombrin::Net::FrameCutter m_received{MemStream::Head, LargestFrame};
    // How the connection ended, for the main thread to tell; else NS_Null.
    std::atomic<NetState> m_informState = NS_Null;

    std::atomic<bool> m_isEnding = false;
    std::thread m_receiveThread;
};

}

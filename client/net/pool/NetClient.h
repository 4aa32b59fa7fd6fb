#pragma once

#include "client/net/codec/FrameCutter.h"
#include "client/net/codec/FrameHeads.h"
#include "client/net/pool/SerializationManager.h"
#include "engine/life/Mortal.h"
#include "engine/socket/Socket.h"

namespace GameBase {

// One of many connections at a time, each under a number. What happens to it is told on the client's event bus, with
// the client as the argument.
class NetClient : public engine::Mortal {
public:
    enum SocketStatus { NotConnet, Ready };

    // Throws for a host that is given by name.
    NetClient(std::string host, int port, int index);

    // Nothing while it is connected or on the way.
    void Connect();
    void ReConnect() { Connect(); }
    void Close();
    bool IsSocketOk() const { return socketStatus == Ready; }
    int Getkey() const { return netClientId; }
    // A message, or a text as scripts have them.
    template <class Content>
    void SendToSocketServer(std::int32_t msgId, const Content& content) {
        if (CanSend())
            tcpSession.Send(SerializationManager::Instance().Serialization(msgId, content));
    }
    // Once a frame: notices what has happened, and takes what came.
    void Update();

    std::string Describe() const override;

private:
    static constexpr std::size_t LargestFrame = 16 << 20;
    // Of 64 KB. The rest comes in the next frame of the game, so that no server holds it up.
    static constexpr int BlocksAFrame = 4;

    // Else the log says so.
    bool CanSend() const;
    void Receive();
    void Tell(std::int32_t event, const char* what);

    int netClientId;
    std::string currentHost;
    int currentPort;
    SocketStatus socketStatus = NotConnet;
    bool m_isConnecting = false;
    engine::Socket tcpSession;
    Ombrin::Net::FrameCutter m_received{Ombrin::Net::HEAD_DOWN_TOTAL_SIZE, LargestFrame};
};

}

#pragma once

#include "client/core/base/VessorSingleton.h"
#include "client/net/pipeline/ISimpleNet.h"
#include "engine/life/Event.h"
#include "engine/life/Value.h"

namespace Ombrin {

// The client's way to the game servers: one connection, which leads to the login server first and to the scene server
// then. Main thread only.
//
//     NetManager::GetInstance().Send(PBProto::MSGID_CORE_HEARTBEAT_REQUEST, request);
//
// Whoever handles messages derives from MsgHandlerBase.
class NetManager : public VessorSingleton<NetManager> {
public:
    NetManager();

    // True for 0. Any other code is shown by the scripts, with the arguments that its text has room for.
    static bool HandleReturnCode(std::int32_t code, const engine::ValueList& arguments = {});

    // Ends the present connection in silence, with all messages that wait. The outcome is told in a later frame.
    void Connect(const std::string& host, int port, engine::Delegate<void(bool isConnected)> onConnected);
    // Called when the present connection is lost or loudly closed, after its last message.
    void RegisterDisconnectDelegate(engine::Delegate<void()> func) { m_netClient->OnDisconnected = std::move(func); }
    void DisConnect(int timeout, bool silence);
    bool IsConnected() const { return m_netClient->IsConnected(); }

    // Takes a copy. False when the message is dropped, as it is without a connection.
    bool Send(std::int32_t msgId, const Record& message) { return m_netClient->Send(msgId, message); }
    bool Send(std::int32_t msgId, std::string_view body) { return m_netClient->Send(msgId, body); }

    // An id has one native handler and one that takes the bytes, called in this order. A new one replaces the one
    // before. They outlast connections.
    template <class T>
    void Register(std::int32_t msgId, Net::MsgPBCallbackDelegate<T> callback) {
        m_netClient->Register<T>(msgId, std::move(callback));
    }
    void UnRegister(std::int32_t msgId) { m_netClient->UnRegister(msgId); }
    void RegisterBytes(std::int32_t msgId, Net::MsgBytesCallbackDelegate callback) {
        m_netClient->RegisterBytes(msgId, std::move(callback));
    }
    void UnRegisterBytes(std::int32_t msgId) { m_netClient->UnRegisterBytes(msgId); }

    // Of the next request. With `clear_msg` all messages that wait are dropped.
    void setMsgCount(std::uint16_t msgCount, bool clear_msg) { m_netClient->SetMsgCount(msgCount, clear_msg); }
    // For a recording.
    Net::NetSendDelegate& netSendDelegate() { return m_netClient->DoNetSend; }
    Net::NetReceiveDelegate& netReceiveDelegate() { return m_netClient->DoNetReceive; }

    // Bytes of all connections; messages that wait to be dispatched, and to be decoded.
    std::int64_t ReceiveCount() const { return m_netClient->ReceivedCount(); }
    std::int64_t SendCount() const { return m_netClient->SentCount(); }
    int receivePackageCount() const { return m_netClient->receivePackageCount(); }
    int receivePackageDataCount() const { return m_netClient->receivePackageDataCount(); }

    // Scripts open and close a window of two seconds in which a lost link is to be made anew. ReconnectStep would act
    // on it, once a frame; nobody calls that, as the heartbeat and the player's choice do the work.
    void SetAutoReconnectFlag(bool flag) { m_autoReconnectFlag = flag; }
    void AutoReconnect();
    void StopAutoReconnect() { m_autoReconnectTime = -1; }
    void ReconnectStep();

    engine::Event<> BeforeConnect;
    // The scene server does not answer any more. `isRecoverable` when the player has only just come back to the client.
    engine::Event<bool /*isRecoverable*/> LinkDead;

    void OnUpdate(float frameTime) override;
    void OnReConnect() override { m_netClient->ReConnect(); }
    void Clear() override { m_netClient->Dispose(); }
    void Quitting() override { DisConnect(0, true); }

private:
    std::unique_ptr<Net::ISimpleNet> m_netClient;
    bool m_autoReconnectFlag = true;
    // On the game's clock: when the open window ends, and from when on there may be another.
    double m_autoReconnectTime = -1;
    double m_autoReconnectCD = 0;
};

}

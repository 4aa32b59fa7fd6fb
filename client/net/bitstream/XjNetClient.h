#pragma once

#include "client/net/bitstream/XjNet.h"
#include "client/net/pipeline/MessageDataFactory.h"

namespace XjNetwork {

// The bit-stream connection as a network client: it can stand in the place of the one that the network manager has.
class XjNetClient : public Ombrin::Net::ISimpleNet {
public:
    XjNetClient();
    XjNet& xjNetMgr() { return m_xjNetMgr; }

    std::int64_t ReceivedCount() const override { return m_xjNetMgr.GetTotalRecvLength(); }
    std::int64_t SentCount() const override { return m_xjNetMgr.GetTotalSendLength(); }
    int receivePackageCount() const override { return m_xjNetMgr.WaitingCount(); }
    // They are decoded when they are handed on.
    int receivePackageDataCount() const override { return 0; }
    void ClearData() override {}
    bool IsConnected() const override { return m_xjNetMgr.IsConnected(); }

    void Connect(const std::string& host, int port, engine::Delegate<void(bool)> onConnected) override;
    // Never tells the disconnect callback.
    void DisConnect(int timeout, bool silence) override;
    bool Send(std::int32_t msgId, const Ombrin::Record& message) override { return m_xjNetMgr.Send(msgId, message); }
    bool Send(std::int32_t msgId, std::string_view body) override { return m_xjNetMgr.Send(msgId, std::string(body)); }

    using ISimpleNet::Register;
    void RegisterBytes(std::int32_t msgId, Ombrin::Net::MsgBytesCallbackDelegate callback) override;
    void UnRegister(std::int32_t msgId) override { m_handlers.UnRegister(msgId); }
    void UnRegisterBytes(std::int32_t msgId) override { m_handlers.UnRegisterBytes(msgId); }

    void UpdateNetwork(float /*frameTime*/) override { m_xjNetMgr.UpdateConnection(); }
    void SetMsgCount(std::uint16_t msgCount, bool /*clear*/) override { m_xjNetMgr.SetMsgCount(msgCount); }

private:
    // Hands every message to the client's handlers.
    struct Connection : XjNet {
        explicit Connection(XjNetClient& owner) : client(owner) {}
        void OnNewMessage(BitMemStream& stream) override;
        XjNetClient& client;
    };
    void Register(std::int32_t msgId, const Ombrin::Record& prototype, NativeCallback callback) override;

    Ombrin::Net::MessageDataFactory m_handlers;
    Connection m_xjNetMgr{*this};
};

}

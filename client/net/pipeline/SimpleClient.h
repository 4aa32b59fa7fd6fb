/*
 * Declares the connection that implements ISimpleNet by forwarding: handler changes go to the
 * factory, counters and connection state come from the link, and traffic goes through the process
 * helper. The parts refer to one another, so the order in which they are declared matters.
 */
#pragma once

#include "client/net/pipeline/MessageProcessHelper.h"

namespace Ombrin::Net {

// The game connection: codec, link and pipeline together.
class SimpleClient : public ISimpleNet {
public:
    SimpleClient();
    ~SimpleClient() override;

    std::int64_t ReceivedCount() const override { return m_tcpClient.ReceivedCount(); }
    std::int64_t SentCount() const override { return m_tcpClient.SentCount(); }
    int receivePackageCount() const override { return m_processHelper.receivePackageCount(); }
    int receivePackageDataCount() const override { return m_processHelper.receivePackageDataCount(); }
    bool IsConnected() const override { return m_tcpClient.IsConnected(); }

    void Connect(const std::string& host, int port, engine::Delegate<void(bool)> onConnected) override;
    void DisConnect(int timeout, bool silence) override;
    bool Send(std::int32_t msgId, const Record& message) override;
    bool Send(std::int32_t msgId, std::string_view body) override;

    using ISimpleNet::Register;
    void RegisterBytes(std::int32_t msgId, MsgBytesCallbackDelegate callback) override;
    void UnRegister(std::int32_t msgId) override { m_handlers.UnRegister(msgId); }
    void UnRegisterBytes(std::int32_t msgId) override { m_handlers.UnRegisterBytes(msgId); }

    void UpdateNetwork(float frameTime) override;
    void SetMsgCount(std::uint16_t msgCount, bool clear) override;
    void ClearData() override { m_processHelper.ClearData(); }

private:
    // The typed Register template of ISimpleNet ends here, after it has wrapped the callback and
    // picked the prototype.
    void Register(std::int32_t msgId, const Record& prototype, NativeCallback callback) override;
    template <class Content>
    bool SendFrame(std::int32_t msgId, const Content& content);

    // Replaced by each Connect, so only the latest caller hears the result.
    engine::Delegate<void(bool)> m_onConnctedNotify;
    MessageDataFactory m_handlers;
    MessageProtocal m_messageProtocal;
    TcpClient m_tcpClient;
    // Last, because it holds references to the three members above. It is therefore destroyed
    // first, and its worker is gone before they are.
    MessageProcessHelper m_processHelper;
};

}

#include "client/net/pipeline/SimpleClient.h"

namespace Ombrin::Net {

SimpleClient::SimpleClient()
    : m_TcpClient({.ConnectedNotify = [this](bool isConnected) { m_OnConnctedNotify(isConnected); },
                   .ConnectionClosedNotify = [this] { OnDisconnected(); },
                   .OnReceiveDataNotify = [this](auto bytes) { return m_processHelper.OnReceiveData(bytes); },
                   .ClearData = [this] { m_processHelper.EndConnection(); }}),
      m_processHelper(m_TcpClient, m_MessageProtocal, m_handlers) {}

SimpleClient::~SimpleClient() {
    m_processHelper.StopWorker();
    m_TcpClient.Stop();
}

void SimpleClient::Connect(const std::string& host, int port, engine::Delegate<void(bool)> onConnected) {
    m_OnConnctedNotify = std::move(onConnected);
    m_TcpClient.Connect(host, port);
}

void SimpleClient::DisConnect(int /*timeout*/, bool silence) {
    m_TcpClient.Close(silence, CloseTag::Requested);
}

template <class Content>
bool SimpleClient::SendFrame(std::int32_t msgId, const Content& content) {
    if (msgId <= 0 || !IsConnected())
        return false;
    std::optional<MessageDataBlock> frame = m_MessageProtocal.EncodeMessage(msgId, content);
    if (!frame)
        return false;
    DoNetSend(frame->Buffer);
    m_processHelper.Send(std::move(*frame));
    return true;
}

bool SimpleClient::Send(std::int32_t msgId, const Record& message) {
    return SendFrame(msgId, message);
}

bool SimpleClient::Send(std::int32_t msgId, std::string_view body) {
    return SendFrame(msgId, body);
}

void SimpleClient::RegisterBytes(std::int32_t msgId, MsgBytesCallbackDelegate callback) {
    m_handlers.RegisterBytes(msgId, std::move(callback));
}

void SimpleClient::Register(std::int32_t msgId, const Record& prototype, NativeCallback callback) {
    m_handlers.Register(msgId, prototype, std::move(callback));
}

void SimpleClient::UpdateNetwork(float /*frameTime*/) {
    // What came before the end is dispatched before the end is told.
    if (m_TcpClient.IsEnded() && m_processHelper.IsDrained())
        m_TcpClient.Close(false, CloseTag::Ended);
    m_TcpClient.DoFrameUpdate();
    m_processHelper.OnFrameUpdate(DoNetReceive);
}

void SimpleClient::SetMsgCount(std::uint16_t msgCount, bool clear) {
    m_MessageProtocal.SetMsgCount(msgCount);
    if (clear)
        ClearData();
}

}

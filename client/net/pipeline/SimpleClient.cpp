/*
 * Joins the TCP link, the protocol codec and the message pipeline into one connection. Sending
 * encodes a frame on the caller's thread and leaves it to the pipeline's worker, while received
 * bytes go from the link's callback straight into the pipeline. UpdateNetwork has to be called
 * regularly, because it dispatches what was received and closes a connection that has ended.
 */
#include "client/net/pipeline/SimpleClient.h"

namespace Ombrin::Net {

// The callbacks use m_processHelper, which is built after m_tcpClient, so they may run only once
// construction is done.
SimpleClient::SimpleClient()
    : m_tcpClient({.ConnectedNotify = [this](bool isConnected) { m_onConnctedNotify(isConnected); },
                   .ConnectionClosedNotify = [this] { OnDisconnected(); },
                   .OnReceiveDataNotify = [this](auto bytes) { return m_processHelper.OnReceiveData(bytes); },
                   .ClearData = [this] { m_processHelper.EndConnection(); }}),
      m_processHelper(m_tcpClient, m_messageProtocal, m_handlers) {}

SimpleClient::~SimpleClient() {
    // The worker sends through m_tcpClient, so it ends first. The link is stopped while
    // m_processHelper still exists, since its callbacks lead there.
    m_processHelper.StopWorker();
    m_tcpClient.Stop();
}

void SimpleClient::Connect(const std::string& host, int port, engine::Delegate<void(bool)> onConnected) {
    m_onConnctedNotify = std::move(onConnected);
    m_tcpClient.Connect(host, port);
}

void SimpleClient::DisConnect(int /*timeout*/, bool silence) {
    m_tcpClient.Close(silence, CloseTag::Requested);
}

template <class Content>
bool SimpleClient::SendFrame(std::int32_t msgId, const Content& content) {
    if (msgId <= 0 || !IsConnected())
        return false;
    std::optional<MessageDataBlock> frame = m_messageProtocal.EncodeMessage(msgId, content);
    if (!frame)
        return false;
    // The watcher comes before the queue, because the frame is moved away in the next step.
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
    if (m_tcpClient.IsEnded() && m_processHelper.IsDrained())
        m_tcpClient.Close(false, CloseTag::Ended);
    // While messages remain, the close above is put off to a later call, as OnFrameUpdate takes
    // only a limited number each time.
    m_tcpClient.DoFrameUpdate();
    m_processHelper.OnFrameUpdate(DoNetReceive);
}

void SimpleClient::SetMsgCount(std::uint16_t msgCount, bool clear) {
    // Frames that are already encoded and queued are not touched by the new count; only clearing
    // removes them.
    m_messageProtocal.SetMsgCount(msgCount);
    if (clear)
        ClearData();
}

}

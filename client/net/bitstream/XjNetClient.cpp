/*
 * Fits the bit-stream connection to the network client interface. Incoming frames bypass XjNet's
 * own callbacks: the nested Connection overrides OnNewMessage and gives id and body to m_handlers,
 * which decodes and dispatches them in the same call.
 */
#include "client/net/bitstream/XjNetClient.h"

namespace XjNetwork {

using namespace Ombrin::Net;

XjNetClient::XjNetClient() {
    m_xjNetMgr.onDisconnectedHandler = engine::Delegate<void()>([this] { OnDisconnected(); });
    m_xjNetMgr.s_NetSendDelegate = NetSendDelegate([this](std::string_view frame) { DoNetSend(frame); });
}

void XjNetClient::Connect(const std::string& host, int port, engine::Delegate<void(bool)> onConnected) {
    // Ends the earlier connection first; with State_ClientClose the disconnect callback is not
    // called for it.
    m_xjNetMgr.Disconnected(State_ClientClose);
    m_xjNetMgr.Connect(host, port, std::move(onConnected));
}

void XjNetClient::DisConnect(int timeout, bool /*silence*/) {
    // Stays cleared, so it has to be set again for a later connection.
    OnDisconnected = nullptr;
    m_xjNetMgr.DisconnectServer(timeout);
}

void XjNetClient::RegisterBytes(std::int32_t msgId, MsgBytesCallbackDelegate callback) {
    m_handlers.RegisterBytes(msgId, std::move(callback));
}

void XjNetClient::Register(std::int32_t msgId, const Ombrin::Record& prototype, NativeCallback callback) {
    m_handlers.Register(msgId, prototype, std::move(callback));
}

void XjNetClient::Connection::OnNewMessage(BitMemStream& stream) {
    const std::optional<std::int32_t> id = ReadId(stream);
    if (!id)
        return;
    client.DoNetReceive(*id);
    // The content still begins with the 4-byte id: 10 bytes leave a body of 6.
    const std::string_view body = stream.Content().substr(sizeof *id);
    client.m_handlers.DispatcherMessageData(client.m_handlers.DeserializeMessageData({*id, std::string(body)}));
}

}

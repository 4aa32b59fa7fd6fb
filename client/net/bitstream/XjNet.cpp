/*
 * Puts messages on the bit-stream connection and hands incoming ones to their handlers. Send fills
 * the base's one send stream with id, version, counter and body and gives it to SendSockMsg. On
 * the way back the base calls OnNewMessage, which looks the id up in _MsgCallbacks; typed handlers
 * registered there decode the body through Read.
 */
#include "client/net/bitstream/XjNet.h"

#include "engine/base/Log.h"

namespace XjNetwork {

namespace {

// OnDisconnected uses the search result without testing it, so each NetState it can be given needs
// a row here.
constexpr std::pair<NetState, const char*> StateNames[] = {
    {NS_Null, "NS_Null"},
    {State_Initialized, "State_Initialized"},
    {State_Connected, "State_Connected"},
    {State_ConnectFailed, "State_ConnectFailed"},
    {State_DisconTimeout, "State_DisconTimeout"},
    {State_DisconRecvErr1, "State_DisconRecvErr1"},
    {State_DisconRecvErr2, "State_DisconRecvErr2"},
    {State_DisconSendErr1, "State_DisconSendErr1"},
    {State_DisconSendErr2, "State_DisconSendErr2"},
    {State_ClientClose, "State_ClientClose"},
    {State_Disonnected, "State_Disonnected"},
};

}

void XjNet::Connect(const std::string& host, int port, engine::Delegate<void(bool)> onConnected) {
    _ConnectCallback = std::move(onConnected);
    BeginConnectServer(host, port);
}

void XjNet::TellConnected(bool isConnected) {
    engine::Guarded("connect callback", [&] { _ConnectCallback(isConnected); });
}

bool XjNet::Send(std::int32_t msgId, const Ombrin::Record& message) {
    // The observer sees only messages sent as records; a body that is already encoded goes
    // straight to the other Send.
    OnSendForDebug(msgId, message);
    return Send(msgId, Ombrin::Encode(message));
}

bool XjNet::Send(std::int32_t msgId, std::string body) {
    BitMemStream& stream = GetSendMsg();
    // Taken before the frame is sent, so a failed send uses up a number too.
    std::uint16_t count = MsgCount();
    stream.Serial(msgId);
    stream.Serial(version);
    stream.Serial(count);
    stream.SerialMemoryStream(body);
    return SendSockMsg(stream);
}

void XjNet::Register(std::int32_t msgId, MsgStreamCallbackDelegate callback) {
    if (callback)
        _MsgCallbacks[msgId].push_back(std::move(callback));
}

bool XjNet::Read(std::int32_t msgId, BitMemStream& body, Ombrin::Record& message) const {
    try {
        body.ReadPB(message);
    } catch (const std::exception& error) {
        engine::LogError("msgId = {0}, Deserialize error = {1}", msgId, error.what());
        return false;
    }
    // Reached only after the body was decoded, so a failed read is logged but not observed.
    OnReceiveForDebug(msgId, message);
    return true;
}

std::optional<std::int32_t> XjNet::ReadId(BitMemStream& stream) {
    std::int32_t msgId = 0;
    if (stream.Length() < static_cast<int>(sizeof msgId))
        return std::nullopt;
    stream.Serial(msgId);
    return msgId;
}

void XjNet::OnNewMessage(BitMemStream& stream) {
    const std::optional<std::int32_t> id = ReadId(stream);
    const int bodyAt = stream.GetPos();
    const auto found = id ? _MsgCallbacks.find(*id) : _MsgCallbacks.end();
    if (found == _MsgCallbacks.end())
        return;
    const std::int32_t msgId = *id;
    // Walks a copy, since a handler may register or unregister for this same id and change the
    // vector meanwhile.
    for (const MsgStreamCallbackDelegate& handler : std::vector(found->second)) {
        // An earlier handler may have read on, so each one starts at the body again.
        stream.SetPos(bodyAt);
        try {
            handler(msgId, stream);
        } catch (...) {
            engine::LogError("msgId = {0}, callback error = {1}", msgId, engine::CurrentErrorText());
        }
    }
}

void XjNet::OnDisconnected(NetState state) {
    const char* const name = std::ranges::find(StateNames, state, &std::pair<NetState, const char*>::first)->second;
    // The client's own close is only logged; other states reach the handler as well.
    if (state != State_ClientClose) {
        engine::LogWarning("FS Close Connection === {0}", name);
        engine::Guarded("disconnect callback", [this] { onDisconnectedHandler(); });
    }
    engine::LogInfo("state = {0}", name);
}

std::unique_ptr<ActionGeneric> XjNet::GetActionGeneric() {
    std::unique_ptr<ActionGeneric> action;
    if (!_TmpActionQueue.Pop(action))
        return std::make_unique<ActionGeneric>();
    action->Reset();
    return action;
}

}

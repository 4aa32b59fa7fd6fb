#include "client/net/bitstream/XjNet.h"

#include "engine/base/Log.h"

namespace XjNetwork {

void XjNet::Connect(const std::string& host, int port, engine::Delegate<void(bool)> onConnected) {
    _ConnectCallback = std::move(onConnected);
    BeginConnectServer(host, port);
}

bool XjNet::Send(std::int32_t msgId, std::string_view body) {
    BitMemStream& stream = GetSendMsg();
    stream.Serial(msgId);
    stream.Serial(version);
    stream.Serial(_MsgCount);
    stream.SerialMemoryStream(body);
    ++_MsgCount;
    return SendSockMsg(stream);
}

void XjNet::Register(std::int32_t msgId, MsgStreamCallbackDelegate callback) {
    if (callback)
        _MsgCallbacks[msgId].push_back(std::move(callback));
}

void XjNet::OnNewMessage(BitMemStream& stream) {
    std::int32_t msgId = 0;
    stream.Serial(msgId);
    const int bodyAt = stream.GetPos();
    const auto found = _MsgCallbacks.find(msgId);
    if (found == _MsgCallbacks.end())
        return;
    for (const MsgStreamCallbackDelegate& handler : std::vector(found->second)) {
        stream.SetPos(bodyAt);
        try {
            handler(msgId, stream);
        } catch (...) {
            engine::LogError("msgId = {0}, callback error = {1}", msgId, engine::CurrentErrorText());
        }
    }
}

void XjNet::OnDisconnected(NetState state) {
    engine::LogInfo("state = {0}", state);
    if (state != State_ClientClose)
        onDisconnectedHandler();
}

}

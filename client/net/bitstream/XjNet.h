#pragma once

#include "client/net/bitstream/ThreadReviceConnection.h"

namespace XjNetwork {

// Messages over the bit-stream connection. A request has, behind its length, the message's id, a version byte and a
// 16-bit counter; a response only the id.
class XjNet : public ThreadReviceConnection {
public:
    // Gets the stream at the start of the body.
    using MsgStreamCallbackDelegate = engine::Delegate<void(std::int32_t msgId, BitMemStream& body)>;

    std::uint8_t version = 0;
    engine::Delegate<void()> onDisconnectedHandler;

    void Connect(const std::string& host, int port, engine::Delegate<void(bool)> onConnected);
    // Throws when the body is larger than a request may be.
    bool Send(std::int32_t msgId, std::string_view body);
    bool Send(std::int32_t msgId, const Ombrin::Record& message) { return Send(msgId, Ombrin::Encode(message)); }

    // An id may have many handlers; they are called in this order, and one that fails keeps nobody else from the
    // message.
    void Register(std::int32_t msgId, MsgStreamCallbackDelegate callback);
    template <class T>
    void Register(std::int32_t msgId, Ombrin::Net::MsgPBCallbackDelegate<T> callback) {
        Register(msgId, MsgStreamCallbackDelegate([callback](std::int32_t id, BitMemStream& body) {
                     const T message = body.ReadPB<T>();
                     callback(id, &message);
                 }));
    }
    // Drops all handlers of the id.
    void UnRegister(std::int32_t msgId) { _MsgCallbacks.erase(msgId); }
    void SetMsgCount(std::uint16_t msgCount) { _MsgCount = msgCount; }

protected:
    void OnConnectedServer() override { _ConnectCallback(true); }
    void OnConnectedServerFailed() override { _ConnectCallback(false); }
    void OnDisconnected(NetState state) override;
    void OnNewMessage(BitMemStream& stream) override;

private:
    engine::Delegate<void(bool)> _ConnectCallback;
    std::unordered_map<std::int32_t, std::vector<MsgStreamCallbackDelegate>> _MsgCallbacks;
    std::uint16_t _MsgCount = 0;
};

}

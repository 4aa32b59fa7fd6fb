#pragma once

#include "client/net/bitstream/Action.h"
#include "client/net/bitstream/ThreadReviceConnection.h"

namespace XjNetwork {

// Messages over the bit-stream connection. A request has, behind its length, the message's id, a version byte and a
// 16-bit counter; a response only the id.
class XjNet : public ThreadReviceConnection {
public:
    // Gets the stream at the start of the body.
    using MsgStreamCallbackDelegate = engine::Delegate<void(std::int32_t msgId, BitMemStream& body)>;
    using MessageObserver = engine::Delegate<void(std::int32_t msgId, const Ombrin::Record& message)>;

    std::uint8_t version = 0;
    engine::Delegate<void()> onDisconnectedHandler;
    // See every message that is sent, and that a typed handler gets.
    MessageObserver OnSendForDebug, OnReceiveForDebug;

    void Connect(const std::string& host, int port, engine::Delegate<void(bool)> onConnected);
    // Throws when the body is larger than a request may be.
    bool Send(std::int32_t msgId, std::string body);
    bool Send(std::int32_t msgId, const Ombrin::Record& message);

    // An id may have many handlers; they are called in this order, and one that fails keeps nobody else from the
    // message. A typed one is not called when the body is none of its messages.
    void Register(std::int32_t msgId, MsgStreamCallbackDelegate callback);
    template <class T>
    void Register(std::int32_t msgId, Ombrin::Net::MsgPBCallbackDelegate<T> callback) {
        if (callback)
            Register(msgId, MsgStreamCallbackDelegate([this, callback](std::int32_t id, BitMemStream& body) {
                         T message;
                         if (Read(id, body, message))
                             callback(id, &message);
                     }));
    }
    // Drops all handlers of the id.
    void UnRegister(std::int32_t msgId) { _MsgCallbacks.erase(msgId); }

    // Of the next request.
    std::uint16_t MsgCount() { return _MsgCount++; }
    void SetMsgCount(std::uint16_t msgCount) { _MsgCount = msgCount; }

    // Without effect.
    void SetCheckConnection(bool /*check*/) {}
    void SetAdditionalPing(int /*ping*/) {}

    // Actions that have done their work are used again.
    std::unique_ptr<ActionGeneric> GetActionGeneric();
    void ReturnActionGeneric(std::unique_ptr<ActionGeneric> action) { _TmpActionQueue.Push(std::move(action)); }

protected:
    void OnConnectedServer() override { TellConnected(true); }
    void OnConnectedServerFailed() override { TellConnected(false); }
    void OnDisconnected(NetState state) override;
    void OnNewMessage(BitMemStream& stream) override;
    // None for a frame that is too short to have one.
    static std::optional<std::int32_t> ReadId(BitMemStream& stream);

private:
    void TellConnected(bool isConnected);
    // False, with a line in the log, when the body is no such message.
    bool Read(std::int32_t msgId, BitMemStream& body, Ombrin::Record& message) const;

    engine::Delegate<void(bool)> _ConnectCallback;
    std::unordered_map<std::int32_t, std::vector<MsgStreamCallbackDelegate>> _MsgCallbacks;
    std::uint16_t _MsgCount = 0;
    SafeQueue<std::unique_ptr<ActionGeneric>> _TmpActionQueue{5};
};

}

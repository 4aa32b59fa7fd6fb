#pragma once

#include "engine/life/Delegate.h"
#include "schema/codec/Codec.h"

namespace Ombrin::Net {

// Receives each message of one id, decoded; none when its body did not decode.
template <class T>
using MsgPBCallbackDelegate = engine::Delegate<void(std::int32_t msgId, const T* message)>;
// The same undecoded, for the scripts.
using MsgBytesCallbackDelegate = engine::Delegate<void(std::int32_t msgId, const std::string& body)>;
// Sees every frame that is sent, head and all, and the id of every message before it is handled.
using NetSendDelegate = engine::Delegate<void(std::string_view frame)>;
using NetReceiveDelegate = engine::Delegate<void(std::int32_t msgId)>;

// What stands behind the network manager: one connection at a time, and the handlers of its messages, which outlast it.
// Main thread only.
class ISimpleNet {
public:
    virtual ~ISimpleNet() = default;

    // Bytes of all connections; messages that wait to be dispatched and to be decoded.
    virtual std::int64_t ReceivedCount() const = 0;
    virtual std::int64_t SentCount() const = 0;
    virtual int receivePackageCount() const = 0;
    virtual int receivePackageDataCount() const = 0;
    virtual bool IsConnected() const = 0;

    // Hears of every connection that is lost or loudly closed.
    engine::Delegate<void()> OnDisconnected;
    NetSendDelegate DoNetSend;
    NetReceiveDelegate DoNetReceive;

    virtual void Connect(const std::string& host, int port, engine::Delegate<void(bool)> onConnected) = 0;
    virtual void DisConnect(int timeout, bool silence) = 0;
    // Takes a copy. False when the message is dropped: without a connection, without an id, or too large.
    virtual bool Send(std::int32_t msgId, const Record& message) = 0;
    virtual bool Send(std::int32_t msgId, std::string_view body) = 0;

    // One native and one raw handler an id; a new one replaces the one before.
    template <class T>
    void Register(std::int32_t msgId, MsgPBCallbackDelegate<T> callback) {
        const auto call = [msgId, callback = std::move(callback)](const Record* message) {
            callback(msgId, static_cast<const T*>(message));
        };
        Register(msgId, T::default_instance(), NativeCallback(call));
    }
    virtual void RegisterBytes(std::int32_t msgId, MsgBytesCallbackDelegate callback) = 0;
    virtual void UnRegister(std::int32_t msgId) = 0;
    virtual void UnRegisterBytes(std::int32_t msgId) = 0;

    virtual void UpdateNetwork(float frameTime) = 0;
    // Of the next request. With `clear` everything that waits is dropped too.
    virtual void SetMsgCount(std::uint16_t msgCount, bool clear) = 0;
    // What waits in either direction is dropped: before a reconnection, at the end, and whenever a connection closes.
    void ReConnect() { ClearData(); }
    void Dispose() { ClearData(); }
    virtual void ClearData() = 0;

protected:
    using NativeCallback = engine::Delegate<void(const Record* message)>;
    virtual void Register(std::int32_t msgId, const Record& prototype, NativeCallback callback) = 0;
};

}

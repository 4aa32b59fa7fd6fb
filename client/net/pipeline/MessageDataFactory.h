#pragma once

#include <mutex>

#include "client/net/codec/MessageDataPool.h"
#include "client/net/pipeline/ISimpleNet.h"

namespace Ombrin::Net {

// A message on its way to its handlers.
struct MessagePackage {
    MessageDataBlock block;
    // The class that its native handler wants; none when there was no such handler.
    const Record* prototype = nullptr;
    // None when the body does not decode.
    std::unique_ptr<Record> messageData{};
};

// Who receives the messages of each id, and as what.
class MessageDataFactory {
public:
    using NativeCallback = engine::Delegate<void(const Record* message)>;

    // Ids below 0 are ignored.
    void Register(std::int32_t msgId, const Record& prototype, NativeCallback callback);
    void RegisterBytes(std::int32_t msgId, MsgBytesCallbackDelegate callback);
    void UnRegister(std::int32_t msgId);
    void UnRegisterBytes(std::int32_t msgId) { m_luaHandlers.erase(msgId); }

    // Any thread.
    MessagePackage DeserializeMessageData(MessageDataBlock block) const;
    // The native handler first. A handler that fails is logged and keeps nobody else from the message.
    void DispatcherMessageData(const MessagePackage& package) const;

private:
    struct NativeHandler {
        const Record* prototype;
        NativeCallback callback;
    };

    // The main thread changes the native handlers, and the worker reads them.
    mutable std::mutex m_lock;
    std::unordered_map<std::int32_t, NativeHandler> m_nativeHandlers;
    std::unordered_map<std::int32_t, MsgBytesCallbackDelegate> m_luaHandlers;
};

}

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

    // Empty messages by the kind and the number of a command. A new class replaces the one before.
    template <class T>
    void RegisterCreatingDataType(std::int32_t commandType, std::int32_t commandId) {
        if (commandType >= 0 && commandId >= 0)
            _creatingMap.insert_or_assign(CommandKey(commandType, commandId), &T::default_instance());
    }
    // None for a command without a class.
    std::unique_ptr<Record> CreateMessageData(std::int32_t commandType, std::int32_t commandId) const;

private:
    static std::int64_t CommandKey(std::int32_t commandType, std::int32_t commandId) {
        return std::int64_t(commandType) * 256 + commandId;
    }

    struct NativeHandler {
        const Record* prototype;
        NativeCallback callback;
    };

    // The main thread changes the native handlers, and the worker reads them.
    mutable std::mutex m_lock;
    std::unordered_map<std::int32_t, NativeHandler> m_nativeHandlers;
    std::unordered_map<std::int32_t, MsgBytesCallbackDelegate> m_luaHandlers;
    std::unordered_map<std::int64_t, const Record*> _creatingMap;
};

}

/*
 * Keeps the handlers of each message id and turns received bodies into calls to them. A message
 * passes through in two steps: DeserializeMessageData looks up the class its native handler wants
 * and decodes the body into a package, then DispatcherMessageData gives that package to the native
 * and the raw handler. Handlers may change between the two steps, so the package remembers the
 * class it was decoded as.
 */
#include "client/net/pipeline/MessageDataFactory.h"

#include "engine/base/Log.h"

namespace Ombrin::Net {

namespace {

void LogFailure(std::int32_t msgId, std::string_view failure) {
    engine::LogError("msgId={0},callback error={1}", msgId, failure);
}

template <class Handler, class... Args>
void Call(const Handler& handler, std::int32_t msgId, const Args&... args) {
    // An exception that got out of here would end the dispatch, and the raw handler would miss a
    // message on which the native one failed.
    try {
        handler(args...);
    } catch (...) {
        LogFailure(msgId, engine::CurrentErrorText());
    }
}

}

void MessageDataFactory::Register(std::int32_t msgId, const Record& prototype, NativeCallback callback) {
    const std::lock_guard lock(m_lock);
    if (msgId >= 0)
        m_nativeHandlers.insert_or_assign(msgId, NativeHandler{&prototype, std::move(callback)});
}

void MessageDataFactory::RegisterBytes(std::int32_t msgId, MsgBytesCallbackDelegate callback) {
    if (msgId >= 0)
        m_luaHandlers.insert_or_assign(msgId, std::move(callback));
}

void MessageDataFactory::UnRegister(std::int32_t msgId) {
    const std::lock_guard lock(m_lock);
    m_nativeHandlers.erase(msgId);
}

std::unique_ptr<Record> MessageDataFactory::CreateMessageData(std::int32_t commandType, std::int32_t commandId) const {
    // Both numbers are folded into one key: type 2 with id 5 is looked up as 2 * 256 + 5 = 517.
    const auto found = _creatingMap.find(CommandKey(commandType, commandId));
    return std::unique_ptr<Record>(found == _creatingMap.end() ? nullptr : found->second->New());
}

MessagePackage MessageDataFactory::DeserializeMessageData(MessageDataBlock block) const {
    MessagePackage package{std::move(block)};
    {
        // Held for the lookup alone. The prototype pointer is copied out, so that a long decoding
        // does not keep Register and UnRegister waiting.
        const std::lock_guard lock(m_lock);
        const auto found = m_nativeHandlers.find(package.block.MessageId);
        // The package still goes on with its body, which a raw handler may want.
        if (found == m_nativeHandlers.end())
            return package;
        package.prototype = found->second.prototype;
    }
    package.messageData.reset(package.prototype->New());
    if (!Decode(package.block.Buffer, *package.messageData)) {
        LogFailure(package.block.MessageId, "the body is no " + package.prototype->GetTypeName());
        package.messageData.reset();
    }
    return package;
}

void MessageDataFactory::DispatcherMessageData(const MessagePackage& package) const {
    const auto& [msgId, body] = package.block;
    // One that was registered meanwhile waits for the next message.
    const auto native = m_nativeHandlers.find(msgId);
    // The callback casts the record to its own class without a check, so a package decoded as
    // another class, or not at all, must not reach it.
    if (native != m_nativeHandlers.end() && native->second.prototype == package.prototype)
        Call(native->second.callback, msgId, package.messageData.get());
    const auto lua = m_luaHandlers.find(msgId);
    if (lua != m_luaHandlers.end())
        Call(lua->second, msgId, msgId, body);
}

}

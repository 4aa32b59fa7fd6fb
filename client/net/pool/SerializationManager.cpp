#include "client/net/pool/SerializationManager.h"

#include "client/net/codec/MessageUtils.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/digest/Base64.h"

namespace GameBase {

using Ombrin::Net::MessageUtils;

std::string SerializationManager::Serialization(std::int32_t msgId, std::string_view body) {
    constexpr std::size_t HeadSize = 11;
    std::string frame;
    MessageUtils::Append(frame, static_cast<std::int32_t>(HeadSize + body.size()));
    MessageUtils::Append(frame, msgId);
    MessageUtils::Append(frame, version);
    MessageUtils::Append(frame, msgCount++);
    return frame.append(body);
}

std::optional<std::string> SerializationManager::SerializationOfText(std::int32_t msgId, std::string_view text) {
    const std::vector<std::string_view> parts = engine::Split(text, '>');
    const auto body = parts.size() == 2 ? engine::FromBase64(parts[1]) : std::nullopt;
    return body ? std::optional(Serialization(msgId, *body)) : std::nullopt;
}

void SerializationManager::Register(std::int32_t msgId, const Ombrin::Record& prototype, Callback callback) {
    Worker& worker = CsNetMessageRespond.try_emplace(msgId, Worker{&prototype, {}}).first->second;
    if (worker.prototype != &prototype)
        throw std::invalid_argument(engine::Format("message {0} is a {1}", msgId, worker.prototype->GetTypeName()));
    worker.callBacks.push_back(std::move(callback));
}

void SerializationManager::DispatchMsg(std::int32_t msgId, std::string_view body) {
    const auto found = CsNetMessageRespond.find(msgId);
    if (found == CsNetMessageRespond.end()) {
        engine::LogInfo(" 网络消息分发失败>{0}", msgId);
        return;
    }
    const std::unique_ptr<Ombrin::Record> message(body.empty() ? nullptr : found->second.prototype->New());
    if (message && !Ombrin::Decode(body, *message)) {
        engine::LogError("message {0} is no {1}", msgId, found->second.prototype->GetTypeName());
        return;
    }
    for (const Callback& callback : std::vector(found->second.callBacks))
        engine::Guarded("message " + std::to_string(msgId), [&] { callback(message.get()); });
}

}

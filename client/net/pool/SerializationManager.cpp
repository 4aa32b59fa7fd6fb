/*
 * Builds outgoing frames and hands incoming ones to the callbacks registered for their id. An
 * outgoing frame is a head from Interation followed by the body, which is either an encoded record
 * or bytes taken from a script's text. Incoming frames wait in a queue until Update checks,
 * decodes and dispatches them, so callbacks run on the thread that calls Update.
 */
#include "client/net/pool/SerializationManager.h"

#include "client/net/codec/FrameHeads.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/digest/Base64.h"

namespace GameBase {

using namespace Ombrin::Net;

namespace {

// The size of what Interation appends: four bytes each for length and id, and three for version
// and count together. It must change along with them.
constexpr std::size_t HeadSize = 11;

}

// The length covers the head as well: a body of 5 bytes is announced as 16. Each call uses up one
// count, so call it once for each frame.
std::string SerializationManager::Interation(std::size_t length, std::int32_t protoNumber) {
    std::string head;
    MessageUtils::Append(head, static_cast<std::int32_t>(length));
    MessageUtils::Append(head, protoNumber);
    MessageUtils::Append(head, version);
    MessageUtils::Append(head, msgCount++);
    return head;
}

std::string SerializationManager::Serialization(std::int32_t msgId, const Ombrin::Record* message) {
    // Without a message the frame is a head alone, with a length of 11.
    const std::string body = message ? Ombrin::Encode(*message) : std::string();
    return Interation(HeadSize + body.size(), msgId) + body;
}

std::string SerializationManager::Serialization(std::int32_t msgId, std::string_view text) {
    const std::vector<std::string_view> parts = engine::Split(text, '>');
    // The body is what follows the only '>': from "x>aGk=" come the two bytes "hi" and a length of
    // 13. Any other number of parts gives an empty string and uses up no count.
    const auto body = parts.size() == 2 ? engine::FromBase64(parts[1]) : std::nullopt;
    return body ? Interation(HeadSize + body->size(), msgId) + *body : std::string();
}

void SerializationManager::Register(std::int32_t msgId, const Ombrin::Record& prototype, Callback callback) {
    // An id that is known keeps its first entry, and further callbacks join it. They all share one
    // decoded record, so a different class is refused.
    Worker& worker = CsNetMessageRespond.try_emplace(msgId, Worker{&prototype, {}}).first->second;
    if (worker.prototype != &prototype)
        throw std::invalid_argument(engine::Format("message {0} is a {1}", msgId, worker.prototype->GetTypeName()));
    worker.callBacks.push_back(std::move(callback));
}

void SerializationManager::Update() {
    // An empty string means that the queue has run out.
    for (std::string frame = messgeQueue.Dequeue(); !frame.empty(); frame = messgeQueue.Dequeue())
        Deserialization(frame);
}

std::optional<DeserializationData> SerializationManager::Deserialization(std::string_view frame) {
    // The size is tested first, so that the length is read only from a frame that has a whole
    // head.
    if (frame.size() < HEAD_DOWN_TOTAL_SIZE ||
        MessageUtils::readUint32FromBuffer(frame, 0) != static_cast<std::uint32_t>(frame.size()))
        return std::nullopt;
    const DeserializationData data{MessageIdOf(frame), BodyOf(frame)};
    dispatchMsg(data.protoNumber, data.Data);
    return data;
}

void SerializationManager::dispatchMsg(std::int32_t msgId, std::string_view body) {
    const auto found = CsNetMessageRespond.find(msgId);
    if (found == CsNetMessageRespond.end()) {
        engine::LogInfo(" 网络消息分发失败>{0}", msgId);
        return;
    }
    // An empty body is not decoded; the callbacks then receive null and have to expect it.
    const std::unique_ptr<Ombrin::Record> message(body.empty() ? nullptr : found->second.prototype->New());
    if (message && !Ombrin::Decode(body, *message))
        throw std::runtime_error(engine::Format("message {0} is no {1}", msgId, message->GetTypeName()));
    OnReceiveForDebug(msgId, message.get());
    // Runs over a copy, so a callback may register another for the same id without upsetting the
    // loop. The new one starts with the next message.
    for (const Callback& callback : std::vector(found->second.callBacks))
        callback(message.get());
}

}

#pragma once

#include <atomic>

#include "client/core/base/ThreadSafeQueue.h"
#include "client/net/pipeline/ISimpleNet.h"
#include "engine/base/Service.h"

namespace GameBase {

// Of a frame that came.
struct DeserializationData {
    std::int32_t protoNumber = 0;
    std::string_view Data;
};

// Turns messages into the frames of pooled clients, and hands what they receive to the handlers. A request's head is
//
//     length of the whole frame 4 | message id 4 | version 1 | counter 2
//
// and a response's only the first two. Frames are made and taken on any thread, handlers called where Update is.
class SerializationManager {
public:
    static SerializationManager& Instance() { return engine::Service<SerializationManager>::Get(); }

    std::uint8_t version = 0;
    // Only for who asks: frames are little-endian, whatever this says.
    void SetEndianness(bool little) { littleEnd = little; }
    bool IsLittleEnd() const { return littleEnd; }
    // Sees every message before its handlers.
    engine::Delegate<void(std::int32_t msgId, const Ombrin::Record* message)> OnReceiveForDebug;

    // A frame. Without a message its body is empty.
    std::string Serialization(std::int32_t msgId, const Ombrin::Record* message);
    // The body as scripts have it: Base64, behind a name and ">". Nothing for any other text.
    std::string Serialization(std::int32_t msgId, std::string_view text);

    // Handlers are called in this order, all with the same message; none for an empty body. Those of one id agree on
    // its class, else this throws.
    template <class T>
    void Register(std::int32_t msgId, Ombrin::Net::MsgPBCallbackDelegate<T> callback) {
        Register(msgId, T::default_instance(), Callback([msgId, callback](const Ombrin::Record* message) {
                     callback(msgId, static_cast<const T*>(message));
                 }));
    }

    void PushMsg(std::string frame) { messgeQueue.Enqueue(std::move(frame)); }
    // Hands on all that came. What a handler throws, or a body that does not decode, reaches the caller; the frames
    // behind it wait for the next call.
    void Update();
    // None for a frame that is not as long as it says.
    std::optional<DeserializationData> Deserialization(std::string_view frame);

private:
    using Callback = engine::Delegate<void(const Ombrin::Record*)>;
    struct Worker {
        const Ombrin::Record* prototype;
        std::vector<Callback> callBacks;
    };
    void Register(std::int32_t msgId, const Ombrin::Record& prototype, Callback callback);
    void dispatchMsg(std::int32_t msgId, std::string_view body);
    // The head.
    std::string Interation(std::size_t length, std::int32_t protoNumber);

    bool littleEnd = true;
    // Of all clients together.
    std::atomic<std::uint16_t> msgCount = 0;
    Ombrin::ThreadSafeQueue<std::string> messgeQueue;
    std::unordered_map<std::int32_t, Worker> CsNetMessageRespond;
};

}

#pragma once

#include "client/net/pipeline/ISimpleNet.h"
#include "engine/base/Service.h"

namespace GameBase {

// Turns messages into the frames of pooled clients, and hands what they receive to the handlers. A request's head is
//
//     length of the whole frame 4 | message id 4 | version 1 | counter 2
//
// and a response's only the first two.
class SerializationManager {
public:
    static SerializationManager& Instance() { return engine::Service<SerializationManager>::Get(); }

    std::uint8_t version = 0;

    std::string Serialization(std::int32_t msgId, std::string_view body);
    std::string Serialization(std::int32_t msgId, const Ombrin::Record& message) {
        return Serialization(msgId, Ombrin::Encode(message));
    }
    // The body as scripts have it: Base64, behind a name and ">". None for any other text.
    std::optional<std::string> SerializationOfText(std::int32_t msgId, std::string_view text);

    // Handlers are called in this order, all with the same message; none for an empty body. Those of one id agree on
    // its class, else this throws.
    template <class T>
    void Register(std::int32_t msgId, Ombrin::Net::MsgPBCallbackDelegate<T> callback) {
        Register(msgId, T::default_instance(), Callback([msgId, callback](const Ombrin::Record* message) {
                     callback(msgId, static_cast<const T*>(message));
                 }));
    }
    // A body that does not decode is logged and reaches nobody.
    void DispatchMsg(std::int32_t msgId, std::string_view body);

private:
    using Callback = engine::Delegate<void(const Ombrin::Record*)>;
    struct Worker {
        const Ombrin::Record* prototype;
        std::vector<Callback> callBacks;
    };
    void Register(std::int32_t msgId, const Ombrin::Record& prototype, Callback callback);

    // Of all clients together.
    std::uint16_t msgCount = 0;
    std::unordered_map<std::int32_t, Worker> CsNetMessageRespond;
};

}

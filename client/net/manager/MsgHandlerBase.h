#pragma once

#include "client/net/manager/NetManager.h"
#include "schema/protocol/message_ids.pb.h"

namespace Ombrin::MsgHandle {

namespace detail {
template <class T>
struct Handler;
template <class C, class T>
struct Handler<void (C::*)(const T*)> {
    using Target = C;
    using Message = T;
};
}

// Handles the messages of one subject. RegisterMsgHandler lists them, once in the client's start:
//
//     void FlyMsgHandler::RegisterMsgHandler() {
//         On<&FlyMsgHandler::OnChangeState>(PBProto::MSGID_FLY_CHANGE_STATE_RESPONSE);
//     }
//     void FlyMsgHandler::OnChangeState(const PBProto::PBMsgFlyChangeStateResponse* response) { ... }
//
// The method's parameter says what the message is decoded to. It is none when the message is broken.
class MsgHandlerBase : public engine::Mortal {
public:
    virtual void RegisterMsgHandler() {}

    // False when the message is dropped, as it is without a connection.
    static bool SendToServer(std::int32_t id, const Record& message) {
        return NetManager::GetInstance().Send(id, message);
    }

protected:
    template <auto Method>
    void On(std::int32_t id) {
        On<Method>(id, static_cast<typename detail::Handler<decltype(Method)>::Target&>(*this));
    }
    template <auto Method, class Target>
    static void On(std::int32_t id, Target& target) {
        using Message = typename detail::Handler<decltype(Method)>::Message;
        const auto call = [&target](std::int32_t, const Message* message) { (target.*Method)(message); };
        NetManager::GetInstance().Register<Message>(id, engine::Bind(&target, call));
    }
};

}

#pragma once

#include <deque>

#include "client/net/manager/MsgHandlerBase.h"
#include "schema/protocol/scene.pb.h"

namespace Ombrin {

namespace Common::Config {
class CfgItemEntityConfig;
}

// What creatures drop, and who picks it up.
class PropsMsgHandler : public MsgHandle::MsgHandlerBase {
public:
    void RegisterMsgHandler() override;

    static void SendScenePickItemRequest(std::int32_t entityID);
    // How items fall and are picked up; none without a configuration.
    static const Common::Config::CfgItemEntityConfig* ItemEntityConfig();

private:
    // Nobody answers them on another connection.
    void ForgetRequests();
    void OnCreatureDrop(const PBProto::PBMsgSceneCreatureDropNotify* notice);
    void OnPickItemResponse(const PBProto::PBMsgScenePickItemResponse* response);
    void OnPickItem(const PBProto::PBMsgScenePickItemNotify* notice);
    void OnLootRightChange(const PBProto::PBMsgSceneLootRightChangeNotify* notice);

    // Requests without an answer: the server answers in their order, and names none.
    struct OpenRequests {
        std::deque<std::int32_t> entities;
    };
};

}

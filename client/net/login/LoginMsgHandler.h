#pragma once

#include "client/net/manager/MsgHandlerBase.h"
#include "schema/protocol/core.pb.h"
#include "schema/protocol/fight.pb.h"

namespace Ombrin::MsgHandle {

// Brings the messages of the login road, and those of the session, to whom they concern.
class LoginMsgHandler : public MsgHandlerBase {
public:
    void RegisterMsgHandler() override;

    static void SendLoginDataRequest(const PBProto::PBMsgLoginDataRequest& request);
    static void SendNewRoleRequest(const PBProto::PBMsgNewRoleRequest& request);
    static void SendRemoveRoleRequest(const PBProto::PBMsgRemoveRoleRequest& request);
    static void SendRecoverRoleRequest(const PBProto::PBMsgRecoverRoleRequest& request);
    static void SendAddInGameRequest(const PBProto::PBMsgAddInGameRequest& request);
    static void SendEnterGameSceneRequest(const PBProto::PBMsgEnterGameSceneRequest& request);
    static void SendLoginQueueRequest();
    // Asks for as many names of either gender as the number of this one.
    static void SendRandRoleNameRequest(std::int32_t gender);

private:
    // The answer to the login comes by itself when it is the player's turn.
    void OnLoginQueue(const PBProto::PBMsgLoginQueueResponse* /*place*/) {}
    void OnSkillList(const PBProto::PBSkillInfoList* skills);
    void OnEntered(const PBProto::PBMsgEnterGameSceneNotify* notice);
    void OnDisconnect(const PBProto::PBMsgDisconnectNotify* notice);
    void OnServerTime(const PBProto::PBMsgServerTimerNotify* notice);
    void OnKuafuChange(const PBProto::PBMsgKuafuChangeNotify* notice);
};

}

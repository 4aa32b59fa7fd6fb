#pragma once

#include "client/net/manager/MsgHandlerBase.h"
#include "schema/protocol/core.pb.h"
#include "schema/protocol/fight.pb.h"

namespace Ombrin::MsgHandle {

// Brings the messages of the login road, and those of the session, to whom they concern.
class LoginMsgHandler : public MsgHandlerBase {
public:
    void RegisterMsgHandler() override;

private:
    void OnSkillList(const PBProto::PBSkillInfoList* skills);
    void OnEntered(const PBProto::PBMsgEnterGameSceneNotify* notice);
    void OnDisconnect(const PBProto::PBMsgDisconnectNotify* notice);
    void OnServerTime(const PBProto::PBMsgServerTimerNotify* notice);
    void OnKuafuChange(const PBProto::PBMsgKuafuChangeNotify* notice);
};

}

/*
 * Declares both directions of the fight traffic: private handlers, tied to message ids by
 * RegisterMsgHandler, and static senders that need no instance.
 */
#pragma once

#include "client/net/manager/MsgHandlerBase.h"
#include "schema/protocol/fight.pb.h"

namespace Ombrin {

// The server's word on fights, and what the client asks of it.
class FightMsgHandler : public MsgHandle::MsgHandlerBase {
public:
    void RegisterMsgHandler() override;

    // The caller fills this request; the other senders build theirs themselves.
    static void SendRequestUseSkill(const PBProto::PBMsgUseSkillRequest& request);
    static void SendCancelBuffRequest(std::int32_t buff_guid);
    static void SendActiveBuffRequest(std::int32_t buffId, std::int32_t entityId);
    static void SendDeactivateBuffRequest(std::int32_t buffId, std::int32_t entityId);
    static void SendActiveXPRequest();

private:
    // These handlers ignore a null message, so a new one should test for it too.
    void OnUseSkillResponse(const PBProto::PBMsgUseSkillResponse* response);
    void OnSkillCDNotify(const PBProto::PBMsgSkillCDNotify* notice);
    void OnUnLockXP(const PBProto::PBMsgXPUnLockedNotify* notice);
    void OnDeactivateBuffResponse(const PBProto::PBMsgDeactivateBuffResponse* response);
    void OnActiveXPResponse(const PBProto::PBMsgActiveXPResponse* response);
    void OnActiveBuffResponse(const PBProto::PBMsgActivateBuffRespnose* response);
    void OnSkillFightReportNotice(const PBProto::PBFightReport* report);
};

}

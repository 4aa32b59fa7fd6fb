/*
 * Connects the fight messages of the server with the client's modules. RegisterMsgHandler ties
 * message ids to the private handlers, which pass what they receive to the player's entity, to
 * ZhanbaoManager, to Lua or to the common treatment of return codes. The static senders fill a
 * request and hand it to SendToServer; they return nothing, so an outcome reaches the client
 * through a handler.
 */
#include "client/entities/combat/FightMsgHandler.h"

#include "client/core/base/ClientEventManager.h"
#include "client/entities/combat/ZhanbaoManager.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"

namespace Ombrin {

using namespace PBProto;

// A new handler needs its line here as well, or its message id isn't tied to it.
void FightMsgHandler::RegisterMsgHandler() {
    On<&FightMsgHandler::OnUseSkillResponse>(MSGID_FIGHT_USESKILL_RESPONSE);
    On<&FightMsgHandler::OnSkillCDNotify>(MSGID_FIGHT_SKILLCD_NOTIFY);
    On<&FightMsgHandler::OnUnLockXP>(MSGID_FIGHT_XP_UNLOCK_NOTIFY);
    On<&FightMsgHandler::OnDeactivateBuffResponse>(MSGID_FIGHT_DEACTIVATE_BUFF_RESPONSE);
    On<&FightMsgHandler::OnActiveXPResponse>(MSGID_FIGHT_ACTIVATE_XP_RESPONSE);
    On<&FightMsgHandler::OnActiveBuffResponse>(MSGID_FIGHT_ACTIVATE_BUFF_RESPONSE);
    On<&FightMsgHandler::OnSkillFightReportNotice>(MSGID_FIGHT_REPORT_NOTIFY);
}

void FightMsgHandler::OnUseSkillResponse(const PBMsgUseSkillResponse* response) {
    // Code 0 counts as success and is passed over; other codes go to Lua together with the skill's
    // id.
    if (response && response->return_code() != 0)
        CallLuaMethodManager::ParseReturnCode(response->return_code(), {response->skill_id()});
}

void FightMsgHandler::OnSkillCDNotify(const PBMsgSkillCDNotify* notice) {
    const UserEntity* const user = FindUser();
    // The notice is dropped when there is no player or he has no skill module.
    if (notice && user && user->useSkillModule())
        user->useSkillModule()->SetCDInfo(notice->skill_cd_info());
}

void FightMsgHandler::OnUnLockXP(const PBMsgXPUnLockedNotify* notice) {
    using namespace Common::ClientEvent;
    UserEntity* const user = FindUser();
    if (!notice || !user)
        return;
    // Only a locked status becomes normal; another one stays, so a repeated notice can't undo it.
    // The skill bar is refreshed in both cases.
    if (user->xp_status() == EXPStatus_Locked)
        user->SetXpStatus(EXPStatus_Normal);
    ClientEventManager::Raise(CE_RefreshSkillBarViewPanel);
}

void FightMsgHandler::OnDeactivateBuffResponse(const PBMsgDeactivateBuffResponse* response) {
    if (response)
        NetManager::HandleReturnCode(response->return_code());
}

void FightMsgHandler::OnActiveXPResponse(const PBMsgActiveXPResponse* response) {
    if (response)
        NetManager::HandleReturnCode(response->return_code());
}

void FightMsgHandler::OnActiveBuffResponse(const PBMsgActivateBuffRespnose* response) {
    if (response)
        NetManager::HandleReturnCode(response->return_code());
}

void FightMsgHandler::OnSkillFightReportNotice(const PBFightReport* report) {
    if (report)
        ZhanbaoManager::GetInstance().ZhanbaoReceive(*report);
}

void FightMsgHandler::SendRequestUseSkill(const PBMsgUseSkillRequest& request) {
    SendToServer(MSGID_FIGHT_USESKILL_REQUEST, request);
}

void FightMsgHandler::SendCancelBuffRequest(std::int32_t buff_guid) {
    PBMsCancelBuffRequest request;
    request.set_buff_guid(buff_guid);
    SendToServer(MSGID_FIGHT_CANCEL_BUFF_REQUEST, request);
}

// The `buffId` travels in the field buff_guid, as it does in the request to deactivate.
void FightMsgHandler::SendActiveBuffRequest(std::int32_t buffId, std::int32_t entityId) {
    PBMsgActivateBuffRequest request;
    request.set_buff_guid(buffId);
    request.set_entity_id(entityId);
    SendToServer(MSGID_FIGHT_ACTIVATE_BUFF_REQUEST, request);
}

void FightMsgHandler::SendDeactivateBuffRequest(std::int32_t buffId, std::int32_t entityId) {
    PBMsgDeactivateBuffRequest request;
    request.set_buff_guid(buffId);
    request.set_entity_id(entityId);
    SendToServer(MSGID_FIGHT_DEACTIVATE_BUFF_REQUEST, request);
}

// The request has no fields set; its message id says everything.
void FightMsgHandler::SendActiveXPRequest() {
    SendToServer(MSGID_FIGHT_ACTIVATE_XP_REQUEST, PBMsgActiveXPRequest());
}

}

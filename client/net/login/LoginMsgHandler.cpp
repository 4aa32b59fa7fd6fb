/*
 * Connects the login's protocol messages with the code that deals with them. RegisterMsgHandler
 * ties each incoming id to a handler, mostly in LoginManager, while the Send functions pair a
 * request with its id and pass it to SendToServer. The handlers defined here serve notices that
 * need little work: they pass the content on to the managers, the scripts or the event system.
 * They get a pointer that may be null, and those that read it check it first.
 */
#include "client/net/login/LoginMsgHandler.h"

#include "client/core/base/ClientEventManager.h"
#include "client/entities/combat/SkillSlotMgr.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/login/LoginManager.h"
#include "client/net/login/RoleRandomNameManager.h"
#include "client/platform/telemetry/EventPush.h"
#include "client/ui/framework/widgets/buttons/PressWidgets.h"

namespace Ombrin::MsgHandle {

using namespace PBProto;
using Common::ClientEvent::ClientEventManager;

// Entries with a second argument call a member of that object; those without one go to this
// class's own functions. A new message needs its entry here as well as its handler.
void LoginMsgHandler::RegisterMsgHandler() {
    LoginManager& login = LoginManager::GetInstance();
    On<&LoginManager::OnLoginDataResponse>(MSGID_CORE_LOGIN_DATA_RESPONSE, login);
    On<&LoginManager::OnNewRoleResponse>(MSGID_CORE_NEW_ROLE_RESPONSE, login);
    On<&LoginManager::OnAddInGameResponse>(MSGID_CORE_ADDIN_GAME_RESPONSE, login);
    On<&LoginManager::OnEnterGameSceneResponse>(MSGID_CORE_ENTER_GAMESCENE_RESPONSE, login);
    On<&LoginManager::OnSwitchServerNotify>(MSGID_CORE_SWITCH_SERVER_NOTIFY, login);
    On<&LoginMsgHandler::OnSkillList>(MSGID_FIGHT_SKILLLIST_NOTIFY);
    On<&LoginManager::OnRemoveRoleResponse>(MSGID_CORE_REMOVE_ROLE_RESPONSE, login);
    On<&LoginManager::OnRecoverRoleResponse>(MSGID_CORE_RECOVER_ROLE_RESPONSE, login);
    On<&LoginMsgHandler::OnEntered>(MSGID_CORE_ENTERED_GAMESCENE_NOTIFY);
    On<&RoleRandomNameManager::OnRandomRoleNameResponse>(MSGID_CORE_ROLE_RANDOM_NAME_RESPONSE,
                                                         RoleRandomNameManager::GetInstance());
    On<&LoginMsgHandler::OnLoginQueue>(MSGID_CORE_LOGIN_QUEUE_RESPONSE);
    On<&LoginMsgHandler::OnDisconnect>(MSGID_CORE_DISCONNECT_NOTIFY);
    On<&LoginMsgHandler::OnServerTime>(MSGID_CORE_SERVER_TIME_NOTIFY);
    On<&LoginMsgHandler::OnKuafuChange>(MSGID_CORE_KUAFU_CHANGE_NOTIFY);
}

void LoginMsgHandler::SendLoginDataRequest(const PBMsgLoginDataRequest& request) {
    SendToServer(MSGID_CORE_LOGIN_DATA_REQUEST, request);
}
void LoginMsgHandler::SendNewRoleRequest(const PBMsgNewRoleRequest& request) {
    SendToServer(MSGID_CORE_NEW_ROLE_REQUEST, request);
    EventPush::QQPush("_10_发送创角消息");
}
void LoginMsgHandler::SendRemoveRoleRequest(const PBMsgRemoveRoleRequest& request) {
    SendToServer(MSGID_CORE_REMOVE_ROLE_REQUEST, request);
}
void LoginMsgHandler::SendRecoverRoleRequest(const PBMsgRecoverRoleRequest& request) {
    SendToServer(MSGID_CORE_RECOVER_ROLE_REQUEST, request);
}
// Still goes to the login server, since the scene server's address comes only with the answer.
void LoginMsgHandler::SendAddInGameRequest(const PBMsgAddInGameRequest& request) {
    SendToServer(MSGID_CORE_ADDIN_GAME_REQUEST, request);
}
// RequestEnterGameScene sets the message count back to 0 before it calls this, and that order has
// to stay.
void LoginMsgHandler::SendEnterGameSceneRequest(const PBMsgEnterGameSceneRequest& request) {
    SendToServer(MSGID_CORE_ENTER_GAMESCENE_REQUEST, request);
}
void LoginMsgHandler::SendLoginQueueRequest() {
    SendToServer(MSGID_CORE_LOGIN_QUEUE_REQUEST, PBMsgLoginQueueRequest());
}
void LoginMsgHandler::SendRandRoleNameRequest(std::int32_t gender) {
    PBMsgRoleRandomNameRequest request;
    request.set_male_num(gender);
    request.set_female_num(gender);
    SendToServer(MSGID_CORE_ROLE_RANDOM_NAME_REQUEST, request);
}

// Without a list the slots keep what they have, but the skill bar is refreshed all the same.
void LoginMsgHandler::OnSkillList(const PBSkillInfoList* skills) {
    if (skills)
        SkillSlotMgr::GetInstance().InitConfig(*skills);
    ClientEventManager::Raise(Common::ClientEvent::CE_RefreshSkillBarViewPanel);
    // Reads and clears the flag in one step, so one quick change causes one refresh and later
    // skill lists cause none.
    if (std::exchange(SkillDragEvent::m_ShengbingQuickChange.Get(), false))
        ClientEventManager::Raise(Common::ClientEvent::CE_RefreshSkillChangeRota);
}

// The content of the notice is not used, so a null one has the same effect. LoginManager acts
// before the scripts hear of the entry.
void LoginMsgHandler::OnEntered(const PBMsgEnterGameSceneNotify* /*notice*/) {
    LoginManager::GetInstance().OnEnterGameSceneNotify();
    ClientEventManager::RaiseInLua(Common::ClientEvent::CE_EnterGame);
}

void LoginMsgHandler::OnDisconnect(const PBMsgDisconnectNotify* notice) {
    // Only keeps the code; the connection is not closed here. The enum is based on int32, so a
    // code without a name, say 5, is kept unchanged.
    if (notice)
        LoginManager::GetInstance().m_DisConnectRetCode = static_cast<DisConnectRetCode>(notice->return_code());
}

// A null notice leaves the clocks as they are, in place of setting them to 0.
void LoginMsgHandler::OnServerTime(const PBMsgServerTimerNotify* notice) {
    if (notice)
        LoginManager::SetServerTime(notice->time_stamp());
}

// Passes on the same state as TellZone does on entry, for a change during the game. The zone goes
// through a different call here, without the main game's id.
void LoginMsgHandler::OnKuafuChange(const PBMsgKuafuChangeNotify* notice) {
    if (!notice)
        return;
    CallLuaMethodManager::KuaFuOpenState(notice->kuafu());
    CallLuaMethodManager::SetCampRoomBgServerZoneId(notice->server_zone_id());
}

}

#include "client/net/login/LoginMsgHandler.h"

#include "client/core/base/ClientEventManager.h"
#include "client/core/base/TellScripts.h"
#include "client/core/neighbours/EntityServices.h"
#include "client/net/login/LoginManager.h"
#include "client/net/login/RoleRandomNameManager.h"

namespace Ombrin::MsgHandle {

using namespace PBProto;
using Common::ClientEvent::ClientEventManager;

void LoginMsgHandler::RegisterMsgHandler() {
    LoginManager& login = LoginManager::GetInstance();
    On<&LoginManager::OnLoginDataResponse>(MSGID_CORE_LOGIN_DATA_RESPONSE, login);
    On<&LoginManager::OnNewRoleResponse>(MSGID_CORE_NEW_ROLE_RESPONSE, login);
    On<&LoginManager::OnAddInGameResponse>(MSGID_CORE_ADDIN_GAME_RESPONSE, login);
    On<&LoginManager::OnEnterGameSceneResponse>(MSGID_CORE_ENTER_GAMESCENE_RESPONSE, login);
    On<&LoginManager::OnSwitchServerNotify>(MSGID_CORE_SWITCH_SERVER_NOTIFY, login);
    On<&LoginManager::OnRemoveRoleResponse>(MSGID_CORE_REMOVE_ROLE_RESPONSE, login);
    On<&LoginManager::OnRecoverRoleResponse>(MSGID_CORE_RECOVER_ROLE_RESPONSE, login);
    On<&RoleRandomNameManager::OnRandomRoleNameResponse>(MSGID_CORE_ROLE_RANDOM_NAME_RESPONSE,
                                                         RoleRandomNameManager::GetInstance());
    On<&LoginMsgHandler::OnSkillList>(MSGID_FIGHT_SKILLLIST_NOTIFY);
    On<&LoginMsgHandler::OnEntered>(MSGID_CORE_ENTERED_GAMESCENE_NOTIFY);
    On<&LoginMsgHandler::OnDisconnect>(MSGID_CORE_DISCONNECT_NOTIFY);
    On<&LoginMsgHandler::OnServerTime>(MSGID_CORE_SERVER_TIME_NOTIFY);
    On<&LoginMsgHandler::OnKuafuChange>(MSGID_CORE_KUAFU_CHANGE_NOTIFY);
}

void LoginMsgHandler::OnSkillList(const PBSkillInfoList* skills) {
    ClientEventManager& events = ClientEventManager::GetInstance();
    if (skills)
        EntityServices::Get().InitSkillSlots(*skills);
    events.PushEvent(Common::ClientEvent::CE_RefreshSkillBarViewPanel, true, 0);
    if (std::exchange(LoginManager::GetInstance().m_ShengbingQuickChange, false))
        events.PushEvent(Common::ClientEvent::CE_RefreshSkillChangeRota, true, 0);
}

void LoginMsgHandler::OnEntered(const PBMsgEnterGameSceneNotify* /*notice*/) {
    LoginManager::GetInstance().OnEnterGameSceneNotify();
    ClientEventManager::PushEventToLua(Common::ClientEvent::CE_EnterGame, true, 0);
}

void LoginMsgHandler::OnDisconnect(const PBMsgDisconnectNotify* notice) {
    if (notice)
        LoginManager::GetInstance().m_DisConnectRetCode = static_cast<DisConnectRetCode>(notice->return_code());
}

void LoginMsgHandler::OnServerTime(const PBMsgServerTimerNotify* notice) {
    if (notice)
        LoginManager::SetServerTime(notice->time_stamp());
}

void LoginMsgHandler::OnKuafuChange(const PBMsgKuafuChangeNotify* notice) {
    if (!notice)
        return;
    TellScripts("CallMethodFromCS", "KuaFuOpenState", notice->kuafu());
    TellScripts("CallMethodFromCS", "SetCampRoomBgServerZoneId", notice->server_zone_id());
}

}

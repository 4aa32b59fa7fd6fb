#include "client/config/PlayerConfigManager.h"
#include "client/config/SettingMgr.h"
#include "client/config/StaticStringManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/OwnChannel.h"
#include "client/core/base/TimeManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/login/LoginManager.h"
#include "client/net/login/LoginMsgHandler.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/platform/telemetry/EventPush.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/startup/ServerManager.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "schema/config/static_string.pb.h"

namespace Ombrin {

using Common::PlayerConfigManager;
using Common::SettingMgr;
using engine::Clock;
using MsgHandle::LoginMsgHandler;

namespace {

constexpr int MostCreateRetries = 3;
// The name is taken, or the server does not allow it.
constexpr std::array RefusedNames{-408, -11429};

constexpr LoginFailure NoReply{"创建角色失败 --- pb=null", LoginFailure::AtLogin, NEW_ROLE_ERROR};
constexpr LoginFailure Refused{"创建角色失败 --- return_code = "};

std::string StaticString(const char* key) {
    return Common::StaticStringManager::GetStaticString(Common::Config::static_string, key);
}

}

const PBProto::PBAccRole4Login* LoginManager::GetPBAccRole4Login(int index) const {
    return index >= 0 && index < roleCount() ? &m_account.roles.acc_role(index) : nullptr;
}

std::int32_t LoginManager::GetRoleLoginLevelByIndex(int index) const {
    const PBProto::PBAccRole4Login* const role = GetPBAccRole4Login(index);
    return role ? role->role_lv() : -1;
}

void LoginManager::TakeRoles(const PBProto::PBAccRoleList4Login& roles) {
    m_account.roles = roles;
    m_deletionTimes.clear();
    for (const PBProto::PBAccRole4Login& role : roles.acc_role())
        m_deletionTimes[role.role_id()] = Clock::UnscaledTime() + role.time_before_delete();
}

void LoginManager::GetRoleInfoStr(int index, std::string& roleName, std::string& delStr, std::int32_t& occup_id,
                                  std::int32_t& gender_id) const {
    const PBProto::PBAccRole4Login* const role = GetPBAccRole4Login(index);
    if (!role)
        return;
    roleName = engine::Format(StaticString("level_template1"), role->role_name(), role->role_lv());
    occup_id = role->occup_id();
    gender_id = role->gender_id();
    if (role->time_before_delete() == 0)
        return;
    const double left = m_deletionTimes.at(role->role_id()) - Clock::UnscaledTime();
    if (left > 0)
        delStr = TimeManager::GetTimeFormat1(static_cast<std::int32_t>(left)) + StaticString("DeleteString");
}

std::int32_t LoginManager::OnSelectRole(int index) {
    const PBProto::PBAccRole4Login* const role = GetPBAccRole4Login(index);
    m_roleShow.Show(role);
    return role ? role->time_before_delete() : 0;
}

void LoginManager::OnDeleteRole(int index) {
    const PBProto::PBAccRole4Login* const role = GetPBAccRole4Login(index);
    if (!role || role->time_before_delete() > 0)
        return;
    PBProto::PBMsgRemoveRoleRequest request;
    request.set_role_id(role->role_id());
    LoginMsgHandler::SendRemoveRoleRequest(request);
}

void LoginManager::OnCancelDeleteRole(int index) {
    const PBProto::PBAccRole4Login* const role = GetPBAccRole4Login(index);
    if (!role || role->time_before_delete() <= 0)
        return;
    PBProto::PBMsgRecoverRoleRequest request;
    request.set_role_id(role->role_id());
    LoginMsgHandler::SendRecoverRoleRequest(request);
}

void LoginManager::OnRemoveRoleResponse(const PBProto::PBMsgRemoveRoleResponse* reply) {
    if (!reply || !NetManager::HandleReturnCode(reply->return_code()))
        return;
    if (reply->time_before_delete() != 0) {
        SetTimeBeforeDelete(reply->role_id(), reply->time_before_delete());
        return;
    }
    auto& roles = *m_account.roles.mutable_acc_role();
    roles.erase(std::ranges::remove(roles, reply->role_id(), &PBProto::PBAccRole4Login::role_id).begin(), roles.end());
    CallLuaMethodManager::InitSelectPlayerPanel();
}

void LoginManager::OnRecoverRoleResponse(const PBProto::PBMsgRecoverRoleResponse* reply) {
    if (reply && NetManager::HandleReturnCode(reply->return_code()))
        SetTimeBeforeDelete(reply->role_id(), 0);
}

void LoginManager::SetTimeBeforeDelete(std::int32_t roleId, std::int32_t seconds) {
    for (PBProto::PBAccRole4Login& role : *m_account.roles.mutable_acc_role()) {
        if (role.role_id() == roleId)
            role.set_time_before_delete(seconds);
    }
    m_deletionTimes[roleId] = Clock::UnscaledTime() + seconds;
    CallLuaMethodManager::InitSelectPlayerPanel();
}

int LoginManager::GetRoleNameLength(std::string_view name) {
    int length = 0;
    for (std::size_t at = 0; at < name.size();) {
        const char32_t character = engine::NextCharacter(name, at);
        length += character >= 0x80 || character == '?' ? 2 : 1;
    }
    return length;
}

void LoginManager::OnCreateRole(const std::string& roleName, std::int32_t occu, std::int32_t style) {
    if (roleName.empty())
        return;
    if (GetRoleNameLength(roleName) > SettingMgr::GetInstance().role_name_length()) {
        NetManager::HandleReturnCode(ROLE_NAME_LIMIT);
        return;
    }
    if (ServerManager::instance().firstGame)
        UILoadingPanel::Tell<&UILoadingPanel::ShowSpec>(false);
    const auto* const looks = PlayerConfigManager::GetInstance().GetCfgPlayerTemplate(occu);
    m_RoleName = roleName;
    m_RoleGender = looks ? looks->gender_id() : 0;
    m_RoleOccupID = occu;
    m_RoleStyle = style;
    m_RoleFaceID = 1;
    createRoleReTry = 0;
    RequestCreateNewRole();
    StartUpLogUtil::AddTavoLog("n40020");
}

void LoginManager::RequestCreateNewRole() {
    // Scripts can change it while an answer is waited for.
    if (m_RoleName.empty()) {
        ShowConnecting(false);
        NetManager::HandleReturnCode(NEW_ROLE_NAME_INVALID);
        return;
    }
    PBProto::PBMsgNewRoleRequest request;
    request.set_role_name(m_RoleName);
    request.set_gender_id(m_RoleGender);
    request.set_occup_id(m_RoleOccupID);
    request.set_role_face(m_RoleFaceID);
    request.set_style(m_RoleStyle);
    *request.mutable_fashion_view() = PlayerConfigManager::GetInstance().GetPBRoleFashionView();
    LoginMsgHandler::SendNewRoleRequest(request);
    Await(LoginStep::CreateRole);
    // The first game waits behind the loading panel.
    if (!ServerManager::instance().firstGame)
        ShowConnecting(true);
}

bool LoginManager::RetryCreateRole() {
    engine::LogInfo("CreateRole OnCreateRoleTimeout");
    if (createRoleReTry == MostCreateRetries)
        return false;
    ++createRoleReTry;
    RequestCreateNewRole();
    return true;
}

void LoginManager::OnNewRoleResponse(const PBProto::PBMsgNewRoleResponse* reply) {
    engine::LogInfo("OnNewRoleResponse msgId = {0}, pb = {1}", PBProto::MSGID_CORE_NEW_ROLE_RESPONSE,
                    reply ? engine::Format("return_code {0}", reply->return_code()) : "null");
    EventPush::QQPush("_11_创角消息回复");
    Arrived(LoginStep::CreateRole);
    ShowConnecting(false);
    if (!reply) {
        Fail(NoReply);
    } else if (Contains(RefusedNames, reply->return_code())) {
        Common::ClientEvent::ClientEventManager::RaiseInLuaLater(Common::ClientEvent::CE_CreateRole_Fail_Name);
    } else if (reply->return_code() != 0) {
        Fail(Refused, reply->return_code());
    } else if (reply->acc_role_list().acc_role().empty()) {
        TakeRoles({});
        NetManager::HandleReturnCode(ROLE_LIST_NULL);
    } else {
        TakeRoles(reply->acc_role_list());
        // The new one is the last.
        JoinGame(roleCount() - 1);
        if (OwnChannel().opensdkup()) {
            const PBProto::PBAccRole4Login& made = m_account.roles.acc_role(roleCount() - 1);
            ZkSDKInterface::Instance().SubmitGameData(RoleReport::CreateRole(made));
            RoleReport::LogTimes(made);
        }
    }
}

void LoginManager::OnCancelCreateRole() {
    ClientStateMgr::GetInstance().EnterState(roleCount() > 0 ? EGameStateType::SelectRole : EGameStateType::Login);
}

void LoginManager::JoinGame(int roleIndex) {
    if (const PBProto::PBAccRole4Login* const role = GetPBAccRole4Login(roleIndex))
        RequestJoinGame(role->role_id());
    else
        NetManager::HandleReturnCode(JOIN_ROLE_INVALID);
}

}

/*
 * Runs the login through the channel SDK and reports the role's progress to it. A start method
 * sets the SDK's handlers and opens its login. A successful answer stores the user, tells the
 * scripts and requests the role list, unless the user has switched accounts, which leads back to
 * the login screen. Once a role is chosen, ReportEntry, UpdateRoleLevel and ReportExit build
 * records with RoleReport and submit them, provided that ReportsRoles allows it. m_IsActiveLogin
 * links both halves: a login started by LoginSDKEntrance lets one entry be reported.
 */
#include <ctime>

#include "client/core/base/ClientEventManager.h"
#include "client/core/base/OwnChannel.h"
#include "client/core/storage/PlayerPrefsManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/login/LoginManager.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/startup/ServerManager.h"
#include "engine/render/Environment.h"

namespace Ombrin {

using engine::Bind;

namespace {

void TellLoggedOut() {
    CallLuaMethodManager::SetSDKLoginState(0);
}

// On the device's own calendar.
std::int32_t LocalSeconds(std::tm date) {
    // timegm reads the local date as if it were UTC. The result can be compared with other results
    // of this function, but not with real Unix times.
    return static_cast<std::int32_t>(::timegm(&date));
}

// At 15:30 the zeroed fields take off 55800 seconds, which gives today's 0:00, and 86400 more lead
// to the next 0:00. No clock change disturbs this, as timegm knows none.
std::int32_t NextMidnight() {
    constexpr int SecondsOfADay = 86400;
    std::tm today = engine::Clock::LocalDate();
    today.tm_hour = today.tm_min = today.tm_sec = 0;
    return LocalSeconds(today) + SecondsOfADay;
}

}

void LoginManager::LoginSDKEntrance() {
    if (UsesOwnAccounts()) {
        engine::LogInfo("LoginSDKEntrance: this channel has accounts of the game's own");
        return;
    }
    StartUpLogUtil::AddTavoLog("n40001");
    SDKStartLogin();
    m_IsActiveLogin = true;
}

void LoginManager::SDKStartLogin() {
    ZkSDKInterface& sdk = ZkSDKInterface::Instance();
    // The handlers are set before Login, so that they are in place however soon the SDK answers.
    // Lua_SDKStartLogin sets the same three, so whichever ran last decides who gets the answer.
    sdk.OnLoginSuc = Bind<&LoginManager::OnLoginSuc>(this);
    sdk.OnSwitchLogout = Bind<&LoginManager::OnSwitchLogout>(this);
    sdk.OnLogout = Bind(this, [this] {
        TellLoggedOut();
        OnLogout();
    });
    sdk.Login();
}

void LoginManager::Lua_SDKStartLogin() {
    ZkSDKInterface& sdk = ZkSDKInterface::Instance();
    // Here the scripts carry the login on: the user is stored and passed to them, but TakeSdkUser
    // isn't called and no role list is requested.
    sdk.OnLoginSuc = Bind(this, [this](const ZkLoginResult& user) {
        m_account.channelUser = user;
        CallLuaMethodManager::CallLuaMethodToLua("OnLoginSuc",
                                                 {user.isSuc, user.isSwitchAccount, user.userID, user.sdkUserID,
                                                  user.username, user.sdkUsername, user.token});
    });
    sdk.OnSwitchLogout = Bind(this, [] { CallLuaMethodManager::OnSwitchLogout(); });
    sdk.OnLogout = Bind<&TellLoggedOut>();
    sdk.Login();
}

void LoginManager::OnLoginSuc(const ZkLoginResult& user) {
    m_account.channelUser = user;
    CallLuaMethodManager::CallLuaMethodToLua(
        "OnLoginSucSDK", {user.userID, user.sdkUserID, user.username, user.sdkUsername, user.token});
    // A switch ends here. The new user is kept in channelUser only, while account name, token and
    // relogin count stay untouched.
    if (user.isSwitchAccount) {
        Return2Login(ReturnReason::Logout);
        CallLuaMethodManager::SetSDKLoginState(1);
        engine::LogInfo("Switch Count+++++++++++++++");
        return;
    }
    TakeSdkUser(user.username, user.token);
    if (!UsesOwnAccounts())
        ServerManager::instance().SendURLGetRoleList(user.userID, OwnChannel().account_from());
    Common::ClientEvent::ClientEventManager::RaiseInLua(Common::ClientEvent::CE_SDK_Login_Suc,
                                                        {user.isSuc, m_UserAccount});
}

void LoginManager::TakeSdkUser(const std::string& userName, const std::string& token) {
    m_UserAccount = userName;
    m_strPassword.clear();
    // A silent login goes on only for the same user.
    if (userName != m_lastLoginInfo.m_SdkUserName)
        m_reloginTimes = 0;
    // Must follow the comparison above, which needs the name of the previous user.
    m_lastLoginInfo.m_SdkUserName = userName;
    m_lastLoginInfo.m_SdkToken = token;
}

void LoginManager::OnSwitchLogout() {
    TellLoggedOut();
    engine::LogInfo("Switch Login+++++++++++++++");
}

void LoginManager::Lua_SDKLogout() {
    engine::Environment::Now().fog.isOn = true;
    // With the game's own accounts the logout is done directly. Otherwise the SDK is asked first,
    // and what follows depends on the OnLogout handler that was set last.
    if (UsesOwnAccounts())
        OnLogout();
    else
        ZkSDKInterface::Instance().Logout();
}

void LoginManager::ReportEntry(const PBProto::PBMsgEnterGameSceneResponse& reply) {
    constexpr const char* NextDayLogin = "next_day_login";
    // Without role_main_data the method leaves before the flag is used up, so a later complete
    // reply can still be reported.
    if (!ReportsRoles() || !m_IsActiveLogin || !reply.user_entity().has_role_main_data())
        return;
    // Used up by the first report, so entering again without a new active login reports nothing.
    m_IsActiveLogin = false;
    ZkSDKInterface::Instance().SubmitGameData(RoleReport::EnterGame(*currentRole, reply));

    // Who comes back on a later day is reported, once. Kept is the midnight from which on that counts, and then 1.
    const std::int32_t midnight = PlayerPrefsManager::ReadLocalDatabase(NextDayLogin, 0);
    // 0 means that nothing is stored yet. If the first entry is on Monday at 20:00, Tuesday's 0:00
    // is stored. An entry on Monday at 23:00 is still too early, one on Tuesday at 0:05 is
    // reported, and so would be one on Friday if it were the next.
    if (midnight == 0) {
        PlayerPrefsManager::SaveLocalDatabase(NextDayLogin, NextMidnight());
        engine::LogInfo("next_day_login  +++  {0}", NextMidnight());
    } else if (midnight > 1 && LocalSeconds(engine::Clock::LocalDate()) >= midnight) {
        // The 1 fails the test for more than 1 from now on, which keeps the report from being
        // repeated.
        PlayerPrefsManager::SaveLocalDatabase(NextDayLogin, 1);
        SDKInfoUpData({.level = currentRole->role_lv(),
                       .yuanbao = reply.num_data().yuanbao(),
                       .vip = reply.user_entity().role_main_data().vip_level(),
                       .name = NextDayLogin});
    }
}

void LoginManager::UpdateRoleLevel(std::int32_t level) {
    constexpr std::int32_t ReportedLevel = 60;
    // Kept even when nothing is reported, so this has to stay ahead of the check.
    m_CurLevel = level;
    if (!ReportsRoles())
        return;
    ZkSDKInterface::Instance().SubmitGameData(RoleReport::LevelUp(*currentRole, level));
    // Only a call with exactly 60 triggers this; a jump from 59 to 61 passes it by.
    if (level == ReportedLevel)
        SDKInfoUpData({.level = level,
                       .yuanbao = CallLuaMethodManager::GetYuanBao(),
                       .vip = CallLuaMethodManager::GetUserVipLevel(),
                       .name = "level_60"});
    RoleReport::LogTimes(*currentRole);
}

void LoginManager::ReportExit(std::int32_t level) const {
    if (ReportsRoles())
        ZkSDKInterface::Instance().SubmitGameData(RoleReport::ExitGame(*currentRole, level));
}

void LoginManager::SDKInfoUpData(const RoleReport::Occasion& occasion) {
    // Of the start, not of a role.
    constexpr std::int32_t Milestone = 10;
    // A milestone needs no role and goes to the start-up log. Everything else is dropped while no
    // role is chosen.
    if (occasion.dataType == Milestone)
        StartUpLogUtil::AddTavoLog(occasion.name);
    else if (currentRole)
        ZkSDKInterface::Instance().SubmitGameData(RoleReport::Event(*currentRole, occasion));
}

// The callers dereference currentRole after a true result, so the test for a role has to remain
// part of this.
bool LoginManager::ReportsRoles() const {
    return currentRole && OwnChannel().opensdkup();
}

}

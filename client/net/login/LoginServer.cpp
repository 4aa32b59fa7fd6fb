#include "client/core/base/ClientEventManager.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/NativeTime.h"
#include "client/core/base/OwnChannel.h"
#include "client/core/storage/Accounts.h"
#include "client/core/storage/PlayerPrefsManager.h"
#include "client/core/utilities/DeviceInfo.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/login/LoginManager.h"
#include "client/net/login/LoginMsgHandler.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/platform/telemetry/EventPush.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/ServerManager.h"
#include "client/ui/game/RovazeriManager.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "engine/base/Text.h"
#include "engine/device/Application.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;
using engine::Bind;

namespace {

constexpr std::int32_t ServerNotOpen = -11460;
constexpr std::int32_t AndroidClient = 2;
constexpr const char* ChannelWithOwnTokens = "360mb";

constexpr LoginFailure NoConnection{nullptr, LoginFailure::AtLogin, LOGIN_CONNECT_ERROR};
constexpr LoginFailure NoReply{"OnLoginFailed pb为null", LoginFailure::AtLogin, LOGIN_FAILED};
constexpr LoginFailure NoRoleList{"OnLoginFailed acc_role为null", LoginFailure::AtLogin, LOGIN_FAILED};
constexpr LoginFailure Refused{"OnLoginFailed return_code"};

std::int32_t NumberOf(const std::string& text) {
    return engine::ParseInteger32(text).value_or(0);
}

}

void LoginManager::SetLoginIP(const std::string& ip, const std::string& port) {
    m_serverIPStr = ip;
    m_serverPortVal = NumberOf(port);
}

void LoginManager::LoginEntrance(const std::string& account, const std::string& password, const std::string& ip,
                                 const std::string& port) {
    SetLoginIP(ip, port);
    if (!UsesOwnAccounts()) {
        SDKRequestLogin();
        PlayerPrefsManager::SaveLocalDatabase("USER", m_UserAccount);
        return;
    }
    const std::int32_t server = ServerManager::instance().activeServerID();
    if (const auto entry = m_accountPrefs.UpdateAccountPrefs(account, password, server, true))
        StartLogin(*entry);
    else
        engine::LogError("Update Account Info Failed");
}

void LoginManager::StartLogin(const PlayerAccountInfo& accountInfo) {
    m_UserAccount = accountInfo.m_PlayerName;
    PlayerPrefsManager::SaveLocalDatabase("USER", m_UserAccount);
    PlayerPrefsManager::SaveLocalDatabase("PWD", accountInfo.m_PlayerPassword);
    RequestLogin(m_UserAccount, accountInfo.GetPassword());
}

void LoginManager::RequestLogin(const std::string& account, const std::string& password) {
    if (!IsAccountName(account)) {
        NetManager::HandleReturnCode(account.empty() ? LOGIN_ACCOUNT_NULL : LOGIN_ACCOUNT_INVALID);
        return;
    }
    m_UserAccount = account;
    m_strPassword = password;
    engine::LogInfo("Login account-{0}", account);
    ConnectLoginServer();
}

void LoginManager::SDKRequestLogin() {
    EventPush::QQPush("_04_连接登录服务器");
    ConnectLoginServer();
}

void LoginManager::SDKLoginFinished(const std::string& userName, const std::string& token,
                                    const std::string& sdkVersion, const std::string& unixTime) {
    TakeSdkUser(userName, token);
    m_lastLoginInfo.m_SdkVersion = sdkVersion;
    m_lastLoginInfo.m_SdkTime = unixTime;
    SDKRequestLogin();
}

void LoginManager::ConnectLoginServer() {
    ShowConnecting(true);
    NetManager::GetInstance().Connect(m_serverIPStr, m_serverPortVal, Bind<&LoginManager::OnConnectLogin>(this));
    Await(LoginStep::ConnectLogin);
}

bool LoginManager::RetryLogin() {
    engine::LogInfo("relogin");
    SDKRequestLogin();
    return true;
}

void LoginManager::OnConnectLogin(bool isConnected) {
    Arrived(LoginStep::ConnectLogin);
    if (!isConnected) {
        Fail(NoConnection);
        return;
    }
    MsgHandle::LoginMsgHandler::SendLoginDataRequest(GenerateLoginInfoRequest());
    EventPush::QQPush("_05_请求登录");
    Await(LoginStep::LoginData);
}

PBProto::PBMsgLoginDataRequest LoginManager::GenerateLoginInfoRequest() const {
    const StartUp::ADIDConfig& channel = OwnChannel();
    ZkSDKInterface& sdk = ZkSDKInterface::Instance();

    PBProto::PBMsgLoginDataRequest request;
    request.set_user_name(m_UserAccount);
    request.set_other_uid(m_UserAccount);
    request.set_other_token(m_lastLoginInfo.m_SdkToken);
    if (m_account.channelUser) {
        const ZkLoginResult& user = *m_account.channelUser;
        const bool hasOwnTokens = channel.chid() == ChannelWithOwnTokens;
        request.set_user_name(user.username);
        request.set_other_uid(hasOwnTokens ? user.sdkUserID : user.userID);
        request.set_other_token(hasOwnTokens ? user.token + ";" + user.userID : user.token);
    }
    if (UsesOwnAccounts()) {
        request.set_password(PasswordDigest(request.user_name(), m_strPassword));
    } else {
        request.set_channel_id(channel.chid());
        request.set_plat_code(channel.chid());
    }
    request.set_other_login_time(NumberOf(m_lastLoginInfo.m_SdkTime));

    request.set_modle_version(DeviceInfo::GetDeviceSystemInfo());
    const std::string device = DeviceInfo::GetDeviceIdentifier();
    request.set_ldid(device);
    request.set_device_mac(device);
    request.set_device_id(device);
    request.set_client_type(AndroidClient);
    request.set_client_version(engine::Application::Version());
    request.set_res_version(ClientVersion::resVersionStr());

    request.set_gateway_id(static_cast<std::uint32_t>(ServerManager::instance().activeGatewayID()));
    request.set_advertise_id(channel.adid());
    request.set_account_from(channel.account_from());
    request.set_other_app_id(std::to_string(sdk.getAppID()));
    request.set_gid(sdk.getGID());
    request.set_pid(sdk.getPID());
    return request;
}

void LoginManager::OnLoginDataResponse(const PBProto::PBMsgLoginDataResponse* reply) {
    EventPush::QQPush("_06_登录消息回复");
    Arrived(LoginStep::LoginData);
    ShowConnecting(false);
    if (reply && reply->return_code() == ServerNotOpen) {
        OpenServerTime(ServerNotOpen, reply->svr_open_time());
        LeaveLostGame();
    } else if (!reply || reply->return_code() != 0 || !reply->has_acc_role_list()) {
        const std::int32_t code = reply ? reply->return_code() : 0;
        Fail(!reply ? NoReply : code != 0 ? Refused : NoRoleList, code);
        if (!UsesOwnAccounts())
            ClientEventManager::RaiseInLua(Common::ClientEvent::CE_SDK_Login_Suc, {false, m_UserAccount});
        if (code != 0)
            CallLuaMethodManager::LoginFail();
    } else {
        TakeAccount(*reply);
    }
}

void LoginManager::TakeAccount(const PBProto::PBMsgLoginDataResponse& reply) {
    ServerManager::instance().gameId = reply.game_id();
    CallLuaMethodManager::SetGameID(reply.game_id());
    m_account.id = reply.acc_id();
    m_account.voiceId = reply.gme_open_id();
    m_UserAccount = reply.user_name();
    TakeRoles(reply.acc_role_list());
    std::ranges::sort(*m_account.roles.mutable_acc_role(), std::greater(), &PBProto::PBAccRole4Login::last_login_sec);
    NetManager::GetInstance().StopAutoReconnect();

    if (m_reloginTimes > 0) {
        --m_reloginTimes;
        engine::LogInfo("DoRelogin {0}", NativeTime::GetInstance().tick_time());
        RequestJoinGame(m_lastLoginInfo.m_CurRoldID);
    } else if (roleCount() == 0) {
        ClientStateMgr::GetInstance().EnterState(EGameStateType::CreateRole);
        return;
    } else if (!CheckShowMiniDownload()) {
        ClientStateMgr::GetInstance().EnterState(EGameStateType::SelectRole);
    }
    CallLuaMethodManager::CallLuaMethodToLua(
        "OnLoginPlatfrom", {OwnChannel().account_from(), OwnChannel().chid(), reply.acc_id(), reply.game_id()});
}

void LoginManager::OpenServerTime(std::int32_t code, std::int32_t seconds) const {
    const std::tm opening = NativeTime::GetDateBySeconds(static_cast<std::uint32_t>(seconds));
    NetManager::HandleReturnCode(
        code, {engine::Format("{0}/{1}/{2} {3:D2}:{4:D2}:{5:D2}", opening.tm_year + 1900, opening.tm_mon + 1,
                              opening.tm_mday, opening.tm_hour, opening.tm_min, opening.tm_sec)});
}

bool LoginManager::CheckShowMiniDownload() {
    MiniClientManager& client = MiniClientManager::GetInstance();
    if (!client.isMiniClient() || RovazeriManager::GetInstance().IsRovazeri())
        return false;
    client.ClearForceDownloadInfo();
    const int limit = MiniClientResManager::GetInstance().download_all_lv();
    const bool needsAll =
        std::ranges::any_of(m_account.roles.acc_role(), [&](const auto& role) { return role.role_lv() > limit; });
    if (!needsAll || !client.CheckLocalSpaceEnough(client.needDownloadSize(), true) ||
        !client.ForceDownloadAllRes(Bind<&LoginManager::OnMiniResUpdateComplete>(this)))
        return false;
    UILoadingPanel::Tell<&UILoadingPanel::Show>(0, true);
    return true;
}

void LoginManager::OnMiniResUpdateComplete(bool /*isComplete*/, const engine::ValueList& /*details*/) {
    MiniClientManager::GetInstance().ClearForceDownloadInfo();
    UILoadingPanel::Tell<&UILoadingPanel::Close>(false);
    ClientStateMgr::GetInstance().EnterState(EGameStateType::SelectRole);
}

}

#pragma once

#include "client/core/base/Account.h"
#include "client/core/base/SingleManager.h"
#include "client/net/login/LoginRoad.h"
#include "client/net/login/PlayerAccountPrefs.h"
#include "client/net/login/RoleReport.h"
#include "client/net/login/RoleShow.h"
#include "engine/base/Setting.h"
#include "engine/life/Event.h"
#include "engine/life/Value.h"
#include "schema/protocol/core.pb.h"

namespace Ombrin {

// The last login at the channel SDK, and the role that was last asked to enter the game.
struct PreLoginInfo {
    std::int32_t m_CurRoldID = -1;
    std::string m_SdkUserName, m_SdkToken, m_SdkVersion, m_SdkTime;
};

// What the server said before it closed the connection. Other codes occur too.
enum class DisConnectRetCode : std::int32_t { Default = 0, EKickLoginAgain = -16110 };

// Takes the player from the login panel into the game and back, along the road of LoginRoad.h. The scripts' panels
// begin its stretches, LoginMsgHandler brings the answers. One source file holds one stretch.
class LoginManager : public SingletonBase<LoginManager> {
public:
    LoginManager();

    // LoginServer.cpp: a player logs in, with one of the game's own accounts or with that of the channel SDK.
    void LoginEntrance(const std::string& account, const std::string& password, const std::string& ip,
                       const std::string& port);
    void SetLoginIP(const std::string& ip, const std::string& port);
    void StartLogin(const PlayerAccountInfo& accountInfo);
    void RequestLogin(const std::string& account, const std::string& password);
    void SDKRequestLogin();
    void SDKLoginFinished(const std::string& userName, const std::string& token, const std::string& sdkVersion,
                          const std::string& unixTime);
    void OnLoginDataResponse(const PBProto::PBMsgLoginDataResponse* reply);
    const PlayerAccountPrefs& GetAccountPrefs() const { return m_accountPrefs; }
    // Tells the player when the server opens, in seconds since 1970.
    void OpenServerTime(std::int32_t code, std::int32_t seconds) const;

    // SdkLogin.cpp: the channel SDK logs the player in, tells this class or the scripts, and hears of the role.
    void LoginSDKEntrance();
    void SDKStartLogin();
    void Lua_SDKStartLogin();
    void OnLoginSuc(const ZkLoginResult& result);
    void OnSwitchLogout();
    void Lua_SDKLogout();
    void UpdateRoleLevel(std::int32_t level);
    void ReportExit(std::int32_t level) const;
    void SDKInfoUpData(const RoleReport::Occasion& occasion);

    // LoginRoles.cpp: the account's roles, by their place in the list. One that is not there gives none, -1 or 0.
    const PBProto::PBAccRoleList4Login& roleInfoList() const { return m_account.roles; }
    int roleCount() const { return m_account.roles.acc_role_size(); }
    const PBProto::PBAccRole4Login* GetPBAccRole4Login(int index) const;
    std::int32_t GetRoleLoginLevelByIndex(int index) const;
    void GetRoleInfoStr(int index, std::string& roleName, std::string& delStr, std::int32_t& occup_id,
                        std::int32_t& gender_id) const;
    // Shows its model. Gives the seconds until it is deleted, 0 for a role that stays.
    std::int32_t OnSelectRole(int index);
    void OnDeleteRole(int index);
    void OnCancelDeleteRole(int index);
    // A character that is not ASCII counts twice, and so does a question mark.
    static int GetRoleNameLength(std::string_view name);
    void OnCreateRole(const std::string& roleName, std::int32_t occu, std::int32_t style);
    void OnCancelCreateRole();
    void JoinGame(int roleIndex);
    void OnNewRoleResponse(const PBProto::PBMsgNewRoleResponse* reply);
    void OnRemoveRoleResponse(const PBProto::PBMsgRemoveRoleResponse* reply);
    void OnRecoverRoleResponse(const PBProto::PBMsgRecoverRoleResponse* reply);

    // GameEntry.cpp: the role enters the game.
    void RequestJoinGame(std::int32_t roleID);
    void OnAddInGameResponse(const PBProto::PBMsgAddInGameResponse* reply);
    void RequestEnterGameScene(std::int32_t sceneSession, std::int32_t roleID, std::int32_t accountID);
    void OnEnterGameSceneResponse(const PBProto::PBMsgEnterGameSceneResponse* reply);
    // Logs in again without a word, and enters with the same role.
    void DoReloginGame();
    void OnEnterGameSceneNotify();
    // The server lets the role in: whatever was to happen later at the login screen, or before a new connection, is
    // off.
    engine::Event<> Entering;
    static void SetServerTime(std::int32_t seconds);

    // LoginReturn.cpp: the player leaves the game, loses the server or goes to another.
    void Return2Login(ReturnReason reason);
    void OnLogout();
    void OnSceneServerDisconnected();
    void OnReConnectServer();
    void OnSwitchServerNotify(const PBProto::PBMsgSwitchServerNotify* notice);

    // Tells the platform what went wrong on the road, and at which of the two servers; nothing with a title.
    void ReportLoginException(const std::string& reason, bool isLoginIp, const std::string& message = {},
                              const std::string& title = {}) const;

    // For the scripts.
    static inline engine::Setting<std::string> m_LogoResName{"login.png"}, m_LogoBgResName{"loginbg.png"};
    std::string m_UserAccount = "UnKnownUserAccount";
    // None before a role enters the game.
    std::optional<PBProto::PBAccRole4Login> currentRole;
    DisConnectRetCode m_DisConnectRetCode = DisConnectRetCode::Default;
    // The login came through the SDK's button: entering the game is reported.
    bool m_IsActiveLogin = false;
    std::int32_t m_CurLevel = 0;
    // The role that is being made.
    std::string m_RoleName;
    std::int32_t m_RoleGender = 1, m_RoleOccupID = 0, m_RoleStyle = 0, m_RoleFaceID = 0;

private:
    struct StepRow;
    static const StepRow Steps[];

    // One step is waited for at a time.
    void Await(LoginStep step);
    void Arrived(LoginStep step);
    void StopWaiting();
    void OnTimeout(float elapsed);
    bool RetryLogin();
    bool RetryCreateRole();
    bool RetryConnectScene();
    // A return code is shown in place of the failure's message.
    void Fail(const LoginFailure& failure, std::int32_t returnCode = 0);
    // The world stays in sight during a silent login. When that fails nobody else would notice.
    void LeaveLostGame();
    void Report(const LoginFailure& failure, std::int32_t returnCode = 0) const;
    static void ShowConnecting(bool isConnecting);

    static bool UsesOwnAccounts();
    void ConnectLoginServer();
    void OnConnectLogin(bool isConnected);
    PBProto::PBMsgLoginDataRequest GenerateLoginInfoRequest() const;
    void TakeAccount(const PBProto::PBMsgLoginDataResponse& reply);
    // A small client may have to fetch the whole game first.
    bool CheckShowMiniDownload();
    void OnMiniResUpdateComplete(bool isComplete, const engine::ValueList& details);

    void TakeSdkUser(const std::string& userName, const std::string& token);
    bool ReportsRoles() const;
    void ReportEntry(const PBProto::PBMsgEnterGameSceneResponse& reply);

    void TakeRoles(const PBProto::PBAccRoleList4Login& roles);
    void SetTimeBeforeDelete(std::int32_t roleId, std::int32_t seconds);
    void RequestCreateNewRole();

    void TryConnectGameService(const std::string& ip, int port);
    void ConnectGameServer();
    void OnConnectedGameServer(bool isConnected);
    void EnterGame(const PBProto::PBMsgEnterGameSceneResponse& reply);

    void OnLoginSceneLoaded();
    void OnLinkDead(bool isRecoverable);
    // The player chooses between another attempt and the login screen.
    void PromptForLostConnection();

    const StepRow* m_awaited = nullptr;

    std::string m_serverIPStr = "127.0.0.1";
    int m_serverPortVal = 30000;
    PlayerAccountPrefs m_accountPrefs;
    std::string m_strPassword;
    PreLoginInfo m_lastLoginInfo;
    // Logins that go on with the same role in place of showing the roles.
    int m_reloginTimes = 0;
    // Such a login has followed a refused entry already.
    bool m_hasReloggedIn = false;

    Account& m_account = Account::Get();
    // When roles are deleted, on the clock that never stands still, by their id.
    std::unordered_map<std::int32_t, double> m_deletionTimes;
    RoleShow m_roleShow;
    int createRoleReTry = 0;

    // The scene server of the last entry, and the attempts to reach it that are left.
    std::optional<PBProto::PBMsgAddInGameResponse> m_gameServerInfo;
    std::string m_retryIP;
    int m_retryPort = 0, m_retryTimes = 0;
};

}

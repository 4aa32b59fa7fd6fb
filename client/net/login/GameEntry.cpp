/*
 * Brings a chosen role into the game in three steps: the login server is asked to let it join, the
 * scene server named in the answer is connected, and that server is asked for the scene. Each step
 * starts a time limit with Await, and its answer ends the limit with Arrived before anything else
 * is decided. The join answer is kept in m_gameServerInfo because its session, role and account
 * are needed once the second connection stands. A good scene answer leads to EnterGame, which
 * replaces the entities and switches the client to the game state.
 */
#include "client/characters/effects/FxManager.h"
#include "client/characters/models/WingInstanceManager.h"
#include "client/core/base/ClientDataManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/NativeTime.h"
#include "client/core/base/TimeManager.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/login/LoginManager.h"
#include "client/net/login/LoginMsgHandler.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/net/manager/MsgHeartbeatManager.h"
#include "client/platform/services/ChargeManager.h"
#include "client/platform/telemetry/EventPush.h"
#include "client/resources/preload/PreloadResManager.h"
#include "client/resources/startup/ServerManager.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/game/RovazeriManager.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;
using engine::Bind;
using MsgHandle::LoginMsgHandler;

namespace {

// Retries after the first attempt, so five attempts in all. With the 8 seconds that
// LoginManager.cpp allows each, a silent scene server is given up after about 40 seconds.
constexpr int SceneConnectionRetries = 4;

constexpr LoginFailure NoJoinReply{"OnAddInGameResponse pb为null", LoginFailure::AtLogin, JOIN_GAME_FAILED,
                                   ReturnReason::NoJoinReply};
// The message is 0 because Fail shows the return code in its place, and this failure is used only
// when that code is not 0. EnterRefused works the same way.
constexpr LoginFailure JoinRefused{"OnAddInGameResponse return_code", LoginFailure::AtLogin, 0,
                                   ReturnReason::JoinRefused};
constexpr LoginFailure NoSceneConnection{"OnConnectedGameServer result=false", LoginFailure::AtScene,
                                         CONNECT_GAME_ERROR, ReturnReason::ConnectSceneFailed};
constexpr LoginFailure NoEnterReply{"OnEnterGameSceneResponse pb=null", LoginFailure::AtScene, ENTER_GAME_FAILED,
                                    ReturnReason::EnterRefused};
constexpr LoginFailure EnterRefused{"EnterGame失败 return_code=", LoginFailure::AtScene, 0, ReturnReason::EnterRefused};
// Without a report text, so Report sends nothing for it; the player still gets the message and
// goes back to the login.
constexpr LoginFailure NoPlayerEntity{nullptr, LoginFailure::AtScene, ENTER_GAME_NO_USER, ReturnReason::NoPlayerEntity};

std::int64_t Tick() {
    return NativeTime::GetInstance().tick_time();
}

void RememberRole(const std::string& account, const PBProto::PBAccRole4Login& role) {
    StartUp::UserSrvRoleInfo played;
    played.set_m_rolename(role.role_name());
    played.set_m_rolelevel(role.role_lv());
    played.set_m_roleoccu(role.occup_id());
    played.set_m_rolegender(role.gender_id());
    ServerManager::instance().RememberRole(account, played);
}

// Runs before EnterGame looks for the player's entity, so the scripts learn the zone even when the
// entry then fails.
void TellZone(const PBProto::PBMsgEnterGameSceneResponse& reply) {
    CallLuaMethodManager::KuaFuOpenState(reply.kuafu());
    CallLuaMethodManager::SetWorldLevel(reply.world_level());
    CallLuaMethodManager::SetCurGateWayId(reply.gateway_id(), reply.main_game_id());
    CallLuaMethodManager::SetCampRoom(reply.server_zone_id(), reply.main_game_id());
}

// The player's entity, with the automatic action of the one that it replaces, and all those around it.
void BuildWorld(const PBProto::PBMsgEnterGameSceneResponse& reply) {
    using enum UserEntity::AutoState;
    EntityManager& entities = EntityManager::GetInstance();
    // Read before RemoveAllEntity takes the old player away. On a first entry there is none, and
    // the new one starts with None.
    const UserEntity::AutoState before = FindUser() ? FindUser()->autoState() : None;
    entities.RemoveAllEntity();
    // A copy, because the reply is const and the type has to be changed. The entity manager and
    // the scripts both get the changed copy.
    PBProto::PBEntityData user = reply.user_entity();
    user.set_entity_type(0);
    entities.AddEntity(user.entity_id(), EEntityType::User, user);
    if (user.has_role_main_data())
        RovazeriManager::GetInstance().SetIsRovazeri(user.role_main_data().gateway_id());
    CallLuaMethodManager::CreateUserEntity(Encode(user));
    if (UserEntity* const player = FindUser()) {
        player->SetAutoState(before);
        // The second while he has his hand on the controls.
        if (before == AutoFight || before == ManualFromFight)
            player->StartAutoFight();
    }
    GameSceneManager::s_firstEnter = true;
    for (const PBProto::PBEntityData& entity : reply.entity_list())
        entities.AddEntity(entity.entity_id(), static_cast<EEntityType>(entity.entity_type()), entity);
}

}

// Sets three clocks together, so that C++, the native side and the scripts agree. It runs at each
// entry and again whenever the server sends its time.
void LoginManager::SetServerTime(std::int32_t seconds) {
    TimeManager::SyncServerTime(seconds);
    NativeTime::GetInstance().set_server_time(seconds);
    CallLuaMethodManager::SetServerTime(seconds);
}

// The answer has 10 seconds. The JoinGame step has no retry, so silence leads straight to Fail and
// back to the login.
void LoginManager::RequestJoinGame(std::int32_t roleID) {
    EventPush::QQPush("请求进入游戏");
    m_lastLoginInfo.m_CurRoldID = roleID;
    PBProto::PBMsgAddInGameRequest request;
    request.set_role_id(roleID);
    LoginMsgHandler::SendAddInGameRequest(request);
    Await(LoginStep::JoinGame);
    ShowConnecting(true);
}

void LoginManager::OnAddInGameResponse(const PBProto::PBMsgAddInGameResponse* reply) {
    EventPush::QQPush("进入游戏");
    Arrived(LoginStep::JoinGame);
    if (!reply || reply->return_code() != 0) {
        // A missing reply passes 0, which makes Fail show JOIN_GAME_FAILED; a refusal passes the
        // server's own code, which is shown instead.
        Fail(reply ? JoinRefused : NoJoinReply, reply ? reply->return_code() : 0);
        return;
    }
    m_gameServerInfo = *reply;
    TryConnectGameService(reply->scene_listen_ip(), reply->scene_listen_port());
    ChargeManager::GetInstance().SetChargeUrl(reply->charge_server_ip(), reply->charge_server_port());
}

void LoginManager::TryConnectGameService(const std::string& ip, int port) {
    m_retryIP = ip;
    m_retryPort = port;
    m_retryTimes = SceneConnectionRetries;
    engine::LogInfo("TryConnectGameService ip={0},port={1},retryTimes={2}", ip, port, m_retryTimes);
    ConnectGameServer();
}

// Shared by the first attempt and the retries. It leaves m_retryTimes alone, so only
// TryConnectGameService grants a full set again, while Await restarts the time limit for each
// attempt.
void LoginManager::ConnectGameServer() {
    engine::LogInfo("Connect GameServer {0}", Tick());
    NetManager::GetInstance().Connect(m_retryIP, m_retryPort, Bind<&LoginManager::OnConnectedGameServer>(this));
    ShowConnecting(true);
    Await(LoginStep::ConnectScene);
}

// Called by OnTimeout through the step table. The count falls from 4 to 0, and the next timeout
// gets false and ends the road. An attempt that is answered with a failure does not come here:
// OnConnectedGameServer gives up at once.
bool LoginManager::RetryConnectScene() {
    if (m_retryTimes <= 0) {
        engine::LogError("OnGameConnectTimeout {0}", Tick());
        return false;
    }
    --m_retryTimes;
    engine::LogError("Retry connect GameServer {0}", Tick());
    ConnectGameServer();
    return true;
}

void LoginManager::OnConnectedGameServer(bool isConnected) {
    Arrived(LoginStep::ConnectScene);
    engine::LogInfo("OnConnectGame {0}", Tick());
    if (!isConnected) {
        Fail(NoSceneConnection);
        return;
    }
    NetManager::GetInstance().RegisterDisconnectDelegate(Bind<&LoginManager::OnSceneServerDisconnected>(this));
    // m_gameServerInfo must be filled by now; OnAddInGameResponse does so before it starts the
    // connection.
    RequestEnterGameScene(m_gameServerInfo->scene_session_id(), m_gameServerInfo->role_id(),
                          m_gameServerInfo->acc_id());
}

void LoginManager::RequestEnterGameScene(std::int32_t sceneSession, std::int32_t roleID, std::int32_t accountID) {
    // The scene server counts from 0.
    NetManager::GetInstance().setMsgCount(0, true);
    PBProto::PBMsgEnterGameSceneRequest request;
    request.set_scene_session_id(sceneSession);
    request.set_role_id(roleID);
    request.set_acc_id(accountID);
    request.set_gateway_id(ServerManager::instance().activeGatewayID());
    LoginMsgHandler::SendEnterGameSceneRequest(request);
    engine::LogInfo("RequestEnterGameScene {0}", Tick());
    Await(LoginStep::EnterScene);
}

// The first refusal is only reported, and a new login follows. If that login is refused here too,
// m_hasReloggedIn is already set and Fail shows the code, so a server that keeps refusing cannot
// cause an endless round of logins. A missing reply gets no second login.
void LoginManager::OnEnterGameSceneResponse(const PBProto::PBMsgEnterGameSceneResponse* reply) {
    Arrived(LoginStep::EnterScene);
    if (!reply) {
        Fail(NoEnterReply);
    } else if (reply->return_code() == 0) {
        EnterGame(*reply);
    } else if (std::exchange(m_hasReloggedIn, true)) {
        Fail(EnterRefused, reply->return_code());
    } else {
        Report(EnterRefused, reply->return_code());
        DoReloginGame();
    }
}

void LoginManager::DoReloginGame() {
    StopWaiting();
    ShowConnecting(false);
    m_reloginTimes = 1;
    if (UsesOwnAccounts())
        StartLogin(m_accountPrefs.GetCurrentAccountInfo());
    else
        SDKRequestLogin();
}

void LoginManager::EnterGame(const PBProto::PBMsgEnterGameSceneResponse& reply) {
    WingInstanceManager::GetInstance().Clear();
    PreloadResManager::GetInstance().ClearPreLoadCreateInfo();
    // Both are reset before the check for the player's entity, so an accepted entry allows one
    // silent login again even if it fails further down.
    m_reloginTimes = 0;
    m_hasReloggedIn = false;
    Entering.Raise();
    ShowConnecting(false);
    // A role that is not in the account's list leaves currentRole as it was, and the entry goes
    // on.
    if (const auto* const role =
            FindFirst(m_account.roles.acc_role(), &PBProto::PBAccRole4Login::role_id, reply.role_id())) {
        currentRole = *role;
        RememberRole(m_UserAccount, *role);
    }
    SetServerTime(reply.server_time());
    TellZone(reply);
    // Has to come before BuildWorld, which would clear the present entities and then add a player
    // from empty data.
    if (!reply.has_user_entity()) {
        Fail(NoPlayerEntity);
        return;
    }
    BuildWorld(reply);
    ClientStateMgr::GetInstance().EnterState(EGameStateType::Game);
    MsgHeartbeatManager::GetInstance().StartPingGameServer();

    CallLuaMethodManager::OnUpdateUserNumerical(Encode(reply.num_data()));
    if (reply.has_front_data())
        ClientDataManager::GetInstance().InitializeServerData(reply.front_data());
    Common::FxManager::GetInstance().RemovePreloadRes();
    PreloadResManager::GetInstance().EnterGameScenePreloadRes();
    // The one flag user_cmd decides about the GM button, the account's debug mark and the FPS
    // panel.
    CallLuaMethodManager::OnShowGMBtn(reply.user_cmd());
    m_account.isDebug = reply.user_cmd();
    ClientEventManager::Raise(Common::ClientEvent::CE_ShowFPSPanel, {reply.user_cmd()});
    ReportEntry(reply);
}

// Answers a separate notice that LoginMsgHandler::OnEntered passes on, not the scene reply. The
// world is built in EnterGame, not here.
void LoginManager::OnEnterGameSceneNotify() {
    ClientEventManager::Raise(Common::ClientEvent::CE_RefreshSkillRedReminder);
    PanelCoreManager::GetInstance().enableActiveUIRoot(false);
}

}

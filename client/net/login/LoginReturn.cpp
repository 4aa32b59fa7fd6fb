#include "client/core/base/BaseManager.h"
#include "client/core/base/ClientDataManager.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/ClientEntityManager.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/login/LoginManager.h"
#include "client/net/manager/MsgHeartbeatManager.h"
#include "client/platform/media/SoundManager.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/preload/PreloadResManager.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/ways/AIController.h"

namespace Ombrin {

namespace {

// Why the player's automatic way ends.
enum StopReason { StoppedByReconnection = 8, StoppedByLostServer = 9 };

void StopAI(StopReason reason) {
    const UserEntity* const user = FindUser();
    if (AIController* const controller = user ? user->aiController() : nullptr)
        controller->Stop(reason);
}

}

void LoginManager::Return2Login(ReturnReason reason) {
    engine::LogInfo("Return2Login {0}", reason);
    if (reason == ReturnReason::ExitGame && currentRole)
        engine::Guarded("role report", [this] { ReportExit(currentRole->role_lv()); });
    StopWaiting();
    ShowConnecting(false);
    NetManager::GetInstance().DisConnect(0, true);
    NetManager::GetInstance().SetAutoReconnectFlag(false);
    MsgHeartbeatManager::GetInstance().StopPingGameServer();
    m_reloginTimes = 0;
    m_hasReloggedIn = false;
    m_lastLoginInfo = {};
    ClientDataManager::GetInstance().ForgetRole();

    EntityManager::GetInstance().RemoveAllEntity();
    ClientEntityManager::GetInstance().DestoryAllEntity();
    PreloadResManager::GetInstance().Clear();
    CameraControl::Tell<&CameraControl::SetTarget>(engine::Ref<engine::Transform>());
    PanelCoreManager::GetInstance().enableActiveUIRoot(true);
    engine::Guarded("return to login", [] {
        SoundManager::GetInstance().Clear();
        BaseManager::ClearAll();
        BaseManager::ReturnLoginAll();
        MiniClientManager::GetInstance().Clear();
        TellScripts("Game", "ReturnLogin");
    });
    if (ClientStateMgr::GetInstance().cur_stateType() == EGameStateType::Login)
        return;
    PanelCoreManager::GetInstance().ChangeSceneCloseAllUI(true);
    GameSceneManager::GetInstance().LoadLoginScene(GameSceneManager::LoginScene,
                                                   engine::Bind<&LoginManager::OnLoginSceneLoaded>(this), true);
}

void LoginManager::OnLoginSceneLoaded() {
    ClientStateMgr::GetInstance().EnterState(EGameStateType::Login);
}

void LoginManager::OnLogout() {
    Return2Login(ReturnReason::Logout);
    engine::LogInfo("OnLogout+++++++++++++++");
}

void LoginManager::OnSceneServerDisconnected() {
    StopAI(StoppedByLostServer);
    // Else the heartbeat reconnects.
    if (!MsgHeartbeatManager::GetInstance().IsFocusAutoRecover()) {
        MsgHeartbeatManager::GetInstance().StopPingGameServer();
        PromptForLostConnection();
    }
}

void LoginManager::OnLinkDead(bool isRecoverable) {
    if (isRecoverable)
        OnReConnectServer();
    else
        PromptForLostConnection();
}

void LoginManager::PromptForLostConnection() {
    CallLuaMethodManager::LostConnectionPrompt(true);
    m_DisConnectRetCode = DisConnectRetCode::Default;
}

void LoginManager::OnReConnectServer() {
    NetManager::GetInstance().OnReConnect();
    BaseManager::ReConnectAll();
    StopAI(StoppedByReconnection);
    if (m_gameServerInfo)
        TryConnectGameService(m_gameServerInfo->scene_listen_ip(), m_gameServerInfo->scene_listen_port());
    NetManager::GetInstance().StopAutoReconnect();
    TellScripts("Game", "OnReConnect");
}

void LoginManager::OnSwitchServerNotify(const PBProto::PBMsgSwitchServerNotify* notice) {
    if (!notice || !m_gameServerInfo)
        return;
    m_gameServerInfo->set_scene_listen_ip(notice->service_listen_ip());
    m_gameServerInfo->set_scene_listen_port(notice->service_listen_port());
    m_gameServerInfo->set_scene_session_id(notice->session_id());
    BaseManager::ClearAll();
    TellScripts("Game", "OnSwitchServer");
    TryConnectGameService(notice->service_listen_ip(), notice->service_listen_port());
}

}

#include "client/app/GameStates.h"

#include "client/config/SettingMgr.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/neighbours/CharacterServices.h"
#include "client/core/neighbours/InterfaceServices.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/core/neighbours/PanelServices.h"
#include "client/core/neighbours/PlatformServices.h"
#include "client/core/neighbours/WorldServices.h"
#include "client/net/login/RoleRandomNameManager.h"
#include "client/net/manager/MsgHeartbeatManager.h"
#include "client/resources/preload/PreloadResManager.h"
#include "engine/files/Preferences.h"

namespace Ombrin {

namespace {

constexpr int LoginMusic = 1;
// Present once the game has been entered on this device.
constexpr const char* FilmSeenKey = "xj_cg_";

void OpenPanels(std::initializer_list<const char*> panels) {
    for (const char* panel : panels)
        PanelServices::Get().ShowUIPanel(panel, true);
}

void ClosePanel(const char* panel) {
    PanelServices::Get().ShowUIPanel(panel, false);
}

void UseDeviceFxLevel() {
    CharacterServices::Get().SetFxLevel(CharacterServices::Get().Adapter().specialFxLevel);
}

void ClearRoleModels() {
    CharacterServices::Get().ClearCreateRole();
    CharacterServices::Get().ClearOldRoleInstance();
}

// A scene may be ready only after its state was left.
bool IsCurrent(const GameState& state) {
    return ClientStateMgr::GetInstance().cur_stateType() == state.gameStateType();
}

}

void LaunchState::Enter(GameState*) {
    LoadingServices::Get().SetLoadingProgress(0);
}

void LoginState::Enter(GameState*) {
    PlatformServices::Get().PlaySound(LoginMusic);
    OpenPanels({"ScreenFxPanel", "MsgCodePanel", "LoginPanel"});
    LoadingServices::Get().CloseLoadingPanel(false);
    PreloadResManager::GetInstance().LoginPreloadRes();
    PlatformServices::Get().QQPush("_03_进入登录状态");
    UseDeviceFxLevel();
    if (OmbrinGame* const game = OmbrinGame::Instance())
        game->AndroidCheckServiceRuning();
    InterfaceServices::Get().ClearNoticeClickTime();
    // Also for who comes back from his roles: they stood in the same scene.
    WorldServices::Get().InitDummyCamera();
}

void LoginState::Leave(GameState&) {
    WorldServices::Get().SetCameraActive(true);
    ClosePanel("LoginPanel");
    OpenPanels({"ScreenEffectPanel"});
    InterfaceServices::Get().ClearNoticeClickTime();
}

void LoginState::OnUpdate(float frameTime) {
    InterfaceServices::Get().UpdateNoticeWindow(frameTime);
}

void CreateRoleState::Enter(GameState*) {
    if (Common::SettingMgr::GetInstance().use_server_random_name())
        RoleRandomNameManager::GetInstance().OnInit();
    WorldServices::Get().LoadLoginScene(WorldServices::LoginScene, engine::Bind<&CreateRoleState::OnSceneLoaded>(this),
                                        false);
    UseDeviceFxLevel();
}

void CreateRoleState::OnSceneLoaded() {
    if (!IsCurrent(*this))
        return;
    WorldServices::Get().InitDummyCamera();
    OpenPanels({"CreatePlayerPanel"});
    for (const char* fx : {"jn_zs_chuangjue_01", "jn_zs_chuangjue_02"})
        CharacterServices::Get().PreloadFx(fx, EFxResPreloadType::EFxResPreload_Default);
}

void CreateRoleState::Leave(GameState&) {
    ClosePanel("CreatePlayerPanel");
    ClearRoleModels();
    if (Common::SettingMgr::GetInstance().use_server_random_name())
        RoleRandomNameManager::GetInstance().Clear();
    WorldServices::Get().SetCameraActive(true);
}

void SelectRoleState::Enter(GameState*) {
    WorldServices::Get().ClearCameraTarget();
    // The roles show at once, and again in their scene.
    LoadCallback();
    WorldServices::Get().LoadLoginScene(WorldServices::LoginScene, engine::Bind<&SelectRoleState::LoadCallback>(this),
                                        false);
    UseDeviceFxLevel();
}

void SelectRoleState::LoadCallback() {
    if (!IsCurrent(*this))
        return;
    WorldServices::Get().InitDummyCamera();
    WorldServices::Get().SetCameraShadows(false);
    OpenPanels({"SelectPlayerPanel"});
    PlatformServices::Get().QQPush("_08_进入创角选角状态");
    PlatformServices::Get().QQPush("_09_进入选角状态");
}

void SelectRoleState::Leave(GameState&) {
    WorldServices::Get().SetCameraActive(true);
    WorldServices::Get().SetCameraShadows(true);
    ClosePanel("SelectPlayerPanel");
    ClearRoleModels();
}

void MainGameState::Enter(GameState*) {
    OpenPanels({"HeadNamePanel", "ScreenFxPanel", "MsgCodePanel", "ScreenEffectPanel"});
    NetManager::GetInstance().SetAutoReconnectFlag(true);
    if (!engine::Preferences::Has(FilmSeenKey)) {
        engine::Preferences::SetInteger(FilmSeenKey, 1);
        engine::Preferences::Flush();
    }
    UseDeviceFxLevel();
}

void MainGameState::Leave(GameState&) {
    MsgHeartbeatManager::GetInstance().StopPingGameServer();
}

void AddGameStates(ClientStateMgr& states) {
    states.AddState(std::make_unique<LaunchState>());
    states.AddState(std::make_unique<LoginState>());
    states.AddState(std::make_unique<CreateRoleState>());
    states.AddState(std::make_unique<SelectRoleState>());
    states.AddState(std::make_unique<MainGameState>());
}

}

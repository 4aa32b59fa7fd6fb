/*
 * Says what each game state sets up on entering and takes back on leaving: panels, camera, role
 * models, effect level and music. ClientStateMgr receives one object of each state from
 * AddGameStates and drives them from then on. The two role states load the login scene and finish
 * their entering in a callback; as that can come after the state was left, the callback first asks
 * whether its state is still the current one.
 */
#include "client/app/GameStates.h"

#include "client/characters/effects/FxManager.h"
#include "client/characters/models/CreateRoleManager.h"
#include "client/config/SettingMgr.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/neighbours/PanelConst.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/net/login/RoleRandomNameManager.h"
#include "client/net/manager/MsgHeartbeatManager.h"
#include "client/platform/media/SoundManager.h"
#include "client/platform/telemetry/EventPush.h"
#include "client/quality/OmbrinAdapterSetting.h"
#include "client/resources/preload/PreloadResManager.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/game/CustomWindow.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "client/world/camera/CameraControl.h"
#include "engine/files/Preferences.h"

namespace Ombrin {

using namespace PanelConst;
using Common::CreateRoleManager;
using Common::FxManager;

namespace {

constexpr int LoginMusic = 1;
// Present once the game has been entered on this device.
constexpr const char* FilmSeenKey = "xj_cg_";

void OpenPanels(std::initializer_list<const char*> panels) {
    for (const char* panel : panels)
        PanelCoreManager::GetInstance().ShowUIPanel(panel, true);
}

void ClosePanel(const char* panel) {
    PanelCoreManager::GetInstance().ShowUIPanel(panel, false);
}

// Called on entering each of the four states after the launch, so that the device's level holds
// again whatever was set in between.
void UseDeviceFxLevel() {
    FxManager::s_FxLevel = OmbrinAdapterSetting::s_fx_special_level;
}

void ClearRoleModels() {
    CreateRoleManager::GetInstance().Clear();
    CreateRoleManager::GetInstance().ClearOldInstance();
}

// A scene may be ready only after its state was left.
bool IsCurrent(const GameState& state) {
    // Comparing the types is enough, since AddGameStates adds one state of each type.
    return ClientStateMgr::GetInstance().cur_stateType() == state.gameStateType();
}

}

void LaunchState::Enter(GameState*) {
    UILoadingPanel::Tell<&UILoadingPanel::SetLoadingProgress>(0);
}

void LoginState::Enter(GameState*) {
    SoundManager::GetInstance().PlaySound(LoginMusic);
    // The panels open before the loading panel closes, so that there is something to see when it
    // goes.
    OpenPanels({Panel_ScreenFx, Panel_MsgCode, Panel_Login});
    UILoadingPanel::Tell<&UILoadingPanel::Close>(false);
    PreloadResManager::GetInstance().LoginPreloadRes();
    EventPush::QQPush("_03_进入登录状态");
    UseDeviceFxLevel();
    // The game object may be missing; the check is then left out and the rest of the entering goes
    // on.
    if (OmbrinGame* const game = OmbrinGame::Instance())
        game->AndroidCheckServiceRuning();
    CustomWindow::ClearClickTime();
    // Also for who comes back from his roles: they stood in the same scene.
    CameraControl::Tell<&CameraControl::InitDummyCameraSetting>();
}

void LoginState::Leave(GameState&) {
    CameraControl::Tell<&CameraControl::SetCameraActive>(true);
    ClosePanel(Panel_Login);
    OpenPanels({Panel_ScreenEffect});
    // Cleared on entering and on leaving, so that no click time is carried from one state into the
    // next.
    CustomWindow::ClearClickTime();
}

// Of the states here this is the one with work in each frame, so CustomWindow is stepped from here
// while the login is current.
void LoginState::OnUpdate(float frameTime) {
    CustomWindow::UpdateShow(frameTime);
}

// The name manager is started here and cleared in Leave under the same setting; a change to one
// condition has to be made in the other too. The panel waits for OnSceneLoaded, as it belongs to
// the loaded scene.
void CreateRoleState::Enter(GameState*) {
    if (Common::SettingMgr::GetInstance().use_server_random_name())
        RoleRandomNameManager::GetInstance().OnInit();
    GameSceneManager::GetInstance().LoadLoginScene(GameSceneManager::LoginScene,
                                                   engine::Bind<&CreateRoleState::OnSceneLoaded>(this), false);
    UseDeviceFxLevel();
}

void CreateRoleState::OnSceneLoaded() {
    // When the state was left meanwhile, its Leave has already run and would not close a panel
    // opened now.
    if (!IsCurrent(*this))
        return;
    CameraControl::Tell<&CameraControl::InitDummyCameraSetting>();
    OpenPanels({Panel_CreateRole});
    for (const char* fx : {"jn_zs_chuangjue_01", "jn_zs_chuangjue_02"})
        FxManager::GetInstance().PreloadRes(fx, EFxResPreloadType::EFxResPreload_Default);
}

void CreateRoleState::Leave(GameState&) {
    ClosePanel(Panel_CreateRole);
    ClearRoleModels();
    if (Common::SettingMgr::GetInstance().use_server_random_name())
        RoleRandomNameManager::GetInstance().Clear();
    CameraControl::Tell<&CameraControl::SetCameraActive>(true);
}

void SelectRoleState::Enter(GameState*) {
    CameraControl::Tell<&CameraControl::SetTarget>(engine::Ref<engine::Transform>());
    // The roles show at once, and again in their scene.
    LoadCallback();
    GameSceneManager::GetInstance().LoadLoginScene(GameSceneManager::LoginScene,
                                                   engine::Bind<&SelectRoleState::LoadCallback>(this), false);
    UseDeviceFxLevel();
}

// Called straight from Enter and again when the scene is ready, so whatever is added here must
// bear being done twice; the two pushes at the end go out on each call that passes the test. The
// first call counts on the manager already naming this state as the current one while Enter runs.
void SelectRoleState::LoadCallback() {
    if (!IsCurrent(*this))
        return;
    CameraControl::Tell<&CameraControl::InitDummyCameraSetting>();
    CameraControl::EnableShadows(false);
    OpenPanels({Panel_SelectRole});
    EventPush::QQPush("_08_进入创角选角状态");
    EventPush::QQPush("_09_进入选角状态");
}

void SelectRoleState::Leave(GameState&) {
    CameraControl::Tell<&CameraControl::SetCameraActive>(true);
    // LoadCallback switched the shadows off for the role selection; they must be back before
    // another state shows the world.
    CameraControl::EnableShadows(true);
    ClosePanel(Panel_SelectRole);
    ClearRoleModels();
}

void MainGameState::Enter(GameState*) {
    OpenPanels({Panel_HeadName, Panel_ScreenFx, Panel_MsgCode, Panel_ScreenEffect});
    NetManager::GetInstance().SetAutoReconnectFlag(true);
    // Written on the first entry and flushed at once, so that the mark does not depend on the game
    // ending in good order. Later entries find the key and write nothing.
    if (!engine::Preferences::Has(FilmSeenKey)) {
        engine::Preferences::SetInteger(FilmSeenKey, 1);
        engine::Preferences::Flush();
    }
    UseDeviceFxLevel();
}

void MainGameState::Leave(GameState&) {
    MsgHeartbeatManager::GetInstance().StopPingGameServer();
}

// Each state is handed over as a unique_ptr, so the manager owns it. The scene callbacks are bound
// to these objects, which therefore have to outlive a load that is still running.
void AddGameStates(ClientStateMgr& states) {
    states.AddState(std::make_unique<LaunchState>());
    states.AddState(std::make_unique<LoginState>());
    states.AddState(std::make_unique<CreateRoleState>());
    states.AddState(std::make_unique<SelectRoleState>());
    states.AddState(std::make_unique<MainGameState>());
}

}

/*
 * Takes the player from scene to scene as a small state machine that OnUpdate watches. LoadScene
 * first looks at the packages, LoadSceneDirect leaves the old scene and applies the rules of the
 * new one, and LoadSceneRes either loads another resource or only blurs the picture when it is the
 * same. Both ways meet in PushLoadEndEvent, which may put a newcomer's cutscene before the event
 * that the scene is there. Callbacks of loads and cutscenes carry the number Begin gave them and
 * are dropped once it is no longer the current one. The login scene takes a shorter way, with a
 * callback and without a watched stage.
 */
#include "client/entities/scene/GameSceneManager.h"

#include "client/characters/effects/FxManager.h"
#include "client/config/CurrentScene.h"
#include "client/config/SettingMgr.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/core/neighbours/PanelConst.h"
#include "client/core/neighbours/PanelServices.h"
#include "client/entities/combat/SkillMgr.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MoveModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/preload/PreloadResManager.h"
#include "client/resources/typed/SceneResManager.h"
#include "client/world/base/GameForWorld.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/cutscenes/CinemaManager.h"
#include "client/world/scene/SceneFog.h"
#include "client/world/scene/SceneMusic.h"
#include "client/world/scene/SceneRequests.h"
#include "client/world/scene/SceneTalk.h"
#include "client/world/scene/SwitchLineManager.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/input/Gestures.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;
using Common::Config::CfgSceneSheet;
using Common::Resource::SceneResManager;
namespace ClientEvent = Common::ClientEvent;

namespace {

// The picture turns into a drawing and back.
constexpr float BlurStrength = 0.6f;
constexpr float BlurDuration = 1;
// The least time in the Blurs stage; OnUpdate also waits until the camera no longer shows the
// picture.
constexpr double BlurSeconds = 2;
constexpr float AreaTipSeconds = 3;

// A type that is not listed counts as a dungeon: 6 is open, 2 is not. A new open type has to be
// added here, or auto fight is treated wrongly on the way in and out.
bool IsDungeon(int sceneType) {
    // The main city, and where wild bosses live.
    constexpr int Open[] = {1, 6, 7, 8, 9, 17};
    return std::ranges::find(Open, sceneType) == std::end(Open);
}

void LetTrackTasks(bool isOn) {
    if (FindUser())
        FindUser()->SetEnableAutoTaskTrack(isOn);
}

}

// The new number silences what is still under way. If load 4 runs and this makes 5, the answer to
// 4 is dropped when it comes. The time starts anew as well, since OnUpdate measures each stage
// from it.
int GameSceneManager::Begin(Stage stage) {
    m_switch = {m_switch.number + 1, stage, engine::Clock::RealTime()};
    return m_switch.number;
}

bool GameSceneManager::LoadScene(std::int32_t id, Vector3, Vector3 lastPos) {
    UserTargetMgr::GetInstance().SetTaskNpcId(0);
    if (UserEntity* const user = FindUser()) {
        user->SetAutoAttack(false);
        SkillMgr::GetInstance().SetSkillOver(user->entityID());
    }
    PanelServices::Get().ShowUIPanel(PanelConst::WaitChangeScene, false);
    // The player may have waited for the packages of another scene.
    EndDownload();
    // Already there: nothing is left or loaded, and the arrival is reported at once.
    if (id == CurrentScene().id()) {
        ClientEventManager::Raise(ClientEvent::CE_SceneLoadStart, {CurrentScene().id()});
        SceneRequests::EnterReady();
        return false;
    }
    GameForWorld::Get().ClearInterfaceScenes();
    Common::CinemaManager::GetInstance().Clear();
    LetTrackTasks(false);
    if (!ShowMiniDownloadUI(id, true, true))
        return LoadSceneDirect(id);
    // Either the target is remembered and its loading screen stands until RestoreLoadScene goes
    // there, or the player stays in the present scene at his last position.
    if (MiniClientManager::s_ForceDownloadSceneRes) {
        m_download.scene = id;
        m_download.lastPosition = lastPos;
        m_download.hasScreen = true;
        LoadingServices::Get().ShowLoadingPanel(id, true);
    } else {
        StayInScene(lastPos);
    }
    return true;
}

// Task tracking is switched on again because LoadScene has just switched it off for a departure
// that does not happen.
void GameSceneManager::StayInScene(Vector3 lastPos) {
    LetTrackTasks(true);
    SceneRequests::EnterReady();
    SceneRequests::StayAt(CurrentScene().id(), SwitchLineManager::GetInstance().curLine(), lastPos);
}

void GameSceneManager::RestoreLoadScene() {
    // A scene of 0 means that nobody waits for packages.
    if (m_download.scene != 0)
        LoadSceneDirect(m_download.scene);
}

bool GameSceneManager::LoadSceneDirect(std::int32_t id) {
    // This type and m_leavesView describe the scene being left, so both are read before
    // SetCurrentScene replaces it.
    const int leftType = CurrentScene().scene_type();
    LeaveScene();
    m_leavesView = !CurrentScene().client().camera_name().empty();
    const CfgSceneSheet* const scene = Common::FindSheet<CfgSceneSheet>(id);
    SetCurrentScene(scene);
    if (!scene) {
        CallLuaMethodManager::ParseMsgCode(SCENE_CONFIG_NOT_EXIST, {id});
        return false;
    }
    // The shadows come back in ArriveAtSameScene or ArriveAtNewScene.
    CameraControl::DrawShadows(false);
    ApplyRules(leftType);
    LoadSceneRes(scene->client().scene_res());
    PreloadResManager::GetInstance().LoadSceneToPreloadRes();
    SceneAIManager::GetInstance().LoadSceneAIData(CurrentScene().scene_ai());
    return true;
}

void GameSceneManager::LeaveScene() {
    m_download.hasScreen = false;
    // EndBlur looks at the stage, so it has to run before Begin sets another one.
    EndBlur();
    CameraControl::Tell<&CameraControl::EndXpTran>();
    StartCinemaBegin();
    // Whoever waited for the login scene is not called any more, as the player goes elsewhere.
    m_callback = {};
    // Still names the old scene, since the current one has not been replaced yet.
    ClientEventManager::Raise(ClientEvent::CE_SceneLoadStart, {CurrentScene().id()});
    engine::Gestures::SetEnabled(true);
}

void GameSceneManager::ApplyRules(int leftType) {
    const CfgSceneSheet& scene = CurrentScene();
    if (scene.has_client()) {
        GameForWorld::Get().HideFacades(scene.client().disable_facade(), scene.client().disable_user_facade());
        if (CameraControl* const camera = CameraControl::Instance())
            camera->EnableCaustics(scene.client().open_caustics());
    }
    UserEntity* const user = FindUser();
    if (!user)
        return;
    // Auto fight is remembered on leaving an open scene and restored on coming back to one. From
    // type 1 into 2 it is stored, from 2 into another dungeon nothing happens, and from 2 back to
    // 1 it is switched to the stored value.
    if (!IsDungeon(leftType))
        m_lastAutoFight = user->IsAutoFight();
    else if (IsDungeon(scene.scene_type()))
        return;
    else if (m_lastAutoFight)
        user->StartAutoFight();
    else
        user->StopAutoFight();
}

void GameSceneManager::LoadSceneRes(const std::string& scene_res) {
    // Two scenes may share one resource. Then there is nothing to load, and the blur stands for
    // the change.
    if (scene_res == m_curSceneRes) {
        Begin(Stage::Blurs);
        ArriveAtSameScene();
        return;
    }
    const int number = Begin(Stage::Loading);
    // Empty until OnSceneLoaded fills it. If this load never ends, a later wish for the old
    // resource must not be taken for one that already stands.
    m_curSceneRes.clear();
    // The place that has a view of its own goes without telling.
    CameraControl::Tell<&CameraControl::LeavePlace>();
    LoadingServices::Get().ShowLoadingPanel(CurrentScene().id(), false);
    ClientEventManager::Raise(ClientEvent::CE_BeforeLoadSceneRes);
    PanelServices::Get().ChangeSceneCloseAllUI(false);
    SceneResManager::GetInstance().LoadScene(
        scene_res, engine::Bind(this, [this, number, scene_res] { OnSceneLoaded(number, scene_res); }));
}

void GameSceneManager::ArriveAtSameScene() {
    SceneMusic::Play();
    ChangeSetting();
    // Not forced, so a free camera keeps its view unless the old scene had one of its own.
    InitCameraState(false);
    // The picture is an ornament: OnUpdate ends this stage, with or without it.
    if (CameraControl* const camera = CameraControl::Instance())
        camera->ShowCameraFilterPackDrawingPaper3(BlurStrength, BlurDuration, {});
    Common::ResourceManager::UnloadRes(Common::EUnloadResType::EUnloadRes_Scene);
    CameraControl::DrawShadows(true);
    LetTrackTasks(true);
    if (FindUser())
        FindUser()->SetMarkPos();
    SceneRequests::EnterReady();
}

void GameSceneManager::OnSceneLoaded(int number, const std::string& scene_res) {
    // The number alone is not enough: when the time limit runs out, OnUpdate sets the stage to
    // Idle under the same number, and a late answer has to be dropped then too.
    if (number != m_switch.number || m_switch.stage != Stage::Loading)
        return;
    m_curSceneRes = scene_res;
    m_switch.stage = Stage::Idle;
    ArriveAtNewScene();
}

void GameSceneManager::ArriveAtNewScene() {
    SceneMusic::Play();
    SceneFog::InitFogSettingInfo();
    ChangeSetting();
    InitCameraState(true);
    // While the next scene's packages are on their way the server means that one.
    if (!m_download.hasScreen) {
        LetTrackTasks(true);
        SceneRequests::EnterReady();
    }
    CameraControl::DrawShadows(true);
    // Kept because the events raised next may begin another switch and change m_switch.
    const int number = m_switch.number;
    PushLoadEndEvent();
    // Whoever heard of it may have gone on already.
    if (number != m_switch.number)
        return;
    const CfgSceneSheet& scene = CurrentScene();
    if (UserEntity* const user = FindUser(); user && user->isAttackPlayerFirst != scene.attack_player_mode()) {
        user->isAttackPlayerFirst = scene.attack_player_mode();
        ClientEventManager::Raise(ClientEvent::CE_RefreshSkillBarViewPanel);
    }
    ClientEventManager::Raise(ClientEvent::CE_ScreenAreaTip, {scene.client().scene_name(), AreaTipSeconds});
    const auto& names = scene.client().disable_obj();
    SceneResManager::GetInstance().DisableObjs({names.begin(), names.end()}, true);
}

// Runs after ApplyRules and may overrule it. A scene that wants auto fight starts it. One that
// does not stops it in dungeons, but in an open scene a player who had it on before keeps it.
void GameSceneManager::ChangeSetting() const {
    UserEntity* const user = FindUser();
    const CfgSceneSheet& scene = CurrentScene();
    if (!user || user->IsAutoFight() == scene.can_auto_fight())
        return;
    if (scene.can_auto_fight()) {
        user->moveModule().OnStand();
        user->StartAutoFight();
    } else if (IsDungeon(scene.scene_type()) || !m_lastAutoFight) {
        user->StopAutoFight();
    }
}

void GameSceneManager::InitCameraState(bool isForce) const {
    CameraControl* const camera = CameraControl::Instance();
    if (!camera)
        return;
    // A view named by the scene wins over the player's own lock setting.
    if (const auto& scene = CurrentScene().client(); !scene.camera_name().empty()) {
        camera->LeavePlace();
        camera->SetLockCamera(!scene.force_free_camera());
        camera->SetCameraState(scene.camera_name(), true);
        return;
    }
    // The view of the scene before does not come along, whatever the player has locked.
    if (camera->lockSetting() && !m_leavesView)
        return;
    // Reached when the player has not locked the camera, or when the old scene's view has to go
    // despite the lock.
    camera->SetLockCamera(false);
    if (!isForce && !m_leavesView)
        return;
    camera->SetCameraState("Normal", true);
    if (FindUser() && FindUser()->isFlying() && !camera->lockSetting())
        camera->SetMouseY(Common::SettingMgr::GetInstance().camera_fly_angle());
}

void GameSceneManager::PushLoadEndEvent() {
    s_CinemaPlaying = false;
    // The exchange uses up the first entry, whether or not a cutscene follows. If one was
    // accepted, its end raises the event instead.
    if (!std::exchange(s_firstEnter.Get(), false) || !PlayNewcomerCinema())
        ActionPushLoadEndEvent();
}

bool GameSceneManager::PlayNewcomerCinema() {
    const int id = CallLuaMethodManager::GetXinShouCinema();
    if (id <= 0)
        return false;
    // First, since it may begin, or fail, inside the request.
    s_CinemaPlaying = true;
    // The number stays, as this is still the same arrival, but the time limit counts anew from
    // here.
    m_switch.stage = Stage::AwaitsCutscene;
    m_switch.since = engine::Clock::RealTime();
    const auto ended = [this, number = m_switch.number] {
        if (number == m_switch.number)
            ActionPushLoadEndEvent();
    };
    if (Common::CinemaManager::GetInstance().PlayCutscene(
            id, {}, engine::Bind<&GameSceneManager::StartCinemaBegin>(this), engine::Bind(this, ended)))
        return true;
    // The stage is left as it is; PushLoadEndEvent then calls ActionPushLoadEndEvent, which sets
    // it to Idle.
    s_CinemaPlaying = false;
    return false;
}

void GameSceneManager::ActionPushLoadEndEvent() {
    // Set before the events, so that a switch begun by a listener is not overwritten.
    m_switch.stage = Stage::Idle;
    if (FindUser())
        FindUser()->SetMarkPos();
    // Copied, so that both events name the same scene even if a listener of the first one changes
    // the current scene.
    const std::int32_t scene = CurrentScene().id();
    ClientEventManager::Raise(ClientEvent::CE_SceneLoadFinished, {scene});
    ClientEventManager::RaiseInLuaLater(ClientEvent::CE_SceneLoadFinished, {scene});
    StartCinemaBegin();
}

// The newcomer's cutscene begins, or nobody waits for it any more.
void GameSceneManager::StartCinemaBegin() {
    // Whoever heard that the scene is there may have begun another switch.
    if (m_switch.stage == Stage::AwaitsCutscene)
        m_switch.stage = Stage::Idle;
    // The exchange hides the loading screen once per cutscene, whichever comes first: its
    // beginning, its end or a new switch.
    if (std::exchange(s_CinemaPlaying.Get(), false))
        LoadingServices::Get().HideLoadingPanel(true);
}

// Only takes the picture away. The stage stays Blurs until the caller moves on.
void GameSceneManager::EndBlur() {
    if (CameraControl* const camera = CameraControl::Instance(); camera && m_switch.stage == Stage::Blurs)
        camera->HideCameraFilterPackDrawingPaper3();
}

void GameSceneManager::LoadLoginScene(std::int32_t id, engine::Delegate<void()> ready, bool isReturnLogin) {
    const CfgSceneSheet* const scene = Common::FindSheet<CfgSceneSheet>(id);
    // An unknown scene changes nothing: a running load goes on, and ready is not called.
    if (!scene || !scene->has_client()) {
        CallLuaMethodManager::ParseMsgCode(SCENE_CONFIG_NOT_EXIST, {id});
        return;
    }
    // Nobody waits any more for what loads now: the login would be left for its sake.
    EndBlur();
    // Idle, so no time limit applies to the login scene.
    const int number = Begin(Stage::Idle);
    m_callback = std::move(ready);
    const std::string& resource = scene->client().scene_res();
    // The resource already stands, so ready is called before this method returns.
    if (resource == m_curSceneRes) {
        LoadLoginSceneResComplete(resource);
        return;
    }
    if (ClientStateMgr::GetInstance().cur_stateType() != EGameStateType::Login)
        Common::FxManager::GetInstance().ClearAllFx();
    m_curSceneRes.clear();
    LoadingServices::Get().ShowLoadingPanel(id, false);
    const auto loaded = [this, number, resource] {
        if (number == m_switch.number)
            LoadLoginSceneResComplete(resource);
    };
    SceneResManager::GetInstance().LoadScene(resource, engine::Bind(this, loaded), false, isReturnLogin);
    PreloadResManager::GetInstance().PreLoadCreatePlayerRes();
}

void GameSceneManager::LoadLoginSceneResComplete(const std::string& scene_res) {
    m_curSceneRes = scene_res;
    // Taken out before the call, since it may ask for a login scene again and store a callback of
    // its own.
    std::exchange(m_callback, {})();
}

void GameSceneManager::ForgetScene() {
    // Without this, the next wish for the same resource would be taken as fulfilled and nothing
    // would load.
    m_curSceneRes.clear();
    if (!m_callback)
        return;
    LoadingServices::Get().CloseLoadingPanel(true);
    // Posted, so the waiting code runs later and not inside the caller that reports the failure.
    engine::MainThread::Post([ready = std::exchange(m_callback, {})] { ready(); });
}

void GameSceneManager::OnUpdate(float) {
    // In real time, so a changed time scale neither stretches nor shortens the waits.
    const double waited = engine::Clock::RealTime() - m_switch.since;
    switch (m_switch.stage) {
    case Stage::Loading:
        if (waited > LOADING_SCENE_LIMIT_TIME) {
            // Idle first: the next frame does not return to the login again, and OnSceneLoaded
            // ignores a late answer.
            m_switch.stage = Stage::Idle;
            GameForWorld::Get().ReturnToLogin();
        }
        break;
    case Stage::Blurs: {
        const CameraControl* const camera = CameraControl::Instance();
        const bool isShown = camera && camera->IsWorking() && camera->isShowDrawingPaper3();
        // Without a camera nothing is shown, and the stage ends after the 2 seconds alone.
        if (!isShown && waited >= BlurSeconds) {
            // Needs the stage to be Blurs still, and PushLoadEndEvent changes it.
            EndBlur();
            PushLoadEndEvent();
        }
        break;
    }
    case Stage::AwaitsCutscene:
        if (waited > LOADING_SCENE_LIMIT_TIME) {
            // The cutscene did not begin in time, so it is given up and the arrival is reported
            // without it.
            Common::CinemaManager::GetInstance().Clear();
            ActionPushLoadEndEvent();
        }
        break;
    case Stage::Idle:
        break;
    }
}

void GameSceneManager::Clear() {
    // The next role does not live slowly because this one did.
    engine::Clock::SetTimeScale(1);
    // Only the sheet is forgotten. m_curSceneRes stays, so a later wish for the same resource
    // needs no load.
    SetCurrentScene(nullptr);
    StartCinemaBegin();
    EndDownload();
}

}

/*
 * Carries the client from its first frame to the login as a chain of steps joined by callbacks,
 * tasks and calls from outside, so a step that never reports back holds up those after it. Two
 * flags mark the way: m_srvInfoInited says that the servers are known, m_inited that the services
 * and managers are made. Until m_inited is set the main loop returns at once; from then on the
 * same object steps managers, events, entities, resources and effects, and reads the keys. Focus
 * changes and quitting are passed on from here to the network, the notifications and the scripts.
 */
#include "client/app/GameRoot.h"

#include "client/app/FinishStart.h"
#include "client/app/GameInitController.h"
#include "client/app/GameStates.h"
#include "client/app/ManagerList.h"
#include "client/app/ScriptStart.h"
#include "client/arena/base/ArenaContext.h"
#include "client/characters/effects/FxManager.h"
#include "client/characters/graphics/GraphicToggleSetting.h"
#include "client/config/SettingMgr.h"
#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/base/BaseManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/OwnChannel.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/lua/host/LuaManager.h"
#include "client/net/login/LoginManager.h"
#include "client/net/manager/MsgHeartbeatManager.h"
#include "client/platform/media/VideoMgr.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/platform/share/LocalNotificationManager.h"
#include "client/platform/telemetry/EventPush.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/update/UpdateController.h"
#include "client/ui/framework/widgets/buttons/KeyButton.h"
#include "client/ui/game/GameInterface.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "client/world/input/PowerSaving.h"
#include "engine/assets/PackageStore.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"

namespace Ombrin {

using Common::ResourceManager;
using Common::SettingMgr;
using Common::ClientEvent::ClientEventManager;
using engine::Bind;
using engine::Clock;
using Voltis::LuaManager;

namespace {

// Packaged films.
constexpr const char* logo_name = "xj_start.mp4";
constexpr const char* cg_name = "xj_cg.mp4";

// Seconds before each stage of InitAsync when the channel wants a log; with four stages that makes
// 0.8 seconds in all.
constexpr double LoggedStagePause = 0.2;
// Once everything is up to date, so that the game runs evenly while it loads.
constexpr std::chrono::milliseconds LoadingTimeInFrame{2};

void Milestone(const char* code) {
    StartUpLogUtil::AddTavoLog(code);
}

}

// The panel and the SDK have a guard each, so that a failure of the panel does not keep the SDK
// from starting, and the task that waits for the SDK starts either way.
void GameRoot::Started() {
    s_instance = this;
    Milestone("n10001");
    engine::Guarded("loading panel", [] {
        UILoadingPanel::Init();
        UILoadingPanel::Tell<&UILoadingPanel::SetLoadingProgress>(0);
    });
    engine::LogInfo("The client starts and waits for the channel SDK");
    engine::Guarded("channel SDK", [] { ZkSDKInterface::Instance().Init(); });
    StartTask(OnSDKInitialized());
}

// Looks at s_SDKInitialized once a frame and has no time limit: as long as the flag stays false,
// the channel is not looked up and the start goes no further.
engine::Task GameRoot::OnSDKInitialized() {
    while (!s_SDKInitialized)
        co_await engine::EndOfFrame();
    is_playing = true;
    GetObject().Persist();
    engine::Device::SetKeepsAwake(true);
    engine::LogInfo("The channel SDK is ready; the start-up configuration looks for the channel");
    ServerManager::instance().LoadPlatFromInfo();
    GraphicToggleSetting::InitApplyResolution();
}

// The channel's notplaymp4 governs this first film; both ways lead on to InitStart2.
void GameRoot::StartGame() {
    EventPush::QQPush("_01_启动游戏");
    if (OwnChannel().notplaymp4())
        InitStart2();
    else
        PlayFilm(logo_name, false, Bind<&GameRoot::InitStart2>(this));
}

// The start goes on from next, so it has to be called on both ways: the player takes it over, or
// it is called here at once when there is no player or the film is not packaged. In the second
// case the next step runs inside this call; with neither film packaged, StartGame runs straight
// through to InitStart3.
void GameRoot::PlayFilm(const std::string& film, bool useInterface, engine::Delegate<void()> next) {
    if (VideoMgr* const films = VideoMgr::instance(); films && ResourcePath::IsPackaged(film))
        films->PlayStreamingVideo(film, useInterface, std::move(next));
    else
        next();
}

void GameRoot::InitStart2() {
    PlayFilm(cg_name, true, Bind<&GameRoot::InitStart3>(this));
}

void GameRoot::InitStart3() {
    ClientStateMgr& states = ClientStateMgr::GetInstance();
    states.isIniting = true;
    // The states are added before the first EnterState, so that Launch is there to be entered.
    AddGameStates(states);
    states.OnInit();
    states.EnterState(EGameStateType::Launch);
    engine::LogInfo("The client is launched; the start-up configuration looks for the servers");
    ServerManager::instance().StartLoadServiceConf(Bind<&GameRoot::LoadUpdateConfEnd>(this));
}

void GameRoot::LoadUpdateConfEnd(int errCode) {
    // Other codes tell how far it is. When it cannot go on it asks the player itself.
    if (errCode != 0)
        return;
    // Set before the update starts, as EnterLogin later asks for this flag together with m_inited.
    m_srvInfoInited = true;
    engine::LogInfo("The servers are known; the update controller looks for updates");
    UpdateController::instance().StartUpdate();
}

void GameRoot::OnUpdateEnd() {
    Milestone("n20080");
    ServerManager::instance().m_miniupdate = 0;
    // Has to come before GameInitController begins, so that the limit already holds for what that
    // loads.
    engine::PackageStore::SetTimeInFrame(LoadingTimeInFrame);
    engine::LogInfo("Everything is up to date; services and managers are made");
    GetObject().GetOrAddComponent<GameInitController>()->Init(Bind<&GameRoot::InitEnd>(this));
}

// Setting m_inited opens EachFrame. When the stages of InitAsync pause between them, the managers
// are therefore already stepped while the scripts are still starting.
void GameRoot::InitEnd() {
    Milestone("n20081");
    engine::LogInfo("InitEnd");
    m_inited = true;
    UILoadingPanel::Tell<&UILoadingPanel::SetLoadingProgress>(1);
    SetFrameRate();
    StartTask(InitAsync());
}

engine::Task GameRoot::InitAsync() {
    const bool isLogged = OwnChannel().gameinitlog();
    // The order of this list is the order of the start. Without the log nothing in the loop
    // awaits, and the four stages run in one go.
    for (const auto stage :
         {&GameRoot::StartScripts, &GameRoot::LoadScripts, &GameRoot::TellStartValues, &GameRoot::EnterLogin}) {
        if (isLogged)
            co_await engine::Seconds(LoggedStagePause);
        // A guard for each stage: one that fails does not keep the later ones from running, so a
        // stage cannot take for granted that those before it succeeded.
        engine::Guarded("start", [this, stage] { (this->*stage)(); });
    }
}

void GameRoot::StartScripts() {
    Milestone("n30001");
    engine::LogInfo("The game runs; its scripts start");
    if (const auto scripts = LuaManager::Instance())
        scripts->InitStart();
}

void GameRoot::LoadScripts() {
    Milestone("n30002");
    ScriptStart::Load();
}

void GameRoot::TellStartValues() {
    Milestone("n30003");
    // Here and not before the pauses: they start in their first frame, and are nothing without their scripts.
    OpenFirstPanels();
    ScriptStart::TellStartValues();
}

// The login state has a guard of its own within the stage, so that FinishStart and the last
// milestone still come when entering it fails.
void GameRoot::EnterLogin() {
    if (m_srvInfoInited && m_inited)
        engine::Guarded("login state", [] { ClientStateMgr::GetInstance().EnterState(EGameStateType::Login); });
    FinishStart();
    Milestone("n30004");
    engine::LogInfo("The client has started and stands at the login");
}

// Several steps are guarded one by one, so that a failure among the entities, say, does not cost
// the resources and effects their turn. The keys come after these steps and so act on what this
// frame has already brought up to date.
void GameRoot::EachFrame() {
    if (!m_inited)
        return;
    const float frameTime = Clock::FrameTime();
    ManagerList::Update(frameTime);
    ClientEventManager::GetInstance().Update(frameTime);
    engine::Guarded("entities", [frameTime] {
        EntityManager::GetInstance().UpdateAllEntities(static_cast<float>(Clock::Time()), frameTime);
    });
    BaseManager::UpdateAll(frameTime);
    engine::Guarded("resources", &ResourceManager::Update);
    engine::Guarded("effects", [] { Common::FxManager::GetInstance().UpdateAllDisable(); });
    // Escape goes before Submit when both go down in one frame. Submit is tested here for whether
    // the interface took the key; GoBack makes that test itself.
    if (engine::Input::WentDown(engine::Key::Escape))
        GoBack();
    else if (engine::Input::NamedButtonWentDown("Submit") && !engine::EventSystem::TookKey())
        KeyButton::ClickLatest(KeyButton::Meaning::GoOn);
    PowerSaving::GetInstance().OnUpdate();
}

// What the escape key means: to leave a list, the arena's pause, a window, and only then the game. Nothing that the
// loading screen covers.
void GameRoot::GoBack() {
    if (UILoadingPanel::IsLoading())
        return;
    // The order of the conditions matters, as ClickLatest acts as well as answers: it is reached
    // only when the interface left the key alone and isInZarnGame is false. The game quits only
    // when ClickLatest finds nothing to click and returns false.
    if (!engine::EventSystem::TookKey() && !Vortak::ArenaContext::Get().isInZarnGame &&
        !KeyButton::ClickLatest(KeyButton::Meaning::Leave))
        ZkSDKInterface::Instance().quitGame();
}

void GameRoot::FocusChanged(bool hasFocus) {
    engine::LogInfo("OnApplicationFocus {0} --- {1} {2} {3}", hasFocus, Clock::Frame(), Clock::Time(),
                    Clock::UnscaledTime());
    // Done on both changes of focus, and before the registration below, so that it does not clear
    // what has just been registered.
    LocalNotificationManager::GetInstance().ClearOncePush();
    is_background = !hasFocus;
    if (hasFocus) {
        AndroidCheckServiceRuning();
        MsgHeartbeatManager::GetInstance().OnFocusCheckNet();
    } else {
        MsgHeartbeatManager::GetInstance().OnFocusLose();
        LocalNotificationManager::GetInstance().RegisterAllNotification();
    }
    // Power saving ends when the focus is lost as well as when it returns.
    if (PowerSaving::IsPowerSaving())
        PowerSaving::GetInstance().LeavePowerSaving();
    if (m_inited)
        ClientEventManager::RaiseInLua(Common::ClientEvent::CE_ApplicationFocus, {hasFocus});
}

// The scripts hear of the end while their host is still open, and only then is it closed. Their
// handler runs after the network and both configuration managers were cleared, so it cannot build
// on those.
void GameRoot::Quitting() {
    is_playing = false;
    NetManager::GetInstance().Clear();
    Common::XmlCfgManager::GetInstance().Clear();
    Common::SheetCfgManager::GetInstance().Clear();
    if (PowerSaving::IsPowerSaving())
        PowerSaving::GetInstance().LeavePowerSaving();
    if (s_IsLuaReady)
        TellScripts("Game", "OnApplicationQuit");
    if (const auto scripts = LuaManager::Instance())
        scripts->Close();
    ZkSDKInterface::Instance().LaunchGameCenter();
}

// A path that is empty, or that comes before m_inited, is not passed on and not kept here for
// later.
void GameRoot::SetChannelUrl2Lua(const std::string& channel_path) {
    engine::LogInfo("SetChannelUrl2Lua inited = {0}, channel_path = {1}", m_inited, channel_path);
    if (m_inited && !channel_path.empty())
        TellScripts("Game", "SetChannelInfoUrl", channel_path);
}

void GameRoot::AndroidCheckServiceRuning() {
    if (m_inited)
        TellScripts("Game", "CheckRunningService");
}

// Without a user the scripts handle the exit; with one his level is reported. The report is
// guarded, so that its failure does not hold back SDKExit.
void GameRoot::OnQuitGame() {
    if (!FindUser())
        CallLuaMethodManager::OnQuitGame();
    else
        engine::Guarded("role report",
                        [] { LoginManager::GetInstance().ReportExit(CallLuaMethodManager::GetUserLevel()); });
    ZkSDKInterface::Instance().SDKExit();
}

void GameRoot::SetAvatarLightStatus(bool show) {
    // Looked up by name on each call; where there is no such light the call does nothing.
    if (const auto light = GetTransform().Find("avatar_light"))
        light->GetObject().SetActive(show);
}

// Until the common settings are there and switch this on, the frame rate stays as it is.
void GameRoot::SetBackGroundFrameRate() {
    const auto* const common = SettingMgr::GetInstance().common();
    if (m_inited && common && common->background_frame_switch())
        Clock::SetTargetFrameRate(common->background_frame_rate());
}

}

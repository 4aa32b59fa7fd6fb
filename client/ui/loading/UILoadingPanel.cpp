/*
 * Shows the loading screen, moves its progress, tips and background, and closes it after a delay
 * or at once. Show and ShowSpec pass through Appear, which cancels a running closing, and every
 * way of closing ends in CloseInternal. m_closing holds the waiting task, and while it runs
 * EachFrame leaves the bar alone. m_progressPause hands bar and texts to callers from outside, who
 * reach the panel through LoadingPanelForCore.
 */
#include "client/ui/loading/UILoadingPanel.h"

#include "client/config/SheetCfgManager.h"
#include "client/core/base/Account.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/neighbours/InterfaceServices.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/resources/typed/SceneResManager.h"
#include "schema/config/scene.pb.h"

namespace Ombrin {

using namespace engine;
using Common::ClientEvent::ClientEventManager;

namespace {

// With Close the special view takes 2 + 1 = 3 seconds to go, with CloseDirect 1. The normal view
// takes 2 or none.
constexpr double SecondsToClose = 2, SecondsOfSpecialEnd = 1, SecondsOfTip = 4;

void SetText(const Ref<Text>& widget, const std::string& text) {
    if (widget)
        widget->SetText(text);
}

bool IsDynamic() {
    return UILoadingPanel::s_isDynamic && !InterfaceServices::Get().IsRovazeri();
}

// A scene without a record counts as a normal one.
bool IsSpecialScene(int sceneID) {
    const auto* const scene = Common::FindSheet<Common::Config::CfgSceneSheet>(sceneID);
    return scene && scene->is_spec_loading();
}

}

void UILoadingPanel::Init() {
    const Ref<Object> canvas = Object::Find("Canvas");
    if (!canvas)
        return;
    if (const Ref<Transform> panel = canvas->GetTransform().Find("Top/LoadScenePanel"))
        panel->GetObject().SetActive(true);
    else
        LogError("LoadScenePanel is null!!!");
}

bool UILoadingPanel::IsLoading() {
    // Stays true while a closing waits, because the object is deactivated only in CloseInternal.
    return s_Instance && s_Instance->GetObject().IsActiveInScene();
}

void UILoadingPanel::Created() {
    s_Instance = *this;
    GetObject().Persist();
    SetLoadingProgress(0);
    if (m_debugPanel)
        m_debugPanel->GetObject().SetActive(false);
}

void UILoadingPanel::Started() {
    using namespace Common::ClientEvent;
    ClientEventManager& events = ClientEventManager::GetInstance();
    // Both events lead to the same handler, which reads the level from their first parameter as an
    // int.
    events.RegisterEvent(CE_SelectPlayerLoadTexture, Bind<&UILoadingPanel::OnLevelKnown>(this));
    events.RegisterEvent(CE_UpdateUserLevel, Bind<&UILoadingPanel::OnLevelKnown>(this));
    events.RegisterEvent(CE_FirstSelectPlayerLoadTexture, Bind<&UILoadingPanel::OnFirstSelectPlayer>(this));
}

void UILoadingPanel::Enabled() {
    StartTask(RotateTips());
}

void UILoadingPanel::EachFrame() {
    const EGameStateType state = ClientStateMgr::GetInstance().cur_stateType();
    // In these states others report the progress through SetLoadingProgress, and the value of the
    // scene would overwrite theirs in every frame.
    const bool isDrivenByOthers = m_progressPause || state == EGameStateType::Launch || state == EGameStateType::Login;
    if (!isDrivenByOthers && !m_closing.IsRunning())
        SetLoadingProgress(Common::Resource::SceneResManager::GetInstance().cur_progress());
}

void UILoadingPanel::SetLoadingProgress(float progress) {
    // A negative progress shows as 0. The percentage is cut off, not rounded: 0.427 gives 42%.
    const float shown = std::max(progress, 0.0f);
    if (m_slider)
        m_slider->SetValue(shown);
    SetText(m_progressText, std::to_string(static_cast<int>(shown * 100)) + "%");
}

void UILoadingPanel::SetLoadingTip(const std::string& message) {
    SetText(m_loadingTipText, message);
}

void UILoadingPanel::SetViceLoadingText(const std::string& text) {
    SetText(m_viceText, text);
}

void UILoadingPanel::ShowView(bool isSpecial) {
    if (isSpecial) {
        // The tweens have to start from their beginning at the next showing, so they are rewound
        // here. CloseInternal comes through here as well and leaves the view ready for that.
        for (const Ref<TweenAnimation>& each : m_specAniList) {
            if (each)
                each->Rewind();
        }
    }
    ObjectCommonUtils::SetActive(m_norView, !isSpecial);
    ObjectCommonUtils::SetActive(m_specView, isSpecial);
}

void UILoadingPanel::Appear(bool pause) {
    m_progressPause = pause;
    // Without this a Close from just before would hide the screen that is now being shown again.
    m_closing.Stop();
    m_canLoadNextFirstSelectPlayer = false;
    GetObject().SetActive(true);
    SetLoadingProgress(0);
}

void UILoadingPanel::Show(int sceneID, bool pause) {
    // With -1 after scene 5, scene becomes 5: the view is chosen by its record, and the test below
    // finds no change and keeps the background.
    const int scene = sceneID < 0 ? m_lastSceneID : sceneID;
    m_isSpecLoading = IsSpecialScene(scene);
    ShowView(m_isSpecLoading);
    Appear(pause);
    if (scene != m_lastSceneID && IsDynamic())
        LoadSceneBackground(scene);
}

void UILoadingPanel::ShowSpec(bool pause) {
    ShowView(true);
    Appear(pause);
}

void UILoadingPanel::LoadSceneBackground(int sceneID) {
    // No other line of this class can turn m_canShowTip on, so the scripts decide it in this call,
    // and the test has to come after it.
    const std::string name = CallLuaMethodManager::GetLoadingBgTexPath(sceneID, m_canShowTip, m_curLoadingResPath);
    if (!m_canShowTip)
        SetLoadingTip("");
    if (name.empty() || !m_bgTexController)
        return;
    // The id is noted only once there is a background to load. Otherwise the next Show of the same
    // scene asks the scripts again.
    m_lastSceneID = sceneID;
    LoadBackground(name, true);
}

void UILoadingPanel::LoadBackground(const std::string& name, bool isClear) {
    if (name.empty() || !m_bgTexController)
        return;
    m_curLoadingResPath = name;
    m_bgTexController->SetRawImage(name, isClear, true);
}

void UILoadingPanel::OnLevelKnown(const ClientEvent& event) {
    if (IsDynamic())
        LoadBackground(CallLuaMethodManager::GetLoadingBgTexPathByLevel(event.GetParameter<int>(0)), false);
}

void UILoadingPanel::ShowNextTip() {
    // The texts of the start stay.
    if (!OmbrinGame::s_IsLuaReady || m_progressPause)
        return;
    // Clears the line where tips are not wanted. Further down an empty tip from the scripts leaves
    // the previous one standing.
    if (!m_canShowTip || InterfaceServices::Get().IsRovazeri())
        return SetLoadingTip("");
    if (const std::string tip = CallLuaMethodManager::GetRandomLoadingTip(); !tip.empty())
        SetLoadingTip(tip);
}

Task UILoadingPanel::RotateTips() {
    // Whoever shows the screen knows only then whether there are tips.
    co_await NextFrame();
    for (;;) {
        // The conditions are tested anew in each round, so a pause skips tips without ending the
        // loop.
        Guarded("Loading tip", [this] { ShowNextTip(); });
        co_await Seconds(SecondsOfTip);
    }
}

void UILoadingPanel::BeginClosing() {
    CallLuaMethodManager::ResetLoadingTips();
    m_progressPause = false;
    // A second Close starts the wait afresh instead of leaving two tasks that would both hide the
    // screen.
    m_closing.Stop();
}

void UILoadingPanel::Close(bool preload) {
    if (!IsLoading())
        return;
    BeginClosing();
    // The handle is kept so that Appear or another closing can stop the task.
    m_closing = StartTask(CloseLater(preload, SecondsToClose));
}

void UILoadingPanel::CloseDirect(bool preload) {
    if (!IsLoading())
        return;
    BeginClosing();
    // The special view has an ending to play, which needs a task even without the first wait. The
    // normal one is gone when this call returns.
    if (m_isSpecLoading)
        m_closing = StartTask(CloseLater(preload, 0));
    else
        CloseInternal(preload);
}

Task UILoadingPanel::CloseLater(bool preload, double seconds) {
    if (seconds > 0)
        co_await Seconds(seconds);
    if (m_isSpecLoading) {
        if (m_specAnimation)
            m_specAnimation->PlayForward();
        // The wait is a fixed time and does not ask the animation whether it has finished.
        co_await Seconds(SecondsOfSpecialEnd);
    }
    CloseInternal(preload);
}

void UILoadingPanel::CloseInternal(bool preload) {
    ShowView(m_isSpecLoading);
    SetLoadingProgress(0);
    SetLoadingTip("");
    ObjectCommonUtils::SetActive(m_synamicView, false);
    // The backgrounds below are exchanged after the screen is hidden, so the player does not see
    // them change.
    GetObject().SetActive(false);
    // Applies once the scene is fully loaded, with a progress of exactly 1, and goes before
    // `preload`. Without a role the background stays as it is.
    if (m_canLoadNextFirstSelectPlayer && Common::Resource::SceneResManager::GetInstance().cur_progress() == 1 &&
        IsDynamic()) {
        m_canLoadNextFirstSelectPlayer = false;
        if (const auto& roles = Account::Get().roles.acc_role(); !roles.empty())
            LoadBackground(CallLuaMethodManager::GetLoadingBgTexPathByLevel(roles[0].role_lv()), false);
        return;
    }
    if (preload && IsDynamic())
        LoadBackground(CallLuaMethodManager::GetPreLoadingBgTexPath(), true);
    // No tips until LoadSceneBackground asks the scripts again.
    m_canShowTip = false;
}

void UILoadingPanel::Fields(FieldList& fields) {
    fields.Add("slider", &UILoadingPanel::m_slider);
    fields.Add("progressText", &UILoadingPanel::m_progressText);
    fields.Add("loadingTipText", &UILoadingPanel::m_loadingTipText);
    fields.Add("viceText", &UILoadingPanel::m_viceText);
    fields.Add("bgTexController", &UILoadingPanel::m_bgTexController);
    fields.Add("updateConfirmPanel", &UILoadingPanel::m_updateConfirmPanel);
    fields.Add("debugPanel", &UILoadingPanel::m_debugPanel);
    fields.Add("norView", &UILoadingPanel::m_norView);
    fields.Add("specView", &UILoadingPanel::m_specView);
    fields.Add("synamicView", &UILoadingPanel::m_synamicView);
    fields.Add("specAnimation", &UILoadingPanel::m_specAnimation);
    fields.Add("specAniList", &UILoadingPanel::m_specAniList);
}

namespace {

// Translates the calls of the core into calls of the panel. Those that go through Tell do nothing
// while there is no panel, so the core may call them at any time.
class LoadingPanelForCore : public LoadingServices {
    using Panel = UILoadingPanel;

    bool IsLoading() override { return Panel::IsLoading(); }
    void SetLoadingProgress(float progress) override { Panel::Tell<&Panel::SetLoadingProgress>(progress); }
    void SetLoadingText(const std::string& text) override { Panel::Tell<&Panel::SetLoadingTip>(text); }
    void SetViceLoadingText(const std::string& text) override { Panel::Tell<&Panel::SetViceLoadingText>(text); }
    void ShowUpdateConfirm(const ConfirmQuestion& question) override {
        // The question goes to a panel within the panel, and either may be absent, so both are
        // tested.
        if (Panel::Instance() && Panel::Instance()->updateConfirmPanel())
            Panel::Instance()->updateConfirmPanel()->Show(question);
    }
    void ShowLoadingPanel(int sceneId, bool pause) override { Panel::Tell<&Panel::Show>(sceneId, pause); }
    void CloseLoadingPanel(bool preload) override { Panel::Tell<&Panel::Close>(preload); }
    // Skips both the wait and the special ending, and works on an inactive screen too, unlike
    // Close.
    void HideLoadingPanel(bool preload) override { Panel::Tell<&Panel::CloseInternal>(preload); }
};

}

void InstallLoadingPanel() {
    // The services take over ownership of the adapter, which holds no reference to the panel and
    // so can be installed before it exists.
    LoadingServices::Install(std::make_unique<LoadingPanelForCore>());
}

void AddLoadingTypes() {
    Types::Add<UILoadingPanel, DebugPanel, UpdateConfirmPanel>();
}

}

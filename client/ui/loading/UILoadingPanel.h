#pragma once

#include "client/core/base/ClientEventManager.h"
#include "client/resources/update/UpdateConfirmPanel.h"
#include "client/ui/framework/widgets/RawImageController.h"
#include "client/ui/loading/DebugPanel.h"
#include "engine/base/Setting.h"
#include "engine/motion/TweenAnimation.h"
#include "engine/ui/Slider.h"

namespace Ombrin {

// Covers the client from its first frame to the login, and whenever the player has to wait for a scene. It stands in
// the first scene, on "Canvas/Top/LoadScenePanel", and stays for the whole run.
class UILoadingPanel : public engine::Component {
    template <class T>
    using Ref = engine::Ref<T>;

public:
    // Scenes have backgrounds of their own.
    static inline engine::Setting<bool> s_isDynamic{true};

    // None without a first scene.
    static UILoadingPanel* Instance() { return s_Instance.Get(); }
    // Nothing happens without one.
    template <auto Method, class... Args>
    static void Tell(const Args&... arguments) {
        if (s_Instance)
            (s_Instance.Get()->*Method)(arguments...);
    }
    // Shows it at the start.
    static void Init();
    static bool IsLoading();

    // For a scene, whose record decides between the two views; a negative id stands for the last one. While it pauses,
    // progress and texts are what others set.
    void Show(int sceneID, bool pause);
    void ShowSpec(bool pause);
    // A little later, unless it is shown again meanwhile. `preload` fetches the background for the next time.
    void Close(bool preload);
    // Without waiting.
    void CloseDirect(bool preload);
    // At once and in any state.
    void CloseInternal(bool preload);

    void SetLoadingProgress(float progress);
    void SetLoadingTip(const std::string& message);
    void SetViceLoadingText(const std::string& text);

    const Ref<UpdateConfirmPanel>& updateConfirmPanel() const { return m_updateConfirmPanel; }
    const Ref<DebugPanel>& debugPanel() const { return m_debugPanel; }

    void Created() override;
    void Started() override;
    void Enabled() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    using ClientEvent = Common::ClientEvent::ClientEvent;

    void ShowView(bool isSpecial);
    void Appear(bool pause);
    void BeginClosing();
    void LoadSceneBackground(int sceneID);
    void LoadBackground(const std::string& name, bool isClear);
    void OnLevelKnown(const ClientEvent& event);
    void OnFirstSelectPlayer(const ClientEvent&) { m_canLoadNextFirstSelectPlayer = true; }

    void ShowNextTip();
    engine::Task RotateTips();
    engine::Task CloseLater(bool preload, double seconds);

    static inline Ref<UILoadingPanel> s_Instance;

    Ref<engine::Slider> m_slider;
    Ref<engine::Text> m_progressText, m_loadingTipText, m_viceText;
    Ref<RawImageController> m_bgTexController;
    Ref<UpdateConfirmPanel> m_updateConfirmPanel;
    Ref<DebugPanel> m_debugPanel;
    // Two views, what goes with every closing, and how the special one comes and goes.
    Ref<engine::Object> m_norView, m_specView, m_synamicView;
    Ref<engine::TweenAnimation> m_specAnimation;
    std::vector<Ref<engine::TweenAnimation>> m_specAniList;

    bool m_progressPause = false;
    bool m_isSpecLoading = false;
    // The next closing fetches the background of the first role.
    bool m_canLoadNextFirstSelectPlayer = false;
    bool m_canShowTip = false;
    std::string m_curLoadingResPath;
    int m_lastSceneID = 0;
    engine::TaskHandle m_closing;
};

// Gives the core its loading screen, and content its types.
void InstallLoadingPanel();
void AddLoadingTypes();

}

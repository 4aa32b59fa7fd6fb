#pragma once

#include "client/core/base/ClientEventManager.h"
#include "client/core/base/SingleManager.h"
#include "client/ui/framework/panels/LayerRoots.h"
#include "client/ui/framework/panels/UIPanelInfo.h"
#include "engine/base/Setting.h"
#include "engine/input/Gestures.h"

namespace Ombrin {

// Opens and closes the panels that the configuration "panel_config" names, each on its layer. Their scripts may open
// and close others at any moment: what walks over panels goes by a copy of their names.
class PanelCoreManager : public BaseSingle<PanelCoreManager>, public LayerRoots {
public:
    using Names = std::vector<std::string>;

    // Seconds between two unloadings of what panels no longer use. By the device's level.
    static inline engine::Setting<float> s_unload_interval{10};

    // The opener is the panel that comes back when this one closes.
    void ShowUIPanel(const std::string& panelName, bool active, const std::string& opener = {});
    void ShowUIPanel(int pid, bool active);
    // The first of them; a "," ends its name.
    void OpenPanel(const Names& panelNames);
    // Without showing it.
    void PreloadPanel(const std::string& panelName);

    // Closes it and nothing else: no panel comes back in its place.
    void CloseInternal(const std::string& panelName);
    // It can't be loaded.
    void GiveUp(UIPanelInfo& panel);

    // Those that do not outlive a scene; `force` all, but for the main and the top layer.
    void ChangeSceneCloseAllUI(bool force);
    // The guide wants to see one panel alone.
    void CloseAllUIByGuide(const std::string& panelName, bool force = false);
    void CloseHudPanel();
    // What would cover a great skill, until it has been seen.
    void CloseAllXPUseless();
    void RestoreAllXPUseless();

    // Made on first request.
    UIPanelInfo& GetPanelInfo(const std::string& panelName);
    // `realActive` asks whether its object is there as well.
    bool IsPanelActive(const std::string& panelName, bool realActive = false) const;
    bool IsInited(const std::string& panelName) const;
    // As the scene has it.
    bool IsActiveAndEnabled(const std::string& panelName) const;
    bool IsActiveAndEnabledEx(const std::string& panelName) const;
    bool IsChildActiveAndEnabled(const std::string& panelName, std::string_view target) const;
    // "LoginPanel/Form/Name"; none while the panel is closed.
    engine::Ref<engine::Object> GetUIObjByPath(std::string_view objPath) const;
    // Whether a panel of that layer is open.
    bool IsPanelLayerVisible(int layer) const;
    // No open panel hides the main interface.
    bool IsShowMain() const;
    bool IsOnShowFullScreen() const;
    bool CheckUISceneState(std::string_view sceneName) const;

    // Other 3D scenes behind panels than the configured ones.
    void ReplacePanelBg(const std::string& panelName, const std::string& bgName);
    void RemovePanelBg(const std::string& panelName) { m_replacePanelBgs.erase(panelName); }
    void RemoveAllPanelBg() { m_replacePanelBgs.clear(); }
    std::string GetRealBgNameByPanelName(const std::string& panelName, const std::string& defaultBgName) const;

    // The way back. Panels of the client's own code remember here what they took the place of; scripts do it for
    // theirs.
    void CloseWindowToBackspace(const std::string& panelName);
    // Of the last panel of a script that took another's place; false when there is none.
    bool CloseWindowToBackspaceCache();
    // What a panel left behind when another one took its place.
    engine::ValueList BackspaceParams(const std::string& panelName) const;

    // Destroys a closed panel, where the device's level allows it. With `auto_delete` only when it has been closed for
    // a while.
    bool DestroyUIPanel(const std::string& panelName, bool auto_delete = false, bool returnLogin = false);
    void ClearAllUselessRes(bool returnLogin = false);

    // Gives the texts of the top layer their fonts out of the packages.
    void ChangeCanvasTopAllFont();

    void OnInit() override;
    void DoUpdate(float frameTime) override;
    void Clear() override;

private:
    using ClientEvent = Common::ClientEvent::ClientEvent;

    const UIPanelInfo* Find(const std::string& panelName) const;
    // The names of the open panels with a configuration that fits.
    template <class Fits>
    Names OpenPanels(Fits fits) const;

    void Open(UIPanelInfo& panel);
    void CloseInternal(UIPanelInfo& panel);
    void DealMainUI(UIPanelInfo& panel);
    void DealCinemaUI(UIPanelInfo& panel);
    void SetCinemaUIState(bool active);

    // Pop-up panels.
    void DealPopUI(UIPanelInfo& panel);
    void OpenPopUI(UIPanelInfo& panel);
    void ClosePopUI(UIPanelInfo& panel);
    Names CloseOther(UIPanelInfo& opening);
    void KeepForReturn(UIPanelInfo& panel);
    void AddPanelToBackspace(UIPanelInfo& panel, const Names& closed);
    void OpenOther(UIPanelInfo& panel);
    void DealExclusionUI(UIPanelInfo& panel);

    void OnPanelShow(UIPanelInfo& panel);
    void OnTouchStart(const engine::Gesture& gesture);
    void OnOpenUIEvent(const ClientEvent& event);
    void OnScreenOrientationChange(const ClientEvent&);
    void OnRefreshMainRoot(const ClientEvent&) { ShowMain(isShowMainRoot()); }

    // Never taken out: whoever has one keeps it.
    std::map<std::string, std::unique_ptr<UIPanelInfo>, std::less<>> m_panelInfos;
    // Whose request is still running.
    Names m_requested;
    std::map<std::string, std::string> m_replacePanelBgs;
    Names m_xpCloseCaches;

    // In the order of their opening.
    Names m_activePopPanelList, m_cinemaPanelList;
    // What was open before each panel that had an opener.
    std::vector<Names> m_panelStack;
    std::map<std::string, Names> m_backspacePanelsDic;
    std::map<std::string, engine::ValueList> m_backspaceParamDic;
    std::string m_currBackspacePanelName;

    // Closed, but kept for the next time; the oldest first.
    Names m_closePanelList;
    // When what panels no longer use is unloaded, and when that was decided.
    std::optional<double> m_staUnloadUIResTime;
    double m_lastUnloadUIResTime = 0;

    engine::Subscription m_touchStart;
};

}

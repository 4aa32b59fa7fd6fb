/*
 * Turns requests to open or close panels into changes of their state, their layer and the camera.
 * ShowUIPanel checks a request, records it in the panel's active flag and hands the panel to the
 * routine for its layer, DealPopUI for pop-up ones. Closing ends in CloseInternal, which lists the
 * panel as closed with a time for its destruction. The active flags and the list of cinema panels
 * together decide when the main interface may be seen, so the two have to change together.
 */
#include "client/ui/framework/panels/PanelCoreManager.h"

#include "client/config/UIPanelConfigManager.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/resources/typed/UIResManager.h"
#include "client/ui/framework/binding/LuaPanels.h"
#include "client/ui/framework/panels/PanelOwners.h"
#include "client/world/camera/CameraControl.h"
#include "schema/codec/Records.h"

namespace Ombrin {

using namespace engine;
using Common::ClientEvent::ClientEventManager;
using Common::Config::CfgUIPanelInfo;

namespace {

// What closes with a scene, or with a click of the guide.
bool IsPassing(const CfgUIPanelInfo& info, bool force) {
    return info.layer() != LayerRoots::LAYER_MAIN && (info.change_scene_close() || force);
}

}

void PanelCoreManager::OnInit() {
    // The touch subscription and the cache owner need no roots, so they are set even when
    // FindRoots fails; the client events and isInited wait for its success.
    m_touchStart = Gestures::TouchStarted().Subscribe(Bind<&PanelCoreManager::OnTouchStart>(this));
    Common::ResourceManager::SetCacheOwner(Common::ECacheOwner::Panels,
                                           Bind<&PanelCoreManager::ClearAllUselessRes>(this));
    if (!FindRoots())
        return;
    using namespace Common::ClientEvent;
    ClientEventManager& events = ClientEventManager::GetInstance();
    events.RegisterEvent(CE_CommonOpen_UI, Bind<&PanelCoreManager::OnOpenUIEvent>(this));
    events.RegisterEvent(CE_ScreenOrientation_Change, Bind<&PanelCoreManager::OnScreenOrientationChange>(this));
    events.RegisterEvent(CE_Refresh_MainRoot, Bind<&PanelCoreManager::OnRefreshMainRoot>(this));
    isInited = true;
}

// The order matters: the HUD panels join the closed ones before unused resources are cleared, and
// what their closing may still record for the way back is wiped by the lines after it.
void PanelCoreManager::Clear() {
    m_touchStart.End();
    CloseHudPanel();
    ClearAllUselessRes();
    m_backspacePanelsDic.clear();
    m_backspaceParamDic.clear();
    enableActiveUIRoot(true);
}

// A name without a configuration gets a record too, so callers check cfgUIPanelInfo() themselves.
// The reference stays good while others are added, since the map holds pointers.
UIPanelInfo& PanelCoreManager::GetPanelInfo(const std::string& panelName) {
    std::unique_ptr<UIPanelInfo>& panel = m_panelInfos[panelName];
    if (!panel)
        panel = std::make_unique<UIPanelInfo>(panelName);
    return *panel;
}

const UIPanelInfo* PanelCoreManager::Find(const std::string& panelName) const {
    const auto found = m_panelInfos.find(panelName);
    return found != m_panelInfos.end() ? found->second.get() : nullptr;
}

// The order is that of the names, not of opening. A panel in the result may have been closed by
// the time a caller reaches it, hence the repeated IsPanelActive checks.
template <class Fits>
PanelCoreManager::Names PanelCoreManager::OpenPanels(Fits fits) const {
    Names names;
    for (const auto& [name, panel] : m_panelInfos) {
        const CfgUIPanelInfo* const info = panel->active ? panel->cfgUIPanelInfo() : nullptr;
        if (info && fits(*info))
            names.push_back(name);
    }
    return names;
}

void PanelCoreManager::ShowUIPanel(const std::string& panelName, bool active, const std::string& opener) {
    if (PanelOwners::Get().IsHiddenInReview(panelName))
        return;
    UIPanelInfo& panel = GetPanelInfo(panelName);
    const CfgUIPanelInfo* const info = panel.cfgUIPanelInfo();
    if (!info) {
        LogError("ShowPanel : {0} conf is null! check conf/xml_config/panel_config.xml", panelName);
        return;
    }
    // A repeated request stops here, before it touches the camera or a list. OpenOther relies on
    // this when it asks for panels that are still open.
    if (panel.active == active)
        return;
    if (active && !MiniClientResManager::GetInstance().CheckUIPanelRes(panelName))
        return;
    // The scene is looked up at each opening, so a replacement set while the panel is open counts
    // from the next one on.
    if (active && !panel.Background().empty()) {
        panel.realBgName = GetRealBgNameByPanelName(panelName, panel.Background());
        PanelOwners::Get().LoadUISceneBg(panel.realBgName, panelName);
    }
    if (info->is_fullscreen())
        CameraControl::Tell<&CameraControl::HideWorld>(EWorldHider::Panel, true);
    if (active)
        panel.m_Opener = opener;
    // Set before the layer's routine runs, because the Deal routines read the flag and not the
    // argument. Scripts that run on the way may change it again.
    panel.active = active;

    // While the name stands here, the exclusion pass of a nested request leaves this panel alone.
    m_requested.push_back(panelName);
    switch (info->layer()) {
    case LAYER_MAIN:
        DealMainUI(panel);
        break;
    case LAYER_CINEMA:
        DealCinemaUI(panel);
        break;
    case LAYER_SPECIAL:
    case LAYER_TOP:
        if (active)
            Open(panel);
        else
            CloseInternal(panel);
        break;
    default:
        DealPopUI(panel);
    }
    DealExclusionUI(panel);
    m_requested.erase(std::ranges::find(m_requested, panelName));
}

void PanelCoreManager::ShowUIPanel(int pid, bool active) {
    if (const Ref<Voltis::LuaBehaviour> panel = LuaPanels::GetLuaBehaviourByID(pid))
        ShowUIPanel(std::string(panel->GetObject().Name()), active);
}

void PanelCoreManager::OpenPanel(const Names& panelNames) {
    // {"MapPanel,3", "ChatPanel"} gives "MapPanel": find returns 8, and substr keeps 8 characters.
    // An empty list or a leading comma gives an empty name, and nothing opens.
    const std::string name = panelNames.empty() ? "" : panelNames[0].substr(0, panelNames[0].find(','));
    if (!name.empty())
        ShowUIPanel(name, true);
}

void PanelCoreManager::PreloadPanel(const std::string& panelName) {
    UIPanelInfo& panel = GetPanelInfo(panelName);
    if (!panel.cfgUIPanelInfo())
        LogError("PreLoadPanel : {0} conf is null! check conf/xml_config/panel_config.xml", panelName);
    else if (!panel.active)
        panel.LoadPanelRes();
}

void PanelCoreManager::DealMainUI(UIPanelInfo& panel) {
    const CfgUIPanelInfo& info = *panel.cfgUIPanelInfo();
    if (panel.active) {
        // A panel with sub_main set does not bring the main root back, nor does one that opens
        // while a cinema panel or a panel of layer 1 is open.
        if (m_cinemaPanelList.empty() && !info.sub_main() && !IsPanelLayerVisible(1))
            ShowMain(true);
        Open(panel);
    } else if (info.allow_disblae()) {
        CloseInternal(panel);
    }
}

void PanelCoreManager::DealCinemaUI(UIPanelInfo& panel) {
    // Taken out first, so an opening panel stands in the list once, at its end, and a closing one
    // no longer counts when SetCinemaUIState looks.
    std::erase(m_cinemaPanelList, panel.m_PanelName);
    if (panel.active) {
        m_cinemaPanelList.push_back(panel.m_PanelName);
        Open(panel);
    } else {
        CloseInternal(panel);
    }
    SetCinemaUIState(panel.active);
}

void PanelCoreManager::SetCinemaUIState(bool active) {
    // With two cinema panels open, closing one leaves the roots as they are; closing the second
    // goes on to restore them.
    if (!active && !m_cinemaPanelList.empty())
        return;
    ShowMain(!active && IsShowMain());
    ShowPop(!active);
    ShowCinema(active);
}

// Expects active to be false already. A panel still on the list keeps its time: closed at 100 it
// has destroy_time 110, and a second call at 105 does not move that.
void PanelCoreManager::CloseInternal(UIPanelInfo& panel) {
    constexpr double SecondsToDestruction = 10;
    if (!Contains(m_closePanelList, panel.m_PanelName)) {
        panel.destroy_time = Clock::Time() + SecondsToDestruction;
        m_closePanelList.push_back(panel.m_PanelName);
    }
    panel.SetPanelActive();
    PanelOwners::Get().DropUISceneBg(panel.m_PanelName);
    const CfgUIPanelInfo* const info = panel.cfgUIPanelInfo();
    if (info && info->is_fullscreen())
        CameraControl::Tell<&CameraControl::HideWorld>(EWorldHider::Panel, false);
}

// Does the work of ShowUIPanel and the layer's routine without OpenOther and DealExclusionUI, so
// neither earlier panels nor those of its group open. It also corrects the lists and the main
// root, which the overload for a record leaves to its caller.
void PanelCoreManager::CloseInternal(const std::string& panelName) {
    UIPanelInfo& panel = GetPanelInfo(panelName);
    panel.active = false;
    std::erase(m_activePopPanelList, panelName);
    const CfgUIPanelInfo* const info = panel.cfgUIPanelInfo();
    if (std::erase(m_cinemaPanelList, panelName) > 0)
        SetCinemaUIState(false);
    else if (info && info->layer() == 1 && !info->showmain() && m_cinemaPanelList.empty())
        ShowMain(true);
    CloseInternal(panel);
}

void PanelCoreManager::GiveUp(UIPanelInfo& panel) {
    LogError("The panel {0} can't be loaded", panel.m_PanelName);
    Common::Resource::UIResManager::GetInstance().DestroyPrefab(panel.m_PanelName);
    if (panel.active)
        CloseInternal(std::string(panel.m_PanelName));
}

void PanelCoreManager::ChangeSceneCloseAllUI(bool force) {
    for (const std::string& name : OpenPanels(
             [force](const CfgUIPanelInfo& info) { return info.layer() != LAYER_TOP && IsPassing(info, force); })) {
        if (IsPanelActive(name))
            CloseInternal(name);
    }
}

void PanelCoreManager::CloseAllUIByGuide(const std::string& panelName, bool force) {
    for (const std::string& name : OpenPanels([force](const CfgUIPanelInfo& info) { return IsPassing(info, force); })) {
        if (name != panelName && name != "FilterSelectPanel" && IsPanelActive(name))
            CloseInternal(name);
    }
}

// Goes through ShowUIPanel, so openers and exclusion groups take part and may open other panels;
// closing by name would not do that.
void PanelCoreManager::CloseHudPanel() {
    for (const std::string& name : OpenPanels([](const CfgUIPanelInfo& info) { return info.layer() == 1; }))
        ShowUIPanel(name, false);
}

void PanelCoreManager::CloseAllXPUseless() {
    for (const std::string& name : OpenPanels([](const CfgUIPanelInfo& info) { return !info.xp_use(); })) {
        if (!IsPanelActive(name))
            continue;
        if (!Contains(m_xpCloseCaches, name))
            m_xpCloseCaches.push_back(name);
        CloseInternal(name);
    }
}

void PanelCoreManager::RestoreAllXPUseless() {
    // The list is emptied before the first panel opens, so names added meanwhile are kept for the
    // next restoration. A panel whose object is no longer loaded stays closed.
    for (const std::string& name : std::exchange(m_xpCloseCaches, {})) {
        if (GetPanelInfo(name).isLoaded())
            ShowUIPanel(name, true);
    }
}

bool PanelCoreManager::IsPanelActive(const std::string& panelName, bool realActive) const {
    const UIPanelInfo* const panel = Find(panelName);
    return panel && panel->active && (!realActive || panel->isLoaded());
}

bool PanelCoreManager::IsInited(const std::string& panelName) const {
    const UIPanelInfo* const panel = Find(panelName);
    return panel && panel->isInited();
}

bool PanelCoreManager::IsActiveAndEnabled(const std::string& panelName) const {
    const UIPanelInfo* const panel = Find(panelName);
    return panel && panel->isLoaded() && panel->panelObject()->IsActiveInScene();
}

// Differs from IsActiveAndEnabled for a known panel that isn't loaded: here it counts as active,
// there it does not. An unknown name gives false in both.
bool PanelCoreManager::IsActiveAndEnabledEx(const std::string& panelName) const {
    const UIPanelInfo* const panel = Find(panelName);
    return panel && (!panel->isLoaded() || panel->panelObject()->IsActiveInScene());
}

bool PanelCoreManager::IsChildActiveAndEnabled(const std::string& panelName, std::string_view target) const {
    if (!IsActiveAndEnabled(panelName))
        return false;
    const Ref<Object> child =
        target.empty() ? Ref<Object>() : ObjectCommonUtils::GetChild(Find(panelName)->panelObject(), target);
    return !child || child->IsActiveInScene();
}

Ref<Object> PanelCoreManager::GetUIObjByPath(std::string_view objPath) const {
    // "LoginPanel/Form/Name" has its first slash at 10: the panel is "LoginPanel", the path below
    // it "Form/Name". Without a slash there is no result, even for a known panel.
    const std::size_t end = objPath.find('/');
    const UIPanelInfo* const panel = end != objPath.npos ? Find(std::string(objPath.substr(0, end))) : nullptr;
    return panel ? panel->GetChildNodeByPath(objPath.substr(end + 1)) : Ref<Object>();
}

bool PanelCoreManager::IsPanelLayerVisible(int layer) const {
    return !OpenPanels([layer](const CfgUIPanelInfo& info) { return info.layer() == layer; }).empty();
}

bool PanelCoreManager::IsShowMain() const {
    return OpenPanels([](const CfgUIPanelInfo& info) { return info.layer() == 1 && !info.showmain(); }).empty();
}

bool PanelCoreManager::IsOnShowFullScreen() const {
    return std::ranges::any_of(m_activePopPanelList, [](const std::string& name) {
        const CfgUIPanelInfo* const info = UIPanelConfigManager::GetInstance().GetCfgUIPanelInfo(name);
        return info && info->is_fullscreen();
    });
}

bool PanelCoreManager::CheckUISceneState(std::string_view sceneName) const {
    return std::ranges::any_of(m_activePopPanelList, [&](const std::string& name) {
        const UIPanelInfo* const panel = Find(name);
        return panel && panel->Background() == sceneName;
    });
}

void PanelCoreManager::ReplacePanelBg(const std::string& panelName, const std::string& bgName) {
    if (!panelName.empty() && !bgName.empty())
        m_replacePanelBgs[panelName] = bgName;
}

std::string PanelCoreManager::GetRealBgNameByPanelName(const std::string& panelName,
                                                       const std::string& defaultBgName) const {
    const auto found = m_replacePanelBgs.find(panelName);
    return found != m_replacePanelBgs.end() ? found->second : defaultBgName;
}

void PanelCoreManager::OnOpenUIEvent(const ClientEvent& event) {
    Names names;
    for (const Value& each : event.GetParameter<ValueList>(0))
        names.push_back(each.Text());
    OpenPanel(names);
}

void PanelCoreManager::OnScreenOrientationChange(const ClientEvent&) {
    for (const auto& [name, panel] : m_panelInfos)
        panel->AdapterLiuHaiPing();
}

}

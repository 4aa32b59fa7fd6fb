/*
 * Keeps the list of open pop-up panels and the ways back from it. DealPopUI compares a panel's
 * active flag with the list; OpenPopUI then closes what gives way, and ClosePopUI restores the
 * main interface. A panel with an opener saves the whole list on a stack for OpenOther, while the
 * panels it displaced are remembered for CloseWindowToBackspace or the scripts. DealExclusionUI
 * turns the panels of a group the opposite way.
 */
#include "client/config/UIPanelConfigManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "schema/codec/Records.h"

// The windows that a player opens over the main interface: which of them give way to others, and come back.
namespace Ombrin {

using namespace engine;
using Common::Config::CfgUIPanelInfo;

namespace {

// Whether a panel gives way to one that opens.
bool GivesWay(const CfgUIPanelInfo& info, const CfgUIPanelInfo& opening) {
    const int layer = info.layer();
    // A panel that opens on layer 2 leaves layer 1 alone, while layers 2 and 3 give way unless
    // dont_close_by_other is set.
    return !info.dont_close_by_other() && layer >= opening.layer() && layer != LayerRoots::LAYER_SPECIAL &&
           layer != LayerRoots::LAYER_CINEMA && layer != LayerRoots::LAYER_TOP;
}

}

void PanelCoreManager::DealPopUI(UIPanelInfo& panel) {
    if (panel.active && !Contains(m_activePopPanelList, panel.m_PanelName))
        OpenPopUI(panel);
    else if (!panel.active && std::erase(m_activePopPanelList, panel.m_PanelName) > 0)
        ClosePopUI(panel);
}

void PanelCoreManager::OpenPopUI(UIPanelInfo& panel) {
    // Saved before the panel joins the list and before CloseOther shortens it, so that OpenOther
    // can ask for what was open until now.
    if (!panel.m_Opener.empty())
        m_panelStack.push_back(m_activePopPanelList);
    m_activePopPanelList.push_back(panel.m_PanelName);
    const Names closed = CloseOther(panel);
    // The scripts of those that went may have closed it already.
    if (!panel.active)
        return;
    const CfgUIPanelInfo& info = *panel.cfgUIPanelInfo();
    if (info.layer() == 1 && !info.showmain())
        ShowMain(false);
    Open(panel);
    // Opening may run scripts that close the panel again; then there is no way back to record.
    if (panel.active)
        AddPanelToBackspace(panel, closed);
}

void PanelCoreManager::ClosePopUI(UIPanelInfo& panel) {
    CloseInternal(panel);
    const CfgUIPanelInfo& info = *panel.cfgUIPanelInfo();
    if (info.layer() == 1 && m_cinemaPanelList.empty()) {
        if (!info.showmain() && IsShowMain())
            ShowMain(true);
        if (info.task_track())
            CallLuaMethodManager::CloseUICheckTaskAutoTrack();
    }
    OpenOther(panel);
}

PanelCoreManager::Names PanelCoreManager::CloseOther(UIPanelInfo& opening) {
    const CfgUIPanelInfo& openingInfo = *opening.cfgUIPanelInfo();
    Names kept;
    if (!openingInfo.enable_exclusion())
        return kept;
    // Walks a copy, as closing shortens the list; a name that a script has closed meanwhile fails
    // the second check.
    for (const std::string& name : Names(m_activePopPanelList)) {
        UIPanelInfo& panel = GetPanelInfo(name);
        const CfgUIPanelInfo* const info = panel.cfgUIPanelInfo();
        if (&panel == &opening || !Contains(m_activePopPanelList, name) || !info || !GivesWay(*info, openingInfo))
            continue;
        if (info->canbackspace()) {
            kept.push_back(name);
            // Asked while the panel is still open. Its script may close it here, hence the check
            // of active below.
            KeepForReturn(panel);
        }
        if (panel.active)
            CloseInternal(name);
    }
    return kept;
}

void PanelCoreManager::KeepForReturn(UIPanelInfo& panel) {
    if (const Ref<Common::UIPanelBase> native = panel.uiPanelBase()) {
        ValueList values;
        native->GetBackspaceData(values);
        m_backspaceParamDic[panel.m_PanelName] = std::move(values);
    } else if (const Ref<Voltis::LuaBehaviour> script = panel.luaBehaviour()) {
        script->AddBackspaceParams();
    }
}

void PanelCoreManager::AddPanelToBackspace(UIPanelInfo& panel, const Names& closed) {
    const CfgUIPanelInfo& info = *panel.cfgUIPanelInfo();
    if (!info.canbackspace() || closed.empty())
        return;
    // With staticui the way back is kept here; otherwise the scripts keep it, and the name is
    // noted for CloseWindowToBackspaceCache.
    if (info.staticui()) {
        m_backspacePanelsDic[panel.m_PanelName] = closed;
    } else {
        CallLuaMethodManager::AddUIPanelToBackspace(panel.m_PanelName, closed);
        m_currBackspacePanelName = panel.m_PanelName;
    }
}

ValueList PanelCoreManager::BackspaceParams(const std::string& panelName) const {
    const auto found = m_backspaceParamDic.find(panelName);
    return found != m_backspaceParamDic.end() ? found->second : ValueList();
}

void PanelCoreManager::CloseWindowToBackspace(const std::string& panelName) {
    if (!IsPanelActive(panelName))
        return;
    ShowUIPanel(panelName, false);
    const auto displaced = m_backspacePanelsDic.extract(panelName);
    if (!displaced)
        return;
    for (const std::string& name : displaced.mapped())
        ShowUIPanel(name, true);
}

bool PanelCoreManager::CloseWindowToBackspaceCache() {
    const std::string name = std::exchange(m_currBackspacePanelName, {});
    if (!name.empty())
        CallLuaMethodManager::CloseWindowToBackspace(name);
    return !name.empty();
}

void PanelCoreManager::OpenOther(UIPanelInfo& panel) {
    if (panel.m_Opener.empty() || m_panelStack.empty())
        return;
    // Cleared so that one opening takes one saved list. The list leaves the stack before panels
    // open, since those may use the stack too. With "A" open, "B" opened by "A" saves {"A"};
    // closing "B" asks for "A" again.
    panel.m_Opener.clear();
    const Names earlier = std::move(m_panelStack.back());
    m_panelStack.pop_back();
    for (const std::string& name : earlier)
        ShowUIPanel(name, true);
}

// With A and B in each other's groups, opening A closes B; B's own pass finds A in m_requested and
// leaves it alone. The state is read once, since scripts may change it during the loop.
void PanelCoreManager::DealExclusionUI(UIPanelInfo& panel) {
    const bool isOpen = panel.active;
    for (const std::string& name :
         UIPanelConfigManager::GetInstance().GetCfgUIExclusionPanelList(panel.cfgUIPanelInfo()->exclusion_id())) {
        // Groups may name each other's panels.
        if (!name.empty() && !Contains(m_requested, name))
            ShowUIPanel(name, !isOpen);
    }
}

}

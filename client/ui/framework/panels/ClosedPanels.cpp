/*
 * Opens panels and unloads closed ones: when an opening finds too many of them, in the passes of
 * DoUpdate, and on demand in ClearAllUselessRes. These go through DestroyUIPanel, which decides
 * whether a panel may go. Showing a panel can also plan an unloading of interface resources, which
 * DoUpdate carries out when its time has come.
 */
#include "client/config/UIPanelConfigManager.h"
#include "client/lua/host/LuaManager.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/resources/preload/PreloadOwners.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "engine/frame/Clock.h"

// A closed panel stays loaded, so that it opens at once the next time. How long depends on the device.
namespace Ombrin {

using namespace engine;

namespace {

constexpr std::size_t MostKept = 5;
constexpr int FramesBetweenPasses = 10;
constexpr int NeverDestroyed = 100;

}

void PanelCoreManager::Open(UIPanelInfo& panel) {
    std::erase(m_closePanelList, panel.m_PanelName);
    // One panel at most goes per opening, and DestroyUIPanel may refuse it, so five is no hard
    // limit. The name is copied because DestroyUIPanel erases it from the very list that it would
    // refer to.
    if (m_closePanelList.size() > MostKept)
        DestroyUIPanel(std::string(m_closePanelList.front()));
    panel.ShowPanel(Bind<&PanelCoreManager::OnPanelShow>(this));
}

void PanelCoreManager::OnPanelShow(UIPanelInfo& panel) {
    UIPanelConfigManager& config = UIPanelConfigManager::GetInstance();
    const auto* const layer = config.GetCfgUILayerInfo(panel.Layer());
    const double now = Clock::Time();
    if (layer && layer->enable_unload() && now - m_lastUnloadUIResTime > s_unload_interval) {
        // The interval counts from the planning, not from the unloading: with an interval of 60
        // and a delay of 5, a showing at 100 unloads at 105, and the next plan can be made after
        // 160.
        m_lastUnloadUIResTime = now;
        m_staUnloadUIResTime = now + config.unload_fixed();
    }
}

void PanelCoreManager::DoUpdate(float) {
    if (m_staUnloadUIResTime && Clock::Time() >= *m_staUnloadUIResTime) {
        m_staUnloadUIResTime.reset();
        Common::ResourceManager::UnloadRes(Common::EUnloadResType::EUnloadRes_UI);
    }
    if (Clock::Frame() % FramesBetweenPasses != 0)
        return;
    // Destroying one takes long enough for a frame.
    for (const std::string& name : Names(m_closePanelList)) {
        // The loop runs over a copy, as DestroyUIPanel erases the name from m_closePanelList.
        if (DestroyUIPanel(name, true))
            break;
    }
    CheckUIRootShow();
}

bool PanelCoreManager::DestroyUIPanel(const std::string& panelName, bool auto_delete, bool returnLogin) {
    const auto found = m_panelInfos.find(panelName);
    const auto* const info = found != m_panelInfos.end() ? found->second->cfgUIPanelInfo() : nullptr;
    const int level = PreloadOwners::Get().DeviceLevel();
    // A destroy_type of 3 keeps the panel on a device of level 2 unless returnLogin is set;
    // NeverDestroyed keeps it even then.
    if (!info || info->destroy_type() == NeverDestroyed || (info->destroy_type() > level && !returnLogin))
        return false;
    UIPanelInfo& panel = *found->second;
    // Further conditions for the passes of DoUpdate, which returnLogin does not lift.
    if (auto_delete && (info->remove_type() > level || Clock::Time() < panel.destroy_time || !panel.isLoaded()))
        return false;
    if (panel.active) {
        LogWarning("{0} is Active", panelName);
        return false;
    }
    std::erase(m_closePanelList, panelName);
    return panel.UnloadPanel();
}

void PanelCoreManager::ClearAllUselessRes(bool returnLogin) {
    // A copy again, since the list shrinks meanwhile; it is gone through from the back.
    const Names closed = m_closePanelList;
    for (auto name = closed.rbegin(); name != closed.rend(); ++name)
        DestroyUIPanel(*name, false, returnLogin);
    if (const auto scripts = Voltis::LuaManager::Instance())
        scripts->LuaGC();
}

}

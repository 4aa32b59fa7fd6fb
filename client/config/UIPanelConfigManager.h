#pragma once

#include "client/core/base/SingleManager.h"
#include "schema/config/panel.pb.h"

namespace Ombrin {

// How panels behave, as the configuration "panel_config" says.
class UIPanelConfigManager : public SingletonBase<UIPanelConfigManager> {
public:
    // None until the configuration is there; each use looks for it again.
    const Common::Config::CfgUIPanelConfig* cfgUIPanelConfig();

    // Panels that are not listed share one entry. None without either.
    const Common::Config::CfgUIPanelInfo* GetCfgUIPanelInfo(const std::string& panelName);
    const Common::Config::CfgUILayerInfo* GetCfgUILayerInfo(int layer);
    // The panels of an exclusion group.
    std::vector<std::string> GetCfgUIExclusionPanelList(int id);

    // Seconds from the opening of a panel to the unloading that it calls for.
    float unload_fixed();
    // Whether a panel has the same id whenever it is loaded.
    bool pid_only();

private:
    const Common::Config::CfgUIPanelConfig* m_cfgUIPanelConfig = nullptr;
    std::map<std::string, const Common::Config::CfgUIPanelInfo*, std::less<>> m_cfgPanelInfos;
};

}

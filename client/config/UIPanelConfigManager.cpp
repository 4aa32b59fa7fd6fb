#include "client/config/UIPanelConfigManager.h"

#include "client/config/XmlCfgManager.h"

namespace Ombrin {

using namespace Common::Config;

const CfgUIPanelConfig* UIPanelConfigManager::cfgUIPanelConfig() {
    if (m_cfgUIPanelConfig)
        return m_cfgUIPanelConfig;
    m_cfgUIPanelConfig = Common::XmlCfgManager::GetInstance().GetXmlConfigByName<CfgUIPanelConfig>("panel_config");
    if (m_cfgUIPanelConfig) {
        for (const CfgUIPanelInfo& info : m_cfgUIPanelConfig->panel_list().panel_info())
            m_cfgPanelInfos[info.name()] = &info;
    }
    return m_cfgUIPanelConfig;
}

const CfgUIPanelInfo* UIPanelConfigManager::GetCfgUIPanelInfo(const std::string& panelName) {
    const CfgUIPanelConfig* const config = cfgUIPanelConfig();
    if (!config || panelName.empty())
        return nullptr;
    const auto found = m_cfgPanelInfos.find(panelName);
    if (found != m_cfgPanelInfos.end())
        return found->second;
    return config->has_def_panel_info() ? &config->def_panel_info() : nullptr;
}

const CfgUILayerInfo* UIPanelConfigManager::GetCfgUILayerInfo(int layer) {
    if (const CfgUIPanelConfig* const config = cfgUIPanelConfig()) {
        for (const CfgUILayerInfo& info : config->layer_list().layer_info()) {
            if (info.layer() == layer)
                return &info;
        }
    }
    return nullptr;
}

std::vector<std::string> UIPanelConfigManager::GetCfgUIExclusionPanelList(int id) {
    const CfgUIPanelConfig* const config = id != 0 ? cfgUIPanelConfig() : nullptr;
    if (config) {
        for (const CfgUIExclusionInfo& group : config->exclusion_info()) {
            if (group.id() == id)
                return {group.panel_name().begin(), group.panel_name().end()};
        }
    }
    return {};
}

float UIPanelConfigManager::unload_fixed() {
    return cfgUIPanelConfig() ? m_cfgUIPanelConfig->unload_fixed() : 0;
}

bool UIPanelConfigManager::pid_only() {
    return cfgUIPanelConfig() && m_cfgUIPanelConfig->pid_only();
}

}

#include "client/ui/game/RovazeriManager.h"

#include "client/config/XmlCfgManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "schema/config/rovazeri.pb.h"

namespace Ombrin {

using namespace Common::Config;

namespace {

// None without a configuration.
const CfgRovazeriConfig* RovazeriConf() {
    return Common::XmlCfgManager::GetInstance().GetXmlConfigByName<CfgRovazeriConfig>("rovazeri_config");
}

}

void RovazeriManager::SetIsRovazeri(int gateway_id) {
    const CfgRovazeriConfig* const config = RovazeriConf();
    m_isRovazeri = config && std::ranges::count(config->gateway_id(), gateway_id) > 0;
}

bool RovazeriManager::IsRovazeri() const {
    if (!EntityManager::GetInstance().userEntity() && OmbrinGame::s_IsLuaReady)
        return CallLuaMethodManager::IsSelfRovazeriServer();
    return m_isRovazeri;
}

bool RovazeriManager::IsRovazeriHidePanel(const std::string& panelName) const {
    if (panelName.empty() || !IsRovazeri())
        return false;
    const CfgRovazeriConfig* const config = RovazeriConf();
    return config && std::ranges::count(config->hide_panel(), panelName) > 0;
}

void RovazeriManager::DestroyRovazeriUI(const std::string& panelName, const engine::Ref<engine::Object>& obj) const {
    const CfgRovazeriConfig* const config = RovazeriConf();
    if (!obj || !config)
        return;
    const auto& panels = config->destroy_ui();
    const auto panel = std::ranges::find(panels, panelName, &RovazeriUIDestroyConfig::panel_name);
    if (panel == panels.end())
        return;
    for (const std::string& path : panel->ui_path()) {
        const auto part = path.empty() ? nullptr : ObjectCommonUtils::GetChild(obj, path);
        if (part)
            part->DestroyNow();
    }
}

}

/*
 * Decides whether the player's server gets the reduced interface, and which panels and parts that
 * leaves out by configuration. The check for hidden panels includes the mode; the removal of parts
 * does not and leaves that to its caller.
 */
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

const CfgRovazeriConfig& RovazeriConf() {
    return Common::Configuration<CfgRovazeriConfig>("rovazeri_config");
}

}

void RovazeriManager::SetIsRovazeri(int gateway_id) {
    m_isRovazeri = Contains(RovazeriConf().gateway_id(), gateway_id);
}

bool RovazeriManager::IsRovazeri() const {
    // The scripts are asked only while there is no user entity and they are ready. In all other
    // cases the flag from SetIsRovazeri counts.
    if (!FindUser() && OmbrinGame::s_IsLuaReady)
        return CallLuaMethodManager::IsSelfRovazeriServer();
    return m_isRovazeri;
}

bool RovazeriManager::IsRovazeriHidePanel(const std::string& panelName) const {
    return !panelName.empty() && IsRovazeri() && Contains(RovazeriConf().hide_panel(), panelName);
}

void RovazeriManager::DestroyRovazeriUI(const std::string& panelName, const engine::Ref<engine::Object>& obj) const {
    // Only the first record of that panel counts.
    const auto* const panel = FindFirst(RovazeriConf().destroy_ui(), &RovazeriUIDestroyConfig::panel_name, panelName);
    if (!obj || !panel)
        return;
    for (const std::string& path : panel->ui_path()) {
        const auto part = path.empty() ? nullptr : ObjectCommonUtils::GetChild(obj, path);
        // Gone at once, so the next path is looked up among what is left.
        if (part)
            part->DestroyNow();
    }
}

}

#pragma once

#include "client/core/base/BaseManager.h"
#include "engine/object/Object.h"

namespace Ombrin {

// Servers under review show a reduced interface: some panels never open, and others lack parts.
class RovazeriManager : public Singleton<RovazeriManager> {
public:
    // By the gateway of the player's server.
    void SetIsRovazeri(int gateway_id);
    // Until the player's character is there the scripts know it.
    bool IsRovazeri() const;
    bool IsRovazeriHidePanel(const std::string& panelName) const;
    void DestroyRovazeriUI(const std::string& panelName, const engine::Ref<engine::Object>& obj) const;

private:
    bool m_isRovazeri = false;
};

}

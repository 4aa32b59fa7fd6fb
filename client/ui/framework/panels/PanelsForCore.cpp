/*
 * Passes the calls of PanelServices on to PanelCoreManager unchanged, so that lower layers can
 * reach panels without including the manager's header.
 */
#include "client/ui/framework/panels/PanelsForCore.h"

#include "client/core/neighbours/PanelServices.h"
#include "client/ui/framework/panels/PanelCoreManager.h"

namespace Ombrin {

namespace {

class PanelsForCore : public PanelServices {
    static PanelCoreManager& Panels() { return PanelCoreManager::GetInstance(); }

    void ShowUIPanel(const std::string& panel, bool active, const std::string& opener) override {
        Panels().ShowUIPanel(panel, active, opener);
    }
    void PreloadPanel(const std::string& panel) override { Panels().PreloadPanel(panel); }
    void ChangeSceneCloseAllUI(bool force) override { Panels().ChangeSceneCloseAllUI(force); }
    void ChangeCanvasTopAllFont() override { Panels().ChangeCanvasTopAllFont(); }
};

}

// The adapter holds no state and fetches the manager at each call; its ownership passes to
// PanelServices.
void InstallPanelsForCore() {
    PanelServices::Install(std::make_unique<PanelsForCore>());
}

}

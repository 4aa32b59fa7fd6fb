/*
 * Joins the game interface to the layers below it, which know only abstract services. Four small
 * classes without state of their own pass the calls of those services on to the managers of the
 * interface, and InstallGameInterface hands them over. AddGameInterfaceTypes registers the
 * component types, and OpenFirstPanels shows the panels of the start.
 */
#include "client/ui/game/GameInterface.h"

#include "client/characters/models/RoleStage.h"
#include "client/core/neighbours/FightDisplay.h"
#include "client/core/neighbours/InterfaceServices.h"
#include "client/core/neighbours/PanelConst.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/framework/panels/PanelOwners.h"
#include "client/ui/framework/widgets/layout/AutoUIScale.h"
#include "client/ui/game/CustomWindow.h"
#include "client/ui/game/RovazeriManager.h"
#include "client/ui/game/avatars/OmbrinUIAvatar.h"
#include "client/ui/game/figures/ModelRotate.h"
#include "client/ui/game/guide/GuideTypes.h"
#include "client/ui/game/heads/HeadInfoManager.h"
#include "client/ui/game/heads/HeadTypes.h"
#include "client/ui/game/hud/AutoTextBg.h"
#include "client/ui/game/hud/HeldStick.h"
#include "client/ui/game/hud/UIJoystickControlPanel.h"
#include "client/ui/game/hud/UIMainWindowPanel.h"
#include "client/ui/game/hud/UISkillBarPanel.h"
#include "client/ui/game/prompts/ScreenPromptManager.h"
#include "client/ui/game/prompts/UIScreenFxPanel.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"
#include "client/ui/game/scenes/SceneTypes.h"

namespace Ombrin {

namespace {

class InterfaceForCore : public InterfaceServices {
    void SetScreenScale(float scale) override {
        // Without a scaler the scale is dropped; nothing here keeps it for later.
        if (const auto& interface = AutoUIScale::Instance())
            interface->SetScreenScale(scale);
    }
    bool IsRovazeri() override { return RovazeriManager::GetInstance().IsRovazeri(); }
};

// Answers the panel code on two matters: what the reduced interface leaves out, and which scene
// lies behind a panel. A background is dropped by the name of its panel alone, so that has to be
// the name it was loaded with.
class InterfaceForPanels : public PanelOwners {
    bool IsHiddenInReview(const std::string& panel) override {
        return RovazeriManager::GetInstance().IsRovazeriHidePanel(panel);
    }
    void RemovePartsForReview(const std::string& panel, engine::Object& object) override {
        // DestroyRovazeriUI does not look at the mode itself. Without this test the parts would go
        // on ordinary servers too, whereas IsRovazeriHidePanel above includes the test.
        if (RovazeriManager::GetInstance().IsRovazeri())
            RovazeriManager::GetInstance().DestroyRovazeriUI(panel, object);
    }
    void LoadUISceneBg(const std::string& scene, const std::string& panel) override {
        OmbrinUISceneManager::GetInstance().LoadUISceneBg(scene, panel);
    }
    void DropUISceneBg(const std::string& panel) override { OmbrinUISceneManager::GetInstance().DropUISceneBg(panel); }
};

// Passes on what a fight shows: numbers at the heads, the count of attacks and the state of the
// panels. The managers are looked up in each call, so installing this object touches none of them.
class InterfaceForFights : public FightDisplay {
    static PanelCoreManager& Panels() { return PanelCoreManager::GetInstance(); }

    void ShowHeadInfo(const HitNumber& hit) override { HeadInfoManager::GetInstance().ShowHeadInfo(hit); }
    void AddAttackCount() override { ScreenPromptManager::GetInstance().AddAttackCount(1); }
    void ClearAttackCount() override { ScreenPromptManager::GetInstance().ClearAttackCount(); }
    void CloseAllXPUseless() override { Panels().CloseAllXPUseless(); }
    void RestoreAllXPUseless() override { Panels().RestoreAllXPUseless(); }
    bool IsOnShowFullScreen() override { return Panels().IsOnShowFullScreen(); }
    bool IsPanelLayerVisible(int layer) override { return Panels().IsPanelLayerVisible(layer); }
};

// On the role screens.
class FiguresThatTurn : public Common::RoleStage {
    // A role that is shown again keeps the ModelRotate it has and gets no second one.
    void LetTurn(engine::Object& role) override { role.GetOrAddComponent<ModelRotate>(); }
    void AttachObj(const engine::Ref<Common::CharacterInstance>& role, const Common::RolePlace& place) override {
        // The role is used without a test, so it must not be empty.
        SelectRotateModel::AttachObj(role->GetTransform(), place);
    }
};

}

void InstallGameInterface() {
    // Each service takes ownership of its object through the pointer, so none of them ends with
    // this function.
    Common::RoleStage::Install(std::make_unique<FiguresThatTurn>());
    InterfaceServices::Install(std::make_unique<InterfaceForCore>());
    PanelOwners::Install(std::make_unique<InterfaceForPanels>());
    FightDisplay::Install(std::make_unique<InterfaceForFights>());
    InstallHeads();
}

void OpenFirstPanels() {
    using namespace PanelConst;
    // Opens them in the order of the list, each under a guard of its own, so that a panel that
    // fails does not keep those behind it from opening.
    for (const char* const panel :
         {Panel_Bubble, Panel_OperationActivity, Panel_MainWindow, Panel_MainInterface, Panel_Head})
        engine::Guarded(panel, [panel] { PanelCoreManager::GetInstance().ShowUIPanel(panel, true); });
}

void AddGameInterfaceTypes() {
    // A new component that content names needs an entry here or in one of the three functions
    // below.
    engine::Types::Add<UIMainWindowPanel, UIJoystickControlPanel, UIBatteryPanel, UISkillBarPanel, UISkillBarItem,
                       UIFlySkillItem, StickPart, AutoTextBg>();
    engine::Types::Add<UIScreenFxPanel, UIScreenFxInfo, CustomWindow, OmbrinUIAvatar>();
    AddInterfaceSceneTypes();
    AddHeadTypes();
    AddGuideTypes();
}

}

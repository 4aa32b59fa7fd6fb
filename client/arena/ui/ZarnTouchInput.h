#pragma once

#include "client/arena/fight/Ability.h"
#include "client/arena/ui/FadingPanel.h"
#include "client/arena/ui/ZarnJoystick.h"
#include "client/ui/framework/widgets/effects/UIFxController.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace Vortak_UI {

// The stick that moves the player, and a button for the ability that the scripts have chosen. The button keeps the
// first one that it fires, for the whole game.
class ZarnTouchInput final : public FadingPanel {
public:
    engine::Ref<ZarnJoystick> joystickMove;
    engine::Ref<engine::Image> buttonCDImage;
    engine::Ref<engine::Text> buttonCDText;
    // Shows that the ability is ready, so many seconds after it is; in the first levels only.
    engine::Ref<Ombrin::UIFxController> uiFxController;
    int fxLevel = 0, fxTime = 0;

    ZarnTouchInput() : FadingPanel(true) {}
    static void Fields(engine::FieldList& fields);
    void EachFrame() override;

    void OnSkillFireButton();
    void OnMenuButton();
    void StartOver();

private:
    void ShowHero(bool isRunning);
    void CoolDown(float seconds);
    void ShowSeconds();
    void TellReady(float seconds);

    bool m_isHeroRunning = false;
    std::shared_ptr<Vortak::Ability> m_ability;
    // Also at first, so that a game begins with showing the button.
    bool m_isCoolingDown = true;
    float m_cdTime = 0, m_cdMaxTime = 1;
    // Until the number is written anew.
    float m_updateTime = 1;
    // Until the ability is shown to be ready.
    std::optional<float> m_fxUpdateTime;
};

}

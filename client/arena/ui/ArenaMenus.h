#pragma once

#include "client/arena/ui/FadingPanel.h"
#include "engine/ui/Text.h"

namespace Vortak_UI {

// What is seen while the player pauses. The pointer is hidden when it goes, until somebody moves the mouse.
class UIPauseMenu final : public FadingPanel {
public:
    UIPauseMenu() : FadingPanel(false) {}
};

// For levels that show their end by themselves.
class UIGameOver final : public FadingPanel {
public:
    engine::Ref<engine::Text> lbTitle;
    engine::Ref<engine::Object> butContinueObj;

    UIGameOver() : FadingPanel(false) {}
    static void Fields(engine::FieldList& fields);

    void ShowResult(bool won, bool canContinueWhenLost);
};

// Content marks things with them.
class UIAbilityButton final : public engine::Component {};
class UICursor final : public engine::Component {};
class UIObjectiveDisplay final : public engine::Component {};

}

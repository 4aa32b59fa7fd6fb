/*
 * Fills in the title and the continue button of the panel that ends a level, then lets FadingPanel
 * fade it in.
 */
#include "client/arena/ui/ArenaMenus.h"

#include "engine/input/Input.h"

namespace Vortak_UI {

void UIGameOver::ShowResult(bool won, bool canContinueWhenLost) {
    engine::Input::ShowPointer(true);
    if (lbTitle)
        lbTitle->SetText(won ? "Level Cleared!" : "Level Lost");
    // After a win the button shows whatever canContinueWhenLost says.
    if (butContinueObj)
        butContinueObj->SetActive(won || canContinueWhenLost);
    Show();
}

void UIGameOver::Fields(engine::FieldList& fields) {
    fields.Add("lbTitle", &UIGameOver::lbTitle);
    fields.Add("butContinueObj", &UIGameOver::butContinueObj);
}

}

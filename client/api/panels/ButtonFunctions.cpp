/*
 * Gives scripts a button's label, its clicks and its look. Clicks are listened to through the
 * panel, which is also asked to forget them, so both calls need the same panel and button.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/ui/framework/widgets/buttons/PressFeedback.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace Ombrin {

using engine::Button;
using engine::Ref;
using engine::Text;
using Voltis::PanelWidgets;

namespace {

constexpr auto SetButtonValue = [](Button& button, std::string content) {
    // A button without a Text is left as it is.
    if (const Ref<Text> text = button.GetObject().GetComponentInChildren<Text>())
        text->SetText(std::move(content));
};

constexpr auto GetButtonValue = [](Button& button) -> std::string {
    // Reads the child at "Text" by its place, while SetButtonValue writes to whichever Text the
    // search among the children finds. Without that child the answer is an empty string.
    const Ref<Text> text = ObjectCommonUtils::GetChildComponent<Text>(button.GetObject(), "Text");
    return text ? text->GetText() : std::string();
};

constexpr auto SetButtonGray = [](Button& button, bool state) {
    const auto image = button.GetComponent<engine::Image>();
    // Image and text are both optional; the button's own interactivity changes either way.
    if (image) {
        ShowGray(*image, state);
        // A grey image takes no hits, and passing false gives them back.
        image->SetTakesHits(!state);
    }
    if (const Ref<Text> text = button.GetObject().GetComponentInChildren<Text>())
        ShowGray(*text, state);
    button.SetInteractive(!state);
};

}

PanelRows ButtonFunctions() {
    return {
        {"SetButtonValue", SetButtonValue},
        {"GetButtonValue", GetButtonValue},
        {"ButtonAddClick", [](PanelWidgets& panel, Button& button,
                              const LuaFunction& clicked) { panel.Listen(button, button.clicked, clicked); }},
        {"ButtonRemoveClick", [](PanelWidgets& panel, Button& button) { panel.Forget(button); }},
        {"SetButtonInteractable", [](Button& button, bool isInteractive) { button.SetInteractive(isInteractive); }},
        {"SetButtonGray", SetButtonGray},
        {"SetButtonScaleInvalid", [](ButtonScaleForClick& effect, bool isOff) { effect.SetIsVaild(isOff); }},
    };
}

}

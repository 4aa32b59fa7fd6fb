/*
 * Keeps the enabled buttons of both meanings in one list, in the order in which they were enabled,
 * and clicks the latest one with the meaning asked for.
 */
#include "client/ui/framework/widgets/buttons/KeyButton.h"

#include "engine/base/Service.h"
#include "engine/ui/PointerEvent.h"

namespace Ombrin {

namespace {

std::vector<engine::Ref<KeyButton>>& Shown() {
    struct List {
        std::vector<engine::Ref<KeyButton>> buttons;
    };
    return engine::Service<List>::Get().buttons;
}

}

bool KeyButton::ClickLatest(Meaning wanted) {
    const std::vector<engine::Ref<KeyButton>>& shown = Shown();
    // Searched from the end: with Leave, GoOn, Leave in the list, GoOn finds the second, though a
    // later button follows it.
    const auto latest = std::find_if(shown.rbegin(), shown.rend(), [wanted](const engine::Ref<KeyButton>& button) {
        return button->meaning == wanted;
    });
    if (latest == shown.rend())
        return false;
    engine::PointerEvent click;
    engine::Execute<&engine::PointerClickHandler::OnPointerClick>((*latest)->GetObject(), click);
    return true;
}

void KeyButton::Enabled() {
    Shown().emplace_back(this);
}

void KeyButton::Disabled() {
    std::erase(Shown(), engine::Ref<KeyButton>(this));
}

void KeyButton::Fields(engine::FieldList& fields) {
    // In the order of Meaning.
    fields.Add("meaning", &KeyButton::meaning, {"leave", "goOn"});
}

}

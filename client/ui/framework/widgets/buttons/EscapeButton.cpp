/*
 * Keeps the enabled buttons in one list, in the order in which they were enabled, and sends a
 * click to the object of the last. Disabling takes a button out wherever it stands, so enabling it
 * again puts it on top.
 */
#include "client/ui/framework/widgets/buttons/EscapeButton.h"

#include "engine/base/Service.h"
#include "engine/ui/PointerEvent.h"

namespace Ombrin {

namespace {

std::vector<engine::Ref<EscapeButton>>& Shown() {
    struct List {
        std::vector<engine::Ref<EscapeButton>> buttons;
    };
    return engine::Service<List>::Get().buttons;
}

}

bool EscapeButton::ClickLatest() {
    if (Shown().empty())
        return false;
    engine::PointerEvent click;
    engine::Execute<&engine::PointerClickHandler::OnPointerClick>(Shown().back()->GetObject(), click);
    return true;
}

void EscapeButton::Enabled() {
    Shown().emplace_back(this);
}

void EscapeButton::Disabled() {
    std::erase(Shown(), engine::Ref<EscapeButton>(this));
}

}

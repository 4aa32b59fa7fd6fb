#pragma once

#include "engine/object/Component.h"

namespace Ombrin {

// The escape key clicks its object, unless another one has appeared since: it closes the topmost window.
class EscapeButton : public engine::Component {
public:
    // False when there is none to click.
    static bool ClickLatest();

    void Enabled() override;
    void Disabled() override;
    static void Fields(engine::FieldList&) {}
};

}

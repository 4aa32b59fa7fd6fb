#pragma once

#include "engine/object/Component.h"

namespace Ombrin {

// A key clicks its object, unless another one for it has appeared since. Escape closes the topmost window; Enter and
// the space bar go on with what is being told.
class KeyButton : public engine::Component {
public:
    enum class Meaning { Leave, GoOn };
    Meaning meaning = Meaning::Leave;

    // False when there is none to click.
    static bool ClickLatest(Meaning wanted);

    void Enabled() override;
    void Disabled() override;
    static void Fields(engine::FieldList& fields);
};

}

#pragma once

#include "engine/object/Object.h"

namespace Ombrin {

// On a panel: what its script makes copies of, once, to fill a list.
class PanelTemplates : public engine::Component {
public:
    std::vector<engine::Ref<engine::Object>> templates;
    // Copies so far: the number of the next one.
    int copyCount = 0;

    static void Fields(engine::FieldList& fields) { fields.Add("templates", &PanelTemplates::templates); }
};

}

#pragma once

#include "engine/object/Object.h"

namespace Ombrin {

// On the root of every cutscene.
class CutsceneInfo : public engine::Component {
public:
    // Panels that it will show.
    std::vector<std::string> m_PreloadUI;

    static void Fields(engine::FieldList& fields) { fields.Add("preloadUI", &CutsceneInfo::m_PreloadUI); }
};

}

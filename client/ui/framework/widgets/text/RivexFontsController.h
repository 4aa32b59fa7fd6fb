#pragma once

#include "engine/object/Object.h"
#include "engine/text/Font.h"

namespace Ombrin {

// Fonts that others pick by their names.
class RivexFontsController : public engine::Component {
public:
    std::vector<engine::Ref<engine::Font>> mFonts;

    // The first of that name; none when there is none.
    engine::Ref<engine::Font> GetUIFontByName(std::string_view name) const;
    static void Fields(engine::FieldList& fields);
};

}

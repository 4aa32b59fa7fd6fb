/*
 * Finds a font by its exact name among those set in mFonts; empty entries are skipped and the
 * first match wins.
 */
#include "client/ui/framework/widgets/text/RivexFontsController.h"

namespace Ombrin {

void RivexFontsController::Fields(engine::FieldList& fields) {
    fields.Add("mFonts", &RivexFontsController::mFonts);
}

engine::Ref<engine::Font> RivexFontsController::GetUIFontByName(std::string_view name) const {
    for (const engine::Ref<engine::Font>& font : mFonts) {
        if (font && font->Name() == name)
            return font;
    }
    return {};
}

}

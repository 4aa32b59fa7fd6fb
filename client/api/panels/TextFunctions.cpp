/*
 * Gives scripts the rows that read and change the texts of a panel. A row pairs a script name with
 * a function that, as a rule, takes the widget first and the script's values after it; small
 * helpers turn byte lists and colour strings into engine colours. SetBoardSize is the exception:
 * it touches no widget and goes to the clipboard.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/platform/android/PluginTool.h"
#include "client/ui/framework/widgets/shapes/RivexGradient.h"
#include "client/ui/framework/widgets/text/Outline.h"
#include "client/ui/framework/widgets/text/RivexRichText.h"
#include "client/ui/framework/widgets/text/Typewriter.h"

namespace Ombrin {

using engine::Colour;
using engine::Text;
using Xj::UI::Outline;

namespace {

// Red, green, blue and alpha, 0 to 255.
constexpr auto SetColourOfBytes = [](Text& text, const std::vector<int>& rgba) {
    // at() throws for a list of fewer than four values, before the text is changed. Nothing is
    // clamped: 255 gives 1, 51 gives 0.2 and 510 would give 2.
    const auto part = [&rgba](std::size_t index) { return static_cast<float>(rgba.at(index)) / 255; };
    text.SetColour({part(0), part(1), part(2), part(3)});
};

// What is no colour shows nothing.
Colour ToColour(std::string_view text) {
    return engine::ParseColour(text).value_or(Colour{0, 0, 0, 0});
}

constexpr auto SetGradient = [](RivexGradient& gradient, std::string_view top, std::string_view bottom) {
    gradient.m_BottomColor = ToColour(bottom);
    gradient.m_TopColor = ToColour(top);
};

// GetOrAddComponent reuses the limiter of an earlier call, so calling again changes the count and
// does not stack components.
constexpr auto LimitCharacters = [](Text& text, int count) {
    text.GetObject().GetOrAddComponent<LimitVisibleCharacters>()->SetVisibleCharacterCount(count);
};

void CopyText(const std::string& text) {
    // An empty text leaves the clipboard as it was.
    if (!text.empty())
        PluginTool::instance().CopyToClipboard(text);
}

}

PanelRows TextFunctions() {
    // SetTextColor stands for two rows: four floats that are passed on unchanged, or one list of
    // bytes.
    return {
        {"SetTextValue", [](Text& text, std::string value) { text.SetText(std::move(value)); }},
        {"GetTextValue", [](Text& text) { return text.GetText(); }},
        {"SetTextSize", [](Text& text, int size) { text.SetFontSize(size); }},
        {"SetTextColor",
         [](Text& text, float r, float g, float b, float a) {
             text.SetColour({r, g, b, a});
         }},
        {"SetTextColor", SetColourOfBytes},
        {"GetTextPreferredWidth", [](Text& text) { return text.PreferredWidth(); }},
        {"GetTextPreferredHeight", [](Text& text) { return text.PreferredHeight(); }},
        {"SetRichTextValue", [](RivexRichText& text, std::string value) { text.SetText(std::move(value)); }},
        {"GetRichTextHeight",
         [](RivexRichText& text) { return static_cast<int>(text.GetRectTransform().SizeDelta().y); }},
        {"SetTextGradient", SetGradient},
        {"SetOutlineColor", [](Outline& outline, std::string_view colour) { outline.OutlineColor = ToColour(colour); }},
        {"SetOutlineWidth", [](Outline& outline, int width) { outline.OutlineWidth = width; }},
        {"SetTypewriterCount", OfPart(LimitCharacters)},
        {"SetBoardSize", &CopyText},
    };
}

}

#include "client/api/panels/PanelFunctions.h"
#include "client/platform/android/PluginTool.h"
#include "engine/ui/Text.h"

using engine::Colour;
using engine::Text;

namespace Ombrin {

namespace {

// Red, green, blue and alpha, 0 to 255.
constexpr auto SetColourOfBytes = [](Text& text, const std::vector<int>& rgba) {
    const auto part = [&rgba](std::size_t index) { return static_cast<float>(rgba.at(index)) / 255; };
    text.SetColour({part(0), part(1), part(2), part(3)});
};

void CopyText(const std::string& text) {
    if (!text.empty())
        PluginTool::instance().CopyToClipboard(text);
}

}

PanelRows TextFunctions() {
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
        {"SetBoardSize", &CopyText},
    };
}

}

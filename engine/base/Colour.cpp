/*
 * Turns colours from floats to bytes and from text to floats, and mixes and compares them channel
 * by channel. `ParseColour` tries the names first and then the hexadecimal forms. Both ways lead
 * through `Colour8`, so a parsed channel is a multiple of 1/255.
 */
#include "engine/base/Colour.h"

#include <charconv>
#include <cmath>

#include "engine/base/Text.h"

namespace engine {

namespace {

constexpr std::pair<std::string_view, Colour8> NamedColours[] = {
    {"black", {0, 0, 0}},      {"white", {255, 255, 255}}, {"grey", {128, 128, 128}},   {"gray", {128, 128, 128}},
    {"red", {255, 0, 0}},      {"green", {0, 128, 0}},     {"blue", {0, 0, 255}},       {"yellow", {255, 255, 0}},
    {"orange", {255, 165, 0}}, {"purple", {128, 0, 128}},  {"cyan", {0, 255, 255}},     {"magenta", {255, 0, 255}},
    {"brown", {165, 42, 42}},  {"lime", {0, 255, 0}},      {"silver", {192, 192, 192}},
};

// 0.5 gives 127.5 and so 128. A channel above 1 would not fit in the byte without the clamp.
std::uint8_t Channel(float value) {
    return static_cast<std::uint8_t>(std::nearbyint(Clamp01(value) * 255.0f));
}

}

Colour8 Colour::To8() const {
    return {Channel(r), Channel(g), Channel(b), Channel(a)};
}

Colour Lerp(Colour from, Colour to, float part) {
    return {Lerp(from.r, to.r, part), Lerp(from.g, to.g, part), Lerp(from.b, to.b, part), Lerp(from.a, to.a, part)};
}

bool AreEqual(Colour a, Colour b) {
    const Vector4 difference = Vector4(a) - Vector4(b);
    return glm::dot(difference, difference) < 1e-10f;
}

std::optional<Colour> ParseColour(std::string_view text) {
    for (const auto& [name, colour] : NamedColours) {
        if (EqualsIgnoringCase(text, name))
            return colour;
    }
    // At most eight digits pass, which just fit into the 32 bits of `packed`.
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#')
        return std::nullopt;
    std::uint32_t packed = 0;
    const auto result = std::from_chars(text.data() + 1, text.data() + text.size(), packed, 16);
    // Every digit must have been used, so "#12345G" fails.
    if (result.ec != std::errc() || result.ptr != text.data() + text.size())
        return std::nullopt;
    // Adds full alpha at the low end: "#FF8000" becomes FF8000FF, with red in the top byte.
    if (text.size() == 7)
        packed = packed << 8 | 0xFF;
    const auto channel = [packed](int shift) { return static_cast<std::uint8_t>(packed >> shift); };
    return Colour(Colour8{channel(24), channel(16), channel(8), channel(0)});
}

}

/*
 * Reads vectors and colours from configuration texts and packs colours into single numbers. The
 * list forms lose their brackets first, are then split at commas and parsed piece by piece; one
 * bad piece makes the whole result empty. Hexadecimal colours go through FromRgba, so the packed
 * layout is defined by that function and its inverse ToRgba.
 */
#include "client/core/utilities/TypeParser.h"

#include <charconv>
#include <cmath>

#include "engine/base/Text.h"

namespace Ombrin::Common::Config::TypeParser {

namespace {

std::optional<std::uint32_t> ParseHexadecimal(std::string_view str) {
    std::uint32_t value = 0;
    // from_chars skips no blanks and takes no "0x". Since it stops quietly at the first foreign
    // character, the end is checked too: "12G4" would otherwise pass as 12.
    const auto [end, error] = std::from_chars(str.data(), str.data() + str.size(), value, 16);
    return error == std::errc() && end == str.data() + str.size() ? std::optional(value) : std::nullopt;
}

}

std::string_view TrimMidBracket(std::string_view str) {
    if (str.size() >= 2 && str.front() == '[' && str.back() == ']')
        return str.substr(1, str.size() - 2);
    return engine::Trim(str);
}

std::optional<engine::Vector3> ParseVector3(std::string_view str) {
    const std::vector<std::string_view> pieces = engine::Split(TrimMidBracket(str), ',');
    if (pieces.size() != 3)
        return std::nullopt;
    engine::Vector3 vector;
    for (int i = 0; i < 3; ++i) {
        const auto number = engine::ParseNumber(pieces[static_cast<std::size_t>(i)]);
        // NAN stands for an unreadable piece, so the one check below rejects it together with
        // infinities, including those from numbers too large for a float.
        vector[i] = static_cast<float>(number.value_or(NAN));
        if (!std::isfinite(vector[i]))
            return std::nullopt;
    }
    return vector;
}

std::optional<engine::Colour8> ParseColor(std::string_view str) {
    // Length alone does not settle the form: "10,20,30" has 8 characters, fails as hexadecimal at
    // the comma and goes on to the list below.
    if (str.size() == 8 || str.size() == 6) {
        if (const auto value = ParseHexadecimal(str))
            return FromRgba(static_cast<std::int32_t>(str.size() == 8 ? *value : *value << 8 | 0xFF));
    }
    const std::vector<std::string_view> pieces = engine::Split(TrimMidBracket(str), ',');
    if (pieces.size() != 3 && pieces.size() != 4)
        return std::nullopt;
    std::array<std::uint8_t, 4> channels{0, 0, 0, 255};
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const auto channel = engine::ParseInteger32(pieces[i]);
        if (!channel)
            return std::nullopt;
        // The cast wraps: 300 becomes 44 and -1 becomes 255.
        channels[i] = static_cast<std::uint8_t>(*channel);
    }
    return engine::Colour8{channels[0], channels[1], channels[2], channels[3]};
}

std::int32_t ToRgba(engine::Colour8 colour) {
    // The channels are widened to unsigned first, so shifting red into the top byte is well
    // defined. Red of 128 or more makes the result negative: opaque pure red is -16776961.
    return static_cast<std::int32_t>(std::uint32_t{colour.r} << 24 | std::uint32_t{colour.g} << 16 |
                                     std::uint32_t{colour.b} << 8 | colour.a);
}

engine::Colour8 FromRgba(std::int32_t rgba) {
    const auto bits = static_cast<std::uint32_t>(rgba);
    return {static_cast<std::uint8_t>(bits >> 24), static_cast<std::uint8_t>(bits >> 16),
            static_cast<std::uint8_t>(bits >> 8), static_cast<std::uint8_t>(bits)};
}

std::optional<std::int32_t> ParseColor2Int(std::string_view str) {
    const auto colour = ParseColor(str);
    return colour ? std::optional(ToRgba(*colour)) : std::nullopt;
}

}

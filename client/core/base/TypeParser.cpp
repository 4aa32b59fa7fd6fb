/*
 * Reads vectors and colours out of text, reporting failure by the return value and leaving a zero
 * result. Colours are first tried as bare hexadecimal and then as a list of numbers; ParseColor
 * unpacks what ParseColor2Int has packed.
 */
#include "client/core/base/TypeParser.h"

#include <charconv>

#include "engine/base/Text.h"

namespace Ombrin::Common::Config {

std::string_view TypeParser::TrimMidBracket(std::string_view text) {
    // Text inside brackets is returned as it stands, with its spaces.
    if (text.size() >= 2 && text.front() == '[' && text.back() == ']')
        return text.substr(1, text.size() - 2);
    return engine::Trim(text);
}

bool TypeParser::ParseVector3(std::string_view text, engine::Vector3& value) {
    value = engine::Vector3(0);
    const auto pieces = engine::Split(TrimMidBracket(text), ',');
    if (pieces.size() != 3)
        return false;
    // Filled apart from the result, so a bad third number does not leave two read ones in value.
    engine::Vector3 read(0);
    for (int i = 0; i < 3; ++i) {
        const auto number = engine::ParseNumber(pieces[static_cast<std::size_t>(i)]);
        if (!number)
            return false;
        read[i] = static_cast<float>(*number);
    }
    value = read;
    return true;
}

bool TypeParser::ParseColor2Int(std::string_view text, std::int32_t& colour) {
    colour = 0;
    std::uint32_t bits = 0;
    if (text.size() == 6 || text.size() == 8) {
        const auto read = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
        // All characters must be used: "12,3,4" also has six, but reading stops at the comma and
        // the list below takes it.
        if (read.ec == std::errc() && read.ptr == text.data() + text.size()) {
            // Six digits get full alpha: "FF8000" becomes 0xFF8000FF.
            colour = static_cast<std::int32_t>(text.size() == 8 ? bits : bits << 8 | 255);
            return true;
        }
    }
    const auto pieces = engine::Split(TrimMidBracket(text), ',');
    if (pieces.size() != 3 && pieces.size() != 4)
        return false;
    bits = 0;
    for (std::size_t i = 0; i < 4; ++i) {
        // A missing fourth number counts as alpha 255.
        const auto number = i < pieces.size() ? engine::ParseInteger(pieces[i]) : 255;
        if (!number)
            return false;
        bits = bits << 8 | static_cast<std::uint8_t>(*number);
    }
    colour = static_cast<std::int32_t>(bits);
    return true;
}

bool TypeParser::ParseColor(std::string_view text, engine::Colour8& colour) {
    std::int32_t packed = 0;
    const bool isRead = ParseColor2Int(text, packed);
    const auto channel = [packed](int shift) { return static_cast<std::uint8_t>(packed >> shift); };
    colour = {channel(24), channel(16), channel(8), channel(0)};
    return isRead;
}

}

#pragma once

#include "engine/base/Colour.h"

namespace Ombrin::Common::Config {

// Vectors and colours as configurations write them.
class TypeParser {
public:
    // Without one pair of enclosing square brackets; without them, trimmed.
    static std::string_view TrimMidBracket(std::string_view text);
    // "[1, 2.5, -3]" or "1,2.5,-3". The zero vector and false when the text is nothing of the kind.
    static bool ParseVector3(std::string_view text, engine::Vector3& value);
    // "RRGGBBAA", "RRGGBB", "[255, 128, 0]" or "255,128,0,64"; of each number the low byte counts. Gives 0xRRGGBBAA, or
    // 0 and false.
    static bool ParseColor2Int(std::string_view text, std::int32_t& colour);
    // The same as a colour; transparent black and false when the text is no colour.
    static bool ParseColor(std::string_view text, engine::Colour8& colour);
};

}

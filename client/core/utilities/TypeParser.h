#pragma once

#include "engine/base/Colour.h"
#include "engine/base/Math.h"

// Values that configuration records keep as texts.
namespace Ombrin::Common::Config::TypeParser {

// What stands between "[" and "]"; a text without them at its very ends only loses its outer blanks.
std::string_view TrimMidBracket(std::string_view str);

// "[1,2,3]" or "1, 2, 3".
std::optional<engine::Vector3> ParseVector3(std::string_view str);

// "RRGGBBAA", "RRGGBB", "[r,g,b]" or "[r,g,b,a]". Of a channel that is no byte the low 8 bits count.
std::optional<engine::Colour8> ParseColor(std::string_view str);

// A colour as one number, red in the top byte.
std::int32_t ToRgba(engine::Colour8 colour);
engine::Colour8 FromRgba(std::int32_t rgba);
std::optional<std::int32_t> ParseColor2Int(std::string_view str);

}

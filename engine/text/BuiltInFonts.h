#pragma once

namespace engine {

// The font files that are part of the program.
std::string_view LatinFontFile();
std::string_view ChineseFontFile();

}

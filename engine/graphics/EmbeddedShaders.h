#pragma once

#include <span>

namespace engine {

struct EmbeddedText {
    std::string_view fileName, text;
};

// The files of shaders/, put into the program by the build.
std::span<const EmbeddedText> EmbeddedShaders();

}

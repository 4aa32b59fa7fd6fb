#pragma once

namespace engine {

std::string ToBase64(std::string_view bytes);
// None unless the text is exactly what ToBase64 writes: no blanks, no missing padding.
std::optional<std::string> FromBase64(std::string_view text);

}

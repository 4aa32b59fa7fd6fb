#pragma once

namespace engine {

// In lower-case hexadecimal digits.
std::string Sha1Of(std::string_view bytes);

}

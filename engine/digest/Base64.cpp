/*
 * Converts bytes to Base64 and back through nettle, and is stricter in reading than the library.
 */
#include "engine/digest/Base64.h"

#include <nettle/base64.h>

namespace engine {

std::string ToBase64(std::string_view bytes) {
    // The raw encoder writes exactly this many characters and no closing zero.
    std::string text(BASE64_ENCODE_RAW_LENGTH(bytes.size()), 0);
    base64_encode_raw(text.data(), bytes.size(), reinterpret_cast<const std::uint8_t*>(bytes.data()));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    // The library skips blanks.
    if (text.size() % 4 != 0 || text.find_first_of(" \t\r\n\v\f") != std::string_view::npos)
        return std::nullopt;
    base64_decode_ctx state;
    base64_decode_init(&state);
    // Room for the most that the text can hold; the decoder then sets length to what it wrote.
    // "QQ==" gets 3 bytes of room and yields 1.
    std::string bytes(BASE64_DECODE_LENGTH(text.size()), 0);
    std::size_t length = bytes.size();
    if (!base64_decode_update(&state, &length, reinterpret_cast<std::uint8_t*>(bytes.data()), text.size(),
                              text.data()) ||
        !base64_decode_final(&state))
        return std::nullopt;
    bytes.resize(length);
    return bytes;
}

}

/*
 * Checks, shortens and encodes web addresses by searching the text, without taking them apart into
 * a structure. The functions hold no state and can be called in any order. Encoding and decoding
 * work byte by byte, so UTF-8 passes through them as single bytes.
 */
#include "engine/base/Address.h"

#include "engine/base/Text.h"

namespace engine {

namespace {

int HexDigit(char character) {
    if (character >= '0' && character <= '9')
        return character - '0';
    // Setting this bit makes capital letters small.
    const char lower = static_cast<char>(character | 0x20);
    return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : -1;
}

}

bool IsWebAddress(std::string_view address) {
    const std::size_t host = address.find("://");
    if (host == std::string_view::npos || address.size() == host + 3)
        return false;
    const std::string_view scheme = address.substr(0, host);
    return (EqualsIgnoringCase(scheme, "http") || EqualsIgnoringCase(scheme, "https")) &&
           std::string_view("/?#").find(address[host + 3]) == std::string_view::npos &&
           std::ranges::none_of(address, [](unsigned char letter) { return letter < 0x20 || letter == 0x7F; });
}

std::string WithoutSecrets(std::string_view address) {
    // The query goes first, so that an "@" in it is not taken for the end of the user.
    address = address.substr(0, address.find_first_of("?#"));
    const std::size_t scheme = address.find("://");
    if (scheme == std::string_view::npos)
        return std::string(address);
    const std::size_t host = scheme + 3;
    const std::size_t user = address.substr(0, address.find('/', host)).rfind('@');
    return std::string(address.substr(0, host)) +
           std::string(address.substr(user == std::string_view::npos || user < host ? host : user + 1));
}

std::string EncodeComponent(std::string_view text) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string encoded;
    for (const char character : text) {
        const auto byte = static_cast<unsigned char>(character);
        const bool isPlain = (byte >= '0' && byte <= '9') ||
                             ((byte | 0x20) >= 'a' && (byte | 0x20) <= 'z' && byte < 0x80) ||
                             std::string_view("-._~").find(character) != std::string_view::npos;
        if (isPlain)
            encoded += character;
        else
            encoded.append({'%', digits[byte >> 4], digits[byte & 15]});
    }
    return encoded;
}

std::string DecodeComponent(std::string_view text) {
    std::string decoded;
    for (std::size_t at = 0; at < text.size(); ++at) {
        // A "%" without two hexadecimal digits after it stays as it is: "%41" gives "A", but "%4"
        // and "%zz" are kept.
        const int high = text[at] == '%' && at + 2 < text.size() ? HexDigit(text[at + 1]) : -1;
        const int low = high >= 0 ? HexDigit(text[at + 2]) : -1;
        decoded += low >= 0 ? static_cast<char>(high * 16 + low) : text[at];
        at += low >= 0 ? 2 : 0;
    }
    return decoded;
}

}

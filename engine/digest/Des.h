#pragma once

namespace engine {

// DES with cipher-block chaining and PKCS #7 padding, for stored values and peers that use it. It hides a text from a
// glance; it protects nothing. Key and start vector are 8 bytes each; none when they are not.
std::optional<std::string> EncryptDes(std::string_view bytes, std::string_view key, std::string_view start);
// None also when the bytes were not made with this key.
std::optional<std::string> DecryptDes(std::string_view bytes, std::string_view key, std::string_view start);

}

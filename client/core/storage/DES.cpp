/*
 * Turns texts into Base64 of their DES form and back, and XORs whole byte strings, all with the
 * key that SetKey has to store first.
 */
#include "client/core/storage/DES.h"

#include "engine/base/Log.h"
#include "engine/digest/Base64.h"
#include "engine/digest/Des.h"

namespace Ombrin {

void DES::SetKey(const std::string& encryptKey) {
    s_key = encryptKey.substr(0, 8);
    if (s_key.size() < 8)
        engine::LogError("the key for stored texts has {0} of 8 characters", s_key.size());
}

std::string DES::EncryptDES(const std::string& text) {
    const auto bytes = text.empty() ? std::nullopt : engine::EncryptDes(text, s_key, s_key);
    return bytes ? engine::ToBase64(*bytes) : std::string();
}

std::string DES::DecryptDES(const std::string& text) {
    const auto bytes = engine::FromBase64(text);
    return (bytes ? engine::DecryptDes(*bytes, s_key, s_key) : std::nullopt).value_or(text);
}

void DES::EncryptBytes(std::string& bytes) {
    // The modulo below would divide by zero with an empty key.
    if (s_key.empty())
        return;
    // The key repeats: with 8 characters, bytes[9] meets s_key[1]. A second XOR restores the byte.
    for (std::size_t i = 0; i < bytes.size(); ++i)
        bytes[i] = static_cast<char>(bytes[i] ^ s_key[i % s_key.size()]);
}

}

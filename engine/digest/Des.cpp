/*
 * Encrypts and decrypts whole texts with DES through nettle. Both directions first call Prepare,
 * which checks the sizes and loads key and start vector into a state that lives for one call. The
 * work then happens in place, on a copy of the input.
 */
#include "engine/digest/Des.h"

#include <cstring>

#include <nettle/cbc.h>
#include <nettle/des.h>

namespace engine {

namespace {

struct State CBC_CTX(des_ctx, DES_BLOCK_SIZE);

std::uint8_t* Bytes(std::string& text) {
    return reinterpret_cast<std::uint8_t*>(text.data());
}

bool Prepare(State& state, std::string_view key, std::string_view start) {
    if (key.size() != DES_KEY_SIZE || start.size() != DES_BLOCK_SIZE)
        return false;
    des_set_key(&state.ctx, reinterpret_cast<const std::uint8_t*>(key.data()));
    CBC_SET_IV(&state, start.data());
    return true;
}

}

std::optional<std::string> EncryptDes(std::string_view bytes, std::string_view key, std::string_view start) {
    State state;
    if (!Prepare(state, key, start))
        return std::nullopt;
    // Between 1 and 8 bytes, even for full blocks: 5 bytes get three of value 3, and 8 bytes get
    // eight of value 8.
    const std::size_t padding = DES_BLOCK_SIZE - bytes.size() % DES_BLOCK_SIZE;
    std::string result(bytes);
    result.append(padding, static_cast<char>(padding));
    CBC_ENCRYPT(&state, des_encrypt, result.size(), Bytes(result), Bytes(result));
    return result;
}

std::optional<std::string> DecryptDes(std::string_view bytes, std::string_view key, std::string_view start) {
    State state;
    if (bytes.empty() || bytes.size() % DES_BLOCK_SIZE != 0 || !Prepare(state, key, start))
        return std::nullopt;
    std::string result(bytes);
    CBC_DECRYPT(&state, des_decrypt, result.size(), Bytes(result), Bytes(result));
    // Empty input was refused above, so there is a last byte. It states the count, and all the
    // padding bytes have to equal it.
    const auto padding = static_cast<std::uint8_t>(result.back());
    if (padding == 0 || padding > DES_BLOCK_SIZE || !result.ends_with(std::string(padding, result.back())))
        return std::nullopt;
    result.resize(result.size() - padding);
    return result;
}

}

/*
 * Computes CRC-32 with zlib and MD5 with nettle. Md5 holds its state as raw bytes, so that the
 * header needs nothing from nettle; here they are used as an md5_ctx.
 */
#include "engine/digest/Digest.h"

#include <new>

#include <nettle/base16.h>
#include <nettle/md5.h>
#include <zlib.h>

namespace engine {

// Guards that raw storage: a context that is larger, stricter in alignment or not copyable as
// bytes stops the build.
static_assert(sizeof(md5_ctx) <= 96 && alignof(md5_ctx) <= 8 && std::is_trivially_copyable_v<md5_ctx>);

void Crc32::Add(std::string_view bytes) {
    // The sum so far goes in again, so pieces added in order give the same value as the whole.
    m_value = static_cast<std::uint32_t>(crc32_z(m_value, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

Md5::Md5() {
    md5_init(new (m_state.data()) md5_ctx);
}

void Md5::Add(std::string_view bytes) {
    md5_update(reinterpret_cast<md5_ctx*>(m_state.data()), bytes.size(),
               reinterpret_cast<const std::uint8_t*>(bytes.data()));
}

std::string Md5::Text() const {
    // Asking for the digest ends the state, so a copy is asked.
    Md5 copy = *this;
    std::uint8_t digest[MD5_DIGEST_SIZE];
    md5_digest(reinterpret_cast<md5_ctx*>(copy.m_state.data()), sizeof digest, digest);
    std::string text(BASE16_ENCODE_LENGTH(sizeof digest), 0);
    base16_encode_update(text.data(), sizeof digest, digest);
    return text;
}

std::uint32_t Crc32Of(std::string_view bytes) {
    Crc32 sum;
    sum.Add(bytes);
    return sum.Value();
}

std::string Md5Of(std::string_view bytes) {
    Md5 sum;
    sum.Add(bytes);
    return sum.Text();
}

}

/*
 * Computes the SHA-1 of a whole text in one call through nettle, turning the 20 bytes of the
 * digest into 40 digits.
 */
#include "engine/digest/Sha1.h"

#include <nettle/base16.h>
#include <nettle/sha1.h>

namespace engine {

std::string Sha1Of(std::string_view bytes) {
    sha1_ctx sum;
    sha1_init(&sum);
    sha1_update(&sum, bytes.size(), reinterpret_cast<const std::uint8_t*>(bytes.data()));
    std::uint8_t digest[SHA1_DIGEST_SIZE];
    sha1_digest(&sum, sizeof digest, digest);
    std::string text(BASE16_ENCODE_LENGTH(sizeof digest), 0);
    base16_encode_update(text.data(), sizeof digest, digest);
    return text;
}

}

/*
 * Reverses the bytes of 16-bit and 32-bit integers; SwapUInt16, for example, turns 0x1234 into
 * 0x3412.
 */
#pragma once

#include <byteswap.h>

namespace GameBase {

// Numbers in the other byte order.
struct Extension {
    static std::int32_t SwapInt32(std::int32_t n) { return static_cast<std::int32_t>(bswap_32(n)); }
    static std::int16_t SwapInt16(std::int16_t n) { return static_cast<std::int16_t>(bswap_16(n)); }
    static std::uint16_t SwapUInt16(std::uint16_t n) { return bswap_16(n); }
};

}

/*
 * Gathers received bytes in one buffer and gives out views into it, so frames already given out
 * are erased only at the next Append.
 */
#include "client/net/codec/FrameCutter.h"

#include "client/net/codec/MessageUtils.h"

namespace Ombrin::Net {

void FrameCutter::Append(std::string_view bytes) {
    m_bytes.erase(0, m_taken);
    m_taken = 0;
    m_bytes += bytes;
}

std::optional<std::string_view> FrameCutter::Next() {
    const std::string_view rest = std::string_view(m_bytes).substr(m_taken);
    if (m_badLength || rest.size() < m_headSize)
        return std::nullopt;
    const auto length = MessageUtils::Read<std::int32_t>(rest, m_lengthAt);
    const auto size = static_cast<std::size_t>(length);
    // With a head of 4, a length of 4 is an empty frame and 3 is bad; after that Next gives
    // nothing until Clear.
    if (length < 0 || size < m_headSize || size > m_largest) {
        m_badLength = length;
        return std::nullopt;
    }
    if (rest.size() < size)
        return std::nullopt;
    m_taken += size;
    // An unwanted frame is skipped once it is whole; the flag is reset, so the one behind it comes
    // through.
    return std::exchange(m_isUnwanted, false) ? Next() : rest.substr(0, size);
}

void FrameCutter::Clear() {
    m_bytes.clear();
    m_taken = 0;
    m_isUnwanted = false;
    m_badLength.reset();
}

}

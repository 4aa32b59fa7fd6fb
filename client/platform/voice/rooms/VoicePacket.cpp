/*
 * Turns packets into bytes and bytes back into packets. Encode writes the length with its low byte
 * first; Next takes whole packets from the front of what Add has gathered and leaves an unfinished
 * one until more bytes come.
 */
#include "client/platform/voice/rooms/VoicePacket.h"

#include "engine/digest/Digest.h"

namespace Ombrin {

std::string VoicePacket::Encode() const {
    constexpr std::size_t LongestName = 255, Longest = 65535;
    const std::string_view shortName = std::string_view(name).substr(0, LongestName);
    // The length counts the kind, the name's length byte and both texts, but not itself, and has
    // to fit into 16 bits. Name "ab" with content "xyz" gives 7, so the packet starts with 7, 0,
    // the kind and 2.
    const std::string_view rest = std::string_view(content).substr(0, Longest - 2 - shortName.size());
    const std::size_t size = 2 + shortName.size() + rest.size();
    std::string bytes{static_cast<char>(size & 255), static_cast<char>(size >> 8), static_cast<char>(kind),
                      static_cast<char>(shortName.size())};
    return bytes.append(shortName).append(rest);
}

std::string VoicePacket::Proof(const std::string& app, const std::string& name, const std::string& room,
                               const std::string& key) {
    return engine::Md5Of(app + '\n' + name + '\n' + room + '\n' + key);
}

std::optional<VoicePacket> VoicePacketReader::Next() {
    while (true) {
        const std::string_view rest = std::string_view(m_bytes).substr(m_next);
        const auto byte = [rest](std::size_t at) { return static_cast<std::uint8_t>(rest[at]); };
        if (rest.size() < 2)
            return {};
        const std::size_t size = byte(0) | static_cast<std::size_t>(byte(1)) << 8;
        if (rest.size() < 2 + size)
            return {};
        // Moves on before the check, so a packet whose name length does not fit is skipped and the
        // loop tries the next. Size is tested first because below 2 there may be no byte(3), and
        // size - 2 would wrap round.
        m_next += 2 + size;
        if (size >= 2 && byte(3) <= size - 2)
            return VoicePacket{static_cast<VoicePacket::Kind>(byte(2)), std::string(rest.substr(4, byte(3))),
                               std::string(rest.substr(4u + byte(3), size - 2 - byte(3)))};
    }
}

}

#include "client/platform/voice/rooms/VoicePacket.h"

#include "engine/digest/Digest.h"

namespace Ombrin {

std::string VoicePacket::Encode() const {
    constexpr std::size_t LongestName = 255, Longest = 65535;
    const std::string_view shortName = std::string_view(name).substr(0, LongestName);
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
    const auto byte = [this](std::size_t at) { return static_cast<std::uint8_t>(m_bytes[at]); };
    while (m_bytes.size() >= 2) {
        const std::size_t size = byte(0) | static_cast<std::size_t>(byte(1)) << 8;
        if (m_bytes.size() < 2 + size)
            break;
        std::optional<VoicePacket> packet;
        if (size >= 2 && byte(3) <= size - 2)
            packet = {static_cast<VoicePacket::Kind>(byte(2)), m_bytes.substr(4, byte(3)),
                      m_bytes.substr(4u + byte(3), size - 2 - byte(3))};
        m_bytes.erase(0, 2 + size);
        if (packet)
            return packet;
    }
    return {};
}

}

#pragma once

namespace Ombrin {

// What clients and the server of voice rooms tell one another. On the wire: two bytes for the length of what follows,
// one for the kind, one for the length of the name, then both texts.
struct VoicePacket {
    enum class Kind : std::uint8_t {
        Enter,   // from a client: its name, and the room with a proof behind a line break
        Entered, // the answers to it
        Refused,
        Speech, // 20 ms of somebody's voice: 16 bits a sample, 16,000 a second. To the client with the speaker's name
    };
    static constexpr int Frequency = 16000, SamplesInPacket = 320;

    Kind kind = Kind::Enter;
    std::string name, content;

    std::string Encode() const;
    // Shows that one knows the key without telling it.
    static std::string Proof(const std::string& app, const std::string& name, const std::string& room,
                             const std::string& key);
};

// Makes packets of what a connection brings, in whatever pieces.
class VoicePacketReader {
public:
    void Add(std::string_view bytes) {
        m_bytes.erase(0, std::exchange(m_next, 0));
        m_bytes += bytes;
    }
    std::optional<VoicePacket> Next();

private:
    std::string m_bytes;
    // Where the next packet begins.
    std::size_t m_next = 0;
};

}

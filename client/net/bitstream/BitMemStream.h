#pragma once

#include "client/net/bitstream/BitSet.h"
#include "client/net/bitstream/MemStream.h"
#include "schema/codec/Codec.h"

namespace XjNetwork {

// The stream of the bit-stream connection. Numbers may be narrower than their type; each takes whole bytes.
class BitMemStream : public MemStream {
public:
    using MemStream::MemStream;
    using MemStream::Serial;

    // The low bits of a number, up to 32 of them; other widths move nothing.
    void Serial(std::uint32_t& value, int nbits);
    // Up to 64: what lies above the low 32 comes first.
    void Serial(std::uint64_t& value, int nbits);
    void SerialUInt64(std::uint64_t& value) { Serial(value); }
    void SerialAndLog(std::uint32_t& value, int nbits) { Serial(value, nbits); }
    void ReadBits(BitSet& bits);
    // The byte behind what is written is cleared too: the buffer has one more than its content.
    void SerialBuffer(char* buffer, int length) override;
    // As many bytes as these, without a count.
    void SerialMemoryStream(std::string& bytes) { SerialBuffer(bytes.data(), static_cast<int>(bytes.size())); }

    // The rest of the frame as a message; throws when it is none. False while the stream is written.
    bool ReadPB(Ombrin::Record& message);
    // As it is read, to the end of the frame. False when it does not fit, and while the stream is read.
    bool WirtePB(const Ombrin::Record& message);

    // The content as bytes, or as a text, in which nothing is left of other characters than those of ASCII.
    std::string WirteToByteArray() const { return std::string(Content()); }
    std::string WirteToString() const;
    void ReadFromByteArray(std::string_view bytes);
    void ReadFromString(std::string_view text);

    int GetPosInBit() const { return (_Pos - Head) * 8; }
    void Invert() override;
    // Back to the start, with nothing left in the buffer.
    void Reset();
    // Puts these in the place of the content. The position stays.
    void LoadBytes(std::string_view content);
};

}

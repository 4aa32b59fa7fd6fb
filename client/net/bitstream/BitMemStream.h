#pragma once

#include "client/net/bitstream/BitSet.h"
#include "client/net/bitstream/MemStream.h"
#include "schema/codec/Codec.h"

namespace XjNetwork {

// The stream of the bit-stream connection: one frame. Numbers may be narrower than their type; each takes whole bytes.
class BitMemStream : public MemStream {
public:
    using MemStream::MemStream;
    using MemStream::Serial;

    // The low bits of a number, up to 32 of them; other widths move nothing.
    void Serial(std::uint32_t& value, int nbits);
    // Up to 64: what lies above the low 32 comes first.
    void Serial(std::uint64_t& value, int nbits);
    void SerialBit(bool& bit) { Serial(bit); }
    void ReadBits(BitSet& bits);

    // The rest of the frame as a message; throws when it is none.
    template <class T>
    T ReadPB() {
        T message;
        ReadPB(message);
        return message;
    }
    void ReadPB(Ombrin::Record& message);
    // Written as it is read: without a count, to the end of the frame.
    void WirtePB(const Ombrin::Record& message);
    void SerialMemoryStream(std::string_view bytes);

    // Reading begins anew, with these bytes as the content.
    void LoadBytes(std::string_view content);
    // An empty stream again, to write in.
    void Reset();
};

}

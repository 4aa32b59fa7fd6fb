#include "client/net/bitstream/BitMemStream.h"

namespace XjNetwork {

void BitMemStream::Serial(std::uint32_t& value, int nbits) {
    if (nbits <= 0 || nbits > 32)
        return;
    std::uint32_t moved = _InputStream ? 0 : value;
    SerialBuffer(reinterpret_cast<char*>(&moved), (nbits + 7) / 8);
    value = moved;
}

void BitMemStream::Serial(std::uint64_t& value, int nbits) {
    auto low = static_cast<std::uint32_t>(value), high = static_cast<std::uint32_t>(value >> 32);
    if (nbits > 32)
        Serial(high, nbits - 32);
    Serial(low, std::min(nbits, 32));
    if (_InputStream)
        value = (nbits > 32 ? std::uint64_t(high) << 32 : 0) | low;
}

void BitMemStream::ReadBits(BitSet& bits) {
    for (std::size_t at = 0; at < bits.Size(); at += 32) {
        const std::size_t width = std::min<std::size_t>(bits.Size() - at, 32);
        std::uint32_t chunk = 0;
        Serial(chunk, static_cast<int>(width));
        bits.SetUint(chunk, at, width);
    }
}

void BitMemStream::ReadPB(Ombrin::Record& message) {
    const std::string_view rest =
        std::string_view(_Buffer).substr(static_cast<std::size_t>(_Pos), static_cast<std::size_t>(_DataSize - _Pos));
    if (!Ombrin::Decode(rest, message))
        throw std::runtime_error("this is no " + message.GetTypeName());
    _Pos = _DataSize;
}

void BitMemStream::WirtePB(const Ombrin::Record& message) {
    SerialMemoryStream(Ombrin::Encode(message));
}

void BitMemStream::SerialMemoryStream(std::string_view bytes) {
    bytes.copy(Pass(bytes.size()), bytes.size());
}

void BitMemStream::LoadBytes(std::string_view content) {
    SetInOut(true);
    Clear();
    _DataSize = Head + static_cast<int>(content.size());
    _Buffer.resize(std::max(_Buffer.size(), static_cast<std::size_t>(_DataSize)));
    content.copy(_Buffer.data() + Head, content.size());
}

void BitMemStream::Reset() {
    SetInOut(false);
    Clear();
}

}

/*
 * Adds numbers of a chosen width, bit sets, protocol records and the loading of whole contents to
 * the byte stream. Numbers, bit sets and written records go through SerialBuffer, which advances
 * the position; ReadPB and the loading calls work on the buffer directly and set the position
 * themselves.
 */
#include "client/net/bitstream/BitMemStream.h"

namespace XjNetwork {

namespace {

std::string Ascii(std::string_view bytes) {
    std::string text(bytes);
    std::ranges::replace_if(
        text, [](char c) { return static_cast<unsigned char>(c) >= 0x80; }, '?');
    return text;
}

}

void BitMemStream::Serial(std::uint32_t& value, int nbits) {
    if (nbits <= 0 || nbits > 32)
        return;
    std::uint32_t moved = _InputStream ? 0 : value;
    // 12 bits take (12 + 7) / 8 = 2 bytes. Nothing is masked, so higher bits in the second byte
    // travel too.
    SerialBuffer(reinterpret_cast<char*>(&moved), (nbits + 7) / 8);
    value = moved;
}

void BitMemStream::Serial(std::uint64_t& value, int nbits) {
    auto low = static_cast<std::uint32_t>(value), high = static_cast<std::uint32_t>(value >> 32);
    // 40 bits are 1 byte of the high part, then 4 of the low.
    if (nbits > 32)
        Serial(high, nbits - 32);
    Serial(low, std::min(nbits, 32));
    if (_InputStream && nbits > 0)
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

void BitMemStream::SerialBuffer(char* buffer, int length) {
    MemStream::SerialBuffer(buffer, length);
    // A write has to leave one byte free, or at() throws: a buffer of 10240 holds 10235 bytes of
    // content.
    if (!_InputStream)
        _Buffer.at(static_cast<std::size_t>(_Pos)) = '\0';
}

bool BitMemStream::ReadPB(Ombrin::Record& message) {
    if (!_InputStream)
        return false;
    const auto at = static_cast<std::size_t>(_Pos);
    if (!Ombrin::Decode(std::string_view(_Buffer).substr(at, BytesLeft()), message))
        throw std::runtime_error("this is no " + message.GetTypeName());
    _Pos = _DataSize;
    return true;
}

bool BitMemStream::WirtePB(const Ombrin::Record& message) {
    std::string body = Ombrin::Encode(message);
    // An exact fit is not enough, since SerialBuffer needs the byte behind the body.
    if (_InputStream || _Buffer.size() <= static_cast<std::size_t>(_Pos) + body.size())
        return false;
    SerialMemoryStream(body);
    return true;
}

std::string BitMemStream::WirteToString() const {
    return Ascii(Content());
}

void BitMemStream::ReadFromByteArray(std::string_view bytes) {
    bytes.copy(BufferToFill(static_cast<int>(bytes.size())), bytes.size());
}

void BitMemStream::ReadFromString(std::string_view text) {
    ReadFromByteArray(Ascii(text));
}

void BitMemStream::Invert() {
    MemStream::Invert();
    // The spare byte.
    if (!_InputStream)
        SetPos(_Pos - 1);
}

void BitMemStream::Reset() {
    Clear();
    std::ranges::fill(_Buffer, '\0');
}

void BitMemStream::LoadBytes(std::string_view content) {
    // BufferToFill moves the position behind the content; putting it back lets a stream at Head
    // read from the first byte.
    const int pos = _Pos;
    ReadFromByteArray(content);
    _Pos = pos;
}

}

/*
 * Moves bytes between callers and one buffer, at a position that both directions share. The first
 * four bytes are kept for the frame's length, which FixMsg writes. Reading stops at _DataSize,
 * writing at the end of the buffer.
 */
#include "client/net/bitstream/MemStream.h"

#include <ostream>

#include "client/net/codec/MessageUtils.h"
#include "engine/base/Format.h"

namespace XjNetwork {

void MemStream::SetData(std::string bytes) {
    _Buffer = std::move(bytes);
    _Pos = 0;
    _DataSize = static_cast<int>(_Buffer.size());
}

void MemStream::SerialBuffer(char* buffer, int length) {
    const int end = _InputStream ? _DataSize : static_cast<int>(_Buffer.size());
    // Subtracting keeps a huge length from overflowing, as a sum with the position could.
    if (length < 0 || length > end - _Pos)
        throw std::out_of_range(engine::Format("{0} bytes at {1} of {2}", length, _Pos, end));
    char* const place = _Buffer.data() + _Pos;
    std::copy_n(_InputStream ? place : buffer, length, _InputStream ? buffer : place);
    _Pos += length;
}

void MemStream::Invert() {
    _Pos = _InputStream ? BufferLengthR() : Head;
    _InputStream = !_InputStream;
}

char* MemStream::BufferToFill(int size) {
    _Pos = _DataSize = Head + size;
    _Buffer.resize(std::max(_Buffer.size(), static_cast<std::size_t>(_DataSize)));
    return _Buffer.data() + Head;
}

void MemStream::IncreaseBufferIfNecessary(int length) {
    const auto size = static_cast<int>(_Buffer.size());
    // Size 100, position 90 and length 20 give 20 + 2 * 100 = 220.
    if (size < _Pos + length)
        ResizeBuffer(length + 2 * size);
}

std::string_view MemStream::FixMsg() {
    const std::int32_t length = Head + Length();
    Ombrin::Net::MessageUtils::Write(_Buffer, length, 0);
    // The view points into _Buffer, so it lasts only until that is changed or resized.
    return std::string_view(_Buffer).substr(0, static_cast<std::size_t>(length));
}

void MemStream::WriteTo(std::ostream& stream) {
    stream << FixMsg();
}

}

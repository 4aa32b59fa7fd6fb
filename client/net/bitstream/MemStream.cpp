#include "client/net/bitstream/MemStream.h"

#include <ostream>

#include "engine/base/Log.h"

namespace XjNetwork {

char* MemStream::Pass(std::size_t count) {
    const std::size_t end = _InputStream ? static_cast<std::size_t>(_DataSize) : _Buffer.size();
    const auto at = static_cast<std::size_t>(_Pos);
    if (at > end || count > end - at)
        throw std::out_of_range(engine::Format("{0} bytes at {1} of {2}", count, at, end));
    _Pos += static_cast<int>(count);
    return _Buffer.data() + at;
}

std::size_t MemStream::SerialCount(std::size_t count, std::size_t elementSize) {
    auto written = static_cast<std::uint32_t>(count);
    Serial(written);
    const auto left = static_cast<std::size_t>(std::max(_DataSize - _Pos, 0));
    if (_InputStream && written > left / elementSize) {
        engine::LogError("Serial String: strLen {0} totalLen {1} pos {2}", written, Length(), _Pos);
        throw std::out_of_range("str out of strm");
    }
    return written;
}

void MemStream::Serial(bool& value) {
    std::uint8_t byte = value;
    Serial(byte);
    value = byte != 0;
}

void MemStream::Serial(std::string& text) {
    text.resize(SerialCount(text.size(), 1));
    SerialBuffer(text.data(), static_cast<int>(text.size()));
}

void MemStream::SerialUnicodeString(std::u16string& text) {
    text.resize(SerialCount(text.size(), sizeof(char16_t)));
    for (char16_t& unit : text) {
        auto number = static_cast<std::uint16_t>(unit);
        Serial(number);
        unit = number;
    }
}

void MemStream::SerialBuffer(char* buffer, int length) {
    const auto count = static_cast<std::size_t>(std::max(length, 0));
    char* const place = Pass(count);
    std::copy_n(_InputStream ? place : buffer, count, _InputStream ? buffer : place);
}

void MemStream::Invert() {
    _Pos = _InputStream ? std::max(static_cast<int>(_Buffer.size()) - Head, 0) : Head;
    _InputStream = !_InputStream;
}

void MemStream::IncreaseBufferIfNecessary(int length) {
    const auto needed = static_cast<std::size_t>(_Pos + length);
    if (_Buffer.size() < needed)
        _Buffer.resize(needed + 2 * _Buffer.size());
}

std::string_view MemStream::FixMsg() {
    const std::int32_t length = Head + Length();
    Ombrin::Net::MessageUtils::Write(_Buffer, length, 0);
    return std::string_view(_Buffer).substr(0, static_cast<std::size_t>(length));
}

void MemStream::WriteTo(std::ostream& stream) {
    stream << FixMsg();
}

}

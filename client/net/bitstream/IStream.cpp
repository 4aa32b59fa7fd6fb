/*
 * Builds the counted and converted forms on top of the plain number and buffer calls. A count read
 * from the stream is checked against the bytes left before anything is resized, so a broken one
 * throws instead of allocating.
 */
#include "client/net/bitstream/IStream.h"

#include "engine/base/Log.h"

namespace XjNetwork {

void IStream::Serial(bool& value) {
    std::uint8_t byte = value;
    Serial(byte);
    value = byte != 0;
}

std::size_t IStream::SerialCount(std::size_t count) {
    auto number = static_cast<std::uint32_t>(count);
    Serial(number);
    return number;
}

void IStream::SerialBufferWithSize(std::string& bytes) {
    const std::size_t count = SerialCount(bytes.size());
    if (_InputStream && count > BytesLeft()) {
        engine::LogError("Serial String: strLen {0} totalLen {1} pos {2}", count, Length(), GetPos());
        throw std::out_of_range("str out of strm");
    }
    bytes.resize(count);
    SerialBuffer(bytes.data(), static_cast<int>(count));
}

void IStream::SerialUnicodeString(std::u16string& text) {
    const std::size_t count = SerialCount(text.size());
    // The count is in units of two bytes: with 7 bytes left, 3 units pass and 4 throw.
    if (_InputStream && count > BytesLeft() / sizeof(char16_t))
        throw std::out_of_range(engine::Format("unicode str outof stream, {0} > {1} - {2}", count, Length(), GetPos()));
    text.resize(count);
    for (char16_t& unit : text) {
        auto number = static_cast<std::uint16_t>(unit);
        Serial(number);
        unit = number;
    }
}

}

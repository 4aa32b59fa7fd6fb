#pragma once

#include <stdexcept>

namespace XjNetwork {

// The same calls write and read: Serial takes a variable, whose value it appends or replaces with the next one. Numbers
// are little-endian, and counts stand before what they count. What is not there, or does not fit, throws.
class IStream {
public:
    // Content begins here, behind the length of the frame.
    static constexpr int Head = 4;

    virtual ~IStream() = default;

    virtual int GetPos() const = 0;
    // Of the content.
    virtual int Length() const = 0;
    bool IsReading() const { return _InputStream; }
    void SetInOut(bool inputStream) { _InputStream = inputStream; }

    template <class T>
    requires std::is_arithmetic_v<T>
    void Serial(T& value) { SerialBuffer(reinterpret_cast<char*>(&value), sizeof value); }
    // One byte; any but 0 is true.
    void Serial(bool& value);
    void SerialBit(bool& bit) { Serial(bit); }
    // As UTF-8, and in units of 16 bits.
    void Serial(std::string& text) { SerialBufferWithSize(text); }
    void SerialUnicodeString(std::u16string& text);
    template <class T>
    void SerialCont(std::vector<T>& values);
    void SerialBufferWithSize(std::string& bytes);
    void SerialArray(std::string& bytes) { SerialBufferWithSize(bytes); }
    // Without a count.
    virtual void SerialBuffer(char* buffer, int length) = 0;

protected:
    explicit IStream(bool inputStream) : _InputStream(inputStream) {}
    IStream(const IStream&) = default;
    IStream& operator=(const IStream&) = default;

    std::size_t BytesLeft() const { return static_cast<std::size_t>(std::max(Head + Length() - GetPos(), 0)); }
    std::size_t SerialCount(std::size_t count);

    bool _InputStream;
};

template <class T>
void IStream::SerialCont(std::vector<T>& values) {
    const std::size_t count = SerialCount(values.size());
    if (_InputStream && count > BytesLeft() / sizeof(T))
        throw std::out_of_range("array out of strm");
    values.resize(count);
    for (std::size_t i = 0; i < count; ++i) {
        T value = values[i];
        Serial(value);
        values[i] = value;
    }
}

}

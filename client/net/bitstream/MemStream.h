#pragma once

#include <iosfwd>
#include <stdexcept>

#include "client/net/codec/MessageUtils.h"

namespace XjNetwork {

// A buffer that the same calls write and read: Serial takes a variable, whose value it appends or replaces with the
// next one.
//
// Content begins at position 4, behind the length of the frame. Numbers are little-endian, and counts stand before what
// they count. The buffer grows only when asked to: what does not fit, and what is not there, throws.
class MemStream {
public:
    static constexpr int Head = 4;
    static constexpr int DefaultSize = 10240;

    explicit MemStream(bool inputStream, int size = DefaultSize)
        : _InputStream(inputStream), _Buffer(static_cast<std::size_t>(size), '\0'), _DataSize(size) {}
    // Reads these bytes, from their start or from behind the length.
    MemStream(std::string bytes, bool setPos0)
        : _InputStream(true), _Buffer(std::move(bytes)), _Pos(setPos0 ? 0 : Head),
          _DataSize(static_cast<int>(_Buffer.size())) {}

    bool IsReading() const { return _InputStream; }
    void SetInOut(bool inputStream) { _InputStream = inputStream; }

    template <class T>
    requires std::is_arithmetic_v<T>
    void Serial(T& value) {
        char* const place = Pass(sizeof value);
        if (_InputStream)
            std::memcpy(&value, place, sizeof value);
        else
            std::memcpy(place, &value, sizeof value);
    }
    // One byte; any but 0 is true.
    void Serial(bool& value);
    // As UTF-8.
    void Serial(std::string& text);
    void SerialUnicodeString(std::u16string& text);
    template <class T>
    void SerialCont(std::vector<T>& values) {
        values.resize(SerialCount(values.size(), sizeof(T)));
        for (std::size_t i = 0; i < values.size(); ++i) {
            T value = values[i];
            Serial(value);
            values[i] = value;
        }
    }
    // Without a count.
    void SerialBuffer(char* buffer, int length);

    int GetPos() const { return _Pos; }
    void SetPos(int pos) { _Pos = std::max(pos, 0); }
    void Move(int length) { _Pos = std::clamp(_Pos + length, 0, Head + Length()); }
    bool End() const { return _Pos == Head + Length(); }
    // Of the content.
    int Length() const { return std::max((_InputStream ? _DataSize : _Pos) - Head, 0); }
    std::string_view Content() const {
        return std::string_view(_Buffer).substr(Head, static_cast<std::size_t>(Length()));
    }
    void Clear() { _Pos = Head; }
    // From writing to reading from the start, or from reading to writing at the end of the buffer.
    void Invert();
    void IncreaseBufferIfNecessary(int length);

    // The content as a frame: its length, which counts itself, and the bytes.
    std::string_view FixMsg();
    void WriteTo(std::ostream& stream);

protected:
    // The next bytes.
    char* Pass(std::size_t count);
    // The count of elements of that size, which have to be there when it is read.
    std::size_t SerialCount(std::size_t count, std::size_t elementSize);

    bool _InputStream;
    std::string _Buffer;
    int _Pos = Head;
    // Where the data end while they are read.
    int _DataSize;
};

}

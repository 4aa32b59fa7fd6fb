#pragma once

#include <iosfwd>

#include "client/net/bitstream/IStream.h"

namespace XjNetwork {

// A stream over a buffer, which holds one frame and grows only when asked to.
class MemStream : public IStream {
public:
    static constexpr int DefaultSize = 10240;

    explicit MemStream(bool inputStream, int size = DefaultSize)
        : IStream(inputStream), _Buffer(static_cast<std::size_t>(size), '\0'), _DataSize(size) {}
    // Reads these bytes, from their start or from behind the length.
    MemStream(std::string bytes, bool setPos0) : IStream(true) {
        SetData(std::move(bytes));
        _Pos = setPos0 ? 0 : Head;
    }
    // Goes on with these, from their start.
    void SetData(std::string bytes);

    void SerialBuffer(char* buffer, int length) override;

    const std::string& Buffer() const { return _Buffer; }
    int GetPos() const override { return _Pos; }
    void SetPos(int pos) { _Pos = std::max(pos, 0); }
    void Move(int length) { _Pos = std::clamp(_Pos + length, 0, Head + Length()); }
    bool End() const { return _Pos == Head + Length(); }

    // Of the content: as the direction has it, as it is read, as it was written, and as much as there is room for.
    int Length() const override { return _InputStream ? LengthR() : LengthS(); }
    int LengthR() const { return std::max(_DataSize - Head, 0); }
    int LengthS() const { return std::max(_Pos - Head, 0); }
    int BufferLengthR() const { return std::max(static_cast<int>(_Buffer.size()) - Head, 0); }
    std::string_view Content() const {
        return std::string_view(_Buffer).substr(Head, static_cast<std::size_t>(Length()));
    }

    void Clear() { _Pos = Head; }
    // From writing to reading from the start, or from reading to writing at the end of the buffer.
    virtual void Invert();
    // The place for content of that size, for the caller to fill. The position is behind it.
    char* BufferToFill(int size);
    void IncreaseBufferIfNecessary(int length);
    void ResizeBuffer(int size) { _Buffer.resize(static_cast<std::size_t>(size)); }

    // The content as a frame: its length, which counts itself, and the bytes.
    std::string_view FixMsg();
    void WriteTo(std::ostream& stream);

protected:
    std::string _Buffer;
    int _Pos = Head;
    // Where the data end while they are read.
    int _DataSize;
};

}

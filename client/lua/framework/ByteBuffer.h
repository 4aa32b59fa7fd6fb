#pragma once

#include <bit>

namespace Voltis {

// A value with its bytes in the wanted order.
struct Converter {
    template <class T>
    static T GetBigEndian(T value) {
        return std::endian::native == std::endian::big ? value : Swapped(value);
    }
    template <class T>
    static T GetLittleEndian(T value) {
        return std::endian::native == std::endian::little ? value : Swapped(value);
    }

private:
    template <class T>
    static T Swapped(T value) {
        auto bytes = std::bit_cast<std::array<char, sizeof(T)>>(value);
        std::ranges::reverse(bytes);
        return std::bit_cast<T>(bytes);
    }
};

// The bytes of a socket message, written one after the other or read in the same order. Whole numbers are
// little-endian, floating-point ones big-endian. Reading past the end throws std::out_of_range.
class ByteBuffer {
public:
    ByteBuffer() = default;
    explicit ByteBuffer(std::string bytes) : m_bytes(std::move(bytes)) {}

    void WriteByte(std::uint8_t value) { Write(value); }
    void WriteShort(std::uint16_t value) { Write(Converter::GetLittleEndian(value)); }
    void WriteInt(std::int32_t value) { Write(Converter::GetLittleEndian(value)); }
    void WriteLong(std::int64_t value) { Write(Converter::GetLittleEndian(value)); }
    void WriteFloat(float value) { Write(Converter::GetBigEndian(value)); }
    void WriteDouble(double value) { Write(Converter::GetBigEndian(value)); }
    // With its length before it: in 16 bits for a text, which may have no more, and in 32 for bytes.
    void WriteString(std::string_view text);
    void WriteBytes(std::string_view bytes);
    void WriteBuffer(const ByteBuffer& buffer) { WriteBytes(buffer.ToBytes()); }

    std::uint8_t ReadByte() { return Read<std::uint8_t>(); }
    std::uint16_t ReadShort() { return Converter::GetLittleEndian(Read<std::uint16_t>()); }
    std::int32_t ReadInt() { return Converter::GetLittleEndian(Read<std::int32_t>()); }
    std::int64_t ReadLong() { return Converter::GetLittleEndian(Read<std::int64_t>()); }
    float ReadFloat() { return Converter::GetBigEndian(Read<float>()); }
    double ReadDouble() { return Converter::GetBigEndian(Read<double>()); }
    std::string ReadString() { return Take(ReadShort()); }
    std::string ReadBytes() { return Take(static_cast<std::uint32_t>(ReadInt())); }
    ByteBuffer ReadBuffer() { return ByteBuffer(ReadBytes()); }

    const std::string& ToBytes() const { return m_bytes; }
    void Close() { *this = {}; }

private:
    template <class T>
    void Write(T value) {
        m_bytes.append(std::bit_cast<std::array<char, sizeof(T)>>(value).data(), sizeof(T));
    }
    template <class T>
    T Read() {
        std::array<char, sizeof(T)> bytes;
        Take(sizeof(T)).copy(bytes.data(), sizeof(T));
        return std::bit_cast<T>(bytes);
    }
    std::string Take(std::size_t count);

    std::string m_bytes;
    std::size_t m_position = 0;
};

}

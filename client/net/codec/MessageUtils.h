#pragma once

#include <cstring>
#include <istream>
#include <ostream>
#include <type_traits>

#include "engine/base/Setting.h"

namespace Ombrin::Net {

// Numbers as the wire has them: little-endian, as in memory, without gaps.
class MessageUtils {
public:
    // For servers of the other byte order. The game has none.
    static inline engine::Setting<bool> DATA_BIG_ENDIAN{false};

    template <class T>
    requires std::is_arithmetic_v<T>
    static void Append(std::string& bytes, T number) {
        bytes.resize(bytes.size() + sizeof number);
        Write(bytes, number, bytes.size() - sizeof number);
    }
    // There has to be room for the number, or there have to be bytes for it. Gives the offset behind what was written.
    template <class T>
    requires std::is_arithmetic_v<T>
    static std::size_t Write(std::string& bytes, T number, std::size_t offset) {
        number = Ordered(number);
        std::memcpy(bytes.data() + offset, &number, sizeof number);
        return offset + sizeof number;
    }
    template <class T>
    requires std::is_arithmetic_v<T>
    static T Read(std::string_view bytes, std::size_t offset) {
        T number;
        std::memcpy(&number, bytes.data() + offset, sizeof number);
        return Ordered(number);
    }
    template <class T>
    requires std::is_arithmetic_v<T>
    static void WriteTo(std::ostream& stream, T number) {
        number = Ordered(number);
        stream.write(reinterpret_cast<const char*>(&number), sizeof number);
    }
    // 0 at the end of the stream.
    template <class T>
    requires std::is_arithmetic_v<T>
    static T ReadFrom(std::istream& stream) {
        T number = 0;
        return stream.read(reinterpret_cast<char*>(&number), sizeof number) ? Ordered(number) : 0;
    }

    static constexpr auto writeByteToBuffer = &Write<std::uint8_t>;
    static constexpr auto writeShortToBuffer = &Write<std::int16_t>;
    static constexpr auto writeUshortToBuffer = &Write<std::uint16_t>;
    static constexpr auto writeIntToBuffer = &Write<std::int32_t>;
    static constexpr auto writeUintToBuffer = &Write<std::uint32_t>;
    static constexpr auto readShortFromBuffer = &Read<std::int16_t>;
    static constexpr auto readInt32FromBuffer = &Read<std::int32_t>;
    static constexpr auto readUint32FromBuffer = &Read<std::uint32_t>;
    static constexpr auto writeShortToStream = &WriteTo<std::int16_t>;
    static constexpr auto writeIntToStream = &WriteTo<std::int32_t>;
    static constexpr auto writeUintToStream = &WriteTo<std::uint32_t>;
    static constexpr auto readShortFromStream = &ReadFrom<std::int16_t>;
    static constexpr auto readInt32FromStream = &ReadFrom<std::int32_t>;
    static constexpr auto readUint32FromStream = &ReadFrom<std::uint32_t>;
    // Big-endian, whatever the others are.
    static std::int32_t readInt32FromNetwork(std::istream& stream) {
        const auto number = ReadFrom<std::int32_t>(stream);
        return DATA_BIG_ENDIAN ? number : Reversed(number);
    }

    // Records whose layout is that of the wire.
    template <class T>
    requires std::is_trivially_copyable_v<T>
    static std::string StructToBytes(const T& record) {
        return {reinterpret_cast<const char*>(&record), sizeof record};
    }
    // None when there are fewer bytes than the record has.
    template <class T>
    requires std::is_trivially_copyable_v<T>
    static std::optional<T> BytesToStuct(std::string_view bytes) {
        if (bytes.size() < sizeof(T))
            return std::nullopt;
        T record;
        std::memcpy(&record, bytes.data(), sizeof record);
        return record;
    }

private:
    template <class T>
    static T Ordered(T number) {
        return DATA_BIG_ENDIAN ? Reversed(number) : number;
    }
    template <class T>
    static T Reversed(T number) {
        auto* const bytes = reinterpret_cast<char*>(&number);
        std::reverse(bytes, bytes + sizeof number);
        return number;
    }
};

}

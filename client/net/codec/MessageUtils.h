#pragma once

#include <cstring>
#include <type_traits>

namespace Ombrin::Net {

// Numbers as the wire has them: little-endian, as in memory, without gaps.
class MessageUtils {
public:
    template <class T>
    requires std::is_arithmetic_v<T>
    static void Append(std::string& bytes, T number) {
        bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
    }
    // The bytes have to be there.
    template <class T>
    requires std::is_arithmetic_v<T>
    static void Write(std::string& bytes, std::size_t offset, T number) {
        std::memcpy(bytes.data() + offset, &number, sizeof number);
    }
    template <class T>
    requires std::is_arithmetic_v<T>
    static T Read(std::string_view bytes, std::size_t offset) {
        T number;
        std::memcpy(&number, bytes.data() + offset, sizeof number);
        return number;
    }
};

}

#pragma once

namespace engine {

// Check sums, taken piece by piece or at once. They find damage, not forgery.

// The CRC-32 of zip archives.
class Crc32 {
public:
    void Add(std::string_view bytes);
    std::uint32_t Value() const { return m_value; }

private:
    std::uint32_t m_value = 0;
};

class Md5 {
public:
    Md5();
    void Add(std::string_view bytes);
    // 32 lower-case hexadecimal digits for everything that was added so far.
    std::string Text() const;

private:
    alignas(8) std::array<std::byte, 96> m_state;
};

std::uint32_t Crc32Of(std::string_view bytes);
std::string Md5Of(std::string_view bytes);

}

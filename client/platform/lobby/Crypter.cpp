#include "client/platform/lobby/Crypter.h"

namespace QQGameMsg {

namespace {

constexpr std::size_t BlockSize = 8;
constexpr int Rounds = 16;
constexpr std::uint32_t Delta = 0x9E3779B9;

// Around the data: a byte with the length of the fill in its lowest bits, the fill, two bytes more, and zeros.
constexpr char Head = 0x48, Fill = 0x4F;
constexpr std::size_t FixedFill = 2, Tail = 7;
constexpr std::size_t Around = 1 + FixedFill + Tail;

std::uint32_t ReadWord(std::string_view bytes, std::size_t at) {
    std::uint32_t word = 0;
    for (std::size_t i = 0; i < 4; ++i)
        word = word << 8 | static_cast<std::uint8_t>(bytes[at + i]);
    return word;
}

}

Crypter::Crypter(std::string_view key) {
    if (key.size() < sizeof(m_key))
        throw CrypterException("key is null.");
    for (std::size_t i = 0; i < 4; ++i)
        m_key[i] = ReadWord(key, 4 * i);
}

Crypter::Block Crypter::Read(std::string_view bytes, std::size_t at) {
    return {ReadWord(bytes, at), ReadWord(bytes, at + 4)};
}

void Crypter::Write(std::string& bytes, Block block) {
    for (const std::uint32_t word : {block.first, block.second})
        for (int shift = 24; shift >= 0; shift -= 8)
            bytes += static_cast<char>(word >> shift);
}

Crypter::Block Crypter::Encipher(Block block) const {
    auto [y, z] = block;
    for (std::uint32_t round = 1, sum = Delta; round <= Rounds; ++round, sum += Delta) {
        y += ((z << 4) + m_key[0]) ^ (z + sum) ^ ((z >> 5) + m_key[1]);
        z += ((y << 4) + m_key[2]) ^ (y + sum) ^ ((y >> 5) + m_key[3]);
    }
    return {y, z};
}

Crypter::Block Crypter::Decipher(Block block) const {
    auto [y, z] = block;
    for (std::uint32_t round = 1, sum = Rounds * Delta; round <= Rounds; ++round, sum -= Delta) {
        z -= ((y << 4) + m_key[2]) ^ (y + sum) ^ ((y >> 5) + m_key[3]);
        y -= ((z << 4) + m_key[0]) ^ (z + sum) ^ ((z >> 5) + m_key[1]);
    }
    return {y, z};
}

std::string Crypter::Encrypt(std::string_view data) const {
    const std::size_t fill = (BlockSize - (data.size() + Around) % BlockSize) % BlockSize;
    std::string plain(1, static_cast<char>(Head | static_cast<char>(fill)));
    plain.append(fill + FixedFill, Fill);
    plain += data;
    plain.append(Tail, '\0');

    std::string result;
    result.reserve(plain.size());
    Block mixed, enciphered;
    for (std::size_t at = 0; at < plain.size(); at += BlockSize) {
        const Block next = Read(plain, at) ^ enciphered;
        enciphered = Encipher(next) ^ mixed;
        mixed = next;
        Write(result, enciphered);
    }
    return result;
}

std::string Crypter::Decrypt(std::string_view data) const {
    if (data.size() < 2 * BlockSize || data.size() % BlockSize != 0)
        throw CrypterException("len is not correct.");
    std::string plain;
    plain.reserve(data.size());
    Block mixed, enciphered;
    for (std::size_t at = 0; at < data.size(); at += BlockSize) {
        const Block next = Read(data, at);
        mixed = Decipher(next ^ mixed);
        Write(plain, mixed ^ enciphered);
        enciphered = next;
    }
    const std::size_t fill = static_cast<std::uint8_t>(plain[0]) % BlockSize;
    if (plain.size() < fill + Around)
        throw CrypterException("count is not correct");
    if (plain.find_first_not_of('\0', plain.size() - Tail) != std::string::npos)
        throw CrypterException("tail is not filled correct.");
    return plain.substr(1 + fill + FixedFill, plain.size() - fill - Around);
}

}

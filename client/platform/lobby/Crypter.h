#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

namespace QQGameMsg {

struct CrypterException : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The lobby's cipher: 16 rounds for each block of 8 bytes, each block mixed with the one before it, and a fixed fill
// around the data. Of the key 16 bytes count.
class Crypter {
public:
    explicit Crypter(std::string_view key);

    std::string Encrypt(std::string_view data) const;
    // Throws a CrypterException when this is nothing that was enciphered with the key.
    std::string Decrypt(std::string_view data) const;

private:
    struct Block {
        std::uint32_t first = 0, second = 0;

        friend Block operator^(Block a, Block b) { return {a.first ^ b.first, a.second ^ b.second}; }
    };
    static Block Read(std::string_view bytes, std::size_t at);
    static void Write(std::string& bytes, Block block);

    Block Encipher(Block block) const;
    Block Decipher(Block block) const;

    std::uint32_t m_key[4];
};

}

#pragma once

#include <cstring>
#include <type_traits>

#include "engine/files/File.h"

namespace Ombrin::Common::Config {

// Reads the tables of a pack front to back, a chunk of the file at a time. Throws std::runtime_error where the file
// ends too soon.
class TableReader {
public:
    explicit TableReader(const engine::FileReader& file, std::size_t chunkSize = 16384)
        : m_file(file), m_chunkSize(chunkSize) {}

    void Seek(std::int64_t position);
    std::int64_t Position() const { return m_chunkStart + static_cast<std::int64_t>(m_at); }

    template <class Number>
    requires std::is_arithmetic_v<Number> Number Read() {
        Number number;
        std::memcpy(&number, ReadBytes(sizeof number).data(), sizeof number);
        return number;
    }
    // A name behind its length, which is a number of this kind.
    template <class Length>
    std::string ReadName() {
        return std::string(ReadNameBytes(Read<Length>()));
    }
    // Good until the next call.
    std::string_view ReadBytes(std::int64_t count);

private:
    std::string_view ReadNameBytes(std::size_t length);

    const engine::FileReader& m_file;
    std::size_t m_chunkSize;
    std::string m_chunk;
    std::int64_t m_chunkStart = 0;
    std::size_t m_at = 0;
};

}

#include "client/config/TableReader.h"

#include "client/config/GameConfigConst.h"
#include "engine/base/Format.h"

namespace Ombrin::Common::Config {

void TableReader::Seek(std::int64_t position) {
    if (position < 0 || position > m_file.Size())
        throw std::runtime_error(engine::Format("{0} lies outside the file", position));
    const std::int64_t inChunk = position - m_chunkStart;
    if (inChunk >= 0 && inChunk <= static_cast<std::int64_t>(m_chunk.size())) {
        m_at = static_cast<std::size_t>(inChunk);
    } else {
        m_chunk.clear();
        m_chunkStart = position;
        m_at = 0;
    }
}

std::string_view TableReader::ReadBytes(std::int64_t count) {
    const std::int64_t position = Position();
    if (count > m_file.Size() - position)
        throw std::runtime_error(engine::Format("the file ends within the {0} bytes at {1}", count, position));
    const auto size = static_cast<std::size_t>(count);
    if (size > m_chunk.size() - m_at) {
        std::optional<std::string> chunk = m_file.Read(position, std::max(size, m_chunkSize));
        if (!chunk || chunk->size() < size)
            throw std::runtime_error(engine::Format("the file can't be read at {0}", position));
        m_chunk = std::move(*chunk);
        m_chunkStart = position;
        m_at = 0;
    }
    m_at += size;
    return {m_chunk.data() + m_at - size, size};
}

std::string_view TableReader::ReadNameBytes(std::size_t length) {
    if (length > GameConfigConst::LongestName)
        throw std::runtime_error(engine::Format("a name of {0} bytes at {1}", length, Position()));
    return ReadBytes(static_cast<std::int64_t>(length));
}

}

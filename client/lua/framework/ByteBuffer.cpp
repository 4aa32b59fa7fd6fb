#include "client/lua/framework/ByteBuffer.h"

#include <stdexcept>

namespace Voltis {

void ByteBuffer::WriteString(std::string_view text) {
    if (text.size() > 0xffff)
        throw std::length_error("a text of more than 65535 bytes");
    WriteShort(static_cast<std::uint16_t>(text.size()));
    m_bytes += text;
}

void ByteBuffer::WriteBytes(std::string_view bytes) {
    WriteInt(static_cast<std::int32_t>(bytes.size()));
    m_bytes += bytes;
}

std::string ByteBuffer::Take(std::size_t count) {
    if (count > m_bytes.size() - m_position)
        throw std::out_of_range("the message ends too early");
    m_position += count;
    return m_bytes.substr(m_position - count, count);
}

}

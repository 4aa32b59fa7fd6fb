#pragma once

namespace Ombrin::Net {

// Cuts a stream of bytes into frames that carry their own length: a signed 32-bit number in their head that counts the
// whole frame.
class FrameCutter {
public:
    // The length stands `lengthAt` bytes into the head.
    FrameCutter(std::size_t headSize, std::size_t largest, std::size_t lengthAt = 0)
        : m_headSize(headSize), m_largest(largest), m_lengthAt(lengthAt) {}

    void Append(std::string_view bytes);
    // Head and body, valid until the next Append. None while the frame is incomplete, and once a length is bad.
    std::optional<std::string_view> Next();
    // A length that is less than the head or more than the largest: nothing that follows can be understood.
    std::optional<std::int32_t> BadLength() const { return m_badLength; }
    // For another stream.
    void Clear();
    // The frame that has come in part will not be given out. The stream goes on.
    void DropPartialFrame() { m_isUnwanted = m_taken < m_bytes.size(); }

private:
    std::size_t m_headSize, m_largest, m_lengthAt;
    std::string m_bytes;
    // Up to here they were given out.
    std::size_t m_taken = 0;
    bool m_isUnwanted = false;
    std::optional<std::int32_t> m_badLength;
};

}

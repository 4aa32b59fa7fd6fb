#pragma once

#include <cstring>
#include <stdexcept>

#include "engine/base/Format.h"

// Files of our own that are mostly long lists of numbers. These lie as this machine has them: little-endian.
namespace engine {

class ByteWriter {
public:
    // What the file begins with, so that nothing else is taken for one.
    explicit ByteWriter(std::string_view mark) : bytes(mark) {}

    void Number(std::size_t value) { List(std::array{static_cast<std::uint32_t>(value)}); }
    void Text(std::string_view text) {
        Number(text.size());
        bytes += text;
    }
    // The values alone: their number is written before, where the reader cannot know it.
    void List(const auto& values) {
        bytes.append(reinterpret_cast<const char*>(values.data()), values.size() * sizeof(values[0]));
    }

    std::string bytes;
};

// Throws when the file ends too early.
class ByteReader {
public:
    // `what` is for error texts: "mesh".
    ByteReader(std::string_view bytes, std::string_view mark, std::string_view what) : m_rest(bytes), m_what(what) {
        if (!bytes.starts_with(mark))
            throw std::runtime_error(Format("is no {0}", what));
        m_rest.remove_prefix(mark.size());
    }

    std::uint32_t Number() { return List<std::uint32_t>(1)[0]; }
    std::string Text() { return std::string(Take(Number())); }
    template <class T>
    std::vector<T> List(std::size_t count) {
        if (count > m_rest.size() / sizeof(T))
            FailShort();
        const std::string_view taken = Take(count * sizeof(T));
        std::vector<T> values(count);
        if (count > 0)
            std::memcpy(static_cast<void*>(values.data()), taken.data(), taken.size());
        return values;
    }

private:
    [[noreturn]] void FailShort() const { throw std::runtime_error(Format("the {0} is cut off", m_what)); }
    std::string_view Take(std::size_t size) {
        if (size > m_rest.size())
            FailShort();
        const std::string_view taken = m_rest.substr(0, size);
        m_rest.remove_prefix(size);
        return taken;
    }

    std::string_view m_rest, m_what;
};

}

#pragma once

#include "engine/base/Json.h"

// In which line of its text each value of some JSON stands.
class JsonLines {
public:
    // `content` is what became of the text.
    JsonLines(std::string_view text, const engine::Json& content);

    // Of a value of the content itself, else of the first one that is equal to it.
    std::optional<std::size_t> Find(const engine::Json& value) const;

private:
    std::vector<std::pair<const engine::Json*, std::size_t>> m_lines;
};

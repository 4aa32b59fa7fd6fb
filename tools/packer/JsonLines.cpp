/*
 * Finds the line of each JSON value by matching two walks over the same document. Scanner goes
 * through the raw text and notes one line for each value, and the JsonLines constructor goes
 * through the parsed content in the same order and pairs the two by count. Find then looks a value
 * up in these pairs. They hold pointers into the content, which must therefore stay alive and in
 * place.
 */
#include "tools/packer/JsonLines.h"

#include <cctype>

using namespace engine;

namespace {

// The lines in which the values of the text begin, in the order of the text. A member begins with its name.
class Scanner {
public:
    explicit Scanner(std::string_view text) : m_text(text) {}

    std::vector<std::size_t> Scan() {
        // Space is skipped before the end is tested, so trailing blanks do not lead to a read
        // behind the text.
        while (SkipSpace(), m_at < m_text.size()) {
            const char next = m_text[m_at];
            if (next == '"') {
                // Kept before the text and the space behind it are skipped, since a colon may
                // stand on a later line.
                const std::size_t line = m_line;
                SkipText();
                SkipSpace();
                if (m_at < m_text.size() && m_text[m_at] == ':')
                    m_nameLine = line;
                else
                    Note(line);
            } else if (std::string_view("}],:").find(next) != std::string_view::npos) {
                ++m_at;
            } else {
                Note(m_line);
                ++m_at;
                // A bracket is one step only, so that its content is noted by itself; a number or
                // word such as -1.5e+3 is taken whole.
                while (next != '{' && next != '[' && m_at < m_text.size() &&
                       (std::isalnum(static_cast<unsigned char>(m_text[m_at])) ||
                        std::string_view("+-.").find(m_text[m_at]) != std::string_view::npos))
                    ++m_at;
            }
        }
        return std::move(m_lines);
    }

private:
    // The name's line is used up here. When a brace stands one line below its name, the object
    // gets the name's line, and the first value inside does not.
    void Note(std::size_t line) { m_lines.push_back(std::exchange(m_nameLine, std::nullopt).value_or(line)); }

    void Step() {
        m_line += m_text[m_at] == '\n';
        ++m_at;
    }

    void SkipSpace() {
        while (m_at < m_text.size()) {
            const std::string_view rest = m_text.substr(m_at);
            std::size_t end = m_at;
            if (rest.starts_with("//"))
                end = m_text.find('\n', m_at);
            else if (rest.starts_with("/*"))
                end = m_text.find("*/", m_at + 2) + 2;
            else if (static_cast<unsigned char>(rest.front()) <= ' ' || static_cast<unsigned char>(rest.front()) >= 128)
                end = m_at + 1;
            else
                return;
            // Goes one character at a time, because Step counts the line breaks, those in comments
            // too.
            for (end = std::min(end, m_text.size()); m_at < end;)
                Step();
        }
    }

    void SkipText() {
        // A backslash skips one character more, so an escaped quote does not end the text.
        for (++m_at; m_at < m_text.size() && m_text[m_at] != '"'; ++m_at)
            m_at += m_text[m_at] == '\\';
        ++m_at;
    }

    std::string_view m_text;
    std::size_t m_at = 0, m_line = 1;
    std::optional<std::size_t> m_nameLine;
    std::vector<std::size_t> m_lines;
};

}

JsonLines::JsonLines(std::string_view text, const Json& content) {
    const std::vector<std::size_t> lines = Scanner(text).Scan();
    const auto visit = [&](const auto& self, const Json& value) -> void {
        if (m_lines.size() == lines.size())
            return;
        // A value is added before its content, just as Scanner notes a bracket before what it
        // encloses.
        m_lines.emplace_back(&value, lines[m_lines.size()]);
        for (const Json& item : value.Items())
            self(self, item);
        for (const auto& [name, member] : value.Fields())
            self(self, member);
    };
    visit(visit, content);
}

std::optional<std::size_t> JsonLines::Find(const Json& value) const {
    const auto find = [this](const auto& isIt) {
        const auto found =
            std::find_if(m_lines.begin(), m_lines.end(), [&](const auto& one) { return isIt(*one.first); });
        return found == m_lines.end() ? std::nullopt : std::optional(found->second);
    };
    const auto itself = find([&](const Json& one) { return &one == &value; });
    return itself ? itself : find([&](const Json& one) { return one == value; });
}

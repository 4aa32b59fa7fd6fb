/*
 * Parses numbers, cuts and joins text, changes case and decodes UTF-8, all without the locale. The
 * three number parsers share one template, which trims first and accepts only a text that is used
 * up completely. Trim and Split return views into the caller's text, which has to outlive them.
 * The case functions touch ASCII letters alone, so the bytes of longer UTF-8 sequences stay
 * intact. NextCharacter is the decoder that CountCharacters steps with, and AppendCharacter writes
 * what it reads.
 */
#include "engine/base/Text.h"

#include <charconv>
#include <cstdlib>
#include <typeinfo>

#include <cxxabi.h>

namespace engine {

namespace {

char Lower(char letter) {
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter;
}
char Upper(char letter) {
    return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 32) : letter;
}

template <class T>
std::optional<T> ParseWhole(std::string_view text) {
    text = Trim(text);
    // from_chars takes a minus but no plus, so a leading plus is dropped: "+5" gives 5, while
    // "+-5" keeps its plus and fails.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-')
        text.remove_prefix(1);
    T value{};
    const auto result = std::from_chars(text.data(), text.data() + text.size(), value);
    // "12x" parses as 12 without an error code, so the end has to be checked as well.
    if (result.ec != std::errc() || result.ptr != text.data() + text.size())
        return std::nullopt;
    return value;
}

}

std::optional<std::int64_t> ParseInteger(std::string_view text) {
    return ParseWhole<std::int64_t>(text);
}

std::optional<std::int32_t> ParseInteger32(std::string_view text) {
    return ParseWhole<std::int32_t>(text);
}

std::optional<double> ParseNumber(std::string_view text) {
    return ParseWhole<double>(text);
}

std::string_view Trim(std::string_view text) {
    const auto first = text.find_first_not_of(" \t\r\n");
    // An empty or all-blank text ends here; substr would throw for a start of npos.
    if (first == std::string_view::npos)
        return {};
    return text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (;;) {
        // Gives one part more than there are separators: "a,,b" becomes "a", "" and "b", and an
        // empty text one empty part.
        const auto end = text.find(separator);
        parts.push_back(text.substr(0, end));
        if (end == std::string_view::npos)
            return parts;
        text.remove_prefix(end + 1);
    }
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
    std::string text;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (i > 0)
            text += separator;
        text += parts[i];
    }
    return text;
}

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to) {
    // An empty text is found at every position, so the loop below would not end.
    if (from.empty())
        return text;
    // Goes on behind the inserted text, so replacing "a" by "aa" does not find its own result
    // again.
    for (std::size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
        text.replace(at, from.size(), to);
    return text;
}

std::string ToLower(std::string text) {
    std::ranges::transform(text, text.begin(), Lower);
    return text;
}

std::string ToUpper(std::string text) {
    std::ranges::transform(text, text.begin(), Upper);
    return text;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return Lower(x) == Lower(y); });
}

bool ContainsIgnoringCase(std::string_view text, std::string_view part) {
    // An empty part in an empty text is found at the end, which looks like a miss; hence the last
    // test.
    return std::search(text.begin(), text.end(), part.begin(), part.end(),
                       [](char x, char y) { return Lower(x) == Lower(y); }) != text.end() ||
           part.empty();
}

// Needs at before the end of text. It moves one byte at first and over the rest only once the
// whole sequence has proved valid, so after a bad one reading resumes at the very next byte.
char32_t NextCharacter(std::string_view text, std::size_t& at) {
    constexpr char32_t invalid = 0xFFFD;
    const auto lead = static_cast<unsigned char>(text[at++]);
    if (lead < 0x80)
        return lead;
    // Continuation bytes and the leads 0xC0 and 0xC1, which could only spell ASCII in two bytes,
    // get 0. Leads from 0xF8 get 2 here and are refused below.
    const int more = lead >= 0xF0 && lead < 0xF8 ? 3 : lead >= 0xE0 ? 2 : lead >= 0xC2 ? 1 : 0;
    if (more == 0 || lead >= 0xF8 || at + static_cast<std::size_t>(more) > text.size())
        return invalid;
    // Keeps the payload bits of the lead: E2 82 AC has two more bytes, so the mask is 0x0F, and 2
    // grows to 0x82 and then 0x20AC.
    char32_t character = lead & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        const auto next = static_cast<unsigned char>(text[at + static_cast<std::size_t>(i)]);
        if ((next & 0xC0) != 0x80)
            return invalid;
        character = character << 6 | (next & 0x3F);
    }
    static constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = character >= 0xD800 && character < 0xE000;
    // Refuses characters written with more bytes than they need, such as E0 80 80 for zero, as
    // well as surrogates.
    if (character < smallest[more] || character > 0x10FFFF || isSurrogate)
        return invalid;
    at += static_cast<std::size_t>(more);
    return character;
}

std::size_t CountCharacters(std::string_view text) {
    std::size_t count = 0;
    for (std::size_t at = 0; at < text.size(); ++count)
        NextCharacter(text, at);
    return count;
}

void AppendCharacter(std::string& text, char32_t character) {
    const auto tail = [&](int shift) { text.push_back(static_cast<char>(0x80 | (character >> shift & 0x3F))); };
    if (character < 0x80) {
        text.push_back(static_cast<char>(character));
    } else if (character < 0x800) {
        text.push_back(static_cast<char>(0xC0 | character >> 6));
        tail(0);
    } else if (character < 0x10000) {
        text.push_back(static_cast<char>(0xE0 | character >> 12));
        tail(6);
        tail(0);
    } else {
        text.push_back(static_cast<char>(0xF0 | character >> 18));
        tail(12);
        tail(6);
        tail(0);
    }
}

std::string ReadableTypeName(const std::type_info& type) {
    int status = 0;
    // The name comes from malloc, so free has to release it.
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    return status == 0 ? std::string(name.get()) : std::string(type.name());
}

}

#include "engine/text/RichText.h"

#include "engine/base/Text.h"

namespace engine {

namespace {

constexpr struct {
    std::string_view name;
    bool hasValue;
} Names[] = {{"b", false},       {"i", false},   {"size", true}, {"color", true},
             {"material", true}, {"quad", true}, {"a", true}};
constexpr int KindCount = static_cast<int>(std::size(Names));

constexpr float LargestSize = 1000;

std::string_view WithoutQuotes(std::string_view value) {
    value = Trim(value);
    if (value.size() >= 2 && (value[0] == '"' || value[0] == '\'') && value.back() == value[0])
        value = value.substr(1, value.size() - 2);
    return value;
}

// "24" gives 24 and "150%" gives -1.5.
float ReadSize(std::string_view value, float fallback) {
    const bool isShare = value.ends_with('%');
    if (isShare)
        value.remove_suffix(1);
    const auto number = ParseNumber(value);
    if (!number || !(*number >= 0))
        return fallback;
    const float size = std::min(static_cast<float>(*number), LargestSize);
    return isShare ? -size / 100 : size;
}

void SetName(TextTag& tag, std::string_view text, std::string_view name) {
    tag.nameBegin = static_cast<std::size_t>(name.data() - text.data());
    tag.nameEnd = tag.nameBegin + name.size();
}

void ReadQuad(TextTag& tag, std::string_view text, std::string_view attributes) {
    for (const std::string_view attribute : Split(attributes, ' ')) {
        const auto equals = attribute.find('=');
        if (equals == std::string_view::npos)
            continue;
        const std::string_view name = attribute.substr(0, equals);
        const std::string_view value = WithoutQuotes(attribute.substr(equals + 1));
        if (name == "size")
            tag.size = ReadSize(value, tag.size);
        else if (name == "width")
            tag.width = std::abs(ReadSize(value, tag.width));
        else if (name == "name")
            SetName(tag, text, value);
    }
}

// The tag that starts at `at`. None when there is only an angle bracket.
std::optional<TextTag> ReadTag(std::string_view text, std::size_t at) {
    const std::size_t end = text.find_first_of("<>\n", at + 1);
    if (end == std::string_view::npos || text[end] != '>')
        return std::nullopt;
    std::string_view inside = text.substr(at + 1, end - at - 1);
    TextTag tag;
    tag.begin = at;
    tag.end = end + 1;
    tag.isEnd = inside.starts_with('/');
    if (tag.isEnd)
        inside.remove_prefix(1);
    const std::string_view name = inside.substr(0, inside.find_first_of("= "));
    const auto* const known =
        std::ranges::find_if(Names, [&](const auto& row) { return EqualsIgnoringCase(row.name, name); });
    if (known == std::end(Names))
        return std::nullopt;
    tag.kind = static_cast<TagKind>(known - Names);
    std::string_view value = inside.substr(name.size());
    if (value.empty() != (tag.isEnd || !known->hasValue))
        return std::nullopt;
    if (tag.kind == TagKind::Quad) {
        if (value.ends_with('/'))
            value.remove_suffix(1);
        tag.size = -1;
        ReadQuad(tag, text, value);
    } else if (tag.kind == TagKind::Link && !tag.isEnd) {
        constexpr std::string_view Start = " href=";
        const std::string_view target = value.substr(std::min(Start.size(), value.size()));
        if (!value.starts_with(Start) || target.empty() || target.find_first_of(" \t\r") != std::string_view::npos)
            return std::nullopt;
        SetName(tag, text, target);
    } else if (!value.empty()) {
        value = WithoutQuotes(value.substr(1));
        if (tag.kind == TagKind::Size)
            tag.size = ReadSize(value, -1);
        else if (tag.kind == TagKind::Colour)
            tag.colour = ParseColour(value);
    }
    return tag;
}

}

void FindTags(std::string_view text, std::vector<TextTag>& tags) {
    tags.clear();
    // Where the tags stand that still wait for their end, and how many there are of each kind.
    std::vector<std::size_t> open;
    int openOfKind[KindCount] = {};
    constexpr std::size_t Dropped = std::string_view::npos;

    for (std::size_t at = text.find('<'); at != std::string_view::npos; at = text.find('<', at + 1)) {
        const std::optional<TextTag> tag = ReadTag(text, at);
        if (!tag)
            continue;
        int& waiting = openOfKind[static_cast<int>(tag->kind)];
        if (tag->kind == TagKind::Quad) {
            if (!tag->isEnd)
                tags.push_back(*tag);
        } else if (!tag->isEnd) {
            ++waiting;
            open.push_back(tags.size());
            tags.push_back(*tag);
        } else if (waiting > 0) {
            // What was opened inside and not closed is text.
            while (tags[open.back()].kind != tag->kind) {
                --openOfKind[static_cast<int>(tags[open.back()].kind)];
                tags[open.back()].begin = Dropped;
                open.pop_back();
            }
            open.pop_back();
            --waiting;
            tags.push_back(*tag);
        }
    }
    for (const std::size_t unclosed : open)
        tags[unclosed].begin = Dropped;
    std::erase_if(tags, [](const TextTag& tag) { return tag.begin == Dropped; });
}

}

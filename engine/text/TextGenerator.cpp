#include "engine/text/TextGenerator.h"

#include <cmath>

#include "engine/base/Text.h"
#include "engine/text/LineBreaks.h"

namespace engine {

namespace {

constexpr float BlanksATab = 4;
// How large a mark may make the letters of a small text.
constexpr float LargestMarked = 80;
// Of a picture's height that stands below the baseline.
constexpr float PictureDescent = 0.2f;
// Sums of fractions must not push the last letter of a measured text to the next line.
constexpr float Slack = 0.05f;
constexpr float HeightSlack = 1;
// The atlas may run full while a text is read: then it is read again.
constexpr int MostTries = 3;
// Of links that no mark around them colours.
constexpr Colour8 LinkColour{0x16, 0xe2, 0x49, 0xff};

FontStyle With(FontStyle style, TagKind kind) {
    const FontStyle added = kind == TagKind::Bold ? FontStyle::Bold : FontStyle::Italic;
    return static_cast<FontStyle>(static_cast<int>(style) | static_cast<int>(added));
}

}

Vector2 SideOf(TextAnchor anchor) {
    const int number = static_cast<int>(anchor);
    return {static_cast<float>(number % 3 - 1), static_cast<float>(1 - number / 3)};
}

// How letters look between two tags.
struct TextGenerator::Look {
    float pixels;
    FontStyle style;
    Colour8 colour;
    int measure;
};

void TextGenerator::Generate(std::string_view text, const TextSettings& settings) {
    m_pixelsPerUnit = settings.pixelsPerUnit;
    for (int attempt = 0; attempt < MostTries; ++attempt) {
        m_atlasVersion = GlyphAtlas::Version();
        Read(text, settings);
        if (m_atlasVersion == GlyphAtlas::Version())
            break;
    }
    Break(settings);
    Place(settings);
}

Vector2 TextGenerator::Measure(std::string_view text, const TextSettings& settings) {
    Read(text, settings);
    Break(settings);
    float width = 0;
    for (const Row& row : m_rows)
        width = std::max(width, row.width);
    return Vector2(width, HeightOf(m_rows.size())) / settings.pixelsPerUnit;
}

int TextGenerator::CharacterAt(std::size_t offset) const {
    const auto after = std::upper_bound(m_characters.begin(), m_characters.end(), offset,
                                        [](std::size_t at, const TextCharacter& one) { return at < one.offset; });
    return std::max(0, static_cast<int>(after - m_characters.begin()) - 1);
}

void TextGenerator::Read(std::string_view text, const TextSettings& settings) {
    m_shapes.clear();
    m_characters.clear();
    m_measures.clear();
    m_tags.clear();
    if (settings.isRich)
        FindTags(text, m_tags);
    const Ref<Font> given = settings.font;
    const Font& font = given ? *given : *Font::BuiltIn();
    const float ownPixels = static_cast<float>(settings.size) * settings.pixelsPerUnit;
    // A tag's size may be a share of the text's own.
    const auto pixelsOf = [&](float size) { return size < 0 ? -size * ownPixels : size * settings.pixelsPerUnit; };
    const Colour8 ownColour = settings.colour.To8();
    Look look{ownPixels, settings.style, ownColour, AddMeasure(ownPixels, font)};
    std::vector<Look> outer;

    auto tag = m_tags.begin();
    for (std::size_t at = 0; at < text.size();) {
        if (tag == m_tags.end() || tag->begin != at) {
            const auto offset = static_cast<std::uint32_t>(at);
            const char32_t character = NextCharacter(text, at);
            AddCharacter(character, offset, look, font);
            continue;
        }
        AddTag(text, *tag);
        if (tag->kind == TagKind::Quad) {
            AddPicture(pixelsOf(tag->size), tag->width, look.colour);
        } else if (tag->isEnd) {
            look = outer.back();
            outer.pop_back();
        } else {
            outer.push_back(look);
            if (tag->kind == TagKind::Size) {
                look.pixels =
                    std::min(pixelsOf(tag->size), std::max(ownPixels, LargestMarked * settings.pixelsPerUnit));
                look.measure = AddMeasure(look.pixels, font);
            } else if (tag->kind == TagKind::Colour && tag->colour) {
                look.colour = tag->colour->To8();
            } else if (tag->kind == TagKind::Link && look.colour == ownColour) {
                look.colour = LinkColour;
                look.colour.a = ownColour.a;
            } else if (tag->kind == TagKind::Bold || tag->kind == TagKind::Italic) {
                look.style = With(look.style, tag->kind);
            }
        }
        at = tag->end;
        ++tag;
    }
}

int TextGenerator::AddMeasure(float pixels, const Font& font) {
    const int drawn = std::clamp(static_cast<int>(std::lround(pixels)), 1, GlyphAtlas::LargestPixels);
    const float scale = pixels / static_cast<float>(drawn);
    const Font::Line line = font.LineAt(drawn);
    m_measures.push_back({line.ascent * scale, line.descent * scale, line.height * scale});
    return static_cast<int>(m_measures.size()) - 1;
}

void TextGenerator::AddCharacter(char32_t character, std::uint32_t offset, const Look& look, const Font& font) {
    m_characters.push_back({offset});
    Shape& shape = m_shapes.emplace_back();
    shape.character = character;
    shape.colour = look.colour;
    shape.measure = look.measure;
    const int pixels = static_cast<int>(std::lround(look.pixels));
    const bool isTab = character == '\t';
    if ((IsInvisible(character) && !isTab) || pixels < 1)
        return;
    shape.glyph = GlyphAtlas::Find(font, isTab ? U' ' : character, pixels, look.style);
    const float scale = look.pixels / static_cast<float>(shape.glyph.pixels);
    // A letter is sharp at whole sizes only, but a text takes the same room at every scale.
    shape.scale = pixels > shape.glyph.pixels ? scale : 1.0f;
    shape.advance = shape.glyph.advance * scale * (isTab ? BlanksATab : 1);
}

void TextGenerator::AddTag(std::string_view text, const TextTag& tag) {
    for (std::size_t at = tag.begin; at < tag.end; NextCharacter(text, at)) {
        m_characters.push_back({static_cast<std::uint32_t>(at)});
        m_characters.back().isTag = true;
        m_shapes.emplace_back().isTag = true;
    }
}

// The last character of the tag stands for the picture.
void TextGenerator::AddPicture(float height, float width, Colour8 colour) {
    Shape& shape = m_shapes.back();
    shape.isTag = m_characters.back().isTag = false;
    shape.character = PicturePlace;
    shape.colour = colour;
    shape.scale = height;
    shape.advance = height * width;
    shape.measure = static_cast<int>(m_measures.size());
    m_measures.push_back({height * (1 - PictureDescent), height * PictureDescent, height});
}

void TextGenerator::Break(const TextSettings& settings) {
    m_rows.clear();
    const float width = settings.wraps ? settings.extents.x * settings.pixelsPerUnit : 0;
    const int count = static_cast<int>(m_shapes.size());
    int first = 0, breakAt = 0;
    float used = 0, usedAtBreak = 0;
    char32_t before = 0;
    for (int i = 0; i < count; ++i) {
        const Shape& shape = m_shapes[static_cast<std::size_t>(i)];
        if (shape.isTag)
            continue;
        if (shape.character == '\n') {
            AddRow(first, i + 1, settings.lineSpacing);
            first = breakAt = i + 1;
            used = 0;
            before = 0;
            continue;
        }
        if (before && MayBreakBetween(before, shape.character)) {
            breakAt = i;
            usedAtBreak = used;
        }
        while (width > 0 && used > 0 && used + shape.advance > width + Slack && !IsBlank(shape.character)) {
            // A word that is longer than the line is cut.
            if (breakAt <= first) {
                breakAt = i;
                usedAtBreak = used;
            }
            AddRow(first, breakAt, settings.lineSpacing);
            first = breakAt;
            used -= usedAtBreak;
        }
        used += shape.advance;
        before = shape.character;
    }
    if (count > 0)
        AddRow(first, count, settings.lineSpacing);
}

void TextGenerator::AddRow(int first, int end, float lineSpacing) {
    Row row{first, end};
    float used = 0;
    int last = -1;
    const auto grow = [&row](const Font::Line& line) {
        row.line.ascent = std::max(row.line.ascent, line.ascent);
        row.line.descent = std::max(row.line.descent, line.descent);
        row.line.height = std::max(row.line.height, line.height);
    };
    for (int i = first; i < end; ++i) {
        const Shape& shape = m_shapes[static_cast<std::size_t>(i)];
        if (shape.isTag)
            continue;
        used += shape.advance;
        if (!IsBlank(shape.character))
            row.width = used;
        if (std::exchange(last, shape.measure) != shape.measure)
            grow(m_measures[static_cast<std::size_t>(shape.measure)]);
    }
    if (last < 0)
        grow(m_measures.front());
    row.baseline = row.line.ascent;
    if (!m_rows.empty()) {
        const Row& above = m_rows.back();
        const float gap = std::max(row.line.height - row.line.ascent - row.line.descent, 0.0f);
        row.baseline = above.baseline + (above.line.descent + gap + row.line.ascent) * lineSpacing;
    }
    m_rows.push_back(row);
}

float TextGenerator::HeightOf(std::size_t rowCount) const {
    return rowCount == 0 ? 0 : m_rows[rowCount - 1].baseline + m_rows[rowCount - 1].line.descent;
}

void TextGenerator::Place(const TextSettings& settings) {
    m_quads.clear();
    m_lines.clear();
    const Vector2 room = settings.extents * settings.pixelsPerUnit;
    std::size_t fitting = m_rows.size();
    while (settings.cutsHeight && fitting > 0 && HeightOf(fitting) > room.y + HeightSlack)
        --fitting;
    const Vector2 side = SideOf(settings.anchor);
    const float top = (room.y - HeightOf(fitting)) * (1 - side.y) / 2;
    for (std::size_t i = 0; i < fitting; ++i) {
        const float left = (room.x - m_rows[i].width) * (1 + side.x) / 2;
        PlaceRow(m_rows[i], {std::round(left), std::round(top + m_rows[i].baseline)}, settings);
    }
    m_fittingCharacters = fitting == 0 ? 0 : m_rows[fitting - 1].end;
}

// `start` is where the pen begins, in pixels from the rectangle's upper left corner, down. All letters stand on whole
// pixels from there, so that they are sharp.
void TextGenerator::PlaceRow(const Row& row, Vector2 start, const TextSettings& settings) {
    const float unit = 1 / settings.pixelsPerUnit;
    const Vector2 corner{-settings.pivot.x * settings.extents.x, (1 - settings.pivot.y) * settings.extents.y};
    const int line = static_cast<int>(m_lines.size());
    float pen = start.x;
    for (int i = row.first; i < row.end; ++i) {
        const Shape& shape = m_shapes[static_cast<std::size_t>(i)];
        TextCharacter& character = m_characters[static_cast<std::size_t>(i)];
        character.line = line;
        character.x = corner.x + pen * unit;
        character.advance = shape.advance * unit;
        if (shape.character == PicturePlace || shape.glyph.width > 0) {
            character.quad = static_cast<int>(m_quads.size());
            TextQuad& quad = m_quads.emplace_back();
            quad.character = i;
            quad.colour = shape.colour;
            const Rect pixels = Outline(shape, {std::round(pen), start.y}, quad.uv);
            quad.place = {corner.x + pixels.x * unit, corner.y - pixels.Top() * unit, pixels.width * unit,
                          pixels.height * unit};
        }
        pen += shape.advance;
    }
    const float height = row.line.ascent + row.line.descent;
    m_lines.push_back({row.first, corner.y - (start.y - row.line.ascent) * unit, height * unit,
                       corner.x + start.x * unit, row.width * unit});
}

// In pixels, down, for a pen on the baseline.
Rect TextGenerator::Outline(const Shape& shape, Vector2 pen, Rect& uv) {
    const Glyph& glyph = shape.glyph;
    if (glyph.width == 0)
        return {pen.x, pen.y - shape.scale * (1 - PictureDescent), shape.advance, shape.scale};
    const Vector2 size(glyph.width, glyph.height), hook(glyph.left, -glyph.top);
    const auto side = static_cast<float>(GlyphAtlas::Side());
    uv = {static_cast<float>(glyph.x) / side, static_cast<float>(glyph.y) / side, size.x / side, size.y / side};
    const Vector2 place = pen + hook * shape.scale;
    return {place.x, place.y, size.x * shape.scale, size.y * shape.scale};
}

}

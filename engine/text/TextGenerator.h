#pragma once

#include "engine/base/Colour.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/RichText.h"

namespace engine {

enum class TextAnchor {
    UpperLeft,
    UpperCentre,
    UpperRight,
    MiddleLeft,
    MiddleCentre,
    MiddleRight,
    LowerLeft,
    LowerCentre,
    LowerRight
};

inline const std::vector<std::string_view> TextAnchorNames{"upperLeft",  "upperCentre",  "upperRight",
                                                           "middleLeft", "middleCentre", "middleRight",
                                                           "lowerLeft",  "lowerCentre",  "lowerRight"};
// -1 is left or bottom, 0 the middle, 1 right or top.
Vector2 SideOf(TextAnchor anchor);

// Sizes and extents are in units of the interface, of which the screen shows each with so many pixels.
struct TextSettings {
    Ref<Font> font;
    int size = 14;
    FontStyle style = FontStyle::Plain;
    Colour colour;
    TextAnchor anchor = TextAnchor::UpperLeft;
    float lineSpacing = 1;
    bool isRich = true;
    // Lines that are too long go on below; otherwise they run over the side. Nothing wraps at a width of 0.
    bool wraps = true;
    // Lines that do not fit the height are left out.
    bool cutsHeight = true;
    Vector2 extents{0};
    Vector2 pivot{0};
    float pixelsPerUnit = 1;
};

// The picture of one letter, or the room that a <quad> keeps for one. Places are relative to the rectangle's pivot.
struct TextQuad {
    Rect place;
    // 0 to 1; a clear point for a <quad>.
    Rect uv;
    Colour8 colour;
    // Of the source.
    int character = 0;
};

// What became of one character of the source. The characters of a tag are there too.
struct TextCharacter {
    // In bytes.
    std::uint32_t offset = 0;
    // None, -1, for blanks, line breaks, tags and what does not fit.
    int quad = -1;
    int line = -1;
    // Its left edge and how far it moves the next one.
    float x = 0, advance = 0;
    // Of a mark, and so never seen. The last character of a <quad> stands for its picture.
    bool isTag = false;
};

struct TextLine {
    int firstCharacter = 0;
    float top = 0, height = 0;
    float left = 0, width = 0;
};

// Lays a text into a rectangle. Its memory is kept from one text to the next.
class TextGenerator {
public:
    void Generate(std::string_view text, const TextSettings& settings);

    // In the order of the text.
    const std::vector<TextQuad>& Quads() const { return m_quads; }
    // One for each character of the source, in its order.
    const std::vector<TextCharacter>& Characters() const { return m_characters; }
    const std::vector<TextLine>& Lines() const { return m_lines; }
    // Those of the text that count.
    const std::vector<TextTag>& Tags() const { return m_tags; }
    // How many characters of the source fit, tags included.
    int FittingCharacters() const { return m_fittingCharacters; }
    // The one that a byte of the source belongs to; their number for the end of the text.
    int CharacterAt(std::size_t offset) const;
    // The quads hold as long as the atlas has this version and a unit this many pixels.
    std::uint32_t AtlasVersion() const { return m_atlasVersion; }
    float PixelsPerUnit() const { return m_pixelsPerUnit; }

    // The room that a text takes, in units; wrapped when the settings say so.
    Vector2 Measure(std::string_view text, const TextSettings& settings);

private:
    // What a character looks like, before it has a place.
    struct Shape {
        char32_t character = 0;
        Glyph glyph;
        // Of the glyph's pixels; the height of a picture's room.
        float scale = 1;
        float advance = 0;
        Colour8 colour;
        // Which of m_measures.
        int measure = 0;
        bool isTag = false;
    };
    struct Row {
        int first = 0, end = 0;
        float width = 0;
        Font::Line line{};
        // From the top of the text.
        float baseline = 0;
    };
    struct Look;

    // Three steps: what the letters look like, which of them share a row, and where they stand.
    void Read(std::string_view text, const TextSettings& settings);
    void Break(const TextSettings& settings);
    void Place(const TextSettings& settings);

    void AddCharacter(char32_t character, std::uint32_t offset, const Look& look, const Font& font);
    void AddTag(std::string_view text, const TextTag& tag);
    void AddPicture(float height, float width, Colour8 colour);
    int AddMeasure(float pixels, const Font& font);
    void AddRow(int first, int end, float lineSpacing);
    void PlaceRow(const Row& row, Vector2 start, const TextSettings& settings);
    static Rect Outline(const Shape& shape, Vector2 pen, Rect& uv);
    float HeightOf(std::size_t rowCount) const;

    std::vector<TextTag> m_tags;
    std::vector<Shape> m_shapes;
    std::vector<Font::Line> m_measures;
    std::vector<Row> m_rows;
    std::vector<TextQuad> m_quads;
    std::vector<TextCharacter> m_characters;
    std::vector<TextLine> m_lines;
    int m_fittingCharacters = 0;
    std::uint32_t m_atlasVersion = 0;
    float m_pixelsPerUnit = 0;
};

}

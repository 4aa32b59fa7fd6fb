#pragma once

#include "engine/base/Math.h"
#include "engine/object/Asset.h"

namespace engine {

enum class FontStyle { Plain, Bold, Italic, BoldItalic };

// What one character of a font looks like at a size, in pixels.
struct GlyphPicture {
    float advance = 0;
    // From the pen on the baseline to the picture's upper left corner.
    int left = 0, top = 0;
    int width = 0, height = 0;
    // Coverage, row by row from the top.
    std::vector<std::uint8_t> coverage;
};

// Letters as outlines. What a font lacks comes from the built-in ones, which have Latin and Chinese.
class Font : public Asset {
public:
    // TrueType and OpenType, on any thread. None when the bytes are neither.
    static std::unique_ptr<Font> Decode(std::string bytes);
    // "Arial": there before any package is.
    static Ref<Font> BuiltIn();

    struct Face;
    explicit Font(std::unique_ptr<Face> face);
    ~Font() override;

    std::unique_ptr<Asset> MakeCopy() const override { return nullptr; }

    // In pixels. The height is the distance between two baselines.
    struct Line {
        float ascent = 0, descent = 0, height = 0;
    };
    Line LineAt(int pixels) const;
    // Of the font that has the character; an empty frame when none does.
    GlyphPicture Draw(char32_t character, int pixels, FontStyle style) const;

    // Never given twice.
    std::uint32_t Number() const { return m_number; }

private:
    const Font* WhoHas(char32_t character) const;
    bool Has(char32_t character) const;

    std::unique_ptr<Face> m_face;
    std::uint32_t m_number;
};

// Lets packages hold font files.
void AddTextTypes();

}

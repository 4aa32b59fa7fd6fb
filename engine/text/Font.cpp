/*
 * Opens font files with FreeType and draws single characters as coverage pictures. Decode and the
 * built-in fonts both go through Face::Open; Draw then picks the font that has the character, sets
 * its size, alters the outline for bold or italic and renders it. Size and glyph slot belong to
 * the face, so two threads must not draw from one font at once, not even by falling back to the
 * same built-in font.
 */
#include "engine/text/Font.h"

#include <atomic>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include "engine/assets/AssetTypes.h"
#include "engine/base/Service.h"
#include "engine/text/BuiltInFonts.h"

namespace engine {

namespace {

constexpr float PixelsPerPart = 1.0f / 64;
// In 16.16 fixed point: 0x3800 / 0x10000 moves a point 0.21875 pixels aside for each pixel of
// height.
constexpr FT_Fixed Slant = 0x3800;

std::atomic<std::uint32_t> s_lastNumber = 0;

}

// With a library of its own: fonts are opened on any thread.
struct Font::Face {
    std::string owned;
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    int pixels = 0;

    static std::unique_ptr<Face> Open(std::string_view file, std::string bytes = {}) {
        auto made = std::make_unique<Face>();
        made->owned = std::move(bytes);
        // FreeType reads from these bytes for as long as the face lives. The view is taken only
        // after the move, since moving a short string changes its address.
        if (!made->owned.empty())
            file = made->owned;
        const auto* const start = reinterpret_cast<const FT_Byte*>(file.data());
        if (FT_Init_FreeType(&made->library) != 0 ||
            FT_New_Memory_Face(made->library, start, static_cast<FT_Long>(file.size()), 0, &made->face) != 0)
            return nullptr;
        // Draw needs outlines that fit any size, and characters are looked up by their Unicode
        // number.
        if (!FT_IS_SCALABLE(made->face) || FT_Select_Charmap(made->face, FT_ENCODING_UNICODE) != 0)
            return nullptr;
        return made;
    }
    // This closes the library's face as well.
    ~Face() { FT_Done_FreeType(library); }

    void SetPixels(int wanted) {
        if (std::exchange(pixels, wanted) != wanted)
            FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(wanted));
    }
};

namespace {

struct BuiltIns {
    Font latin{Font::Face::Open(LatinFontFile())};
    Font chinese{Font::Face::Open(ChineseFontFile())};

    BuiltIns() {
        latin.SetName("Arial");
        chinese.SetName("Chinese");
    }
};

}

Font::Font(std::unique_ptr<Face> face) : m_face(std::move(face)), m_number(++s_lastNumber) {}

Font::~Font() = default;

std::unique_ptr<Font> Font::Decode(std::string bytes) {
    auto face = Face::Open({}, std::move(bytes));
    return face ? std::make_unique<Font>(std::move(face)) : nullptr;
}

Ref<Font> Font::BuiltIn() {
    return Service<BuiltIns>::Get().latin;
}

bool Font::Has(char32_t character) const {
    return FT_Get_Char_Index(m_face->face, character) != 0;
}

const Font* Font::WhoHas(char32_t character) const {
    if (Has(character))
        return this;
    const BuiltIns& builtIns = Service<BuiltIns>::Get();
    for (const Font* const font : {&builtIns.latin, &builtIns.chinese}) {
        if (font->Has(character))
            return font;
    }
    // Nobody has it, so this font draws its own sign for a missing character.
    return this;
}

Font::Line Font::LineAt(int pixels) const {
    const FT_Face face = m_face->face;
    // With 2048 units and 16 pixels, an ascender of 1792 gives 14 pixels. FreeType's descender is
    // usually negative, hence the minus.
    const float scale = static_cast<float>(pixels) / static_cast<float>(face->units_per_EM);
    return {static_cast<float>(face->ascender) * scale, static_cast<float>(-face->descender) * scale,
            static_cast<float>(face->height) * scale};
}

GlyphPicture Font::Draw(char32_t character, int pixels, FontStyle style) const {
    Face& from = *WhoHas(character)->m_face;
    from.SetPixels(pixels);
    GlyphPicture picture;
    if (FT_Load_Char(from.face, character, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0)
        return picture;
    const FT_GlyphSlot glyph = from.face->glyph;
    // The linear advance is in 16.16 pixels and not rounded by hinting.
    picture.advance = static_cast<float>(glyph->linearHoriAdvance) / 65536.0f;
    const int styleBits = static_cast<int>(style);
    if (styleBits & static_cast<int>(FontStyle::Bold)) {
        // In 64ths of a pixel: size 24 gains one pixel, and sizes up to 12 gain half a pixel. The
        // advance grows alike, so that letters keep their distance.
        const FT_Pos weight = std::max(pixels * 64 / 24, 32);
        FT_Outline_Embolden(&glyph->outline, weight);
        picture.advance += static_cast<float>(weight) * PixelsPerPart;
    }
    if (styleBits & static_cast<int>(FontStyle::Italic)) {
        const FT_Matrix slanted{0x10000, Slant, 0, 0x10000};
        FT_Outline_Transform(&glyph->outline, &slanted);
    }
    // On failure the picture stays empty but keeps its advance.
    if (FT_Render_Glyph(glyph, FT_RENDER_MODE_NORMAL) != 0)
        return picture;
    const FT_Bitmap& bitmap = glyph->bitmap;
    picture.left = glyph->bitmap_left;
    picture.top = glyph->bitmap_top;
    picture.width = static_cast<int>(bitmap.width);
    picture.height = static_cast<int>(bitmap.rows);
    picture.coverage.reserve(bitmap.width * bitmap.rows);
    for (int row = 0; row < picture.height; ++row) {
        // Rows may be padded in FreeType's buffer; copying just the width leaves coverage with
        // exactly width times height bytes.
        const unsigned char* const start = bitmap.buffer + row * bitmap.pitch;
        picture.coverage.insert(picture.coverage.end(), start, start + bitmap.width);
    }
    return picture;
}

void AddTextTypes() {
    for (const std::string_view ending : {".ttf", ".otf", ".ttc"}) {
        AssetTypes::Add(ending, [](std::string bytes) -> std::unique_ptr<Asset> {
            auto font = Font::Decode(std::move(bytes));
            if (!font)
                throw std::runtime_error("no font that can be read");
            return font;
        });
    }
}

}

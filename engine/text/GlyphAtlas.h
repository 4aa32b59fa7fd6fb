#pragma once

#include "engine/graphics/Texture.h"
#include "engine/text/Font.h"

namespace engine {

// Where a character stands in the atlas, and how it sits on the line.
struct Glyph {
    float advance = 0;
    int left = 0, top = 0;
    int width = 0, height = 0;
    // Of the texture's lower left corner, in pixels; 0 for what has no picture.
    int x = 0, y = 0;
    // The size at which it was drawn: less than what was asked for where that is too large.
    int pixels = 0;
};

// The one texture that all texts draw from: white letters, whose alpha is their coverage. Its lower left pixel is
// clear.
//
// When it is full it grows, and at its largest it starts afresh with what is asked for from then on. Either way nobody
// is called: whoever keeps places in it compares the version.
//
// Players write the texts, in any size. While more letters are seen than fit, the large ones are drawn more coarsely.
class GlyphAtlas {
public:
    static constexpr int LargestPixels = 256;

    static Glyph Find(const Font& font, char32_t character, int pixels, FontStyle style);
    static Ref<Texture2D> GetTexture();
    static int Side();
    static std::uint32_t Version();

private:
    struct State;
    static State& Now();
};

}

#include "engine/text/GlyphAtlas.h"

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"

namespace engine {

namespace {

constexpr int FirstSide = 1024;
constexpr int LargestSide = 2048;
constexpr int Gap = 1;
constexpr int CoarsestPixels = 16;
// After so many without trouble large letters are fine again.
constexpr std::int64_t CalmFrames = 600;
// Heights are rounded up to this, so that shelves can be shared.
constexpr int ShelfStep = 4;

struct GlyphKey {
    std::uint32_t font;
    std::uint32_t character;
    std::uint16_t pixels;
    std::uint16_t style;

    friend bool operator==(const GlyphKey&, const GlyphKey&) = default;
};

struct KeyHash {
    std::size_t operator()(const GlyphKey& key) const {
        const std::uint64_t number = std::uint64_t(key.font) << 40 ^ std::uint64_t(key.character) << 18 ^
                                     std::uint64_t(key.pixels) << 2 ^ key.style;
        return static_cast<std::size_t>(number * 0x9E3779B97F4A7C15ull >> 16);
    }
};

// A row of pictures that are about as high.
struct Shelf {
    int y = 0, height = 0, nextX = Gap;
};

}

struct GlyphAtlas::State {
    Texture2D texture{Picture(FirstSide, FirstSide, {255, 255, 255, 0})};
    std::unordered_map<GlyphKey, Glyph, KeyHash> glyphs;
    std::vector<Shelf> shelves;
    int top = Gap;
    std::uint32_t version = 1;
    int largestPixels = LargestPixels;
    std::int64_t lastStart = -CalmFrames;

    State() { texture.SetWrap(TextureWrap::Clamp); }

    int Side() const { return texture.Width(); }

    bool Place(Glyph& glyph) {
        const int height = (glyph.height + ShelfStep - 1) / ShelfStep * ShelfStep;
        auto shelf = std::ranges::find_if(shelves, [&](const Shelf& other) {
            return other.height == height && other.nextX + glyph.width + Gap <= Side();
        });
        if (shelf == shelves.end()) {
            if (top + height + Gap > Side())
                return false;
            shelf = shelves.insert(shelf, {top, height});
            top += height + Gap;
        }
        glyph.x = shelf->nextX;
        glyph.y = shelf->y;
        shelf->nextX += glyph.width + Gap;
        return true;
    }

    void MakeRoom() {
        ++version;
        if (Side() < LargestSide) {
            Picture larger(Side() * 2, Side() * 2, {255, 255, 255, 0});
            const Picture& old = texture.Pixels();
            for (int row = 0; row < old.height; ++row)
                std::copy_n(&old.pixels[static_cast<std::size_t>(row * old.width)], old.width, &larger.At(0, row));
            texture.SetPixels(std::move(larger));
            return;
        }
        const std::int64_t calm = Clock::Frame() - std::exchange(lastStart, Clock::Frame());
        if (calm <= 1)
            largestPixels = std::max(largestPixels / 2, CoarsestPixels);
        else if (calm > CalmFrames)
            largestPixels = LargestPixels;
        glyphs.clear();
        shelves.clear();
        top = Gap;
        texture.SetPixels(Picture(Side(), Side(), {255, 255, 255, 0}));
    }

    void Paint(const Glyph& glyph, const GlyphPicture& picture) {
        Picture part(glyph.width, glyph.height);
        for (int row = 0; row < glyph.height; ++row) {
            for (int column = 0; column < glyph.width; ++column) {
                const auto from = static_cast<std::size_t>((glyph.height - 1 - row) * glyph.width + column);
                part.At(column, row) = {255, 255, 255, picture.coverage[from]};
            }
        }
        texture.SetPart(glyph.x, glyph.y, part);
    }
};

GlyphAtlas::State& GlyphAtlas::Now() {
    return Service<State>::Get();
}

Glyph GlyphAtlas::Find(const Font& font, char32_t character, int pixels, FontStyle style) {
    State& now = Now();
    pixels = std::clamp(pixels, 1, now.largestPixels);
    const GlyphKey key{font.Number(), character, static_cast<std::uint16_t>(pixels), static_cast<std::uint16_t>(style)};
    if (const auto known = now.glyphs.find(key); known != now.glyphs.end())
        return known->second;
    const GlyphPicture picture = font.Draw(character, pixels, style);
    Glyph glyph{picture.advance, picture.left, picture.top, picture.width, picture.height, 0, 0, pixels};
    const bool isDrawable = glyph.width > 0 && std::max(glyph.width, glyph.height) + 2 * Gap + ShelfStep <= FirstSide;
    if (isDrawable) {
        while (!now.Place(glyph))
            now.MakeRoom();
        now.Paint(glyph, picture);
    }
    return now.glyphs.emplace(key, glyph).first->second;
}

Ref<Texture2D> GlyphAtlas::GetTexture() {
    return Now().texture;
}

int GlyphAtlas::Side() {
    return Now().Side();
}

std::uint32_t GlyphAtlas::Version() {
    return Now().version;
}

}

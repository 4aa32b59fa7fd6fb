/*
 * Holds the pixels of textures in main memory, together with the range of rows that changed. A new
 * texture or a full replacement marks all rows; SetPart copies a clipped rectangle and widens the
 * range. The plain white and black textures are shared through one service, so changing their
 * pixels would change them for all who use them.
 */
#include "engine/graphics/Texture.h"

#include "engine/base/Log.h"
#include "engine/base/Service.h"

namespace engine {

namespace {

struct PlainTextures {
    Texture2D white{Picture(1, 1, {255, 255, 255, 255})};
    Texture2D black{Picture(1, 1, {0, 0, 0, 255})};
};

}

Texture2D::Texture2D(Picture pixels, MipMaps mipMaps) : m_pixels(std::move(pixels)), m_mipMaps(mipMaps) {
    m_changed = {0, m_pixels.height};
}

Ref<Texture2D> Texture2D::FromFile(std::string_view bytes, std::string name, MipMaps mipMaps) {
    std::string error;
    // Bytes that can't be decoded give a warning and an empty reference, so callers have to check.
    std::optional<Picture> pixels = DecodePicture(bytes, &error);
    if (!pixels) {
        LogWarning("Texture \"{0}\": {1}", name, error);
        return {};
    }
    const Ref<Texture2D> texture = MakeAsset<Texture2D>(std::move(*pixels), mipMaps);
    texture->SetName(std::move(name));
    return texture;
}

Ref<Texture2D> Texture2D::White() {
    return Service<PlainTextures>::Get().white;
}

Ref<Texture2D> Texture2D::Black() {
    return Service<PlainTextures>::Get().black;
}

void Texture2D::SetPixels(Picture pixels) {
    // The old GPU memory fits only pictures of the same size.
    if (pixels.width != m_pixels.width || pixels.height != m_pixels.height)
        Gpu().Empty();
    m_pixels = std::move(pixels);
    m_changed = {0, m_pixels.height};
}

void Texture2D::SetPart(int x, int y, const Picture& part) {
    // The part may stick out on any side. At x -2 with width 5, columns 0 to 2 are written, read
    // from column 2 of the part on.
    const int left = std::max(x, 0), right = std::min(x + part.width, m_pixels.width);
    const int bottom = std::max(y, 0), top = std::min(y + part.height, m_pixels.height);
    if (left >= right || bottom >= top)
        return;
    for (int row = bottom; row < top; ++row)
        std::copy_n(&part.pixels[static_cast<std::size_t>((row - y) * part.width + left - x)], right - left,
                    &m_pixels.At(left, row));
    // An empty range must not be merged, or its old position would count as changed. Otherwise one
    // range spans both: 2 to 4 and 8 to 9 become 2 to 9.
    const bool isClean = m_changed.from == m_changed.to;
    m_changed =
        isClean ? RowRange{bottom, top} : RowRange{std::min(m_changed.from, bottom), std::max(m_changed.to, top)};
}

}

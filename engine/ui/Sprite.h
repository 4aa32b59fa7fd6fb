#pragma once

#include "engine/graphics/Texture.h"

namespace engine {

// A part of a texture that is shown as one picture. Several can share the texture, so that they are drawn together.
class Sprite : public Asset {
public:
    Sprite() = default;
    Sprite(Ref<Texture> texture, Rect pixels, Vector4 border = Vector4(0), float pixelsPerUnit = 1);
    // The whole texture.
    explicit Sprite(const Ref<Texture>& texture);

    const Ref<Texture>& GetTexture() const { return m_texture; }
    // In the texture, from its lower left corner.
    const Rect& Pixels() const { return m_pixels; }
    // Left, bottom, right and top: the edges that keep their width when a sliced image stretches.
    Vector4 Border() const { return m_border; }
    float PixelsPerUnit() const { return m_pixelsPerUnit; }
    // 0 to 1.
    Rect OuterUv() const;

    static void Fields(FieldList& fields);

private:
    Ref<Texture> m_texture;
    Rect m_pixels;
    Vector4 m_border{0};
    float m_pixelsPerUnit = 1;
};

}

/*
 * Describes a rectangle of a texture as a picture, exposes its values as named fields and turns
 * its pixels into texture coordinates.
 */
#include "engine/ui/Sprite.h"

#include "engine/object/Fields.h"

namespace engine {

// A pixelsPerUnit of zero or less becomes 1.
Sprite::Sprite(Ref<Texture> texture, Rect pixels, Vector4 border, float pixelsPerUnit)
    : m_texture(std::move(texture)), m_pixels(pixels), m_border(border),
      m_pixelsPerUnit(pixelsPerUnit > 0 ? pixelsPerUnit : 1) {}

Sprite::Sprite(const Ref<Texture>& texture)
    : Sprite(texture, texture ? Rect{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())}
                              : Rect()) {}

void Sprite::Fields(FieldList& fields) {
    fields.Add("texture", &Sprite::m_texture);
    fields.Add("pixels", &Sprite::m_pixels);
    fields.Add("border", &Sprite::m_border);
    fields.Add("pixelsPerUnit", &Sprite::m_pixelsPerUnit);
}

// Divides the pixel rectangle by the texture's size: x 64, y 0, width 32 and height 32 in a 128 by
// 64 texture give 0.5, 0, 0.25 and 0.5. Without a texture it is the full 0 to 1 range.
Rect Sprite::OuterUv() const {
    if (!m_texture)
        return {0, 0, 1, 1};
    const auto width = static_cast<float>(m_texture->Width()), height = static_cast<float>(m_texture->Height());
    return {m_pixels.x / width, m_pixels.y / height, m_pixels.width / width, m_pixels.height / height};
}

}

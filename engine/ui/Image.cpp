/*
 * Turns a sprite or a bare texture into the mesh and the preferred size of an interface picture.
 * The setters store a new value and mark as dirty just what hangs on it, so the mesh is built
 * later, once, by FillMesh. For a sprite, FillMesh converts pixels into units and texture
 * coordinates, then hands sliced, tiled and filled shapes to ImageMesh, while simple ones become a
 * single quad.
 */
#include "engine/ui/Image.h"

#include <cmath>

namespace engine {

namespace {

// The largest rectangle of this shape around the middle.
Rect Inside(const Rect& place, Vector2 shape) {
    if (shape.x <= 0 || shape.y <= 0)
        return place;
    // The smaller ratio wins, so neither side sticks out: a shape of 50 by 50 in a place of 200 by
    // 100 is scaled by 2 and stands 50 in from the left.
    const float scale = std::min(place.width / shape.x, place.height / shape.y);
    const Vector2 size = shape * scale;
    return {place.x + (place.width - size.x) / 2, place.y + (place.height - size.y) / 2, size.x, size.y};
}

void SetPlainSize(RectTransform& rect, Vector2 size) {
    // With both anchors at one point nothing stretches with the parent, so the size delta alone is
    // the size.
    rect.SetAnchorMax(rect.AnchorMin());
    rect.SetSizeDelta(size);
}

}

void Image::Fields(FieldList& fields) {
    Graphic::Fields(fields);
    fields.Add("sprite", &Image::m_sprite);
    fields.Add("type", &Image::m_type, {"simple", "sliced", "tiled", "filled"});
    fields.Add("fill", &Image::m_fill);
    fields.Add("keepsAspect", &Image::m_keepsAspect);
}

void Image::SetSprite(Ref<Sprite> sprite) {
    if (m_sprite == sprite)
        return;
    m_sprite = std::move(sprite);
    MarkAllDirty();
    // PreferredSize is taken from the sprite, so the layout has to measure again.
    Layout::MarkDirty(GetRectTransform());
}

void Image::SetType(ImageType type) {
    if (std::exchange(m_type, type) != type)
        MarkVerticesDirty();
}

void Image::SetFill(ImageFill fill) {
    // Clamped before the comparison, so 1.5 on an image that is already full rebuilds nothing.
    fill.amount = Clamp01(fill.amount);
    if (std::exchange(m_fill, fill) != fill)
        MarkVerticesDirty();
}

void Image::SetFillAmount(float amount) {
    ImageFill fill = m_fill;
    fill.amount = amount;
    SetFill(fill);
}

float Image::PreferredSize(Axis axis) const {
    return m_sprite ? m_sprite->Pixels().Size()[static_cast<int>(axis)] / PixelsPerUnit() : 0;
}

void Image::SetNativeSize() {
    if (m_sprite)
        SetPlainSize(GetRectTransform(), m_sprite->Pixels().Size() / PixelsPerUnit());
}

Ref<Texture> Image::MainTexture() const {
    return m_sprite && m_sprite->GetTexture() ? m_sprite->GetTexture() : Graphic::MainTexture();
}

void Image::FillMesh(VertexList& mesh) {
    const Rect place = PixelAdjustedRect();
    const Colour8 colour = GetColour().To8();
    if (!m_sprite) {
        // Without a sprite there are no borders or tiles, so the sliced and tiled types become a
        // plain quad too.
        if (m_type == ImageType::Filled)
            AddFilled(mesh, place, {0, 0, 1, 1}, m_fill, colour);
        else
            mesh.AddQuad(place, {0, 0, 1, 1}, colour);
        return;
    }
    const Vector2 pixels = m_sprite->Pixels().Size();
    SpriteShape shape;
    shape.uv = m_sprite->OuterUv();
    shape.border = m_sprite->Border() / PixelsPerUnit();
    // The lower bound of 1 avoids a division by zero. A uv width of 0.25 over 64 pixels makes a
    // border of 8 pixels 0.03125 wide.
    const Vector2 uvPerPixel = shape.uv.Size() / glm::max(pixels, Vector2(1));
    shape.uvBorder = m_sprite->Border() * Vector4(uvPerPixel, uvPerPixel);
    shape.size = pixels / PixelsPerUnit();
    // Sliced and tiled sprites ignore this and cover the whole place.
    const Rect whole = m_keepsAspect ? Inside(place, pixels) : place;
    if (m_type == ImageType::Sliced)
        AddSliced(mesh, place, shape, colour);
    else if (m_type == ImageType::Tiled)
        AddTiled(mesh, place, shape, colour);
    else if (m_type == ImageType::Filled)
        AddFilled(mesh, whole, shape.uv, m_fill, colour);
    else
        mesh.AddQuad(whole, shape.uv, colour);
}

void RawImage::Fields(FieldList& fields) {
    Graphic::Fields(fields);
    fields.Add("texture", &RawImage::m_texture);
    fields.Add("uvRect", &RawImage::m_uvRect);
}

void RawImage::SetTexture(Ref<Texture> texture) {
    if (m_texture == texture)
        return;
    m_texture = std::move(texture);
    MarkMaterialDirty();
}

void RawImage::SetUvRect(const Rect& rect) {
    if (std::exchange(m_uvRect, rect) != rect)
        MarkVerticesDirty();
}

float RawImage::PreferredSize(Axis axis) const {
    if (!m_texture)
        return 0;
    // A texture 256 wide of which half is shown asks for 128.
    return std::nearbyint(axis == Axis::Horizontal ? static_cast<float>(m_texture->Width()) * m_uvRect.width
                                                   : static_cast<float>(m_texture->Height()) * m_uvRect.height);
}

void RawImage::FillMesh(VertexList& mesh) {
    mesh.AddQuad(PixelAdjustedRect(), m_uvRect, GetColour().To8());
}

}

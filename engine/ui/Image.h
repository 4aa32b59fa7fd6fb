#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/ImageMesh.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Sprite.h"

namespace engine {

// Shows a sprite, or a plain area without one.
class Image : public Graphic, public LayoutSource {
public:
    const Ref<Sprite>& GetSprite() const { return m_sprite; }
    void SetSprite(Ref<Sprite> sprite);
    ImageType Type() const { return m_type; }
    void SetType(ImageType type);
    void SetFill(ImageFill fill);
    float FillAmount() const { return m_fill.amount; }
    void SetFillAmount(float amount);

    float PixelsPerUnit() const { return m_sprite ? m_sprite->PixelsPerUnit() : 1; }
    // As large as the sprite's pixels say.
    void SetNativeSize();
    float PreferredSize(Axis axis) const override;
    Ref<Texture> MainTexture() const override;
    static void Fields(FieldList& fields);

protected:
    void FillMesh(VertexList& mesh) override;

private:
    Ref<Sprite> m_sprite;
    ImageType m_type = ImageType::Simple;
    ImageFill m_fill;
    // The sprite keeps its shape inside the rectangle.
    bool m_keepsAspect = false;
};

// Shows any texture, or a part of it.
class RawImage : public Graphic, public LayoutSource {
public:
    const Ref<Texture>& GetTexture() const { return m_texture; }
    void SetTexture(Ref<Texture> texture);
    const Rect& UvRect() const { return m_uvRect; }
    void SetUvRect(const Rect& rect);

    float PreferredSize(Axis axis) const override;
    Ref<Texture> MainTexture() const override { return m_texture ? m_texture : Graphic::MainTexture(); }
    static void Fields(FieldList& fields);

protected:
    void FillMesh(VertexList& mesh) override;

private:
    Ref<Texture> m_texture;
    Rect m_uvRect{0, 0, 1, 1};
};

}

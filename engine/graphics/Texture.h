#pragma once

#include "engine/graphics/GpuPart.h"
#include "engine/graphics/Picture.h"
#include "engine/object/Asset.h"

namespace engine {

enum class TextureFilter { Point, Bilinear, Trilinear };
enum class TextureWrap { Repeat, Clamp, Mirror };

// What a material can show: a picture, or what a camera drew. Its origin is the lower left corner.
class Texture : public Asset {
public:
    virtual int Width() const = 0;
    virtual int Height() const = 0;
    virtual bool HasMipMaps() const = 0;

    TextureFilter Filter() const { return m_filter; }
    void SetFilter(TextureFilter filter) { m_filter = filter; }
    TextureWrap Wrap() const { return m_wrap; }
    void SetWrap(TextureWrap wrap) { m_wrap = wrap; }
    // Above 0 shows smaller levels than the distance asks for, below 0 sharper ones.
    float MipMapBias() const { return m_mipMapBias ? *m_mipMapBias : 0; }
    // Textures can share one, which then changes for all of them.
    void SetMipMapBias(std::shared_ptr<const float> bias) { m_mipMapBias = std::move(bias); }

    GpuSlot& Gpu() const { return m_gpu; }

private:
    TextureFilter m_filter = TextureFilter::Bilinear;
    TextureWrap m_wrap = TextureWrap::Repeat;
    std::shared_ptr<const float> m_mipMapBias;
    mutable GpuSlot m_gpu;
};

enum class MipMaps { None, All };

// A texture made of pixels, which stay readable.
class Texture2D final : public Texture {
public:
    explicit Texture2D(Picture pixels, MipMaps mipMaps = MipMaps::None);
    // PNG or JPEG. Absent, with a log line, when the bytes are neither or damaged.
    static Ref<Texture2D> FromFile(std::string_view bytes, std::string name, MipMaps mipMaps = MipMaps::None);
    // One pixel, made once. White stands in wherever a picture is missing.
    static Ref<Texture2D> White();
    static Ref<Texture2D> Black();

    int Width() const override { return m_pixels.width; }
    int Height() const override { return m_pixels.height; }
    bool HasMipMaps() const override { return m_mipMaps == MipMaps::All; }

    const Picture& Pixels() const { return m_pixels; }
    void SetPixels(Picture pixels);
    // Replaces a part; what reaches beyond the edge is cut off. Only the changed rows travel to the graphics card.
    void SetPart(int x, int y, const Picture& part);

    // For back ends: the rows that changed since the last call. Empty when none did.
    struct RowRange {
        int from = 0, to = 0;
    };
    RowRange TakeChangedRows() const { return std::exchange(m_changed, {}); }

private:
    Picture m_pixels;
    MipMaps m_mipMaps;
    mutable RowRange m_changed;
};

}

#pragma once

#include "engine/graphics/Texture.h"

namespace engine {

// Half: 16 bits a channel, for colours above 1.
enum class TargetFormat { Rgba8, Rgb565, Half };

struct TargetShape {
    int width = 0, height = 0;
    // 0, 16 or 24.
    int depthBits = 0;
    TargetFormat format = TargetFormat::Rgba8;
    // How often a pixel's edge is looked at; 1 leaves the steps.
    int samples = 1;
    MipMaps mipMaps = MipMaps::None;
    // Depth() shows what the depth buffer holds.
    bool showsDepth = false;

    friend bool operator==(const TargetShape&, const TargetShape&) = default;
};

class RenderTexture;

// The depth buffer of a render texture as a picture: 0 at the near plane, 1 at the far one.
class DepthTexture final : public Texture {
public:
    explicit DepthTexture(const RenderTexture& owner) : m_owner(owner) {
        SetWrap(TextureWrap::Clamp);
        SetFilter(TextureFilter::Point);
    }
    const RenderTexture& Owner() const { return m_owner; }
    int Width() const override;
    int Height() const override;
    bool HasMipMaps() const override { return false; }

private:
    const RenderTexture& m_owner;
};

// A texture that is drawn into. Its memory comes with the first use, or with Create; it can be given back and taken
// again while the texture itself stays with those who show it.
class RenderTexture final : public Texture {
public:
    explicit RenderTexture(TargetShape shape) : m_shape(shape) { SetWrap(TextureWrap::Clamp); }

    int Width() const override { return m_shape.width; }
    int Height() const override { return m_shape.height; }
    bool HasMipMaps() const override { return m_shape.mipMaps == MipMaps::All; }
    const TargetShape& Shape() const { return m_shape; }
    Ref<Texture> Depth() const { return const_cast<DepthTexture&>(m_depth); }

    // False when the graphics card refuses.
    bool Create();
    void Release() { Gpu().Empty(); }
    // False before the first use, after Release, and when the device lost its memory.
    bool Exists() const;
    // Fills it with one colour. What is new holds anything.
    void Clear(Colour colour);

    // Absent when there is nothing to read. The rectangle is in pixels; without one all is read.
    std::optional<Picture> ReadPixels() const {
        return ReadPixels({0, 0, m_shape.width * 1.0f, m_shape.height * 1.0f});
    }
    std::optional<Picture> ReadPixels(Rect part) const;

private:
    TargetShape m_shape;
    DepthTexture m_depth{*this};
};

inline int DepthTexture::Width() const {
    return m_owner.Width();
}
inline int DepthTexture::Height() const {
    return m_owner.Height();
}

// A target for the time of one effect. Those of the same shape are used again.
class TemporaryTarget {
public:
    explicit TemporaryTarget(TargetShape shape);
    ~TemporaryTarget();
    TemporaryTarget(const TemporaryTarget&) = delete;
    TemporaryTarget& operator=(const TemporaryTarget&) = delete;

    RenderTexture& operator*() const { return *m_texture; }
    RenderTexture* operator->() const { return m_texture.get(); }

private:
    std::unique_ptr<RenderTexture> m_texture;
};

}

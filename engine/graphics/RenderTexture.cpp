/*
 * Passes the work of render textures on to the graphics back end in use, and pools the targets
 * that effects need for a short time. A TemporaryTarget takes a spare of exactly its shape or
 * makes a new one, and its destructor puts the texture back with the frame number. A sweep at the
 * end of the frame drops spares that have lain unused for too long.
 */
#include "engine/graphics/RenderTexture.h"

#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Graphics.h"

namespace engine {

namespace {

struct SpareTarget {
    std::unique_ptr<RenderTexture> texture;
    std::int64_t lastFrame;
};

// Effects that still work ask again within these.
constexpr int FramesToKeep = 10;

struct SpareTargets {
    std::vector<SpareTarget> targets;

    // A spare put back in frame 100 is still there at the end of frame 110 and goes at the end of
    // 111.
    PhaseStep sweep{Phase::EndOfFrame, [this] {
                        std::erase_if(targets, [](const SpareTarget& spare) {
                            return Clock::Frame() - spare.lastFrame > FramesToKeep;
                        });
                    }};
};

}

bool RenderTexture::Create() {
    return Graphics::Now().Create(*this);
}

bool RenderTexture::Exists() const {
    return Graphics::Now().Exists(*this);
}

void RenderTexture::Clear(Colour colour) {
    // This texture stays the back end's target afterwards.
    Graphics::Now().SetTarget(*this, {0, 0, m_shape.width * 1.0f, m_shape.height * 1.0f});
    Graphics::Now().Clear(colour, true);
}

std::optional<Picture> RenderTexture::ReadPixels(Rect part) const {
    // The far edges are worked out before x and y move. From x -5 with width 20 the right edge is
    // 15, so 15 pixels from 0 remain.
    const float right = std::min(part.Right(), static_cast<float>(m_shape.width));
    const float top = std::min(part.Top(), static_cast<float>(m_shape.height));
    part.x = std::max(part.x, 0.0f);
    part.y = std::max(part.y, 0.0f);
    part.width = right - part.x;
    part.height = top - part.y;
    if (part.width < 1 || part.height < 1 || !Exists())
        return std::nullopt;
    return Graphics::Now().ReadPixels(*this, part);
}

TemporaryTarget::TemporaryTarget(TargetShape shape) {
    auto& spare = Service<SpareTargets>::Get().targets;
    const auto fitting = std::ranges::find_if(spare, [&](auto& kept) { return kept.texture->Shape() == shape; });
    if (fitting == spare.end()) {
        m_texture = std::make_unique<RenderTexture>(shape);
        m_texture->SetName("temporary");
        return;
    }
    // A used target comes with whatever its last user left in it, so clear it or draw over all of
    // it.
    m_texture = std::move(fitting->texture);
    spare.erase(fitting);
}

TemporaryTarget::~TemporaryTarget() {
    Service<SpareTargets>::Get().targets.push_back({std::move(m_texture), Clock::Frame()});
}

}

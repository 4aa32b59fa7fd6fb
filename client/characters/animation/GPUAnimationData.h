#pragma once

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace Ombrin::Rendering::Optimize {

// One animation among the frames of a bake.
struct AnimationTickerClip {
    std::string name;
    int frameBegin = 0;
    int frameCount = 0;
    bool loop = false;
    float length = 0;
    float frameRate = 30;

    AnimationTickerClip() = default;
    AnimationTickerClip(std::string clipName, int startFrame, float rate, float seconds, bool loops)
        : name(std::move(clipName)), frameBegin(startFrame), frameCount(static_cast<int>(rate * seconds)), loop(loops),
          length(seconds), frameRate(rate) {}
    static void Fields(engine::FieldList& fields);
};

// A figure with all frames of its animations baked in, for crowds that are drawn at once.
class GPUAnimationData final : public engine::Asset {
public:
    engine::Ref<engine::Mesh> m_BakedMesh;
    engine::Ref<engine::Material> m_BakeMat;
    std::vector<AnimationTickerClip> m_AnimationClips;

    // Of two clips with one name the later; none when there is no such clip.
    const AnimationTickerClip* FindClip(std::string_view name) const;
    static void Fields(engine::FieldList& fields);
};

// The two frames between which a baked clip stands, and how far it has gone from the first to the second.
struct BakedFrame {
    int curFrame = 0;
    int nextFrame = 0;
    float framePassed = 0;
};
BakedFrame FrameAt(const AnimationTickerClip& clip, double seconds);

}

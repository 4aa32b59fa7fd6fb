/*
 * Names the fields of baked clips for the engine and turns a time in seconds into two frames of
 * the bake. FindClip gives the clip, and FrameAt works out its frames without keeping anything, so
 * adding up the time is the caller's part.
 */
#include "client/characters/animation/GPUAnimationData.h"

#include "engine/object/Fields.h"

namespace Ombrin::Rendering::Optimize {

void AnimationTickerClip::Fields(engine::FieldList& fields) {
    fields.Add("name", &AnimationTickerClip::name);
    fields.Add("frameBegin", &AnimationTickerClip::frameBegin);
    fields.Add("frameCount", &AnimationTickerClip::frameCount);
    fields.Add("loop", &AnimationTickerClip::loop);
    fields.Add("length", &AnimationTickerClip::length);
    fields.Add("frameRate", &AnimationTickerClip::frameRate);
}

void GPUAnimationData::Fields(engine::FieldList& fields) {
    fields.Add("mesh", &GPUAnimationData::m_BakedMesh);
    fields.Add("material", &GPUAnimationData::m_BakeMat);
    fields.Add("clips", &GPUAnimationData::m_AnimationClips);
}

// The pointer leads into m_AnimationClips and holds only as long as that list is not changed.
const AnimationTickerClip* GPUAnimationData::FindClip(std::string_view name) const {
    const auto found = std::find_if(m_AnimationClips.rbegin(), m_AnimationClips.rend(),
                                    [name](const AnimationTickerClip& clip) { return clip.name == name; });
    return found == m_AnimationClips.rend() ? nullptr : &*found;
}

BakedFrame FrameAt(const AnimationTickerClip& clip, double seconds) {
    if (clip.frameCount < 1)
        return {clip.frameBegin, clip.frameBegin, 0};
    const double length = clip.length;
    double inClip = std::min(seconds, length);
    // 3.25 seconds in a loop of 2 seconds become 1.25. A length of 0 is caught because the
    // remainder would not be a number.
    if (clip.loop)
        inClip = length > 0 ? std::fmod(seconds, length) : 0;
    // A time that was added up from frames falls short of a whole frame by a hair.
    constexpr double Hair = 1e-4;
    const double place = inClip * clip.frameRate + Hair;
    const int frame = static_cast<int>(place);
    const int last = clip.frameCount - 1;
    const int current = clip.loop ? frame % clip.frameCount : std::min(frame, last);
    const int next = clip.loop ? (current + 1) % clip.frameCount : std::min(current + 1, last);
    // With 60 looping frames from frame 10 on, at 30 per second, 1.25 seconds give place 37.5:
    // frames 47 and 48, half way. Without a loop the end gives the last frame twice. The share is
    // held at 0 where the added hair alone reached the frame.
    return {clip.frameBegin + current, clip.frameBegin + next, static_cast<float>(std::max(place - frame - Hair, 0.0))};
}

}

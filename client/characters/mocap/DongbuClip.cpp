/*
 * Turns a motion into an animation clip with a curve for each part of a bone's rotation and, where
 * it moves, of its position. ReadDongbuClip parses the bytes with ReadMotion and passes the result
 * to MakeClip, which names each bone by its path, cuts off the part above the body and lets
 * AddCurves write the keys.
 */
#include "client/characters/mocap/DongbuClip.h"

#include "client/characters/mocap/BodyTables.h"
#include "client/characters/mocap/MotionFile.h"
#include "engine/base/Log.h"

namespace Ombrin {

namespace {

using Bone = Motion::Bone;

// Ends only when the parents lead to -1, which ReadMotion checks; a motion built by hand must keep
// to that too.
std::string PathOf(const Motion& motion, const Bone& bone) {
    std::string path = bone.name;
    for (int above = bone.parent; above != -1;) {
        const Bone& parent = motion.bones[static_cast<std::size_t>(above)];
        path = parent.name + "/" + path;
        above = parent.parent;
    }
    return path;
}

// How much of all paths names the node above the body, which the figure does not have.
std::size_t LengthAboveBody(const Motion& motion) {
    for (const int known : {BIP::root, BIP::r_thigh}) {
        // The last bone with the number wins, and one without a parent does not count. For a path
        // "Top/Body" the result is 4, so "Top/" is cut from the front of the paths; with neither
        // bone found they stay whole.
        const auto found = std::find_if(motion.bones.rbegin(), motion.bones.rend(),
                                        [known](const Bone& bone) { return bone.bipId == known; });
        if (found != motion.bones.rend() && found->parent != -1)
            return PathOf(motion, *found).find('/') + 1;
    }
    return 0;
}

// One curve for each part of the values, "localPosition.x" and so on. Values that are too few begin again.
template <class Value>
void AddCurves(engine::AnimationClip& clip, const std::string& path, const std::string& property,
               const std::vector<Value>& values, int parts, std::size_t frames) {
    const float step = 1 / clip.frameRate;
    for (int part = 0; part < parts; ++part) {
        // The frame is held at the last one first, so the slope there can ask for the next. A
        // single value then serves each frame, and 40 values in 100 frames start over at frame 40.
        // The values must not be empty.
        const auto at = [&](std::size_t frame) { return values[std::min(frame, frames - 1) % values.size()][part]; };
        std::vector<engine::Curve::Key> keys;
        keys.reserve(frames);
        float time = 0;
        for (std::size_t frame = 0; frame < frames; ++frame, time += step) {
            const float before = frame > 0 ? at(frame - 1) : at(frame);
            // Slope between both neighbours: values 0, 1, 2 at 30 frames a second give 2 / (2 /
            // 30) = 30 in the middle. At the ends the frame itself stands in for the absent
            // neighbour, so the first slope is 15.
            const float slope = frames > 1 ? (at(frame + 1) - before) / (2 * step) : 0;
            keys.push_back({time, at(frame), slope, slope});
        }
        clip.SetCurve({path, property + "." + "xyzw" [part], engine::Curve(std::move(keys)), {}});
    }
}

}

std::unique_ptr<engine::AnimationClip> MakeClip(const Motion& motion) {
    const std::size_t allFrames = motion.FrameCount();
    if (allFrames == 0)
        return {};
    const std::size_t above = LengthAboveBody(motion);
    auto clip = std::make_unique<engine::AnimationClip>();
    clip->frameRate = motion.frameRate;
    for (std::size_t i = 1; i < motion.bones.size(); ++i) {
        const Bone& bone = motion.bones[i];
        const std::string whole = PathOf(motion, bone);
        if (whole.size() <= above)
            continue;
        const std::string path = whole.substr(above);
        // If only the positions move, the one rotation is still written for each frame, so that
        // both cover the same time.
        const std::size_t frames = bone.Moves() ? allFrames : 1;
        if (!bone.rotations.empty())
            AddCurves(*clip, path, "localRotation", bone.rotations, 4, frames);
        // A single position gets no curve, so the clip does not set where that bone stands.
        if (bone.positions.size() > 1)
            AddCurves(*clip, path, "localPosition", bone.positions, 3, frames);
    }
    clip->JoinRotations();
    return clip;
}

std::unique_ptr<engine::AnimationClip> ReadDongbuClip(const std::string& name, std::string_view bytes) {
    std::unique_ptr<engine::AnimationClip> clip;
    // When ReadMotion throws, the assignment does not happen and clip stays empty, as it does for
    // a motion without frames.
    engine::Guarded(name, [&] { clip = MakeClip(ReadMotion(bytes)); });
    if (clip)
        clip->SetName(name);
    return clip;
}

}

#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/object/Object.h"

namespace engine {

// Mixes clips by weight and writes the result to the objects below one root. What a clip moves is looked up by path
// when it is first added.
class Pose {
public:
    // Looks everything up again: what stands below the root has changed.
    void Forget();
    void Add(const Object& root, const AnimationClip& clip, float point, float weight);
    // A number is the mean of the clips that have a curve for it; without one it stays as it is. Without `movesRoot`
    // the place of the root itself stays too.
    void Write(const Object& root, bool movesRoot = true);

private:
    enum class Kind { Position, Rotation, Scale, Field };
    struct Target {
        Ref<Component> component;
        Kind kind;
        const Field* field;
        Vector4 sum{0}, weights{0};
    };
    struct Track {
        std::size_t target;
        bool isInAngles = false;
        // Places in the clip's list, one for each part; -1 where there is none.
        std::array<int, 4> curves{-1, -1, -1, -1};
    };

    const std::vector<Track>& TracksOf(const Object& root, const AnimationClip& clip);
    std::optional<std::size_t> FindTarget(const Object& root, const AnimationCurve& curve, std::string_view property);

    std::vector<Target> m_targets;
    std::unordered_map<std::uint64_t, std::vector<Track>> m_tracks;
};

}

#pragma once

#include "engine/base/Math.h"

namespace Ombrin {

// A recorded motion: of each bone where it stands below its parent, and how it is turned.
struct Motion {
    struct Bone {
        std::string name;
        int parent = -1;
        // Which bone of a standard body it is, see BIP; -1 for none.
        int bipId = -1;
        // One for each frame, or a single one that holds for all.
        std::vector<engine::Quaternion> rotations;
        std::vector<engine::Vector3> positions;

        bool Moves() const { return rotations.size() > 1 || positions.size() > 1; }
    };
    float frameRate = 30;
    std::vector<Bone> bones;

    std::size_t FrameCount() const;
};

// Throws std::runtime_error for whatever is no such file, is cut off or contradicts itself: it may come from anybody.
Motion ReadMotion(std::string_view bytes);

}

#pragma once

#include "engine/base/Math.h"

namespace engine {

// What a matrix does, taken apart. Shears get lost.
struct Placement {
    Vector3 position{0};
    Quaternion turn = NoRotation;
    Vector3 scale{1};

    static Placement Of(const Matrix4& matrix);
};

}

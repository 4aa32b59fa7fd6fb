#pragma once

#include "engine/base/Math.h"

namespace engine {

// The space that a camera sees, between six planes.
class Frustum {
public:
    explicit Frustum(const Matrix4& viewProjection);
    // May say yes for a box just outside a corner, never no for one that is seen.
    bool Sees(const Bounds& bounds) const;

private:
    std::array<Vector4, 6> m_planes;
};

// The box around a box that was turned and moved.
Bounds TransformBounds(const Matrix4& matrix, const Bounds& bounds);

}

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

// The projection with its near plane moved into a plane of the world: up is seen, below it nothing. The fourth part is
// how far the world's origin lies above it.
Matrix4 CutAt(const Matrix4& projection, const Matrix4& view, Vector4 plane);

// The box around a box that was turned and moved.
Bounds TransformBounds(const Matrix4& matrix, const Bounds& bounds);

}

#pragma once

#include "engine/physics/Bullet.h"

namespace engine {

// A shape at its place in the world; it owns nothing. A convex one is a core (a point, a line, a box or a triangle)
// with a margin around it, so the distance between two cores tells exactly whether the shapes touch.
struct Figure {
    Figure() = default;
    Figure(const btConvexShape& shape, const btTransform& at);
    Figure(const btScaledBvhTriangleMeshShape& shape, const btTransform& at);

    void MoveBy(const btVector3& way);

    btTransform place = btTransform::getIdentity();
    // One of the two.
    const btConvexShape* convex = nullptr;
    const btScaledBvhTriangleMeshShape* mesh = nullptr;
    // The box around it.
    btVector3 low{0, 0, 0}, high{0, 0, 0};
};

struct Impact {
    btScalar distance = 0;
    btVector3 point{0, 0, 0};
    // Away from what was hit.
    btVector3 normal{0, 0, 0};
};

bool DoTouch(const Figure& a, const Figure& b);

// Directions have length 1. None when it starts inside.
std::optional<Impact> CastRay(const btVector3& from, const btVector3& direction, btScalar length, const Figure& at);
// At distance 0 when a convex figure starts in touch and goes deeper.
std::optional<Impact> CastFigure(const Figure& moved, const btVector3& direction, btScalar length, const Figure& at);
// The shortest way for a convex figure out of another one. None when they are apart.
std::optional<btVector3> WayOut(const Figure& from, const Figure& of);

}

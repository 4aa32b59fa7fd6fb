#pragma once

#include "engine/physics/Shape.h"

struct btDbvtNode;

namespace engine {

struct BodyParts;

// What physics keeps of a collider while it works.
struct Hull {
    Hull(Collider& ofCollider, std::uint32_t itsNumber) : collider(ofCollider), number(itsNumber) {}

    Collider& collider;
    // Counts colliders and bodies in the order in which they began to work.
    const std::uint32_t number;
    Shape shape;
    int layer = 0;
    bool isTrigger = false;
    BodyParts* body = nullptr;
    // In the search tree; none while the shape is of no use.
    btDbvtNode* leaf = nullptr;
    // The contact step that first sees it as it is now.
    std::uint64_t changedAt = 0;
    // Its place in the list of what has to be looked at again, or below zero.
    int stalePlace = -1;
};

// What physics keeps of a rigid body while it works.
struct BodyParts {
    BodyParts(RigidBody& ofBody, std::uint32_t itsNumber) : owner(ofBody), number(itsNumber) {}

    RigidBody& owner;
    const std::uint32_t number;
    std::vector<Hull*> hulls;
};

}

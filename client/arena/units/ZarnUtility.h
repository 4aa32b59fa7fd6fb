#pragma once

#include "engine/object/Object.h"

namespace Vortak {

class Unit;

// Small help for everybody in the arena.
struct ZarnUtility {
    // Over the ground, of length 1. Seldom none.
    static engine::Vector3 RandomDirection();
    static engine::Vector3 GetRandPosFromPoint(engine::Vector3 point, float radius);
    // The floor below a place, looked for from a little above it. None when it is further than `reach` from there.
    static std::optional<engine::Vector3> GroundBelow(engine::Vector3 place, float reach);
    // Once for each of its colliders there.
    static std::vector<engine::Ref<Unit>> UnitsNear(engine::Vector3 place, float radius, engine::LayerMask layers);
    // Of all that lies below the root.
    static void DestroyColliderRecursively(const engine::Transform& root);
    // Whose part it is; none for nobody's.
    static engine::Ref<Unit> GetUnitOfParentTransform(const engine::Transform& part);
};

}

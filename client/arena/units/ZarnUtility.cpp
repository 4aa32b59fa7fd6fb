/*
 * Answers small spatial questions for the arena: random ground directions and points, the terrain
 * under a place, the units in a sphere and the owner of a transform. It keeps no state, so its
 * functions can be called in any order.
 */
#include "client/arena/units/ZarnUtility.h"

#include "client/arena/base/Zarn.h"
#include "client/arena/units/Unit.h"
#include "engine/base/Random.h"
#include "engine/physics/Physics.h"

namespace Vortak {

using engine::Vector3;

Vector3 ZarnUtility::RandomDirection() {
    const float x = engine::Random::Range(-1.0f, 1.0f);
    return engine::Normalized(Vector3(x, 0, engine::Random::Range(-1.0f, 1.0f)));
}

Vector3 ZarnUtility::GetRandPosFromPoint(Vector3 point, float radius) {
    const Vector3 direction = RandomDirection();
    // The distance is drawn evenly, so points gather towards the middle: about half fall within
    // half the radius, which is a quarter of the area.
    return point + direction * engine::Random::Range(0.0f, radius);
}

std::optional<Vector3> ZarnUtility::GroundBelow(Vector3 place, float reach) {
    // The ray starts 2 above the place, so a reach of 10 finds floor down to 8 below it.
    const auto hit = engine::Physics::CastRay({place + engine::Up * 2.0f, -engine::Up}, reach,
                                              engine::LayerMask::Of(ArenaLayer::Terrain));
    return hit ? std::optional(hit->point) : std::nullopt;
}

std::vector<engine::Ref<Unit>> ZarnUtility::UnitsNear(Vector3 place, float radius, engine::LayerMask layers) {
    std::vector<engine::Ref<Unit>> units;
    for (const auto& collider : engine::Physics::FindInSphere(place, radius, layers)) {
        // The unit must sit on the collider's own object; colliders on its child objects do not
        // lead to it.
        if (const auto unit = collider->GetComponent<Unit>())
            units.push_back(unit);
    }
    return units;
}

void ZarnUtility::DestroyColliderRecursively(const engine::Transform& root) {
    for (const auto& child : root.Children()) {
        if (const auto collider = child->GetComponent<engine::Collider>())
            collider->Destroy();
        DestroyColliderRecursively(*child);
    }
}

engine::Ref<Unit> ZarnUtility::GetUnitOfParentTransform(const engine::Transform& part) {
    return part.GetObject().GetComponentInParents<Unit>(engine::Search::WithInactive);
}

}

/*
 * Answers where rays and spheres hit colliders and which colliders lie in a sphere or box. Each
 * question is turned into Bullet's terms and dropped if its numbers are of no use. The world is
 * then refreshed, its search tree offers hulls that may be near, Among drops those of other layers
 * or unwanted triggers, and the functions for figures measure the rest. Hulls are pointed to only
 * within a question; the answers hold references to colliders and objects.
 */
#include "engine/physics/Physics.h"

#include <cmath>

#include "engine/assets/AssetTypes.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/CollisionFile.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"

namespace engine {

namespace {

// Keeps the far end finite even for an infinite length, and bounds the radius of a cast sphere as
// well.
constexpr float LongestRay = 1e6f;

// The way of a ray or of the centre of a sphere.
struct Line {
    Line(const Ray& ray, float wantedLength)
        : from(ToBullet(ray.origin)), direction(ToBullet(Normalized(ray.direction))),
          length(std::min(wantedLength, LongestRay)) {}

    // A length that is no number fails the first comparison, and a place or direction that is not
    // finite fails the last.
    bool IsOfUse() const { return length > 0 && !direction.isZero() && std::isfinite((from + direction).length2()); }
    btVector3 To() const { return from + direction * length; }

    btVector3 from, direction;
    float length;
};

struct Meeting {
    Hull* hull = nullptr;
    Impact impact;

    // Anything comes before a meeting without a hull. At equal distance the lower number wins, so
    // two flush faces do not depend on the order of the search. Meetings without a hull must not
    // be sorted with this, as each would come before the other.
    bool IsBefore(const Meeting& other) const {
        return !other.hull ||
               std::pair(impact.distance, hull->number) < std::pair(other.impact.distance, other.hull->number);
    }
    // Needs a hull, so callers check for one first.
    RayHit Hit() const {
        return {FromBullet(impact.point), FromBullet(impact.normal), impact.distance, hull->collider,
                hull->collider.GetObject()};
    }
};

const PhysicsWorld& WorldOfThisMoment() {
    // Has to come before the search, which would otherwise go by what the world knew earlier.
    PhysicsWorld::Now().Refresh();
    return PhysicsWorld::Now();
}

// Calls `visit` with the hulls that may be asked about.
template <class Visit>
auto Among(LayerMask layers, Triggers triggers, const Visit& visit) {
    // Holds `visit` by reference, so callers keep theirs in a variable until the search is done.
    return [layers, triggers, &visit](Hull& hull) {
        if (layers.Has(hull.layer) && (triggers == Triggers::Include || !hull.isTrigger))
            visit(hull);
    };
}

std::vector<Ref<Collider>> FindTouching(const btConvexShape& shape, const btTransform& place, LayerMask layers,
                                        Triggers triggers) {
    const Figure figure(shape, place);
    // A centre or size that is not finite shows here as infinity or no number, before it reaches
    // the tree.
    if (!std::isfinite((figure.high - figure.low).length2()))
        return {};
    std::vector<Hull*> found;
    const auto take = [&](Hull& hull) {
        // The tree goes by boxes, which may meet where the shapes do not.
        if (DoTouch(figure, hull.shape.At()))
            found.push_back(&hull);
    };
    WorldOfThisMoment().EachNear(figure.low, figure.high, Among(layers, triggers, take));
    std::ranges::sort(found, {}, &Hull::number);
    std::vector<Ref<Collider>> colliders;
    for (const Hull* const hull : found)
        colliders.emplace_back(hull->collider);
    return colliders;
}

}

std::optional<RayHit> Physics::CastRay(const Ray& ray, float length, LayerMask layers, Triggers triggers) {
    const Line line(ray, length);
    if (!line.IsOfUse())
        return {};
    Meeting nearest;
    const auto take = [&](Hull& hull) {
        // Each hit shortens the way for the hulls after it, which spares work and never loses a
        // nearer one.
        const float left = nearest.hull ? nearest.impact.distance : line.length;
        const auto impact = engine::CastRay(line.from, line.direction, left, hull.shape.At());
        if (impact && Meeting{&hull, *impact}.IsBefore(nearest))
            nearest = {&hull, *impact};
    };
    WorldOfThisMoment().EachAlong(line.from, line.To(), Among(layers, triggers, take));
    return nearest.hull ? std::optional(nearest.Hit()) : std::nullopt;
}

std::vector<RayHit> Physics::CastRayThrough(const Ray& ray, float length, LayerMask layers, Triggers triggers) {
    const Line line(ray, length);
    if (!line.IsOfUse())
        return {};
    std::vector<Meeting> met;
    const auto take = [&](Hull& hull) {
        // Measures the full length for each hull, as a hit does not hide those behind it.
        if (const auto impact = engine::CastRay(line.from, line.direction, line.length, hull.shape.At()))
            met.push_back({&hull, *impact});
    };
    WorldOfThisMoment().EachAlong(line.from, line.To(), Among(layers, triggers, take));
    std::ranges::sort(met, &Meeting::IsBefore);
    std::vector<RayHit> hits;
    for (const Meeting& meeting : met)
        hits.push_back(meeting.Hit());
    return hits;
}

std::optional<RayHit> Physics::CastSphere(const Ray& ray, float radius, float length, LayerMask layers,
                                          Triggers triggers) {
    const Line line(ray, length);
    // Written as a negation so that a radius that is no number is refused too.
    if (!line.IsOfUse() || !(radius >= 0 && radius < LongestRay))
        return {};
    const btSphereShape shape(radius);
    const Figure sphere(shape, btTransform(btMatrix3x3::getIdentity(), line.from));
    Meeting nearest;
    const auto take = [&](Hull& hull) {
        const float left = nearest.hull ? nearest.impact.distance : line.length;
        const auto impact = CastFigure(sphere, line.direction, left, hull.shape.At());
        // CastFigure reports a start in touch as a hit at distance 0, but here that is no hit. The
        // check comes last, so it is made only for hulls that would win.
        if (impact && Meeting{&hull, *impact}.IsBefore(nearest) && !DoTouch(sphere, hull.shape.At()))
            nearest = {&hull, *impact};
    };
    // A sphere has width, so the search takes the box around its whole way and not just the line
    // of its centre.
    btVector3 low = sphere.low, high = sphere.high;
    low.setMin(sphere.low + line.To() - line.from);
    high.setMax(sphere.high + line.To() - line.from);
    WorldOfThisMoment().EachNear(low, high, Among(layers, triggers, take));
    return nearest.hull ? std::optional(nearest.Hit()) : std::nullopt;
}

std::vector<Ref<Collider>> Physics::FindInSphere(Vector3 centre, float radius, LayerMask layers, Triggers triggers) {
    // The figure inside only points to this temporary shape, which lives until the call returns.
    return FindTouching(btSphereShape(radius), btTransform(btMatrix3x3::getIdentity(), ToBullet(centre)), layers,
                        triggers);
}

std::vector<Ref<Collider>> Physics::FindInBox(Vector3 centre, Vector3 size, Quaternion rotation, LayerMask layers,
                                              Triggers triggers) {
    // Bullet wants half sizes: (2, -4, 6) becomes (1, 2, 3), so a mirrored size works as well.
    btBoxShape box(ToBullet(glm::abs(size) / 2.0f));
    // With a margin the core would shrink and the distance measure would round the corners off.
    box.setMargin(0);
    return FindTouching(box, btTransform(ToBullet(Normalized(rotation)), ToBullet(centre)), layers, triggers);
}

void Physics::SetLayersMeet(int a, int b, bool doMeet) {
    PhysicsWorld::Now().SetLayersMeet(a, b, doMeet);
}

void AddPhysicsTypes() {
    Types::Add<BoxCollider, SphereCollider, CapsuleCollider, MeshCollider, CharacterController, RigidBody,
               CollisionMesh>();
    // Nothing is caught here, so the reason that DecodeCollision throws for damaged bytes reaches
    // whoever loads the asset.
    AssetTypes::Add(".collision", [](std::string bytes) { return DecodeCollision(bytes); });
}

}

#include "engine/physics/CharacterController.h"

#include <cmath>

#include "engine/physics/PhysicsWorld.h"

namespace engine {

namespace {

constexpr int MostTurns = 4;
constexpr btScalar ShortestWay = 1e-5f;
// Behind the edge of a step, where the ground that it leads to is looked for.
constexpr btScalar PastEdge = 0.02f;
// It never comes nearer than this, so that what it slides along does not stop it.
constexpr btScalar LeastSkin = 0.005f;
// A step is worth climbing when it gets the capsule this much further.
constexpr btScalar LeastGain = 1e-3f;
const btVector3 Upward(0, 1, 0);

// One move of a capsule among what may stand in its way.
struct Walk {
    Figure capsule;
    std::vector<Figure> obstacles{};
    btScalar skin = 0;
    // The upward part of the normal of the steepest ground that can be walked on.
    btScalar steepest = 0;

    btVector3 Position() const { return capsule.place.getOrigin(); }
    bool IsGround(const btVector3& normal) const { return normal.y() >= steepest; }
    void GetOut();
    std::optional<Impact> Go(const btVector3& way);
    bool Slide(btVector3 way);
    bool Climb(const btVector3& way, btScalar height);
    bool LeadsToGround(const btVector3& edge, const btVector3& way) const;
    Collisions Move(const btVector3& way, btScalar stepHeight);
};

// Out of what it was put into.
void Walk::GetOut() {
    const auto& shape = static_cast<const btCapsuleShape&>(*capsule.convex);
    const btCapsuleShape wider(shape.getRadius() + LeastSkin, 2 * shape.getHalfHeight());
    for (int i = 0; i < MostTurns; ++i) {
        const Figure now(wider, capsule.place);
        btVector3 longest(0, 0, 0);
        for (const Figure& obstacle : obstacles) {
            const auto way = WayOut(now, obstacle);
            if (way && way->length2() > longest.length2())
                longest = *way;
        }
        if (longest.length() < ShortestWay)
            return;
        capsule.MoveBy(longest);
    }
}

// As far as it is free, less the skin. What stopped it, if anything did.
std::optional<Impact> Walk::Go(const btVector3& way) {
    const btScalar length = way.length();
    if (length < ShortestWay)
        return {};
    const btVector3 direction = way / length;
    std::optional<Impact> nearest;
    for (const Figure& obstacle : obstacles) {
        const auto impact = CastFigure(capsule, direction, nearest ? nearest->distance : length + skin, obstacle);
        if (impact && (!nearest || impact->distance < nearest->distance))
            nearest = impact;
    }
    btScalar free = length;
    if (nearest) {
        const btScalar approach = btMax(-nearest->normal.dot(direction), ShortestWay);
        free = btClamped(nearest->distance - skin / approach, btScalar(0), length);
    }
    capsule.MoveBy(direction * free);
    return free < length ? nearest : std::nullopt;
}

// Along what stands in the way. True when something too steep to walk on did.
bool Walk::Slide(btVector3 way) {
    bool isBlocked = false;
    const btVector3 wanted = way;
    btVector3 last(0, 0, 0);
    for (int i = 0; i < MostTurns && way.length() >= ShortestWay; ++i) {
        const btVector3 before = Position();
        const auto impact = Go(way);
        if (!impact)
            break;
        way -= Position() - before;
        btVector3 normal = impact->normal;
        if (!IsGround(normal)) {
            isBlocked = true;
            normal.setY(0);
            if (normal.fuzzyZero())
                break;
            normal.normalize();
        }
        way -= normal * way.dot(normal);
        // In a corner only the way along both sides is left.
        if (way.dot(last) < 0) {
            const btVector3 edge = normal.cross(last);
            if (edge.fuzzyZero())
                break;
            way = edge * (way.dot(edge) / edge.length2());
        }
        if (way.dot(wanted) <= 0)
            break;
        last = normal;
    }
    return isBlocked;
}

// Whether the top behind an edge can be walked on.
bool Walk::LeadsToGround(const btVector3& edge, const btVector3& way) const {
    const btVector3 from = edge + way.normalized() * PastEdge + Upward * PastEdge;
    std::optional<Impact> highest;
    for (const Figure& obstacle : obstacles) {
        const auto impact = CastRay(from, -Upward, 3 * PastEdge, obstacle);
        if (impact && (!highest || impact->distance < highest->distance))
            highest = impact;
    }
    return highest && IsGround(highest->normal);
}

// Up, ahead and down again, onto a step. False when there is none.
bool Walk::Climb(const btVector3& way, btScalar height) {
    const btScalar foot = capsule.low.y();
    Go(Upward * height);
    const btScalar climbed = capsule.low.y() - foot;
    Slide(way);
    const auto ground = Go(-Upward * climbed);
    return ground && ground->point.y() <= foot + height &&
           (IsGround(ground->normal) || LeadsToGround(ground->point, way));
}

Collisions Walk::Move(const btVector3& way, btScalar stepHeight) {
    Collisions collisions;
    GetOut();
    if (way.y() > 0)
        collisions.above = Go({0, way.y(), 0}).has_value();
    const btVector3 level(way.x(), 0, way.z());
    const Figure before = capsule;
    if (Slide(level)) {
        const Figure slid = std::exchange(capsule, before);
        const btVector3& reached = capsule.place.getOrigin();
        collisions.sides =
            !Climb(level, stepHeight) || (reached - slid.place.getOrigin()).dot(level.normalized()) < LeastGain;
        collisions.below = !collisions.sides;
        if (collisions.sides)
            capsule = slid;
    }
    if (way.y() < 0)
        collisions.below = Go({0, way.y(), 0}).has_value();
    return collisions;
}

}

void CharacterController::Fields(FieldList& fields) {
    Collider::Fields(fields);
    fields.Add("radius", &CharacterController::m_radius);
    fields.Add("height", &CharacterController::m_height);
    fields.Add("skinWidth", &CharacterController::m_skinWidth);
    fields.Add("slopeLimit", &CharacterController::m_slopeLimit);
    fields.Add("stepHeight", &CharacterController::m_stepHeight);
}

ColliderForm CharacterController::Form() const {
    return {.kind = ColliderForm::Kind::Capsule,
            .centre = Centre(),
            .radius = m_radius,
            .height = m_height,
            .isUpright = true};
}

Collisions CharacterController::Move(Vector3 offset) {
    Transform& transform = GetTransform();
    if (!std::isfinite(SquaredLength(offset)))
        return {};
    PhysicsWorld& world = PhysicsWorld::Now();
    world.Refresh();
    const Hull* const self = world.HullOf(*this);
    if (!self || !self->leaf) {
        transform.SetPosition(transform.Position() + offset);
        return {};
    }

    Walk walk{.capsule = self->shape.At(),
              .skin = std::max(LeastSkin, m_skinWidth),
              .steepest = std::cos(std::clamp(m_slopeLimit, 0.0f, 90.0f) * DegreesToRadians)};
    const btScalar reach = Length(offset) + std::max(0.0f, m_stepHeight) + walk.skin + PastEdge;
    const btVector3 around(reach, reach, reach);
    world.EachNear(walk.capsule.low - around, walk.capsule.high + around, [&](const Hull& hull) {
        if (!hull.isTrigger && world.DoMeet(*self, hull) && !hull.collider.GetTransform().IsBelow(transform))
            walk.obstacles.push_back(hull.shape.At());
    });

    const btVector3 start = walk.Position();
    const Collisions collisions = walk.Move(ToBullet(offset), m_stepHeight);
    transform.SetPosition(transform.Position() + FromBullet(walk.Position() - start));
    return collisions;
}

}

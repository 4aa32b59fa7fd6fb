/*
 * Measures shapes at their places: whether two touch, where a ray or a moving shape first hits,
 * and which way leads out of an overlap. Convex pairs go through GapBetween, which measures
 * between the cores and then takes off the margins. A mesh is split by EachTriangle into convex
 * figures that go through the same functions again, except for rays, which Bullet casts at the
 * whole mesh. Rays at convex shapes are solved by formula in the shape's own space. Moving
 * figures, and those that look for a way out, have to be convex.
 */
#include "engine/physics/Figure.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

namespace engine {

namespace {

// Nearer than this counts as touching when something moves.
constexpr btScalar Touching = 1e-4f;
// Whoever comes nearer by less than this part of the way passes by.
constexpr btScalar Grazing = 1e-3f;
// When these run out, CastFigure takes the place it has reached for the hit.
constexpr int MostAdvances = 48;

struct Gap {
    // Below zero when the figures overlap; not told how deep when even their cores do.
    btScalar distance = 0;
    // The normal points from the second figure to the first, and the point lies on the surface of
    // the second.
    btVector3 normal{0, 1, 0};
    btVector3 point{0, 0, 0};
    bool areCoresApart = false;
};

Gap GapBetween(const btConvexShape& a, const btTransform& atA, const btConvexShape& b, const btTransform& atB) {
    btGjkEpaSolver2::sResults nearest;
    // Fails when the cores overlap. The distance is then only the margins below zero, and the
    // normal and point keep their defaults.
    if (!btGjkEpaSolver2::Distance(&a, atA, &b, atB, atB.getOrigin() - atA.getOrigin(), nearest))
        return {.distance = -a.getMargin() - b.getMargin()};
    const btVector3 between = nearest.witnesses[0] - nearest.witnesses[1];
    const btScalar distance = between.length();
    // Too short to divide by, so there is no direction to be had from it.
    if (distance < SIMD_EPSILON)
        return {.distance = -a.getMargin() - b.getMargin()};
    const btVector3 normal = between / distance;
    // Two balls of radius 0.5 with centres 0.8 apart have point cores, so the distance is 0.8 -
    // 0.5 - 0.5 = -0.2: they overlap by 0.2 although the cores are apart.
    return {distance - a.getMargin() - b.getMargin(), normal, nearest.witnesses[1] + normal * b.getMargin(), true};
}

bool DoBoxesMeet(const btVector3& lowA, const btVector3& highA, const btVector3& lowB, const btVector3& highB) {
    // Boxes that share just a face still meet, as exact contact counts as touching.
    return lowA.x() <= highB.x() && lowB.x() <= highA.x() && lowA.y() <= highB.y() && lowB.y() <= highA.y() &&
           lowA.z() <= highB.z() && lowB.z() <= highA.z();
}

// Visits the triangles near a box as figures of their own.
template <class Visit>
void EachTriangle(const Figure& mesh, const btVector3& low, const btVector3& high, const Visit& visit) {
    struct Callback : btTriangleCallback {
        const Figure& mesh;
        const Visit& visit;
        Callback(const Figure& of, const Visit& with) : mesh(of), visit(with) {}
        void processTriangle(btVector3* corners, int, int) override {
            // The corners come scaled but in the mesh's space, and its place takes them into the
            // world. The triangle lives only during the visit, so no visitor may keep the figure.
            btTriangleShape triangle(corners[0], corners[1], corners[2]);
            // Bullet gives a triangle a margin by default, which would make it touch things a
            // little way off.
            triangle.setMargin(0);
            visit(Figure(triangle, mesh.place));
        }
    } callback(mesh, visit);
    btVector3 localLow, localHigh;
    // The turned box is enclosed by a larger one in the mesh's space. Triangles that are not near
    // may come along, so visitors have to measure for themselves.
    btTransformAabb(low, high, 0, mesh.place.inverse(), localLow, localHigh);
    mesh.mesh->processAllTriangles(&callback, localLow, localHigh);
}

// Where a line enters a shape around the origin, from its start; behind the start it is below zero.
constexpr btScalar Never = SIMD_INFINITY;

// The direction must have length 1. From (-5, 0, 0) along x at radius 2, `along` is -5 and the
// result 5 - 2 = 3; from the centre it is -2, which says that the start is inside.
btScalar EnterBall(const btVector3& from, const btVector3& direction, btScalar radius) {
    const btScalar along = from.dot(direction);
    const btScalar away = (from - direction * along).length2();
    return away > radius * radius ? Never : -along - btSqrt(radius * radius - away);
}

// It stands along y.
btScalar EnterCapsule(const btVector3& from, const btVector3& direction, btScalar radius, btScalar halfHeight) {
    const btVector3 level(direction.x(), 0, direction.z());
    const btScalar speed = level.length();
    if (speed > SIMD_EPSILON) {
        // Seen from above, the side is a circle. Dividing by the level speed turns the flat
        // distance into one along the line: 3 at speed 0.6 is 5.
        const btScalar side = EnterBall({from.x(), 0, from.z()}, level / speed, radius) / speed;
        // Who misses the endless cylinder misses the round ends too. An entry beyond the straight
        // part is left to the two balls.
        if (side >= Never || btFabs(from.y() + direction.y() * side) <= halfHeight)
            return side;
    }
    const btVector3 up(0, halfHeight, 0);
    // The smaller one also tells a start inside: upwards from the middle, with radius 0.5 and half
    // height 1, the balls give -1.5 and 0.5, and -1.5 is right.
    return btMin(EnterBall(from - up, direction, radius), EnterBall(from + up, direction, radius));
}

// Cuts the line with the space between each pair of faces; it is in the box from the last entry to
// the first exit. From x = -3 along x at half size 1, that is from 2 to 4.
btScalar EnterBox(const btVector3& from, const btVector3& direction, const btVector3& half) {
    btScalar enters = -Never, leaves = Never;
    for (int axis = 0; axis < 3; ++axis) {
        // Along such an axis the line never crosses a face: it is outside for good, or the axis
        // sets no limit.
        if (btFabs(direction[axis]) < SIMD_EPSILON) {
            if (btFabs(from[axis]) > half[axis])
                return Never;
            continue;
        }
        const btScalar one = (-half[axis] - from[axis]) / direction[axis];
        const btScalar other = (half[axis] - from[axis]) / direction[axis];
        enters = btMax(enters, btMin(one, other));
        leaves = btMin(leaves, btMax(one, other));
    }
    return enters <= leaves ? enters : Never;
}

// Picks the face that the point is closest to, since rounding keeps a hit from lying exactly on
// it. At half size 1 the point (1, 0.2, 0) leaves 0, 0.8 and 1, so x wins.
btVector3 BoxNormal(const btVector3& point, const btVector3& half) {
    int nearest = 0;
    for (int axis = 1; axis < 3; ++axis) {
        if (half[axis] - btFabs(point[axis]) < half[nearest] - btFabs(point[nearest]))
            nearest = axis;
    }
    btVector3 normal(0, 0, 0);
    normal[nearest] = point[nearest] < 0 ? -1.0f : 1.0f;
    return normal;
}

std::optional<Impact> CastRayAtMesh(const btVector3& from, const btVector3& direction, btScalar length,
                                    const Figure& at) {
    struct Callback : btTriangleRaycastCallback {
        btVector3 normal{0, 0, 0};
        using btTriangleRaycastCallback::btTriangleRaycastCallback;
        btScalar reportHit(const btVector3& hitNormal, btScalar part, int, int) override {
            normal = hitNormal;
            // What is returned becomes the new limit, so triangles farther away are passed over.
            return part;
        }
    };
    const btVector3& scale = at.mesh->getLocalScaling();
    const btTransform toLocal = at.place.inverse();
    // The child mesh is unscaled, so the ray is divided by the scale instead. Parts of the way
    // stay the same under this, and the hit fraction times the world length is the world distance.
    Callback callback(toLocal * from / scale, toLocal * (from + direction * length) / scale);
    const_cast<btBvhTriangleMeshShape*>(at.mesh->getChildShape())
        ->performRaycast(&callback, callback.m_from, callback.m_to);
    if (callback.m_hitFraction >= 1)
        return {};
    const btScalar distance = callback.m_hitFraction * length;
    // Normals scale the opposite way to points, hence the division.
    btVector3 normal = (at.place.getBasis() * (callback.normal / scale)).normalized();
    // Triangles are hit from both sides; the normal has to face where the ray came from.
    if (normal.dot(direction) > 0)
        normal = -normal;
    return Impact{distance, from + direction * distance, normal};
}

}

Figure::Figure(const btConvexShape& shape, const btTransform& at) : place(at), convex(&shape) {
    shape.getAabb(place, low, high);
}

Figure::Figure(const btScaledBvhTriangleMeshShape& shape, const btTransform& at) : place(at), mesh(&shape) {
    shape.getAabb(place, low, high);
}

void Figure::MoveBy(const btVector3& way) {
    // The box moves along, because it is worked out only on construction. Changing `place` alone
    // would leave it behind.
    place.getOrigin() += way;
    low += way;
    high += way;
}

bool DoTouch(const Figure& a, const Figure& b) {
    if (!DoBoxesMeet(a.low, a.high, b.low, b.high))
        return false;
    if (a.convex && b.convex)
        return GapBetween(*a.convex, a.place, *b.convex, b.place).distance <= 0;
    const Figure& mesh = a.mesh ? a : b;
    const Figure& other = a.mesh ? b : a;
    bool doTouch = false;
    // Of two meshes, each triangle of one comes back here against the other, which is then split
    // too. Only surfaces count: a figure that floats inside a closed mesh touches nothing.
    EachTriangle(mesh, other.low, other.high,
                 [&](const Figure& triangle) { doTouch = doTouch || DoTouch(triangle, other); });
    return doTouch;
}

std::optional<Impact> CastRay(const btVector3& from, const btVector3& direction, btScalar length, const Figure& at) {
    if (at.mesh)
        return CastRayAtMesh(from, direction, length, at);
    const btVector3 localFrom = at.place.invXform(from);
    // A vector times the basis is turned by its inverse, into the shape's space.
    const btVector3 localDirection = direction * at.place.getBasis();
    btScalar distance = Never;
    btVector3 half(0, 0, 0);
    switch (at.convex->getShapeType()) {
    case BOX_SHAPE_PROXYTYPE:
        half = static_cast<const btBoxShape*>(at.convex)->getHalfExtentsWithMargin();
        distance = EnterBox(localFrom, localDirection, half);
        break;
    case CAPSULE_SHAPE_PROXYTYPE:
        half.setY(static_cast<const btCapsuleShape*>(at.convex)->getHalfHeight());
        distance = EnterCapsule(localFrom, localDirection, at.convex->getMargin(), half.y());
        break;
    default:
        // Anything else is taken for a ball, whose margin is its radius.
        distance = EnterBall(localFrom, localDirection, at.convex->getMargin());
    }
    if (distance < 0 || distance > length)
        return {};
    const btVector3 point = localFrom + localDirection * distance;
    btVector3 normal;
    if (at.convex->getShapeType() == BOX_SHAPE_PROXYTYPE) {
        normal = BoxNormal(point, half);
    } else {
        // Away from the nearest point of the core line. At half height 1, (0, 1.5, 0) gives
        // straight up and (0.5, 0.3, 0) gives straight sideways; a ball has half height 0, so its
        // centre is used.
        const btVector3 away = point - btVector3(0, btClamped(point.y(), -half.y(), half.y()), 0);
        normal = away.fuzzyZero() ? -localDirection : away.normalized();
    }
    return Impact{distance, from + direction * distance, at.place.getBasis() * normal};
}

std::optional<Impact> CastFigure(const Figure& moved, const btVector3& direction, btScalar length, const Figure& at) {
    if (at.mesh) {
        const btVector3 way = direction * length;
        btVector3 low = moved.low, high = moved.high;
        // The box around the whole way, from start to end.
        low.setMin(moved.low + way);
        high.setMax(moved.high + way);
        std::optional<Impact> nearest;
        EachTriangle(at, low, high, [&](const Figure& triangle) {
            // Later triangles are tried only as far as the best hit so far.
            const auto impact = CastFigure(moved, direction, nearest ? nearest->distance : length, triangle);
            if (impact && (!nearest || impact->distance < nearest->distance))
                nearest = impact;
        });
        return nearest;
    }
    // Goes ahead by what is surely free, until there is nothing between the two. The measured distance may be too long
    // by a ten-thousandth.
    btTransform place = moved.place;
    btScalar travelled = 0;
    Gap gap;
    for (int i = 0; i < MostAdvances; ++i) {
        const Gap next = GapBetween(*moved.convex, place, *at.convex, at.place);
        // Overlapping cores have no normal. At the start the figure counts as hit against its
        // direction; later the last good measure stands in.
        if (!next.areCoresApart)
            return Impact{travelled, i == 0 ? place.getOrigin() : gap.point, i == 0 ? -direction : gap.normal};
        gap = next;
        const btScalar approach = -gap.normal.dot(direction);
        // It goes alongside or away, and convex figures then do not meet further on, even if they
        // touch now.
        if (approach <= Grazing)
            return {};
        if (gap.distance <= Touching)
            break;
        // The gap closes only by the part of the movement along the normal. Head-on, a gap of 2
        // gives 1.998, then about 0.002 more, and what is left counts as touching. At an approach
        // of 0.5 each step is twice as long.
        travelled += btMax(gap.distance * 0.999f, Touching / 2) / approach;
        if (travelled > length)
            return {};
        place.setOrigin(moved.place.getOrigin() + direction * travelled);
    }
    return Impact{travelled, gap.point, gap.normal};
}

std::optional<btVector3> WayOut(const Figure& from, const Figure& of) {
    if (!DoBoxesMeet(from.low, from.high, of.low, of.high))
        return {};
    if (of.mesh) {
        std::optional<btVector3> longest;
        EachTriangle(of, from.low, from.high, [&](const Figure& triangle) {
            const auto way = WayOut(from, triangle);
            // Ways are not added up: two triangles of one floor would push the figure out twice as
            // far.
            if (way && (!longest || way->length2() > longest->length2()))
                longest = way;
        });
        return longest;
    }
    const Gap gap = GapBetween(*from.convex, from.place, *of.convex, of.place);
    if (gap.distance > 0)
        return {};
    // Only the margins overlap, so the normal is known and the depth is exact. Touching at exactly
    // 0 gives a way of no length, not none.
    if (gap.areCoresApart)
        return gap.normal * -gap.distance;
    btGjkEpaSolver2::sResults deep;
    const btVector3 guess = of.place.getOrigin() - from.place.getOrigin();
    // The cores overlap, so Bullet has to search for the depth, margins included. That may fail,
    // and then there is no answer.
    if (!btGjkEpaSolver2::Penetration(from.convex, from.place, of.convex, of.place, guess, deep))
        return {};
    return deep.witnesses[1] - deep.witnesses[0];
}

}

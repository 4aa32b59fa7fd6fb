/*
 * Picks a random place and direction for a new particle from an emitter's shape, and gives boxes
 * around everything that may be picked. StartIn draws the values; BoundsOf and DirectionsOf have
 * to follow its formulas, so a change to a shape belongs in all three. The boxes are given as a
 * centre and half the size.
 */
#include "engine/particles/Emitter.h"

#include <cmath>

#include "engine/base/Random.h"

namespace engine {

namespace {

Vector3 AnyDirection() {
    const Vector3 direction = Normalized(Random::InsideUnitSphere());
    return direction == Vector3(0) ? Up : direction;
}

// Evenly spread over a disc or a ball whose inner part is left out.
float Distance(float depth, int dimensions) {
    // The share of a disc or ball within a distance grows with its square or cube, so the root is
    // what keeps the middle from crowding. In a ball, depth 0.5 draws from 0.125 to 1 and gives
    // distances from 0.5 to 1; depth 0 always gives 1.
    const float inner = std::pow(1 - Clamp01(depth), static_cast<float>(dimensions));
    return std::pow(Random::Range(inner, 1.0f), 1 / static_cast<float>(dimensions));
}

Vector3 OnCircle(float radius) {
    const float angle = Random::Range(0.0f, 2 * Pi);
    return {radius * std::cos(angle), 0, radius * std::sin(angle)};
}

Vector3 InBox(Vector3 size, float depth) {
    const auto any = [] { return Random::Range(-0.5f, 0.5f); };
    Vector3 place(any(), any(), any());
    if (depth < 1) {
        // Pushed out to the shell by the part that lies nearest to it.
        const Vector3 out = glm::abs(place);
        // At depth 0 a farthest part of 0.25 gives the factor 2 and lands on the face at 0.5. The
        // small minimum prevents a division by zero at the very centre.
        const float farthest = std::max({out.x, out.y, out.z, 1e-6f});
        place *= Lerp(0.5f / farthest, 1, Clamp01(depth));
    }
    return place * size;
}

}

Start StartIn(const EmitterShape& shape) {
    switch (shape.kind) {
    case EmitterShape::Kind::Sphere:
    case EmitterShape::Kind::HalfSphere: {
        Vector3 direction = AnyDirection();
        if (shape.kind == EmitterShape::Kind::HalfSphere)
            direction.y = std::abs(direction.y);
        return {direction * (shape.radius * Distance(shape.depth, 3)), direction};
    }
    case EmitterShape::Kind::Circle: {
        const Vector3 direction = OnCircle(1);
        return {direction * (shape.radius * Distance(shape.depth, 2)), direction};
    }
    case EmitterShape::Kind::Box:
        return {InBox(shape.size, shape.depth), Up};
    case EmitterShape::Kind::Cone:
        break;
    }
    // Who begins farther out leans out more.
    const float out = Distance(shape.depth, 2);
    // One draw sets both place and lean: with an angle of 25 degrees, a particle halfway out leans
    // 12.5. Side and Up are at right angles, so the direction has length 1.
    const Vector3 side = OnCircle(1);
    const float lean = shape.angle * DegreesToRadians * out;
    return {side * (shape.radius * out), side * std::sin(lean) + Up * std::cos(lean)};
}

Bounds BoundsOf(const EmitterShape& shape) {
    const float radius = std::abs(shape.radius);
    switch (shape.kind) {
    case EmitterShape::Kind::Sphere:
        return {Vector3(0), Vector3(radius)};
    case EmitterShape::Kind::HalfSphere:
        // With radius 2 the centre is at height 1 and the box reaches from 0 to 2.
        return {{0, radius / 2, 0}, {radius, radius / 2, radius}};
    case EmitterShape::Kind::Box:
        return {Vector3(0), glm::abs(shape.size) / 2.0f};
    default:
        return {Vector3(0), {radius, 0, radius}};
    }
}

Bounds DirectionsOf(const EmitterShape& shape) {
    switch (shape.kind) {
    case EmitterShape::Kind::Sphere:
        return {Vector3(0), Vector3(1)};
    case EmitterShape::Kind::HalfSphere:
        return {{0, 0.5f, 0}, {1, 0.5f, 1}};
    case EmitterShape::Kind::Circle:
        return {Vector3(0), {1, 0, 1}};
    case EmitterShape::Kind::Box:
        return {Up, Vector3(0)};
    case EmitterShape::Kind::Cone:
        break;
    }
    // The lean runs from 0 to the angle. At 60 degrees the height of the direction goes from 0.5
    // to 1, so its centre is 0.75 and its half size 0.25. Past 90 degrees the sideways reach stays
    // 1, since the cone has passed the level on its way down.
    const float angle = std::clamp(std::abs(shape.angle), 0.0f, 180.0f) * DegreesToRadians;
    const float side = angle < Pi / 2 ? std::sin(angle) : 1;
    const float lowest = std::cos(angle);
    return {{0, (1 + lowest) / 2, 0}, {side, (1 - lowest) / 2, side}};
}

}

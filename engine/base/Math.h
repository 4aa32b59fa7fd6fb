#pragma once

#include <algorithm>
#include <cmath>

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// Left-handed: x right, y up, z forward. Angles are degrees. Yaw 90 turns forward to the right, a positive pitch looks
// down. Camera space alone looks along -z; the world-to-camera matrix holds that mirroring.
namespace engine {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;
using Matrix4 = glm::mat4;

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegreesToRadians = Pi / 180.0f;
inline constexpr float RadiansToDegrees = 180.0f / Pi;

inline constexpr Vector3 Right{1, 0, 0};
inline constexpr Vector3 Up{0, 1, 0};
inline constexpr Vector3 Forward{0, 0, 1};
inline const Quaternion NoRotation{1, 0, 0, 0};

inline constexpr float SmallestLength = 1e-5f;
inline constexpr float EqualDistanceSquared = 1e-10f;
inline constexpr float EqualRotationDot = 0.999999f;

// Numbers.
inline float Clamp01(float value) {
    return std::clamp(value, 0.0f, 1.0f);
}
inline float Lerp(float from, float to, float part) {
    return from + (to - from) * Clamp01(part);
}
// The part at which `value` lies between the two, 0 to 1; 0 when they are equal.
inline float InverseLerp(float from, float to, float value) {
    return from == to ? 0.0f : Clamp01((value - from) / (to - from));
}
inline float MoveTowards(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}
inline float Repeat(float value, float length) {
    return std::clamp(value - std::floor(value / length) * length, 0.0f, length);
}
float PingPong(float value, float length);
// The shortest turn from one angle to another, -180 to 180.
float DeltaAngle(float from, float to);
bool Approximately(float a, float b);
// A critically damped spring; `velocity` belongs to the value and is kept between the calls.
float SmoothDamp(float from, float to, float& velocity, float smoothTime, float frameTime, float maxSpeed = 1e30f);
float SmoothDampAngle(float from, float to, float& velocity, float smoothTime, float frameTime, float maxSpeed = 1e30f);

// Vectors. One no longer than 1e-5 normalises to zero; two are equal when their squared distance is below 1e-10.
inline float SquaredLength(Vector3 vector) {
    return glm::dot(vector, vector);
}
inline float Length(Vector3 vector) {
    return std::sqrt(SquaredLength(vector));
}
inline float Length(Vector2 vector) {
    return std::sqrt(glm::dot(vector, vector));
}
inline float Distance(Vector3 a, Vector3 b) {
    return Length(a - b);
}
inline float Distance(Vector2 a, Vector2 b) {
    return Length(a - b);
}
inline Vector3 Normalized(Vector3 vector) {
    const float length = Length(vector);
    return length > SmallestLength ? vector / length : Vector3(0);
}
inline Vector2 Normalized(Vector2 vector) {
    const float length = Length(vector);
    return length > SmallestLength ? vector / length : Vector2(0);
}
inline bool AreEqual(Vector3 a, Vector3 b) {
    return SquaredLength(a - b) < EqualDistanceSquared;
}
inline bool AreEqual(Vector2 a, Vector2 b) {
    return glm::dot(a - b, a - b) < EqualDistanceSquared;
}
inline float Dot(Vector3 a, Vector3 b) {
    return glm::dot(a, b);
}
inline Vector3 Cross(Vector3 a, Vector3 b) {
    return glm::cross(a, b);
}
inline Vector3 Lerp(Vector3 from, Vector3 to, float part) {
    return from + (to - from) * Clamp01(part);
}
inline Vector2 Lerp(Vector2 from, Vector2 to, float part) {
    return from + (to - from) * Clamp01(part);
}
Vector3 Slerp(Vector3 from, Vector3 to, float part);
inline Vector3 MoveTowards(Vector3 from, Vector3 to, float step) {
    const float distance = Distance(from, to);
    return distance <= step || distance == 0 ? to : from + (to - from) / distance * step;
}
float AngleBetween(Vector3 a, Vector3 b);

// Rotations. Two are equal when their dot product is above 0.999999.
// About the own axes: yaw first, then pitch, then roll.
inline Quaternion Euler(float pitch, float yaw, float roll) {
    const Vector3 half = Vector3(pitch, yaw, roll) * (DegreesToRadians / 2);
    const float cx = std::cos(half.x), cy = std::cos(half.y), cz = std::cos(half.z);
    const float sx = std::sin(half.x), sy = std::sin(half.y), sz = std::sin(half.z);
    return {cy * cx * cz + sy * sx * sz, cy * sx * cz + sy * cx * sz, sy * cx * cz - cy * sx * sz,
            cy * cx * sz - sy * sx * cz};
}
inline Quaternion Euler(Vector3 degrees) {
    return Euler(degrees.x, degrees.y, degrees.z);
}
// Pitch, yaw and roll, each 0 to 360.
Vector3 EulerAngles(Quaternion rotation);
Quaternion AngleAxis(float degrees, Vector3 axis);
// Looks along `forward`; no rotation when that is zero.
Quaternion LookRotation(Vector3 forward, Vector3 up = Up);
Quaternion FromToRotation(Vector3 from, Vector3 to);
inline Quaternion Inverse(Quaternion rotation) {
    return glm::inverse(rotation);
}
inline Quaternion Normalized(Quaternion rotation) {
    const float length = std::sqrt(glm::dot(rotation, rotation));
    return length > 1e-10f ? rotation / length : NoRotation;
}
Quaternion Lerp(Quaternion from, Quaternion to, float part);
Quaternion Slerp(Quaternion from, Quaternion to, float part);
Quaternion RotateTowards(Quaternion from, Quaternion to, float degrees);
inline float Dot(Quaternion a, Quaternion b) {
    return glm::dot(a, b);
}
float AngleBetween(Quaternion a, Quaternion b);
inline bool AreEqual(Quaternion a, Quaternion b) {
    return Dot(a, b) > EqualRotationDot;
}

// Matrices.
inline Matrix4 Compose(Vector3 position, Quaternion rotation, Vector3 scale) {
    const glm::mat3 m = glm::mat3_cast(rotation);
    return {Vector4(m[0] * scale.x, 0), Vector4(m[1] * scale.y, 0), Vector4(m[2] * scale.z, 0), Vector4(position, 1)};
}
Matrix4 Inverse(const Matrix4& matrix);
inline Vector3 TransformPoint(const Matrix4& matrix, Vector3 point) {
    return Vector3(matrix * Vector4(point, 1));
}
inline Vector3 TransformDirection(const Matrix4& matrix, Vector3 direction) {
    return Vector3(matrix * Vector4(direction, 0));
}
// Depth runs from -1 to 1; the camera looks along -z.
Matrix4 Perspective(float verticalDegrees, float aspect, float nearPlane, float farPlane);
Matrix4 Orthographic(float left, float right, float bottom, float top, float nearPlane, float farPlane);
// World to camera for a camera that stands there.
Matrix4 ViewMatrix(Vector3 position, Quaternion rotation);

// A rectangle with its origin in the lower left corner.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    float Right() const { return x + width; }
    float Top() const { return y + height; }
    Vector2 Centre() const { return {x + width / 2, y + height / 2}; }
    Vector2 Size() const { return {width, height}; }
    bool Contains(Vector2 point) const { return point.x >= x && point.x < Right() && point.y >= y && point.y < Top(); }
    friend bool operator==(const Rect&, const Rect&) = default;
};

struct Bounds {
    Vector3 centre{0}, extents{0};

    Vector3 Min() const { return centre - extents; }
    Vector3 Max() const { return centre + extents; }
    bool Contains(Vector3 point) const;
    void Include(Vector3 point);
};

struct Ray {
    Vector3 origin{0}, direction{0, 0, 1};

    Vector3 At(float distance) const { return origin + direction * distance; }
};

}

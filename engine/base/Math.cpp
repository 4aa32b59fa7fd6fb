/*
 * Does the longer maths of damping, angles, rotations and matrices on top of glm. Degrees become
 * radians just at the trigonometric calls. Normalized turns a tiny vector into exact zero, and the
 * functions that need a direction test for that zero and fall back to no rotation or a straight
 * blend.
 */
#include "engine/base/Math.h"

#include <cmath>
#include <limits>

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>

namespace engine {

namespace {

float To360(float degrees) {
    const float turned = Repeat(degrees, 360.0f);
    // Rounding can lift a tiny negative angle to 360 itself, which has to read as 0.
    return turned > 359.9999f ? 0.0f : turned;
}

}

float PingPong(float value, float length) {
    return length - std::abs(Repeat(value, length * 2) - length);
}
float DeltaAngle(float from, float to) {
    // From 350 to 10 the difference of -340 repeats to 20; from 10 to 350 the 340 becomes -20
    // below.
    const float delta = Repeat(to - from, 360.0f);
    return delta > 180.0f ? delta - 360.0f : delta;
}
bool Approximately(float a, float b) {
    const float larger = std::max(std::abs(a), std::abs(b));
    return std::abs(b - a) < std::max(1e-6f * larger, std::numeric_limits<float>::denorm_min() * 8);
}

float SmoothDamp(float from, float to, float& velocity, float smoothTime, float frameTime, float maxSpeed) {
    if (frameTime <= 0)
        return from;
    smoothTime = std::max(0.0001f, smoothTime);
    const float omega = 2.0f / smoothTime;
    const float x = omega * frameTime;
    // Approximates e^-x: at x = 1 it gives 0.3683 for 0.3679. It stays between 0 and 1 however
    // long the frame is.
    const float decay = 1.0f / (1.0f + x + 0.48f * x * x + 0.235f * x * x * x);
    const float furthest = maxSpeed * smoothTime;
    const float change = std::clamp(from - to, -furthest, furthest);
    const float goal = from - change;
    const float step = (velocity + omega * change) * frameTime;
    velocity = (velocity - omega * step) * decay;
    const float result = goal + (change + step) * decay;
    // Stops at the target when the step went past it: from 0 to 10, a result of 10.2 gives 10 with
    // no velocity left.
    if ((to - from > 0) == (result > to)) {
        velocity = 0;
        return to;
    }
    return result;
}

float SmoothDampAngle(float from, float to, float& velocity, float smoothTime, float frameTime, float maxSpeed) {
    // The goal is put next to `from`, 370 for a turn from 350 to 10, so results can leave 0 to
    // 360.
    return SmoothDamp(from, from + DeltaAngle(from, to), velocity, smoothTime, frameTime, maxSpeed);
}

Vector3 Slerp(Vector3 from, Vector3 to, float part) {
    const Vector3 start = Normalized(from);
    const Vector3 end = Normalized(to);
    const float length = Lerp(Length(from), Length(to), part);
    const Quaternion turn = Slerp(NoRotation, FromToRotation(start, end), part);
    return start == Vector3(0) || end == Vector3(0) ? Lerp(from, to, part) : turn * start * length;
}
float AngleBetween(Vector3 a, Vector3 b) {
    const float lengths = std::sqrt(SquaredLength(a) * SquaredLength(b));
    return lengths < 1e-15f ? 0.0f : std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * RadiansToDegrees;
}

Quaternion AngleAxis(float degrees, Vector3 axis) {
    const Vector3 unit = Normalized(axis);
    return unit == Vector3(0) ? NoRotation : glm::angleAxis(degrees * DegreesToRadians, unit);
}

Vector3 EulerAngles(Quaternion rotation) {
    const glm::mat3 m = glm::mat3_cast(Normalized(rotation));
    // m[2] is the turned forward axis: its y is minus the sine of the pitch, and its x and z give
    // the yaw unless both are near zero.
    const float sinPitch = std::clamp(-m[2][1], -1.0f, 1.0f);
    const float pitch = std::asin(sinPitch);
    // Looking straight up or down, yaw and roll turn about one axis: all of it is read as yaw.
    const bool isLocked = std::abs(sinPitch) > 0.99999f;
    const float yaw = isLocked ? std::atan2(-m[0][2], m[0][0]) : std::atan2(m[2][0], m[2][2]);
    const float roll = isLocked ? 0.0f : std::atan2(m[0][1], m[1][1]);
    return {To360(pitch * RadiansToDegrees), To360(yaw * RadiansToDegrees), To360(roll * RadiansToDegrees)};
}

Quaternion LookRotation(Vector3 forward, Vector3 up) {
    const Vector3 z = Normalized(forward);
    if (z == Vector3(0))
        return NoRotation;
    Vector3 x = Normalized(Cross(up, z));
    // Here `up` runs along the view or is zero. Looking straight up and straight down both get
    // Right as their x axis this way.
    if (x == Vector3(0))
        x = Normalized(Cross(std::abs(z.y) > 0.9f ? Forward * -z.y : Up, z));
    return Normalized(glm::quat_cast(glm::mat3(x, Cross(z, x), z)));
}

Quaternion FromToRotation(Vector3 from, Vector3 to) {
    const Vector3 start = Normalized(from);
    const Vector3 end = Normalized(to);
    const float cosine = Dot(start, end);
    if (start == Vector3(0) || end == Vector3(0) || cosine > 0.9999999f)
        return NoRotation;
    // Opposite directions have no usable cross product to turn about, so an axis perpendicular to
    // `start` is chosen.
    if (cosine < -0.999999f)
        return AngleAxis(180.0f, std::abs(start.x) < 0.9f ? Cross(start, Right) : Cross(start, Up));
    const Vector3 axis = Cross(start, end);
    // Adding 1 to the cosine halves the angle once normalised, as a quaternion needs.
    return Normalized(Quaternion(1 + cosine, axis.x, axis.y, axis.z));
}

Quaternion Lerp(Quaternion from, Quaternion to, float part) {
    part = Clamp01(part);
    // q and -q are one rotation; flipping the sign takes the shorter way.
    return Normalized(from * (1 - part) + (Dot(from, to) < 0 ? -to : to) * part);
}
Quaternion Slerp(Quaternion from, Quaternion to, float part) {
    return glm::slerp(from, to, Clamp01(part));
}
Quaternion RotateTowards(Quaternion from, Quaternion to, float degrees) {
    const float angle = AngleBetween(from, to);
    return angle == 0 ? to : Slerp(from, to, degrees / angle);
}
float AngleBetween(Quaternion a, Quaternion b) {
    const float dot = std::min(std::abs(Dot(a, b)), 1.0f);
    // The dot is the cosine of half the angle. Below about 0.16 degrees the result is exactly 0,
    // which makes RotateTowards arrive at its target.
    return dot > EqualRotationDot ? 0.0f : std::acos(dot) * 2 * RadiansToDegrees;
}

Matrix4 Inverse(const Matrix4& matrix) {
    return glm::inverse(matrix);
}
Matrix4 Perspective(float verticalDegrees, float aspect, float nearPlane, float farPlane) {
    return glm::perspectiveRH_NO(verticalDegrees * DegreesToRadians, aspect, nearPlane, farPlane);
}
Matrix4 Orthographic(float left, float right, float bottom, float top, float nearPlane, float farPlane) {
    return glm::orthoRH_NO(left, right, bottom, top, nearPlane, farPlane);
}
Matrix4 ViewMatrix(Vector3 position, Quaternion rotation) {
    const Matrix4 mirror = glm::scale(Matrix4(1), Vector3(1, 1, -1));
    // Read from the right: move the camera to the origin, undo its turn, then flip z, so that a
    // point 5 ahead gets z = -5.
    return mirror * glm::mat4_cast(Inverse(rotation)) * glm::translate(Matrix4(1), -position);
}

bool Bounds::Contains(Vector3 point) const {
    const Vector3 away = glm::abs(point - centre);
    return away.x <= extents.x && away.y <= extents.y && away.z <= extents.z;
}
void Bounds::Include(Vector3 point) {
    // A default Bounds is already the point at the origin and keeps that inside; to enclose other
    // points alone, set `centre` to the first.
    const Vector3 low = glm::min(Min(), point);
    const Vector3 high = glm::max(Max(), point);
    centre = (low + high) * 0.5f;
    extents = (high - low) * 0.5f;
}

}

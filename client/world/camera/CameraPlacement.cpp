/*
 * Works out where an orbiting camera stands, from values that are passed in and without touching a
 * scene. OrbitDirection gives the direction for a CameraOrbit, and AvoidObstacles then lowers its
 * look point and shortens its distance by what the rays hit. CameraZoom, SwipeCamera and ZoomPulse
 * change the distance and the angles step by step.
 */
#include "client/world/camera/CameraPlacement.h"

namespace Ombrin {

using engine::Vector2;
using engine::Vector3;

Vector3 OrbitDirection(const CameraStateInfo& state, engine::Quaternion view) {
    return engine::Normalized(state.m_Forward * (view * engine::Forward) + state.m_RightVal * (view * engine::Right));
}

float LookHeight(float height, float lowestHeight, float hit, float nearest, float distance) {
    // So much behind the target there is room for the camera.
    constexpr float Room = 0.5f;
    // With heights 1 to 2, nearest 0.5, distance 5.5 and a hit at 3, the share is (3 - 0.5 - 0.5)
    // / 5 = 0.4 and the height 1.4. The test also keeps the divisor above zero.
    return engine::Lerp(lowestHeight, height, distance > nearest ? (hit - Room - nearest) / (distance - nearest) : 0);
}

CameraOrbit AvoidObstacles(CameraOrbit orbit, const ObstacleRule& rule, const FindObstacle& find) {
    // A wall just behind the camera would show in it.
    constexpr float Behind = 0.2f;
    if (const auto hit = find({orbit.LookPoint(), orbit.direction}, orbit.distance))
        orbit.height = LookHeight(orbit.height, rule.lowestHeight, *hit, rule.nearest, orbit.distance);
    // This ray starts from the look point as it was just lowered, so the two searches cannot
    // change places.
    if (const auto hit = find({orbit.LookPoint(), orbit.direction}, orbit.distance + Behind))
        orbit.distance = *hit - rule.inset;
    return orbit;
}

void CameraZoom::Step(bool closer, const CameraStateInfo& steps, const CameraStateInfo& limits) {
    const float sign = closer ? -1.0f : 1.0f;
    // Judged before the distance moves. In a band from 4 to 8, a step closer from 8 leaves the
    // angles alone, while one from 4 still turns them.
    const bool isMiddle = distance >= steps.m_EndZoomDis && distance < steps.m_StaZoomDis;
    if (distance >= steps.m_MinDis && distance <= steps.m_MaxDis)
        distance += sign * steps.m_ZoomDisOffset;
    if (isMiddle) {
        yaw += sign * steps.m_ZoomAngleX;
        pitch += sign * steps.m_ZoomAngleY;
    }
    const auto limit = [](float value, float lowest, float highest) {
        return value < lowest ? lowest : std::min(value, highest);
    };
    yaw = limit(yaw, steps.m_EndZoomAngle.x, steps.m_StaZoomAngle.x);
    pitch = limit(pitch, steps.m_EndZoomAngle.y, steps.m_StaZoomAngle.y);
    distance = limit(distance, limits.m_MinDis, limits.m_MaxDis);
}

void SwipeCamera(float& yaw, float& pitch, Vector2 swipe, Vector2 sensitivity, float lowest, float highest) {
    // Only the stronger direction counts; a tie tilts.
    if (std::abs(swipe.x) > std::abs(swipe.y))
        yaw += swipe.x * sensitivity.x;
    else
        pitch -= swipe.y * sensitivity.y;
    pitch = CameraStateExtensions::ClampAngleVal(pitch, lowest, highest);
}

float ZoomPulse::Advance(float seconds) {
    if (!IsRunning())
        return 0;
    time += seconds;
    // A triangle over time: with peak 2 and duration 1 it gives 1 at 0.25, 2 at 0.5 and 1 again at
    // 0.75.
    if (time < duration)
        return peak * (1 - std::abs(2 * time / duration - 1));
    time = 0;
    --count;
    return 0;
}

}

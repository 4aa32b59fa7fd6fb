#pragma once

#include "engine/base/Math.h"

// Where bullets begin and how they fly, apart from any scene.
namespace Vortak {

// How a bullet moves.
enum class _BulletMove {
    Static,
    // With the shooter.
    BindSelf,
    MoveAlongFace,
    TraceTarget,
    // With its target.
    BindTarget,
    // Back, and forth again.
    PingPong,
    // With the shooter, and turned like him.
    BindSelfRot,
    // The whole volley.
    EmiterBindSelfRot
};
enum class _BulletRot { Face, Rot };

// Where a bullet begins, and where it looks.
enum class _BulletInit {
    SelfPosAndRot,
    SelfPosAndRandomRot,
    SelfPosAndCircleRot,
    SelfPosAndRandomTargetRot,
    TargetPosAndRandomRot,
    NearestTargetPosAndRandomRot,
    SelfPosAndNearestTargetRot,
    CustomPosAndRot,
    SelfPosAndFlipRot
};

inline engine::Vector3 Level(engine::Vector3 direction) {
    return engine::Normalized(direction * engine::Vector3(1, 0, 1));
}
inline engine::Quaternion Yaw(float degrees) {
    return engine::AngleAxis(degrees, engine::Up);
}

// Off the camera's wall of this name; none for another name.
std::optional<engine::Vector3> Bounce(engine::Vector3 velocity, std::string_view wall);
// The part of its speed that a bullet has which flies back first.
float PingPongSpeed(float elapsed, float lifeTime);
// The heading of one of a full circle of bullets. What whole degrees leave over is a gap before the first.
float CircleHeading(float start, int number, int count);
// How many steps one of a fixed row or fan is from its middle.
inline int StepFromMiddle(int number, int count) {
    return number - count / 2;
}

}

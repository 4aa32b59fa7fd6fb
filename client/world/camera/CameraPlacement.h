#pragma once

#include "client/world/camera/CameraStateInfo.h"
#include "engine/base/Math.h"

// Where a camera that looks at somebody from behind has to stand. All of it is geometry over plain values.
namespace Ombrin {

// How far a ray gets before something stops it; none when nothing does.
using FindObstacle = std::function<std::optional<float>(const engine::Ray& ray, float length)>;

struct CameraOrbit {
    // What it looks at, and the height of the look point over it.
    engine::Vector3 target{0};
    float height = 0;
    // From the look point to the camera.
    engine::Vector3 direction{0};
    float distance = 0;

    engine::Vector3 LookPoint() const { return target + engine::Vector3(0, height, 0); }
    engine::Vector3 Place() const { return LookPoint() + direction * distance; }
};

// By the state's weights of the view's axes.
engine::Vector3 OrbitDirection(const CameraStateInfo& state, engine::Quaternion view);

// What keeps a camera out of walls.
struct ObstacleRule {
    // Of the look point while an obstacle stands right behind the target.
    float lowestHeight = 1;
    // The distance at which it is that low.
    float nearest = 0;
    // How far before the obstacle the camera stays.
    float inset = 0.25f;
};

// The nearer an obstacle behind the target is, the lower the camera looks; and it stays before the obstacle.
CameraOrbit AvoidObstacles(CameraOrbit orbit, const ObstacleRule& rule, const FindObstacle& find);
// The first half of that alone.
float LookHeight(float height, float lowestHeight, float hit, float nearest, float distance);

// One step of the locked view's zoom, in which yaw and pitch follow the distance. `limits` has the nearest and farthest
// distance that are allowed now.
struct CameraZoom {
    float distance, yaw, pitch;

    void Step(bool closer, const CameraStateInfo& steps, const CameraStateInfo& limits);
};

// A swipe turns the camera or tilts it, as it goes more to the side or more up and down.
void SwipeCamera(float& yaw, float& pitch, engine::Vector2 swipe, engine::Vector2 sensitivity, float lowest,
                 float highest);

// The distance swings out and back, some times.
struct ZoomPulse {
    float peak = 0;
    float duration = 0;
    int count = 0;
    float time = 0;

    bool IsRunning() const { return count > 0; }
    // What is added to the distance now.
    float Advance(float seconds);
};

}

#pragma once

#include "engine/render/Camera.h"

namespace Ombrin {

// The camera that sees somebody in a scene, and the one that shows a piece of the interface beside him.
struct SceneCameras {
    engine::Ref<engine::Camera> scene, canvas;

    // Those of the game.
    static SceneCameras OfWorld();
    explicit operator bool() const { return scene && canvas; }
    // The interface's point before one of the scene. None for what is behind the camera.
    std::optional<engine::Vector3> Project(engine::Vector3 point) const;
};

// For pieces of the interface that shall not be seen, but stay switched on.
inline constexpr engine::Vector3 OutOfSight{1000, 1000, 1000};

// A point and where it is seen from. Whoever follows it compares: near ones look the same.
struct SeenPoint {
    engine::Vector3 point, eye;
    engine::Quaternion direction;

    SeenPoint(engine::Vector3 seen, const engine::Camera& camera);
    bool IsNear(const SeenPoint& other) const;
    float Distance() const { return engine::Distance(eye, point); }
};

}

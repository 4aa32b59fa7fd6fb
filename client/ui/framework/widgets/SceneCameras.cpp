/*
 * Carries points from the scene to the interface and tells whether a followed point has moved
 * enough to matter. Project needs both cameras, so callers check the pair first.
 */
#include "client/ui/framework/widgets/SceneCameras.h"

#include "client/ui/framework/widgets/RivexCamera.h"

namespace Ombrin {

using engine::Camera;
using engine::Vector3;

namespace {

bool AreNear(Vector3 a, Vector3 b) {
    constexpr float SmallestMove = 1e-4f;
    const Vector3 way = glm::abs(a - b);
    // The largest difference along one axis decides: 0.00005 is still near, 0.001 is not.
    return std::max({way.x, way.y, way.z}) <= SmallestMove;
}

}

SceneCameras SceneCameras::OfWorld() {
    return {Camera::Main(), RivexCamera::uiCamera};
}

std::optional<Vector3> SceneCameras::Project(Vector3 point) const {
    const Vector3 onScreen = scene->WorldToScreen(point);
    // z is the depth in front of the scene's camera.
    if (onScreen.z <= 0)
        return {};
    return canvas->ScreenToWorld(onScreen);
}

SeenPoint::SeenPoint(Vector3 seen, const Camera& camera)
    : point(seen), eye(camera.GetTransform().Position()), direction(camera.GetTransform().Rotation()) {}

bool SeenPoint::IsNear(const SeenPoint& other) const {
    return AreNear(point, other.point) && AreNear(eye, other.eye) && engine::AreEqual(direction, other.direction);
}

}

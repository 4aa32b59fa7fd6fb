#include "client/world/input/PointerRay.h"

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/EventSystem.h"

namespace Ombrin {

std::vector<engine::RayHit> PointerRay::Cast(engine::LayerMask layers) {
    constexpr float Reach = 100;
    const engine::Ref<engine::EventSystem> events = engine::EventSystem::Current();
    const engine::Ref<engine::Camera> camera = engine::Camera::Main();
    if (!camera || camera->layers == engine::LayerMask() ||
        (events && events->IsOverInterface(engine::Input::PointerFinger())))
        return {};
    return engine::Physics::CastRayThrough(camera->ScreenRay(engine::Input::PointerPosition()), Reach, layers);
}

bool PointerRay::BeganOnInterface(int finger) {
    const engine::Ref<engine::EventSystem> events = engine::EventSystem::Current();
    return events && events->BeganOnInterface(finger);
}

}

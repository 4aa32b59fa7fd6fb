/*
 * Looks up both places and fits the camera once, at creation.
 */
#include "client/ui/game/scenes/UIMarrySceneBg.h"

#include "client/ui/game/scenes/SceneCamera.h"

namespace Ombrin {

void UIMarrySceneBg::Created() {
    // The order matches Partner: "instance1" is Player, 0, and "instance2" is Other, 1.
    for (const char* const name : {"instance1", "instance2"})
        m_places.Add(GetTransform().Find(name));
    const engine::Ref<engine::Transform> camera = GetTransform().Find("Camera");
    if (const auto found = camera ? camera->GetComponent<engine::Camera>() : engine::Ref<engine::Camera>())
        FitToScreen(*found);
}

}

/*
 * Casts a ray from a place on the screen into the world and turns its hits into entity ids. Cast
 * refuses places that the interface covers, and FindCharacters builds on it, so it inherits that
 * rule and the order of the hits.
 */
#include "client/world/input/PointerRay.h"

#include "client/characters/actors/CharacterInstance.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/world/base/EntitiesForWorld.h"
#include "engine/render/Camera.h"
#include "engine/ui/EventSystem.h"

namespace Ombrin {

std::vector<engine::RayHit> PointerRay::Cast(Vector2 place, engine::LayerMask layers, engine::Triggers triggers) {
    constexpr float Reach = 100;
    const engine::Ref<engine::Camera> camera = engine::Camera::Main();
    if (!camera || camera->layers == engine::LayerMask())
        return {};
    const std::vector<engine::PointerHit> above = engine::Raycaster::CastAll(place);
    // Only the front hit counts: interface behind something else doesn't block the ray.
    if (!above.empty() && above.front().isInterface)
        return {};
    return engine::Physics::CastRayThrough(camera->ScreenRay(place), Reach, layers, triggers);
}

std::vector<std::int32_t> PointerRay::FindCharacters(Vector2 place) {
    using Layers = engine::LayerMask;
    const Layers characters = Layers::Of(LayerUtils::PlayerLayer) | Layers::Of(LayerUtils::NpcLayer) |
                              Layers::Of(LayerUtils::OperationNpcLayer);
    std::vector<std::int32_t> entities;
    // Triggers are skipped by default, which would miss whatever has nothing else to hit.
    for (const engine::RayHit& hit : Cast(place, characters, engine::Triggers::Include)) {
        const auto character = hit.object->GetComponent<Common::CharacterInstance>();
        if (!character)
            continue;
        const std::optional<Quarry> found = EntitiesForWorld::Get().Find(character->m_EntityID);
        // An id unknown to the world is kept; only those known as dead drop out. Repeated hits on
        // one character repeat its id.
        if (!found || !found->isDead)
            entities.push_back(character->m_EntityID);
    }
    return entities;
}

bool PointerRay::BeganOnInterface(int finger) {
    const engine::Ref<engine::EventSystem> events = engine::EventSystem::Current();
    return events && events->BeganOnInterface(finger);
}

}

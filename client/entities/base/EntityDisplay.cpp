/*
 * Finds places on the body bound to an entity, falling back on the entity's own position, and
 * hands that body back to ActorManager.
 */
#include "client/entities/base/EntityDisplay.h"

#include "client/characters/actors/ActorManager.h"
#include "client/entities/base/BaseEntity.h"

namespace Ombrin {

using engine::Vector3;

void EntityDisplay::Dispose() {
    // The reference is emptied first, so isReady is already false during the removal, and a second
    // call does nothing.
    if (const engine::Ref<Common::ActorInstance> actor = std::exchange(m_actorInstance, nullptr))
        Common::ActorManager::GetInstance().RemoveActorInstance(actor);
}

Vector3 EntityDisplay::GetBonePosition(EBoneType bone, float defaultHeight) const {
    if (isReady() && !m_baseEntity.isUseFake()) {
        if (const engine::Ref<engine::Transform> transform = m_actorInstance->GetBoneByIndex(bone))
            return transform->Position();
    }
    return m_baseEntity.position() + Vector3(0, defaultHeight, 0);
}

// Tries Drop_Point, then Xiong. Unlike GetBonePosition, it also uses the bones of a fake entity's
// body, and its fallback adds no height.
Vector3 EntityDisplay::dropBonePos() const {
    for (const EBoneType bone : {EBoneType::Drop_Point, EBoneType::Xiong}) {
        if (!isReady())
            break;
        if (const engine::Ref<engine::Transform> transform = m_actorInstance->GetBoneByIndex(bone))
            return transform->Position();
    }
    return m_baseEntity.position();
}

}

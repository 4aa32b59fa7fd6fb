#include "client/entities/base/EntityDisplay.h"

#include "client/characters/actors/ActorManager.h"
#include "client/entities/base/BaseEntity.h"

namespace Ombrin {

using engine::Vector3;

void EntityDisplay::Dispose() {
    if (const engine::Ref<Common::ActorInstance> actor = std::exchange(m_ActorInstance, nullptr))
        Common::ActorManager::GetInstance().RemoveActorInstance(actor);
}

Vector3 EntityDisplay::GetBonePosition(EBoneType bone, float defaultHeight) const {
    if (isReady() && !m_BaseEntity.isUseFake()) {
        if (const engine::Ref<engine::Transform> transform = m_ActorInstance->GetBoneByIndex(bone))
            return transform->Position();
    }
    return m_BaseEntity.position() + Vector3(0, defaultHeight, 0);
}

Vector3 EntityDisplay::dropBonePos() const {
    for (const EBoneType bone : {EBoneType::Drop_Point, EBoneType::Xiong}) {
        if (!isReady())
            break;
        if (const engine::Ref<engine::Transform> transform = m_ActorInstance->GetBoneByIndex(bone))
            return transform->Position();
    }
    return m_BaseEntity.position();
}

}

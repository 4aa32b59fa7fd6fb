#include "client/entities/modules/ShadowModule.h"

#include "client/entities/kinds/CharacterEntity.h"

namespace Ombrin {

void ShadowModule::Init() {
    if (!m_OwnerEntity.entityDisplay().isReady())
        return;
    if (!m_ProjectorShadow)
        m_ProjectorShadow.emplace();
    m_ProjectorShadow->Init(m_OwnerEntity.entityDisplay().ActorInstance()->GetTransform());
}

void ShadowModule::OnUpdate() {
    if (m_ProjectorShadow)
        m_ProjectorShadow->OnUpdate(m_OwnerEntity.rotation());
}

void ShadowModule::Dispose() {
    m_ProjectorShadow.reset();
}

}

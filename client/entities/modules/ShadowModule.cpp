#include "client/entities/modules/ShadowModule.h"

#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/DeathModule.h"
#include "client/entities/modules/LookModule.h"

namespace Ombrin {

engine::Ref<Common::ActorInstance> ShadowModule::Thrower() const {
    // Of who flies it would lie in the air.
    const bool isThrown = m_OwnerEntity.lookModule().isSeen() && !m_OwnerEntity.deathModule().LiesDead() &&
                          !m_OwnerEntity.isFlying() && m_OwnerEntity.IsCanShowShadow() &&
                          EntityManager::GetInstance().showsShadows();
    return isThrown ? m_OwnerEntity.curInstance() : nullptr;
}

void ShadowModule::OnUpdate(float /*deltaTime*/) {
    const engine::Ref<Common::ActorInstance> thrower = Thrower();
    if (!thrower)
        m_ProjectorShadow.reset();
    else if (!m_ProjectorShadow || thrower != m_thrower)
        m_ProjectorShadow.emplace().Init(thrower->GetTransform());
    m_thrower = thrower;
    if (m_ProjectorShadow)
        m_ProjectorShadow->OnUpdate(m_OwnerEntity.rotation());
}

void ShadowModule::Clear() {
    BaseEntityModule::Clear();
    m_thrower = nullptr;
    m_ProjectorShadow.reset();
}

}

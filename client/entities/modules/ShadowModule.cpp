/*
 * Gives a character at most one ground shadow and keeps it bound to the actor instance that is
 * currently shown. On each update Thrower picks that instance or none, and OnUpdate creates,
 * replaces or drops the shadow to match before turning it with the character.
 */
#include "client/entities/modules/ShadowModule.h"

#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/DeathModule.h"
#include "client/entities/modules/LookModule.h"

namespace Ombrin {

engine::Ref<Common::ActorInstance> ShadowModule::Thrower() const {
    // Of who flies it would lie in the air.
    const bool isThrown = m_ownerEntity.lookModule().isSeen() && !m_ownerEntity.deathModule().LiesDead() &&
                          !m_ownerEntity.isFlying() && m_ownerEntity.IsCanShowShadow() &&
                          EntityManager::GetInstance().showsShadows();
    const engine::Ref<Common::ActorInstance> thrower = isThrown ? m_ownerEntity.curInstance() : nullptr;
    // An instance whose actor object does not exist yet counts as none.
    return thrower && thrower->actorObj() ? thrower : nullptr;
}

void ShadowModule::OnUpdate(float /*deltaTime*/) {
    const engine::Ref<Common::ActorInstance> thrower = Thrower();
    // The shadow is initialised with one instance's transform, so another instance needs a new
    // shadow.
    if (!thrower)
        m_projectorShadow.reset();
    else if (!m_projectorShadow || thrower != m_thrower)
        m_projectorShadow.emplace().Init(thrower->GetTransform());
    m_thrower = thrower;
    if (m_projectorShadow)
        m_projectorShadow->OnUpdate(m_ownerEntity.rotation());
}

void ShadowModule::Clear() {
    BaseEntityModule::Clear();
    m_thrower = nullptr;
    m_projectorShadow.reset();
}

}

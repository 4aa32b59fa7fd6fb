#pragma once

#include "client/characters/actors/ActorInstance.h"

namespace Ombrin {

class BaseEntity;

// The body that shows an entity, if it has one now.
class EntityDisplay {
public:
    explicit EntityDisplay(const BaseEntity& entity) : m_baseEntity(entity) {}
    EntityDisplay(const EntityDisplay&) = delete;

    const engine::Ref<Common::ActorInstance>& ActorInstance() const { return m_actorInstance; }
    bool isReady() const { return static_cast<bool>(m_actorInstance); }
    void BindInstance(engine::Ref<Common::ActorInstance> instance) { m_actorInstance = std::move(instance); }
    // Gives the body back.
    void Dispose();

    // The entity's own place, so much higher, where there is no such bone to be seen.
    engine::Vector3 GetBonePosition(EBoneType bone, float defaultHeight) const;
    // Where things appear that it drops.
    engine::Vector3 dropBonePos() const;

private:
    const BaseEntity& m_baseEntity;
    engine::Ref<Common::ActorInstance> m_actorInstance;
};

}

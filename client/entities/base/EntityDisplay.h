#pragma once

#include "client/characters/actors/ActorInstance.h"

namespace Ombrin {

class BaseEntity;

// The body that shows an entity, if it has one now.
class EntityDisplay {
public:
    explicit EntityDisplay(const BaseEntity& entity) : m_BaseEntity(entity) {}
    EntityDisplay(const EntityDisplay&) = delete;

    const engine::Ref<Common::ActorInstance>& ActorInstance() const { return m_ActorInstance; }
    bool isReady() const { return static_cast<bool>(m_ActorInstance); }
    void BindInstance(engine::Ref<Common::ActorInstance> instance) { m_ActorInstance = std::move(instance); }
    // Gives the body back.
    void Dispose();

    // The entity's own place, so much higher, where there is no such bone to be seen.
    engine::Vector3 GetBonePosition(EBoneType bone, float defaultHeight) const;
    // Where things appear that it drops.
    engine::Vector3 dropBonePos() const;

private:
    const BaseEntity& m_BaseEntity;
    engine::Ref<Common::ActorInstance> m_ActorInstance;
};

}

#pragma once

#include "client/characters/actors/ActorInstance.h"

namespace Ombrin {

class CharacterEntity;

// Steps that are seen and heard: splashes in water, dust on sand. What they are depends on the animation and on the tag
// of the ground.
class EntityZoneEffectModule : public engine::Mortal {
public:
    // The owner holds it, and so outlives it.
    explicit EntityZoneEffectModule(CharacterEntity& owner) : m_MainEntity(owner) {}

    void ChangeZone(const std::string& /*zoneTag*/) {}
    void ResetZoneEffect() {}
    // Somebody who mounts has the steps of the mount.
    void ResetZoneEffectInfo() {}
    void RegisterAniEvent(Common::ActorInstance& /*body*/) {}

private:
    [[maybe_unused]] CharacterEntity& m_MainEntity;
};

}

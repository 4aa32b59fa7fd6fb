#pragma once

#include "client/characters/actors/ActorInstance.h"

namespace Ombrin {

namespace Common::Config {
class CfgStateEffect;
class CfgZoneStateEffect;
}

class CharacterEntity;

// Steps that are seen and heard: splashes in water, dust on sand. What they are depends on the animation and on the tag
// of the ground.
class EntityZoneEffectModule : public engine::Mortal {
public:
    // The owner holds it, and so outlives it.
    explicit EntityZoneEffectModule(CharacterEntity& owner) : m_mainEntity(owner) {}

    void ChangeZone(const std::string& zoneTag);
    void ResetZoneEffect() { ChangeZone(DEF_ZONE_TAG); }
    // Somebody who mounts has the steps of the mount. What is seen of them begins anew, with the next one.
    void ResetZoneEffectInfo();
    // From now on the steps of this body count.
    void RegisterAniEvent(Common::ActorInstance& body);
    void Clear();

private:
    static constexpr const char* DEF_ZONE_TAG = "Untagged";

    const Common::Config::CfgZoneStateEffect* Record();
    const Common::Config::CfgStateEffect* StateEffect(const std::string& animation);
    void OnAnimationEventNotify(const std::string& animation);
    void AddStateFx(std::int32_t effectID);

    CharacterEntity& m_mainEntity;
    // Looked up when it is first needed.
    std::optional<const Common::Config::CfgZoneStateEffect*> m_confZoneStateEffect;
    std::string m_curZoneTag = DEF_ZONE_TAG;
    std::string m_curAnimName;
    std::int32_t m_currentEffectID = 0;
    std::int32_t m_attachEffectRuntimeID = 0;
    std::int64_t m_curSoundID = 0;
};

}

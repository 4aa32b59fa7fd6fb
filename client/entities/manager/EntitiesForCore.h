#pragma once

#include "client/characters/base/AnimatedEntity.h"
#include "client/core/neighbours/EntityServices.h"

namespace Ombrin {

// What the core and the resources ask of entities.
class EntitiesForCore : public EntityServices {
public:
    std::optional<UserFacts> User() override;
};

// And what bodies and effects ask of them.
class EntitiesForCharacters : public Common::AnimatedEntities {
public:
    engine::Ref<Common::AnimatedEntity> Find(std::int32_t entityId) override;
    int OtherPlayerCount() override;
    void PlaySounds(std::int32_t entityId, const Common::Config::ConfAnimationFxSet& set) override;
    bool HasAnimation(const std::string& model, const std::string& animation) override;
};

void InstallEntities();

}

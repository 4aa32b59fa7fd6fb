#pragma once

#include "client/entities/kinds/CharacterEntity.h"

namespace Ombrin {

// A pet that follows its player.
class PetEntity : public CharacterEntity {
public:
    EEntityType entityType() const override { return EEntityType::Pet; }
    int layerMask() const override;
    std::int32_t cfgCreatureSheetID() const override { return 0; }
    bool IsCanShowShadow() const override { return !isUseFake(); }
};

// The player's own.
class UserPetEntity : public PetEntity {
public:
    EEntityType entityType() const override { return EEntityType::UserPet; }
    // Whom it fights; 0 for nobody.
    std::int32_t GetAttackTargetID() const { return 0; }
};

}

#pragma once

#include "client/entities/kinds/CharacterEntity.h"

namespace Ombrin {

// Things of a scene that notice when the player comes near, and tell the scripts.
class TriggerEntity : public CharacterEntity {};

// Something that can be operated.
class OperationEntity : public TriggerEntity {
public:
    EEntityType entityType() const override { return EEntityType::Operation_Npc; }
    int layerMask() const override;
};

// Known to others as a creature like any other.
class TeleportEntity : public TriggerEntity {
public:
    EEntityType entityType() const override { return EEntityType::NPC; }
    int layerMask() const override;
};

}

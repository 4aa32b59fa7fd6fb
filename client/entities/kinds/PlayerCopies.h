#pragma once

#include "client/entities/kinds/PlayerEntity.h"

namespace Ombrin {

// Players that only the client knows: one who talks, one who tries clothes on, one of the mini-game.
class DialogPlayerEntity : public PlayerEntity {
public:
    EEntityType entityType() const override { return EEntityType::Dialog_Player; }
};

class WardrobePlayerEntity : public PlayerEntity {
public:
    EEntityType entityType() const override { return EEntityType::Wardrobe_Player; }
};

class MiniGamePlayerEntity : public PlayerEntity {
public:
    EEntityType entityType() const override { return EEntityType::MiniGame_Player; }
};

}

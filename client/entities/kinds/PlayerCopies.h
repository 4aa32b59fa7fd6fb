#pragma once

#include "client/entities/kinds/PlayerEntity.h"

namespace Ombrin {

// Players that only the client knows: one who talks, one who tries clothes on, one of the mini-game.
class DialogPlayerEntity : public PlayerEntity {
public:
    EEntityType entityType() const override { return EEntityType::Dialog_Player; }
    int layerMask() const override;
    void Clear() override;

protected:
    // The light of conversations falls on him.
    bool BuildEntityEnd() override;
};

// In a scene of the interface. Only what is seen of it is stepped.
class ShownPlayerEntity : public PlayerEntity {
public:
    int layerMask() const override;
    void OnUpdate(double time, float deltaTime) override;
};

class WardrobePlayerEntity : public ShownPlayerEntity {
public:
    EEntityType entityType() const override { return EEntityType::Wardrobe_Player; }
    void OnUpdate(double time, float deltaTime) override;

protected:
    bool BuildEntityEnd() override;
};

class MiniGamePlayerEntity : public ShownPlayerEntity {
public:
    EEntityType entityType() const override { return EEntityType::MiniGame_Player; }

protected:
    bool BuildEntity() override;
    bool BuildEntityEnd() override;
};

}

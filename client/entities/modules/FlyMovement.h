#pragma once

#include "engine/life/Ref.h"

namespace Ombrin {

class CharacterEntity;
class MoveModule;

// The changes of a flight: up, skill, gliding, drop, and the ground again.
class FlyMovement : public engine::Mortal {
public:
    // Both hold it, and so outlive it.
    FlyMovement(CharacterEntity& owner, MoveModule& movement) : m_OwnerEntity(owner), m_movement(movement) {}

    // With `isMsg` the server is asked first, and the player hears why it can't be.
    bool OnFlyingDrop(bool /*isMsg*/) { return false; }
    void CheckBattle2Ground() {}
    void OnFlyingUp() {}
    bool UseSkillFly(bool /*isMsg*/, bool /*isForce*/) { return false; }
    void ForceStopFlySkill() {}
    // Another status begins.
    void ResetFlyData() {}
    // Once a frame.
    void OnUpdate(float /*deltaTime*/) {}

private:
    [[maybe_unused]] CharacterEntity& m_OwnerEntity;
    [[maybe_unused]] MoveModule& m_movement;
};

}

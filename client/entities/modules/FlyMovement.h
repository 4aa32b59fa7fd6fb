#pragma once

#include "engine/base/Math.h"
#include "engine/life/Ref.h"

namespace Ombrin {

namespace Common::Config {
class CfgFlyConfig;
}

class CharacterEntity;
class MoveModule;

// The changes of a flight: up, skill, gliding, drop, and the ground again.
class FlyMovement : public engine::Mortal {
public:
    // Both hold it, and so outlive it.
    FlyMovement(CharacterEntity& owner, MoveModule& movement) : m_ownerEntity(owner), m_movement(movement) {}

    // Lands, or drops from high above. With `isMsg` the player hears why it can't be.
    bool OnFlyingDrop(bool isMsg = true);
    // Lands when a fight begins near the ground.
    void CheckBattle2Ground();
    // Climbs for a while, up to the ceiling.
    void OnFlyingUp();
    // With `isForce` it needs not wait.
    void UseSkillFly(bool isMsg = true, bool isForce = false);
    void ForceStopFlySkill();
    // Another status begins.
    void ResetFlyData();
    // Once a frame.
    void OnUpdate(float deltaTime);
    void Clear();

    // How far up one is, so long after the take-off; `speed` is that of the second phase.
    static float HeightAfter(const Common::Config::CfgFlyConfig& config, float seconds, float speed);

private:
    // What began with the present status.
    struct Phase {
        float dropSpeed = 0;
        // Seconds in it, and of moving before a glide.
        float time = 0, moving = 0;
    };
    struct Climb {
        float speed = 0, time = 0;
    };

    void StayOverFloor();
    void Drop(float deltaTime);
    void FlyBySkill(float deltaTime);
    void Glide(float deltaTime);
    void GoUp(float deltaTime);
    void EndFlySkill();
    void StartFlyGliding();
    void EndFlyGliding();
    void Land();
    void Rise(float height);
    bool IsGroundBlocked(float height) const;

    CharacterEntity& m_ownerEntity;
    MoveModule& m_movement;
    Phase m_phase;
    std::optional<Climb> m_climb;
};

}

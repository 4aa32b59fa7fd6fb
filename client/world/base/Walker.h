#pragma once

#include "engine/navigation/Navigation.h"
#include "schema/protocol/fly.pb.h"

namespace Ombrin {

class AIController;

// A character that the world leads along its ways: the player's own, or his pet. Entities implement it.
class Walker {
protected:
    using Vector3 = engine::Vector3;

public:
    virtual ~Walker() = default;

    // The player's own character, and not his pet.
    virtual bool IsPlayersOwn() const = 0;
    virtual Vector3 Place() const = 0;
    virtual Vector3 Facing() const = 0;
    virtual engine::AreaMask WalkableAreas() const = 0;
    // Units a second, as it goes now.
    virtual float WalkingSpeed() const = 0;
    // False while something forbids it to move by itself.
    virtual bool MayWalk() const = 0;
    // One step. False when it was refused; the walker may ask for a new way meanwhile.
    virtual bool StepTo(Vector3 place, Vector3 direction) = 0;
    virtual void Stand() = 0;

    virtual PBProto::EFlyStateType FlyState() const = 0;
    bool IsFlying() const { return FlyState() != PBProto::EFlyState_Normal; }
    // These begin at once and tell the server.
    virtual void TakeOff() = 0;
    virtual void UseFlySkill() = 0;
    virtual void EndFlySkill() = 0;
    // Onto the mount that the scripts choose.
    virtual void Ride() = 0;

    // Once it has come to a person or a thing: ends a flight close over the ground.
    virtual void Land() = 0;
    virtual void CastSkill(std::int32_t skillId) = 0;
};

}

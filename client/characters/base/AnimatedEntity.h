#pragma once

#include "client/characters/base/FxTypes.h"
#include "client/characters/base/Playing.h"
#include "client/core/neighbours/Neighbour.h"
#include "engine/base/Math.h"
#include "engine/life/Ref.h"

namespace Ombrin::Common {

class ActorInstance;

namespace Config {
class ConfAnimationFxSet;
}

// How an entity gets about, which chooses among the animations of a state.
enum class ERideState { OnFoot, Riding, Flying };

// What a state shows of a body, and of the mount and the wings that carry it.
struct StateAnimations {
    std::string body, mount, wings;
};

// What a body asks of the entity that it shows. Whoever animates, dresses or decorates bodies knows entities by this
// alone; entities implement it, and those that are no characters leave the second half as it is.
class AnimatedEntity {
public:
    virtual ~AnimatedEntity() = default;

    virtual std::int32_t EntityID() const = 0;
    // Where it stands by the rules of the game, whatever its body does.
    virtual engine::Vector3 LogicPosition() const = 0;
    virtual engine::Quaternion Rotation() const = 0;
    // Its body; absent while it has none.
    virtual engine::Ref<ActorInstance> Actor() const = 0;
    // Of the effects that it causes.
    virtual EFxType FxType(FxCause) const { return EFxType::EFx_Unknown; }
    // The effects of a player's weapon.
    virtual void ShowWeaponEffects(bool /*isShown*/) {}

    virtual bool IsDead() const { return false; }
    // The player's own character, and that or its pet: only their states can be heard.
    virtual bool IsUser() const { return false; }
    virtual bool IsHeard() const { return false; }
    // Moved by its own input, or by a way that it has not finished.
    virtual bool IsClientMoving() const { return false; }
    // Which states it enters in place of others; 0 for none.
    virtual std::int32_t StateMapID() const { return 0; }
    // On a mount that is there, or in normal flight.
    virtual ERideState RideState() const { return ERideState::OnFoot; }
    // The place among a state's riding animations that its mount, or its wings, ask for; -1 without.
    virtual int RideType() const { return -1; }
    // Over the ground while it is knocked up; to be set anew in each frame.
    virtual void SetJiFeiHeight(float /*height*/) {}

    // False when one of the animations could not be played.
    virtual bool PlayAnimation(const StateAnimations&, const Playing&) { return false; }
    virtual bool IsAnimationPlaying(const std::string& /*animation*/, int /*loopTimes*/) const { return false; }
};

// Where bodies and effects find the entities, and the little else that they ask of the game around them.
class AnimatedEntities : public Neighbour<AnimatedEntities> {
public:
    virtual engine::Ref<AnimatedEntity> Find(std::int32_t /*entityId*/) { return {}; }
    // Players in the world besides the user.
    virtual int OtherPlayerCount() { return 0; }
    // Id 0 is for sounds without an entity.
    virtual void PlaySounds(std::int32_t /*entityId*/, const Config::ConfAnimationFxSet&) {}
    // False while the package of a clip is not on the device; it is downloaded sooner then.
    virtual bool HasAnimation(const std::string& /*model*/, const std::string& /*animation*/) { return true; }
};

}

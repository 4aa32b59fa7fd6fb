#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/core/neighbours/Neighbour.h"
#include "client/world/base/Walker.h"

namespace Ombrin {

// Somebody whom a walker goes after.
struct Quarry {
    // Where one has to stand to reach him: on the ground below a creature, even while that hovers a little, and
    // in the air where it flies.
    engine::Vector3 place{0};
    std::int32_t entityId = 0;
    bool isDead = false;
};

// How a player looks, with the classes of himself and of his weapon. There may be nobody.
struct PlayerCopy {
    engine::Ref<Common::CharacterInstance> figure;
    int occupation = 0, weaponOccupation = 0;
};

// All that the world asks of the entities in it. Those of the player's character do nothing while there is none.
class EntitiesForWorld : public Neighbour<EntitiesForWorld> {
    using Vector3 = engine::Vector3;

public:
    // The player's character; absent before it exists.
    virtual engine::Ref<Walker> User() { return {}; }

    virtual void StopTaskAutoTrack() {}
    // He fights by himself from now on, around the place where he stands. Creatures of this sheet come first.
    virtual void FightHere(std::int32_t /*sheetId*/) {}
    virtual void StopSkill() {}
    virtual void ReportPosition() {}
    // Moves him along, frame by frame, until it ends.
    virtual void Push(Vector3 /*direction*/) {}
    virtual void EndPush() {}
    // As the server has it, so that it is not told.
    virtual void SetFlyState(PBProto::EFlyStateType) {}

    virtual void SetTarget(std::int32_t /*entityId*/) {}
    virtual std::optional<Quarry> Find(std::int32_t /*entityId*/) { return {}; }
    // Something to gather, and the id of its sheet.
    virtual std::optional<std::pair<Quarry, std::int32_t>> FindGatherable(std::int32_t /*entityId*/) { return {}; }
    // Those whom only this client knows.
    virtual bool HasClientEntity(std::int32_t /*sheetId*/) { return false; }
    // Where somebody of this sheet stands, in whatever scene. The player hears when there is nobody, and aims at who is
    // here when he wants to.
    virtual std::optional<Vector3> PlaceOf(std::int32_t /*sceneId*/, std::int32_t /*sheetId*/, bool /*autoTarget*/) {
        return {};
    }
    // The height difference within which one can fight.
    virtual float FightHeight() { return 2; }

    // The player touched these, and nothing nearer to him; with several the scripts ask whom he meant.
    virtual void ResolveTouch(const std::vector<std::int32_t>& /*entityIds*/) {}
    // Where special cameras and effects hang: the body of the player, of his pet, or of his mount. On foot the last one
    // is his own.
    enum class Body { Player, Pet, Mount };
    virtual engine::Transform* BodyOf(Body) { return nullptr; }

    // The player watches a cutscene, so he follows no task, and his pet rests.
    virtual void SetWatchesCutscene(bool /*watches*/) {}
    virtual void ShowShadows(bool /*show*/) {}
    // The player, and another one in sight by his role.
    virtual PlayerCopy CopyOfUser(bool /*showsWeapon*/) { return {}; }
    virtual PlayerCopy CopyOfPlayer(std::int32_t /*roleId*/, bool /*showsWeapon*/) { return {}; }
};

}

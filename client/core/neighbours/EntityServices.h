#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// The first nine are the server's; the others exist in the client only.
enum class EEntityType {
    User = 0,
    Player = 1,
    NPC = 2,
    Pet = 3,
    Robot = 4,
    RobotPet = 5,
    Bullet = 6,
    DropItem = 7,
    PlayerNPC = 8,
    UserPet = 65,
    Teleport_Npc = 66,
    Operation_Npc = 67,
    Dialog_Player = 68,
    Wardrobe_Player = 69,
    MiniGame_Player = 70,
};

// The player's own entity, as far as those below look at it.
struct UserFacts {
    std::int32_t roleId = 0;
    // What he has cultivated. His role has a level of its own.
    int roleLevel = 0;
    int role_lv = 0;
    int roleVipLevel = 0;
    int occupation = 0;
    // Of the weapon that the role carries.
    int weaponOccupation = 1;
};

class EntityServices : public Neighbour<EntityServices> {
public:
    // None before the player's entity exists.
    virtual std::optional<UserFacts> User() { return {}; }
};

}

#pragma once

#include "client/core/neighbours/EntityServices.h"
#include "schema/protocol/entity.pb.h"
#include "schema/protocol/fly.pb.h"

namespace Ombrin {

using PBProto::EEntityStateType;
using PBProto::EFlyStateType;

// How much of an entity is shown. The numbers are the scripts'.
enum class EEntityShowState { None, ShowMode, ShowTitle, ShowFull, Unknown };

// What an entity is to the player. The numbers are the scripts'.
enum class EEntityLogicType {
    EEntityLogic_None = 0,
    EEntityLogic_User = 1,
    EEntityLogic_Player = 2,
    EEntityLogic_Enemy = 3,
    EEntityLogic_Teammate = 4,
    EEntityLogic_ButcherPlayer = 5,
    EEntityLogic_Teleport = 10,
    EEntityLogic_Npc = 11,
    EEntityLogic_ClientNpc = 12,
    EEntityLogic_SelfNpc = 13,
    EEntityLogic_EnemyNpc = 14,
    EEntityLogic_GatherNpc = 15,
    EEntityLogic_PICK = 16,
    EEntityLogic_Monster = 20,
    EEntityLogic_EliteMonster = 21,
    EEntityLogic_Boss = 22,
    EEntityLogic_UserPet = 30,
    EEntityLogic_PlayerPet = 31,
    EEntityLogic_DropItem = 40,
};

enum class EEntityFightType { None, Player, Boss, Elite, Monster, NPC };

}

#pragma once

#include "client/characters/actors/ActorResInfo.h"
#include "schema/config/shenbing.pb.h"

namespace Ombrin::Common {

// A piece of a weapon that is a model of its own.
struct WeaponShowData {
    ActorElementShowData elementData;
    // The character's bone, and the piece's that comes to lie there.
    std::string str_StickBone;
    std::string str_Anchors;
};

// Which weapons are models of their own that hang on bones, and which are built into the character's.
class ShenbingAttachManager {
public:
    // By the weapon's occupation; none without an entry.
    static const Config::CfgShenbingAttachInfo* GetAttachInfo(std::int32_t occu);
    static bool IsWeaponAttachModel(std::int32_t occu);
    // On whom the interface shows such a weapon: on the user, or on somebody whom it suits.
    static std::int32_t GetPlayerOccByWeapon(std::int32_t user_occ, std::int32_t weapon_occ);
    // The mesh of one that is built in.
    static std::string GetUnAttachPrefabName(const Config::CfgShenbing* weapon, bool is_xp);
    // The pieces, as many as there are both bones and models for.
    static std::vector<WeaponShowData> GetWeaponData(const Config::CfgShenbing* weapon, bool isXp);
};

}

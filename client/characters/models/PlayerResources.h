#pragma once

#include "client/characters/actors/ActorResInfo.h"
#include "schema/config/shenbing.pb.h"

namespace Ombrin::Common {

// In a client that is still incomplete, parts of a player's model may be missing. They are noted, to be fetched, and
// exchanged for what is always there.
class PlayerResources {
    using Paths = std::vector<std::string>;

public:
    // Default fashions for a missing body or hair, the default weapon of this occupation for a weapon that is a part of
    // the model.
    static void CheckPlayerRes(CharacterData& data, Paths& missing, std::int32_t occ, std::int32_t weaponOccu,
                               bool use_high);
    // Gives the weapon itself, or the default one when that is allowed. Both its forms are looked at.
    static const Config::CfgShenbing* CheckAttachWeaponRes(bool isReplaceRes, const Config::CfgShenbing& weapon,
                                                           Paths& missing);
};

}

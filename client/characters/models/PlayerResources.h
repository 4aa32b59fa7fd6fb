#pragma once

#include "client/characters/actors/ActorResInfo.h"
#include "client/core/neighbours/Neighbour.h"
#include "schema/config/shenbing.pb.h"

namespace Ombrin::Common {

// In a client that is still incomplete, parts of a player's model may be missing. They are noted, to be fetched, and
// exchanged for what is always there.
class PlayerResources : public Neighbour<PlayerResources> {
public:
    virtual void CheckPlayerRes(CharacterData& /*data*/, std::vector<std::string>& /*missing*/, std::int32_t /*occ*/,
                                std::int32_t /*weaponOccu*/, bool /*use_high*/) {}
    // Gives the weapon itself, or another one when that is allowed.
    virtual const Config::CfgShenbing* CheckAttachWeaponRes(bool /*isReplaceRes*/, const Config::CfgShenbing& weapon,
                                                            std::vector<std::string>& /*missing*/) {
        return &weapon;
    }
};

}

#pragma once

#include "client/characters/models/PlayerResources.h"

namespace Ombrin {

// Looks whether the parts of players' models are on the device. Default fashions stand in for a missing body or hair,
// the default weapon of its occupation for a weapon.
class PlayerResCheck final : public Common::PlayerResources {
    using Paths = std::vector<std::string>;

public:
    void CheckPlayerRes(Common::CharacterData& data, Paths& missing, std::int32_t occ, std::int32_t weaponOccu,
                        bool use_high) override;
    // Both forms of the weapon are looked at.
    const Common::Config::CfgShenbing* CheckAttachWeaponRes(bool isReplaceRes, const Common::Config::CfgShenbing& weapon,
                                                            Paths& missing) override;
};

}

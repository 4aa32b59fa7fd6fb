#pragma once

#include "engine/base/Colour.h"

namespace Ombrin::Common {

namespace Config {
class CfgCreatureArtColorInfo;
class CfgPlayerGenderInfo;
class CfgPlayerTemplete;
class CfgSelectPlayerInfo;
class ConfXP;
}

// A colour that one character wears in place of its materials' own.
struct CharacterColorInfo {
    std::string propertyName;
    engine::Colour color;
};

// Answers from single records. A missing record gives none, 0 or an empty text.
class CfgPlayerExtensions {
public:
    static const Config::CfgPlayerGenderInfo* GetCfgPlayerGenderInfo(const Config::CfgPlayerTemplete* cfgPlayerInfo,
                                                                     std::int32_t occu);

    // The selection screen's state machine and animation for a weapon occupation.
    static std::int32_t GetSelectFsmID(const Config::CfgSelectPlayerInfo* info, std::int32_t weapon_occ);
    static std::string GetSelectAnimation(const Config::CfgSelectPlayerInfo* info, std::int32_t weapon_occ);

    // The XP skill for the current scene's type, else the general one.
    static std::int32_t GetXpSkill(const Config::ConfXP* xp, std::int32_t weapon_occ);

    static CharacterColorInfo GetInfo(const Config::CfgCreatureArtColorInfo& cfgColorInfo);
};

}

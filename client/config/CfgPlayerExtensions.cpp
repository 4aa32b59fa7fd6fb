/*
 * Looks up what a player record says for one weapon occupation and falls back to the record's
 * general value where there is one. The XP skill also depends on the current scene, so its answer
 * can change when the scene does. Nothing is kept between calls.
 */
#include "client/config/CfgPlayerExtensions.h"

#include "client/config/CurrentScene.h"
#include "schema/codec/Records.h"
#include "schema/config/create_player.pb.h"
#include "schema/config/creature.pb.h"
#include "schema/config/player_template.pb.h"
#include "schema/config/xp.pb.h"

namespace Ombrin::Common {

using namespace Config;

const CfgPlayerGenderInfo* CfgPlayerExtensions::GetCfgPlayerGenderInfo(const CfgPlayerTemplete* cfgPlayerInfo,
                                                                       std::int32_t occu) {
    return cfgPlayerInfo ? FindFirst(cfgPlayerInfo->gender_info(), &CfgPlayerGenderInfo::weapon_occu, occu) : nullptr;
}

// An entry for the occupation wins outright: even if its id is 0, the general one isn't asked.
std::int32_t CfgPlayerExtensions::GetSelectFsmID(const CfgSelectPlayerInfo* info, std::int32_t weapon_occ) {
    if (!info)
        return 0;
    const auto* own = FindFirst(info->ani_info(), &CfgSelectPlayerAniInfo::weapon_occu, weapon_occ);
    return own ? own->fsm_id() : info->fsm_id();
}

std::string CfgPlayerExtensions::GetSelectAnimation(const CfgSelectPlayerInfo* info, std::int32_t weapon_occ) {
    if (!info)
        return {};
    const auto* own = FindFirst(info->ani_info(), &CfgSelectPlayerAniInfo::weapon_occu, weapon_occ);
    return own ? own->animation() : info->animation();
}

// Tries the entries for the current scene's type in order, then the general list. An entry of the
// right type that lacks this occupation doesn't end the search.
std::int32_t CfgPlayerExtensions::GetXpSkill(const ConfXP* xp, std::int32_t weapon_occ) {
    if (!xp)
        return 0;
    for (const CfgXPSkill& ofScene : xp->xp_skill()) {
        if (ofScene.scene_type() != CurrentScene().scene_type())
            continue;
        if (const auto* skill = FindFirst(ofScene.skill(), &CfgXPActiveSkill::occu, weapon_occ))
            return skill->active_skill();
    }
    const auto* general = FindFirst(xp->default_skill(), &CfgXPActiveSkill::occu, weapon_occ);
    return general ? general->active_skill() : 0;
}

CharacterColorInfo CfgPlayerExtensions::GetInfo(const CfgCreatureArtColorInfo& cfgColorInfo) {
    // Brings 0 to 255 into 0 to 1 and clamps first, so 300 gives 1, -5 gives 0 and 51 gives 0.2.
    const auto channel = [](std::int32_t value) { return static_cast<float>(std::clamp(value, 0, 255)) / 255.0f; };
    return {cfgColorInfo.property_name(),
            {channel(cfgColorInfo.color_r()), channel(cfgColorInfo.color_g()), channel(cfgColorInfo.color_b()),
             channel(cfgColorInfo.color_a())}};
}

}

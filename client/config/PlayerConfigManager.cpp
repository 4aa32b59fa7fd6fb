/*
 * Answers questions about the look of roles by searching the lists of three named configurations
 * and, where a weapon counts, the weapon's sheet. The class keeps no state, so each call looks its
 * configuration up again. Most look-ups build on smaller ones here, and a null from one step is
 * carried into the next, where it ends as null, 0 or a default. The two questions about visibility
 * lean the other way: what no list names stays shown.
 */
#include "client/config/PlayerConfigManager.h"

#include "client/config/CfgPlayerExtensions.h"
#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "engine/base/Service.h"
#include "schema/config/shenbing.pb.h"

namespace Ombrin::Common {

using namespace Config;

namespace {

// Id 0 gives null without a search, because GetSheetConfigByID turns it away.
const CfgShenbing* Weapon(std::int32_t id) {
    return FindSheet<CfgShenbing>(id);
}

template <class List>
auto FindByRole(const List& list, std::int32_t occu, std::int32_t gender) {
    // Both values have to match; an entry for the right occupation but the other gender is passed
    // over. It serves any list whose entries have occu() and gender().
    return FindFirst(list, [&](const auto& entry) { return entry.occu() == occu && entry.gender() == gender; });
}

}

PlayerConfigManager& PlayerConfigManager::GetInstance() {
    return engine::Service<PlayerConfigManager>::Get();
}

const CfgPlayerTempleteConfig* PlayerConfigManager::roleTempleteConfig() const {
    return XmlCfgManager::GetInstance().GetXmlConfigByName<CfgPlayerTempleteConfig>("role_templete_cfg");
}

const CfgCreatePlayerConfig& PlayerConfigManager::createPlayerConfig() const {
    return Configuration<CfgCreatePlayerConfig>("chuangjue");
}

const CfgAniDisableWing& PlayerConfigManager::cfgAniDisableWing() const {
    return Configuration<CfgAniDisableWing>("ani_disable_wing");
}

const CfgPlayerTemplete* PlayerConfigManager::GetCfgPlayerTemplate(std::int32_t occType) const {
    const auto& roles = Configuration<CfgPlayerTempleteConfig>("role_templete_cfg").player_info();
    // Only the low byte is compared: 0x0203 looks for style 3, just as 0x0003 does.
    return FindFirst(roles, &CfgPlayerTemplete::style, occType & 0xFF);
}

const CfgFashionInfos* PlayerConfigManager::cfgBornFashions() const {
    return OMBRIN_PRESENT(roleTempleteConfig(), born_fashions);
}

PBProto::PBRoleFashionShow PlayerConfigManager::GetPBRoleFashionView() const {
    PBProto::PBRoleFashionShow view;
    // Without configured fashions the view stays empty. Only the id is filled in for each fashion;
    // the other fields of the message keep their defaults.
    if (const CfgFashionInfos* fashions = cfgBornFashions()) {
        for (const CfgFashionInfo& fashion : fashions->fashion())
            view.add_show_data()->set_id(fashion.id());
    }
    return view;
}

const CfgSelectPlayerInfo* PlayerConfigManager::GetSelectPlayerInfo(std::int32_t occu, std::int32_t gender) const {
    return FindByRole(createPlayerConfig().select_info(), occu, gender);
}

std::int32_t PlayerConfigManager::GetSelectFsmID(std::int32_t occu, std::int32_t gender, std::int32_t weapon_id) const {
    const CfgShenbing* weapon = Weapon(weapon_id);
    // The occupation passed on is the weapon's, which need not be the role's. An unknown weapon
    // gives 0 before the role is looked up at all.
    return weapon ? CfgPlayerExtensions::GetSelectFsmID(GetSelectPlayerInfo(occu, gender), weapon->occu()) : 0;
}

const google::protobuf::RepeatedPtrField<CfgCreatePlayerInfo>& PlayerConfigManager::GetCreateInfos() const {
    return createPlayerConfig().create_info();
}

const google::protobuf::RepeatedPtrField<std::string>& PlayerConfigManager::GetCreatePreloadFxs() const {
    return createPlayerConfig().preload_fx();
}

const CfgCreatePlayerInfo* PlayerConfigManager::GetCreatePlayerInfo(std::int32_t occu, std::int32_t gender) const {
    return FindByRole(GetCreateInfos(), occu, gender);
}

const CfgCreatePlayerStyleInfo* PlayerConfigManager::GetCreatePlayerStyleInfo(const CfgCreatePlayerInfo* player_info,
                                                                              std::int32_t style_id) const {
    // A null player_info is allowed, which lets the overload below pass on the result of its
    // look-up unchecked.
    return player_info ? FindFirst(player_info->style_info(), &CfgCreatePlayerStyleInfo::style, style_id) : nullptr;
}

const CfgCreatePlayerStyleInfo* PlayerConfigManager::GetCreatePlayerStyleInfo(std::int32_t occu, std::int32_t gender,
                                                                              std::int32_t style_id) const {
    return GetCreatePlayerStyleInfo(GetCreatePlayerInfo(occu, gender), style_id);
}

bool PlayerConfigManager::GetWeaponActive(std::int32_t weapon_occu, bool is_xp, std::string_view animation) const {
    const CfgPlayerTempleteConfig* config = roleTempleteConfig();
    if (!config)
        return true;
    // This list hides every weapon, whatever its occupation, so it comes before the lists of the
    // single occupations.
    if (Contains(config->hide_weapon_ani(), animation))
        return false;
    const auto* ofWeapon = FindFirst(config->ani_info(), &CfgAniWeaponInfo::weapon_occu, weapon_occu);
    // Only the list that fits is_xp is asked. An animation that stands in animation() alone hides
    // the weapon when is_xp is false, but not when it is true.
    return !ofWeapon || !Contains(is_xp ? ofWeapon->xp_animation() : ofWeapon->animation(), animation);
}

bool PlayerConfigManager::GetWingActive(std::int32_t disable_type, std::string_view animation) const {
    const auto* ofType = FindFirst(cfgAniDisableWing().info(), &CfgAniDisableWingInfo::disable_type, disable_type);
    // The null check must come before the use of ofType. A type without an entry hides nothing,
    // and neither does an empty animation name.
    return animation.empty() || !ofType || !Contains(ofType->ani(), animation);
}

std::string PlayerConfigManager::GetPlayerUISceneDefaultAnim(std::int32_t user_style, std::int32_t godWeapon_Id) const {
    const CfgPlayerTemplete* role = GetCfgPlayerTemplate(user_style);
    // A known weapon gives the occupation. With id 0 or an unknown weapon the role's
    // default_weapon_occ() stands in, and without a role it is 0.
    const CfgShenbing* weapon = role ? Weapon(godWeapon_Id) : nullptr;
    const auto* look = CfgPlayerExtensions::GetCfgPlayerGenderInfo(role, weapon ? weapon->occu()
                                                                         : role ? role->default_weapon_occ()
                                                                                : 0);
    // A missing look and one with an empty name both end in "stand", so the result is never empty.
    return look && !look->ui_scene_default_anim().empty() ? look->ui_scene_default_anim() : "stand";
}

}

/*
 * Reads the client settings afresh on each call, so the class has no state and a newly loaded
 * configuration counts at once. Plain values are generated from the lines of SettingValues.inc,
 * with separate fallbacks for a missing configuration and a missing block. The getters written out
 * by hand are those that return records, treat 0 as "not set" or search lists. Where a list or its
 * block is missing, the yes-or-no questions answer false.
 */
#include "client/config/SettingMgr.h"

#include <cfloat>

#include "client/config/CurrentScene.h"
#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "engine/base/Service.h"
#include "schema/config/shenbing.pb.h"

namespace Ombrin::Common {

using namespace Config;

SettingMgr& SettingMgr::GetInstance() {
    return engine::Service<SettingMgr>::Get();
}

const CfgClientSettingConfig* SettingMgr::cfg_setting() const {
    return XmlCfgManager::GetInstance().GetXmlConfigByName<CfgClientSettingConfig>("client_setting");
}

const CfgCommonSetting* SettingMgr::common() const {
    const CfgClientSettingConfig* setting = cfg_setting();
    // Null is still possible here, namely when the configuration exists but has no common block,
    // so callers have to check.
    return setting ? OMBRIN_PRESENT(setting, common) : &CfgCommonSetting::default_instance();
}

const CfgAvatarSetting* SettingMgr::avatarSetting() const {
    return OMBRIN_PRESENT(cfg_setting(), avatar);
}

const CfgHeadInfoSetting* SettingMgr::headInfoSetting() const {
    return OMBRIN_PRESENT(cfg_setting(), headinfo);
}

const CfgClientFixedSetting* SettingMgr::fixed_setting() const {
    return OMBRIN_PRESENT(cfg_setting(), fixed_setting);
}

// Defines one getter for each line of the list, which the header expands into the matching
// declarations; a new line there therefore adds both. With fallbacks 5 and 3 a getter returns 5
// without a configuration and 3 without the block. If the block is there but the field is not set,
// the field's own protobuf default is returned, not 3.
#define VALUE(type, name, block, field, withoutConfiguration, withoutBlock)                                            \
    type SettingMgr::name() const {                                                                                    \
        const CfgClientSettingConfig* setting = cfg_setting();                                                         \
        if (!setting)                                                                                                  \
            return withoutConfiguration;                                                                               \
        return setting->has_##block() ? static_cast<type>(setting->block().field()) : withoutBlock;                    \
    }
#include "client/config/SettingValues.inc"
#undef VALUE

namespace {

// A count of the common block, where 0 and less stand for "not set".
std::int32_t CountOr(std::int32_t fallback, std::int32_t (CfgCommonSetting::*count)() const) {
    const CfgCommonSetting* common = SettingMgr::GetInstance().common();
    // A missing block counts as 0 and so ends in the fallback. For limit_player, 50 stays 50,
    // while 0 and -1 become 200.
    const std::int32_t value = common ? (common->*count)() : 0;
    return value > 0 ? value : fallback;
}

}

std::int32_t SettingMgr::limit_player() const {
    return CountOr(200, &CfgCommonSetting::limit_player_cnt);
}

std::int32_t SettingMgr::limit_msg() const {
    return CountOr(100, &CfgCommonSetting::limit_msg_cnt);
}

std::int32_t SettingMgr::role_name_length() const {
    return CountOr(12, &CfgCommonSetting::role_name_length);
}

bool SettingMgr::IsShowBuffEffect(std::int32_t id) const {
    const CfgClientSettingConfig* setting = cfg_setting();
    // The setting must be tested first, since the list is reached through it.
    return setting && Contains(setting->show_buff_effect(), id);
}

bool SettingMgr::UseSpecailNpcHeight(std::int32_t entity_type) const {
    const CfgClientSettingConfig* setting = cfg_setting();
    return setting && Contains(setting->special_npc_height(), entity_type);
}

bool SettingMgr::Shield_Stop(std::int32_t stop_code, bool isAi) const {
    const CfgAIFindPathSetting* rules = OMBRIN_PRESENT(cfg_setting(), find_path);
    // The switch governs both lists: while it is off, no stop code is shielded, even a listed one.
    return rules && rules->enable_shield_stop() &&
           Contains(isAi ? rules->shield_ai_code() : rules->shield_nav_code(), stop_code);
}

bool SettingMgr::CanPushStopResult(std::int32_t stop_code, bool isAi) const {
    const CfgAIFindPathSetting* rules = OMBRIN_PRESENT(cfg_setting(), find_path);
    // Nothing is reported without the block or with the switch off, so the lists below count only
    // when it is on.
    if (!rules || !rules->enable_push_stop())
        return false;
    // An empty list of scenes means no limit. Once it names a scene, stops in all others go
    // unreported. As the two code lists work in opposite ways, leaving both empty reports every
    // path finder stop and no navigation stop.
    if (!rules->push_scene_limit().empty() && !Contains(rules->push_scene_limit(), CurrentScene().id()))
        return false;
    // The path finder's list names the codes to leave out, the navigation's those to report.
    return isAi ? !Contains(rules->no_push_ai_codes(), stop_code) : Contains(rules->push_nav_codes(), stop_code);
}

const CfgOccuPuGong* SettingMgr::GetPogongBg(std::int32_t godWeaponId) const {
    const CfgClientSettingConfig* setting = cfg_setting();
    // The weapon is looked up only when there is a setting, so a weapon that is not null also
    // proves that setting may be used in the next line.
    const auto* weapon = setting ? FindSheet<CfgShenbing>(godWeaponId) : nullptr;
    return weapon ? FindFirst(setting->occu_pugong(), &CfgOccuPuGong::occu, weapon->occu()) : nullptr;
}

std::vector<std::string> SettingMgr::ResPreLoad(bool hasBackgroundPicture) const {
    const CfgLoginPanelPreLoad* preload = OMBRIN_PRESENT(cfg_setting(), pre_load);
    if (!preload || hasBackgroundPicture)
        return {};
    // Copies the names out of the protobuf list, so the result does not depend on the
    // configuration.
    return {preload->particle_res_list().begin(), preload->particle_res_list().end()};
}

}

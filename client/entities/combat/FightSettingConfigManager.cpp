/*
 * Answers questions about fight settings from fight_setting_config, with fallbacks where it or a
 * section of it is absent. OnInit keeps the pointer to the configuration and copies the static
 * section into settings of StateCommand, PassiveMove and SkillSlotMgr. The getters for these
 * settings read through that pointer at each call, so before OnInit they give their fallbacks.
 * Monster areas come from a configuration of their own, monsterarea_config.
 */
#include "client/entities/combat/FightSettingConfigManager.h"

#include "client/characters/states/StateCommand.h"
#include "client/config/CurrentScene.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/utilities/CommonUtilities.h"
#include "client/entities/combat/SkillSlotMgr.h"
#include "client/entities/modules/MoveKinds.h"
#include "schema/codec/Records.h"
#include "schema/config/scene.pb.h"

namespace Ombrin {

using namespace Common::Config;

void FightSettingConfigManager::OnInit() {
    m_defaultFightSettingConfig =
        Common::XmlCfgManager::GetInstance().GetXmlConfigByName<CfgFightSetting>("fight_setting_config");
    // Static() reads the pointer set just above, so the order matters. Without the section the
    // settings keep the values they have.
    const CfgFightStatic* const values = Static();
    if (!values)
        return;
    const struct {
        engine::Setting<float>& setting;
        float value;
    } settings[] = {
        {StateCommand::mJifeiTime, values->jifei_time()},
        {StateCommand::mTargetHeight, values->jifei_height()},
        {StateCommand::mTargetHeight2, values->jifei_height2()},
        {StateCommand::mJiLuoHeight, values->jiluo_height()},
        {StateCommand::s_jifei_height_r_min, values->jifei_height_min()},
        {StateCommand::s_jifei_height_r_max, values->jifei_height_max()},
        {StateCommand::s_jifei_time_r, values->jifei_time_min()},
        {PassiveMove::s_Height, values->passive_height()},
    };
    for (const auto& [setting, value] : settings) {
        // Zero or less counts as not configured and leaves the setting's own value standing.
        if (value > 0)
            setting = value;
    }
    SkillSlotMgr::SKILL_COUNT = values->skill_count();
}

const CfgWarning* FightSettingConfigManager::GetWarningConf() const {
    return OMBRIN_PRESENT(m_defaultFightSettingConfig, warninginfo);
}

const CfgFightStatic* FightSettingConfigManager::Static() const {
    return OMBRIN_PRESENT(m_defaultFightSettingConfig, static_setting);
}

float FightSettingConfigManager::GetWarningRange() const {
    const CfgWarning* const warning = GetWarningConf();
    // 20 stands in for a missing section and for a radius that isn't positive; a configured 15 is
    // taken as it is.
    return warning && warning->radius() > 0 ? warning->radius() : 20;
}

float FightSettingConfigManager::GetChangeTargetRadius() const {
    const CfgWarning* const warning = GetWarningConf();
    return warning && warning->change_target_radius() > 0 ? warning->change_target_radius() : 6;
}

float FightSettingConfigManager::GetHangupFindRange() const {
    const CfgWarning* const warning = GetWarningConf();
    const bool isAllScene = CurrentScene().hangup_type() == EHangup_AllScene;
    // When the whole scene is roamed the configured range is passed over and s_AttackMaxRange
    // serves, as it does without the section.
    return warning && !isAllScene ? warning->find_range() : s_AttackMaxRange.Get();
}

float FightSettingConfigManager::GetReturnHangupMinDis() const {
    const CfgWarning* const warning = GetWarningConf();
    return warning ? warning->return_hangup_pos_dis_min() : 2;
}

float FightSettingConfigManager::GetAtkHeightRange() const {
    const CfgFightStatic* const values = Static();
    return values ? values->atk_height_range() : 2;
}

std::string FightSettingConfigManager::cdEndEffect() const {
    const CfgFightStatic* const values = Static();
    return values ? values->cd_end_effect() : std::string();
}

std::int32_t FightSettingConfigManager::GetRollAfxID() const {
    const CfgFightStatic* const values = Static();
    return values ? values->roll_afx_id() : 0;
}

const CfgTargetSortSetting* FightSettingConfigManager::GetTargetSortSetting(std::int32_t id) const {
    return m_defaultFightSettingConfig
               ? FindFirst(m_defaultFightSettingConfig->target_setting(), &CfgTargetSortSetting::id, id)
               : nullptr;
}

const ConfMonsterInfo* FightSettingConfigManager::GetMonsterInfo(std::int32_t user_lv, std::int32_t scene_id) const {
    const auto& areas = Common::Configuration<ConfMonsterAreaConfig>("monsterarea_config").monster_area();
    // The upper level is excluded: with areas from 10 to 20 and from 20 to 30, level 20 belongs to
    // the second. Where areas overlap the first one wins.
    const ConfMonsterArea* const area =
        FindFirst(areas, [&](const ConfMonsterArea& a) { return a.min_lv() <= user_lv && user_lv < a.max_lv(); });
    // The random pick below needs at least one entry.
    if (!area || area->monster_info().empty())
        return nullptr;
    if (scene_id == 0)
        return &area->monster_info(ExtensionMethods::RandomIndex(area->monster_info()));
    return FindFirst(area->monster_info(), &ConfMonsterInfo::scene_id, scene_id);
}

}

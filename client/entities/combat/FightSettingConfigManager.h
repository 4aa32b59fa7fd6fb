#pragma once

#include "client/core/base/BaseManager.h"
#include "engine/base/Setting.h"
#include "schema/config/fight_setting.pb.h"
#include "schema/config/monster_area.pb.h"

namespace Ombrin {

// What the configuration says of fights: how far things reach, what comes first, and where to find monsters.
class FightSettingConfigManager : public Singleton<FightSettingConfigManager> {
public:
    // Where the whole scene is searched.
    static inline engine::Setting<float> s_AttackMaxRange{999999};

    // None without a configuration.
    const Common::Config::CfgWarning* GetWarningConf() const;
    // For targets that a skill seeks, and for what lies around.
    float GetWarningRange() const;
    float GetChangeTargetRadius() const;
    // Around the place where automatic fighting began, and how far from there it goes back.
    float GetHangupFindRange() const;
    float GetReturnHangupMinDis() const;
    // How much higher or lower a target may be.
    float GetAtkHeightRange() const;

    std::string cdEndEffect() const;
    std::int32_t GetRollAfxID() const;
    const Common::Config::CfgTargetSortSetting* GetTargetSortSetting(std::int32_t id) const;

    // Monsters for a player of this level; scene 0 stands for any.
    const Common::Config::ConfMonsterInfo* GetMonsterInfo(std::int32_t user_lv, std::int32_t scene_id) const;

protected:
    void OnInit() override;

private:
    const Common::Config::CfgFightStatic* Static() const;

    const Common::Config::CfgFightSetting* m_defaultFightSettingConfig = nullptr;
};

}

#pragma once

#include "schema/config/client_setting.pb.h"

namespace Ombrin::Common {

// The client setting values: the named configuration "client_setting", or what stands in for the parts that it lacks.
class SettingMgr {
public:
    static SettingMgr& GetInstance();

    // The whole record and its blocks; none when missing. Without a configuration, though, `common` has its defaults.
    const Config::CfgClientSettingConfig* cfg_setting() const;
    const Config::CfgCommonSetting* common() const;
    const Config::CfgAvatarSetting* avatarSetting() const;
    const Config::CfgHeadInfoSetting* headInfoSetting() const;
    const Config::CfgClientFixedSetting* fixed_setting() const;

#define VALUE(type, name, block, field, withoutConfiguration, withoutBlock) type name() const;
#include "client/config/SettingValues.inc"
#undef VALUE
    // 0 and less stand for "not set" in these.
    std::int32_t limit_player() const;
    std::int32_t limit_msg() const;
    std::int32_t role_name_length() const;

    bool IsShowBuffEffect(std::int32_t id) const;
    bool UseSpecailNpcHeight(std::int32_t entity_type) const;

    // While the player finds a path, stops arrive with a reason code, from the path finder (`isAi`) or the navigation.
    // True when the path finding goes on regardless.
    bool Shield_Stop(std::int32_t stop_code, bool isAi) const;
    // True when the stop is to be reported.
    bool CanPushStopResult(std::int32_t stop_code, bool isAi) const;

    // The attack buttons' images for the occupation of a god weapon; none when there are no special ones.
    const Config::CfgOccuPuGong* GetPogongBg(std::int32_t godWeaponId) const;
    // The effects to preload for the login panel. Its background picture, where one is packaged, takes their place.
    std::vector<std::string> ResPreLoad(bool hasBackgroundPicture) const;
};

}

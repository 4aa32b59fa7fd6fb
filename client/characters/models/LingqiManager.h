#pragma once

namespace Ombrin {

// What the configurations of wings, magic weapons and mounts say for all of their kind. Without them texts are empty
// and numbers 0.
class LingqiManager {
public:
    static const std::string& WingStandAnim();
    static const std::string& WingBornAnim();
    static std::int32_t WingSkillSlotID();
    static std::int32_t WingSkillOpenLevel();
    // Shown in the slot until there is a wing skill.
    static std::int32_t WingSkillLockSkillID();
    static std::int32_t WingSkillLockMsgID();

    static const std::string& MagicWeaponStandAnim();
    static float MagicWeaponStandCrossFadeTime();
    static const std::string& MagicWeaponIdleAnim();
    static float MagicWeaponIdleCrossFadeTime();
    static const std::string& MagicWeaponBornAnim();

    static const std::string& MountBornAnim();
    static std::int32_t MountBornId();
};

}

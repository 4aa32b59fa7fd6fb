/*
 * Answers questions about wings, magic weapons and mounts out of three configurations. Each getter
 * goes through the helper for its kind, which finds the configuration by name, and returns one
 * field of it. Nothing is stored here, so the getters can be called in any order.
 */
#include "client/characters/models/LingqiManager.h"

#include "client/config/XmlCfgManager.h"
#include "schema/config/fabao.pb.h"
#include "schema/config/mount.pb.h"
#include "schema/config/wing.pb.h"

namespace Ombrin {

using namespace Common::Config;
using Common::Configuration;

namespace {

const CfgWingConfig& Wings() {
    return Configuration<CfgWingConfig>("wing_config");
}
const CfgFabaoConfig& MagicWeapons() {
    return Configuration<CfgFabaoConfig>("fabao_config");
}
const CfgMountConfig& Mounts() {
    return Configuration<CfgMountConfig>("mount_cfg");
}

}

// Like the other texts, this is a reference into the configuration and not a copy, so it must not
// outlive that.
const std::string& LingqiManager::WingStandAnim() {
    return Wings().stand_anim();
}
const std::string& LingqiManager::WingBornAnim() {
    return Wings().born_anim();
}
std::int32_t LingqiManager::WingSkillSlotID() {
    return Wings().skill_slot_id();
}
std::int32_t LingqiManager::WingSkillOpenLevel() {
    return Wings().skill_open_lv();
}
std::int32_t LingqiManager::WingSkillLockSkillID() {
    return Wings().lock_skill_id();
}
std::int32_t LingqiManager::WingSkillLockMsgID() {
    return Wings().lock_msg_code();
}

const std::string& LingqiManager::MagicWeaponStandAnim() {
    return MagicWeapons().stand_anim();
}
float LingqiManager::MagicWeaponStandCrossFadeTime() {
    return MagicWeapons().stand_cross_fade_time();
}
const std::string& LingqiManager::MagicWeaponIdleAnim() {
    return MagicWeapons().idle_anim();
}
float LingqiManager::MagicWeaponIdleCrossFadeTime() {
    return MagicWeapons().idle_cross_fade_time();
}
const std::string& LingqiManager::MagicWeaponBornAnim() {
    return MagicWeapons().born_anim();
}

const std::string& LingqiManager::MountBornAnim() {
    return Mounts().born_anim();
}
// Reads `default_mount_id`, so the id is that of the default mount.
std::int32_t LingqiManager::MountBornId() {
    return Mounts().default_mount_id();
}

}

/*
 * Turns hits into events for the interface and looks up how their texts fly. ShowHeadInfo works
 * out the kinds of source and target and the text, then raises an event; GetHeadInfo finds the
 * matching style by the same three numbers and keeps it. Clips and the common settings for head
 * bars are also loaded on first use and kept.
 */
#include "client/ui/game/heads/HeadInfoManager.h"

#include "client/config/XmlCfgManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/entities/manager/EntityManager.h"
#include "engine/assets/Resources.h"
#include "engine/base/Text.h"
#include "schema/codec/Records.h"
#include "schema/config/head_info.pb.h"
#include "schema/protocol/fight.pb.h"

namespace Ombrin {

using Common::XmlCfgManager;
using namespace Common::Config;
using namespace PBProto;

namespace {

// Who hits, and who is hit. Creatures may have kinds of their own.
enum Kind { Player = 1, PlayersPet = 2, Other = 3 };

// The player is tested before the check that covers player and pets together, so that he is not
// taken for a pet. The result is an int because a creature's own kind may lie outside the enum.
int KindOfSource(std::int32_t id) {
    const EntityManager& entities = EntityManager::GetInstance();
    if (entities.IsUserEntity(id) || entities.IsUserTotem(id))
        return Player;
    if (entities.IsUserOrUserPet(id))
        return PlayersPet;
    return entities.IsShowDamageText(id) ? entities.GetShowDamageTextType(id) : Other;
}

int KindOfTarget(std::int32_t id) {
    const EntityManager& entities = EntityManager::GetInstance();
    if (entities.IsUserEntity(id))
        return Player;
    return entities.IsUserOrUserPet(id) ? PlayersPet : Other;
}

HeadBarInfo Resolve(const ConfHeadInfo& entry) {
    HeadBarInfo info;
    info.m_Style = entry.style();
    info.m_IsFollowUser = entry.followuser();
    info.m_AnimClipName = entry.anim();
    info.m_StyleInfo = StyleConfigManager::GetInstance().GetStyleInfo(info.m_Style);
    // The icon has six parts, atlas:sprite:width:height:x:y, such as "hud:crit:40:32:-10:5". With
    // another number of parts the icon fields keep their defaults; a part that should be a number
    // and is not becomes 0.
    const std::vector<std::string_view> icon = engine::Split(entry.icon(), ':');
    if (icon.size() != 6)
        return info;
    const auto number = [&icon](std::size_t part) { return engine::ParseInteger32(icon[part]).value_or(0); };
    info.m_AtlasName = icon[0];
    info.m_SpriteName = icon[1];
    info.m_IconWidth = number(2);
    info.m_IconHeight = number(3);
    info.m_IconOffsetX = number(4);
    info.m_IconOffsetY = number(5);
    return info;
}

}

void HeadInfoManager::ShowHeadInfo(const HitNumber& hit) const {
    using namespace Common::ClientEvent;
    if (OmbrinGame::is_background || !FindUser())
        return;
    // Kinds and text are settled now, so whoever handles the event later needs no second look at
    // the entities for them.
    ClientEventManager::RaiseLater(CE_AddHeadDynamicInfo,
                                   {hit.target, hit.type, KindOfSource(hit.source), KindOfTarget(hit.target),
                                    GetShowText(hit.type, hit.hurt), hit.screenEffect});
}

const HeadBarInfo* HeadInfoManager::GetHeadInfo(int damage_type, int src_type, int target_type) {
    const std::tuple key(damage_type, src_type, target_type);
    // Entries of a std::map don't move when others are added, so the pointers handed out stay
    // valid.
    if (const auto known = m_headBarInfoList.find(key); known != m_headBarInfoList.end())
        return &known->second;
    const auto* const config = XmlCfgManager::GetInstance().GetXmlConfigByName<ConfHeadInfoConfig>("head_info");
    // The default is not stored under the key, so the configuration is asked for again next time
    // and takes effect once it is there.
    if (!config || config->headinfo().empty())
        return &m_defaultHeadBarInfo;
    // Zero in an entry stands for any source or target, while the damage type must match exactly.
    // An entry with damage 2, source 0 and target 1 fits (2, 3, 1) but not (2, 3, 2).
    const auto fits = [](int wanted, int type) { return wanted == 0 || wanted == type; };
    const ConfHeadInfo* const entry = FindFirst(config->headinfo(), [&](const ConfHeadInfo& each) {
        return each.damage_type() == damage_type && fits(each.src_type(), src_type) &&
               fits(each.target_type(), target_type);
    });
    // A failed search is not remembered, so it runs through the entries again on the next call.
    return entry ? &m_headBarInfoList.emplace(key, Resolve(*entry)).first->second : nullptr;
}

std::string HeadInfoManager::GetShowText(int fightDamageType, std::int64_t showNum) {
    switch (fightDamageType) {
    case EFightDamage_Normal:
    case EFightDamage_Crit:
    case EFightDamage_Thorms:
    case EFightDamage_Focus:
    case EFightDamage_Block:
    case EFightDamage_Zuiji:
        return std::to_string(showNum);
    case EFightDamage_Absorb:
        // An absorbed amount of 0 gives an empty text, where a normal hit of 0 gives "0".
        return showNum >= 1 ? std::to_string(showNum) : std::string();
    case EFightDamage_Heal:
        return "+" + std::to_string(showNum);
    default:
        return {};
    }
}

engine::Ref<engine::AnimationClip> HeadInfoManager::GetFloatTextAnimClip(const std::string& clipName) {
    // The reference writes the loaded clip straight into the map. A clip that failed to load
    // leaves an empty entry and is tried again on the next call.
    engine::Ref<engine::AnimationClip>& clip = m_floatTextAnimations[clipName];
    if (!clip)
        clip = engine::Resources::Load<engine::AnimationClip>("Anim/" + clipName);
    return clip;
}

const ConfCommonInfo* HeadInfoManager::CommonInfo() {
    // Asked for again on each call until the configuration has it; until then the callers below
    // use their own fallback.
    if (!m_commonInfo) {
        const auto* const config =
            XmlCfgManager::GetInstance().GetXmlConfigByName<ConfEntityHeadInfoList>("entity_headinfo");
        m_commonInfo = OMBRIN_PRESENT(config, common_info);
    }
    return m_commonInfo;
}

float HeadInfoManager::hideDistance() {
    const ConfCommonInfo* const common = CommonInfo();
    return common ? common->hide_distance() : 30;
}

float HeadInfoManager::headIconFactor() {
    const ConfCommonInfo* const common = CommonInfo();
    return common ? common->head_icon_factor() : 30;
}

}

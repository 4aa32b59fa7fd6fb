#pragma once

#include "client/core/base/BaseManager.h"
#include "client/core/neighbours/FightDisplay.h"
#include "client/ui/game/heads/StyleConfigManager.h"
#include "engine/animation/AnimationClip.h"

namespace Ombrin {

namespace Common::Config {
class ConfCommonInfo;
class ConfHeadInfo;
}

// How a text flies that tells of a hit.
struct HeadBarInfo {
    std::string m_Style = "StyleNotFound";
    std::string m_AnimClipName;
    std::string m_AtlasName, m_SpriteName;
    bool m_IsFollowUser = true;
    int m_IconWidth = 0, m_IconHeight = 0;
    int m_IconOffsetX = 0, m_IconOffsetY = 0;
    // None when no style is called so.
    const StyleInfo* m_StyleInfo = nullptr;
};

// What is over the heads of entities, as the configurations "head_info" and "entity_headinfo" say.
class HeadInfoManager : public Singleton<HeadInfoManager> {
public:
    // Tells the player of a hit or a heal, in the next round of the client's events.
    void ShowHeadInfo(const HitNumber& hit) const;
    // Without the configuration a style without looks; none when no entry fits.
    const HeadBarInfo* GetHeadInfo(int damage_type, int src_type, int target_type);
    // Empty for what a picture tells.
    static std::string GetShowText(int fightDamageType, std::int64_t showNum);

    // None when no clip is called so.
    engine::Ref<engine::AnimationClip> GetFloatTextAnimClip(const std::string& clipName);

    // Bars are hidden from here on.
    float hideDistance();
    // How large they are, for a unit of distance.
    float headIconFactor();

private:
    const Common::Config::ConfCommonInfo* CommonInfo();

    const HeadBarInfo m_defaultHeadBarInfo;
    // By the kinds of damage, source and target.
    std::map<std::tuple<int, int, int>, HeadBarInfo> m_headBarInfoList;
    std::map<std::string, engine::Ref<engine::AnimationClip>> m_floatTextAnimations;
    const Common::Config::ConfCommonInfo* m_commonInfo = nullptr;
};

}

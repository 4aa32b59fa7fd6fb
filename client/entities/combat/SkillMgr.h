#pragma once

#include "client/core/base/BaseManager.h"
#include "client/core/base/ClientEventManager.h"

namespace Ombrin {

namespace Common::Config {
class CfgSkillExpressSheet;
class CfgSkillLogicSheet;
class ConfFlyAnimationFxSet;
}

// How a skill is cast: at once, after a chant, or over and over.
enum class ESuibianSkillType {
    ESuibianSkill_CastNow,
    ESuibianSkill_SingSkill,
    ESuibianSkill_CircleSkill,
    ESuibianSkill_Unknown,
};

// Starts and stops what is seen of skills, by the ids of those who cast them.
class SkillMgr : public Singleton<SkillMgr> {
    using Ids = std::vector<std::int32_t>;

public:
    void PlayCastSkill(std::int32_t entityId, std::int32_t skillLogicId, std::int32_t main_target_id);
    void StopSkill(std::int32_t entityId, std::int32_t skillLogicId);
    void EndSkill(std::int32_t entityId, std::int32_t skillLogicId);
    // The caster is free; what is still to be seen of it goes on.
    void SetSkillOver(std::int32_t entityId);

    static ESuibianSkillType GetSkillType(const Common::Config::CfgSkillLogicSheet* skill);
    // None for a skill that shows nothing.
    static const Common::Config::CfgSkillExpressSheet* GetSkillExpressConfig(std::int32_t skillLogicId);

    // What flies from the caster to the targets, once the present cast is over.
    void PlayFlyAnimationFx(std::int32_t entityId, const Ids& targets, std::int32_t skillLogicId);
    void PlayFlyAnimationFxByExpressionID(std::int32_t entityId, const Ids& targets, std::int32_t expression_id);

protected:
    void OnInit() override;

private:
    void OnSceneLoadFinished(const Common::ClientEvent::ClientEvent& event);
    static void Fly(std::int32_t entityId, const Ids& targets, const Common::Config::ConfFlyAnimationFxSet& effects,
                    float delay);
};

}

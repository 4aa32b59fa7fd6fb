#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// Shows a skill that a character casts: what its record lists, when its time has come.
class SkillModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    // 0 without a presentation.
    std::int32_t m_SkillLogicID = 0;
    bool isCastingSkill = false;
    double startTime = 0;
    bool mAllowBreakByMove = false;

    void PlaySkillExpress(std::int32_t /*skillLogicId*/, std::int32_t /*skillExpressId*/,
                          std::int32_t /*main_target_id*/) {}
    void OnUpdate(float /*deltaTime*/) {}
    void StopSkill(std::int32_t /*skillLogicId*/) {}
    void EndSkill(std::int32_t /*skillLogicId*/) {}
    void SetSkillEnd() { isCastingSkill = false; }
    bool TryBreakSkillByMove() { return false; }
    void SetZhanLiState() {}
};

}

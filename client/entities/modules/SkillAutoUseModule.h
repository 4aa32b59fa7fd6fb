#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// What the player's character does as soon as it can: a skill that was asked for too early, or its change for an XP
// skill.
class SkillAutoUseModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    void SetTargetUseSkillID(std::int32_t /*id*/, bool /*force*/) {}
    void SetRequestXPChange(bool /*isImmediately*/) {}
    void SetFsmChange() {}
    bool HasTargetSkill() const { return false; }
    void OnUpdate() {}
};

}

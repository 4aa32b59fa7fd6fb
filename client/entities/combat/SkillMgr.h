#pragma once

#include "client/core/base/BaseManager.h"

namespace Ombrin {

// Starts and stops what is seen of skills, by the ids of those who cast them.
class SkillMgr : public Singleton<SkillMgr> {
public:
    void PlayCastSkill(std::int32_t /*entityId*/, std::int32_t /*skillLogicId*/, std::int32_t /*main_target_id*/) {}
    void StopSkill(std::int32_t /*entityId*/, std::int32_t /*skillLogicId*/) {}
    void EndSkill(std::int32_t /*entityId*/, std::int32_t /*skillLogicId*/) {}
};

}

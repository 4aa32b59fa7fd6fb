#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// How the player's character and its pet come to cast a skill.
class UseSkillModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    // The last cast that was shown before the server answered; 0 for none.
    std::int32_t m_PreShowSkillLogicID = 0;

    bool UseSkillBySlot(int /*slot*/, bool /*buff_reminder*/) { return false; }
    bool UseSkillByID(std::int32_t /*skillID*/, bool /*forceRecord*/, bool /*buff_reminder*/) { return false; }
    void StopSkill() {}
};

}

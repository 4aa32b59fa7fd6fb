#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// Which skills of a character have to wait.
class SkillCDModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    // Milliseconds from now.
    void SetSkillCD(std::int32_t /*cdId*/, float /*time*/) {}
    bool IsInCDStatus(std::int32_t /*cdId*/) const { return false; }
    // Stiff from the last blow.
    bool IsInYingZhiCD() const { return false; }
};

}

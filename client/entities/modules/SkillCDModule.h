#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// Which skills of a character have to wait. The table belongs to the object, and so outlasts its lives.
class SkillCDModule : public BaseEntityModule {
public:
    // The server's ids: between any two casts, and the stiffness after one.
    static constexpr std::int32_t C_COMMON_CD_ID = 100001, C_YINGZHI_CD_ID = 100002;

    using BaseEntityModule::BaseEntityModule;

    // Milliseconds from now. A shorter time holds as well as a longer one, but stiffness never ends earlier.
    void SetSkillCD(std::int32_t cdId, float time);
    // When it ends, by the clock of the game; 0 for one that never was.
    double GetSkillCD(std::int32_t cdId) const;
    bool IsInCDStatus(std::int32_t cdId) const;
    bool CheckSkillCDList(const std::vector<std::int32_t>& cdIds) const;
    // What is left of so many milliseconds, 0 to 1.
    float GetCDPercent(std::int32_t cdId, float maxTime) const;

    // Stiff from the last blow.
    bool IsInYingZhiCD() const;

private:
    std::unordered_map<std::int32_t, double> m_skillCDList;
    double m_yingZhiCDTime = 0;
};

}

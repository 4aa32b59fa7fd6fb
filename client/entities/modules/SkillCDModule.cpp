/*
 * Remembers for each cooldown id the moment it ends, in seconds of the game clock, and answers
 * queries by comparing that with now. Stiffness is also kept apart as one latest end.
 */
#include "client/entities/modules/SkillCDModule.h"

#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Clock;

void SkillCDModule::SetSkillCD(std::int32_t cdId, float time) {
    // 1500 milliseconds end 1.5 seconds from now.
    const double end = Clock::Time() + time / 1000;
    m_skillCDList[cdId] = end;
    if (cdId == C_COMMON_CD_ID || cdId == C_YINGZHI_CD_ID)
        m_yingZhiCDTime = std::max(m_yingZhiCDTime, end);
}

double SkillCDModule::GetSkillCD(std::int32_t cdId) const {
    const auto cooldown = m_skillCDList.find(cdId);
    // An unknown id reads as a cooldown that ended at 0.
    return cooldown == m_skillCDList.end() ? 0 : cooldown->second;
}

bool SkillCDModule::IsInCDStatus(std::int32_t cdId) const {
    return Clock::Time() < GetSkillCD(cdId);
}

bool SkillCDModule::CheckSkillCDList(const std::vector<std::int32_t>& cdIds) const {
    return std::ranges::any_of(cdIds, [this](std::int32_t id) { return IsInCDStatus(id); });
}

float SkillCDModule::GetCDPercent(std::int32_t cdId, float maxTime) const {
    constexpr float Shortest = 0.001f;
    // Keeps the division below away from zero.
    if (maxTime < Shortest || !IsInCDStatus(cdId))
        return 0;
    // With 500 milliseconds left of 2000 this gives 0.25.
    return static_cast<float>(GetSkillCD(cdId) - Clock::Time()) / (maxTime / 1000);
}

bool SkillCDModule::IsInYingZhiCD() const {
    return Clock::Time() < m_yingZhiCDTime;
}

}

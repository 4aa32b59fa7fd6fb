#include "client/characters/states/StateCommand.h"

#include "engine/base/Random.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Clock;
using engine::Random;

namespace {

constexpr float Milliseconds = 0.001f;
// Lower than this it stands on the ground.
constexpr float LowestHeight = 0.01f;
// An animation that goes on in the air leaves out how it got there.
constexpr float BeginInAir = 0.1f;

}

float StateCommand::GetJiFeiHeight() const {
    if (!m_jifeiState)
        return 0;
    const auto time = static_cast<float>(Clock::Time() - m_beginTime);
    const float height = m_initialHeight + m_initialVelocity * time + m_acceleration * time * time / 2;
    return height > LowestHeight ? height : 0;
}

float StateCommand::SetJiFeiParam(int allTime, int buffRemainTime, int jifeiTime, int upTime, float height,
                                  float height2) {
    if (allTime <= 0 || buffRemainTime <= 0)
        return 0;
    const float from = GetJiFeiHeight();
    const bool isInAir = from > 0;
    const double now = Clock::Time();
    m_jifeiState = true;
    const float time = Random::Range(s_jifei_time_r, 1.0f) *
                       (jifeiTime > 0 ? static_cast<float>(jifeiTime) * Milliseconds : mJifeiTime);
    const bool isGiven = height > 0 || height2 > 0;
    const float wanted = isInAir ? (isGiven ? height2 : mTargetHeight2) : (isGiven ? height : mTargetHeight);
    const float top = wanted * Random::Range(s_jifei_height_r_min, s_jifei_height_r_max);

    // It rises to the top and falls to the ground in `time`, at one acceleration, and is at `from` to begin with.
    const float rise = top - from;
    float riseTime = 0;
    m_initialVelocity = 0;
    if (rise > 0) {
        const float part = std::sqrt(rise / top);
        riseTime = time * part / (part + 1);
        m_initialVelocity = 2 * rise / riseTime;
    }
    const float fallTime = time - riseTime;
    m_acceleration = -2 * top / (fallTime * fallTime);
    m_initialHeight = from;
    // A buff that began on the server some time ago is shown from there.
    m_beginTime = now - static_cast<float>(allTime - buffRemainTime) * Milliseconds;
    m_jiFeiShowTime = time;
    m_jiFeiUpTime = now + std::max(time, static_cast<float>(buffRemainTime - upTime) * Milliseconds);
    return isInAir ? BeginInAir : 0;
}

void StateCommand::SetJiDaoParam(int allTime, int buffRemainTime, int jifeiTime, int upTime) {
    if (allTime <= 0 || buffRemainTime <= 0)
        return;
    m_jidaoState = true;
    m_jiDaoUpTime = Clock::Time() + std::max(0.0f, static_cast<float>(buffRemainTime - upTime) * Milliseconds);
    if (m_jifeiState)
        SetJiLuoParam(allTime, buffRemainTime, jifeiTime, upTime);
}

void StateCommand::SetJiLuoParam(int allTime, int buffRemainTime, int jifeiTime, int upTime) {
    if (GetJiFeiHeight() >= mJiLuoHeight)
        SetJiFeiParam(allTime, buffRemainTime, jifeiTime, upTime);
}

void StateCommand::OnUpdate() {
    const auto end = [](bool& state, double& endTime) {
        if (!state || endTime <= 0 || Clock::Time() <= endTime)
            return;
        state = false;
        endTime = 0;
    };
    end(m_jifeiState, m_jiFeiUpTime);
    end(m_jidaoState, m_jiDaoUpTime);
}

}

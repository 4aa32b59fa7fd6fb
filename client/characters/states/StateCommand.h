#pragma once

#include "engine/base/Setting.h"

namespace Ombrin {

// Knocks a character up and down, as its buffs say. Times that are given are milliseconds, heights are over the ground.
class StateCommand {
public:
    // From the fight settings.
    static inline engine::Setting<float> mTargetHeight{1.5f};
    // For one that is in the air already, and from how high on a knock-down sends it up again.
    static inline engine::Setting<float> mTargetHeight2{2.8f};
    static inline engine::Setting<float> mJiLuoHeight{1};
    static inline engine::Setting<float> mJifeiTime{0.8f};
    // Each flight is a little different.
    static inline engine::Setting<float> s_jifei_height_r_min{0.8f};
    static inline engine::Setting<float> s_jifei_height_r_max{1.2f};
    static inline engine::Setting<float> s_jifei_time_r{0.8f};

    bool isJiFei() const { return m_jifeiState; }
    void SetJiFei(bool isUp) { m_jifeiState = isUp; }
    bool isJiDao() const { return m_jidaoState; }

    // `allTime` is that of the buff, of which `buffRemainTime` is left; of this the last `upTime` is for getting up.
    // With no flight time and heights the settings hold. Gives the second at which the animation should begin.
    float SetJiFeiParam(int allTime, int buffRemainTime, int jifeiTime, int upTime, float height = 0,
                        float height2 = 0);
    void SetJiDaoParam(int allTime, int buffRemainTime, int jifeiTime, int upTime);
    // Sends one that is high enough up again.
    void SetJiLuoParam(int allTime, int buffRemainTime, int jifeiTime, int upTime);

    float GetJiFeiHeight() const;
    // When they end, by the clock of the game; and how long the flight takes.
    double jifei_up_time() const { return m_jiFeiUpTime; }
    double jidao_up_time() const { return m_jiDaoUpTime; }
    float jifei_show_time() const { return m_jiFeiShowTime; }

    void OnUpdate();

private:
    bool m_jifeiState = false;
    bool m_jidaoState = false;
    float m_acceleration = -20;
    float m_initialVelocity = 0;
    float m_initialHeight = 0;
    double m_beginTime = 0;
    double m_jiFeiUpTime = 0;
    double m_jiDaoUpTime = 0;
    float m_jiFeiShowTime = 0;
};

}

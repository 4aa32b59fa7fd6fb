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

    bool isJiFei() const { return m_JifeiState; }
    void SetJiFei(bool isUp) { m_JifeiState = isUp; }
    bool isJiDao() const { return m_JidaoState; }
    void SetJiDao(bool isDown) { m_JidaoState = isDown; }

    // `allTime` is that of the buff, of which `buffRemainTime` is left; of this the last `upTime` is for getting up.
    // With no flight time and heights the settings hold. Gives the second at which the animation should begin.
    float SetJiFeiParam(int allTime, int buffRemainTime, int jifeiTime, int upTime, float height = 0,
                        float height2 = 0);
    void SetJiDaoParam(int allTime, int buffRemainTime, int jifeiTime, int upTime);
    // Sends one that is high enough up again.
    void SetJiLuoParam(int allTime, int buffRemainTime, int jifeiTime, int upTime);

    float GetJiFeiHeight() const;
    // When they end, by the clock of the game; and how long the flight takes.
    double jifei_up_time() const { return mJiFeiUpTime; }
    double jidao_up_time() const { return mJiDaoUpTime; }
    float jifei_show_time() const { return mJiFeiShowTime; }

    void OnUpdate();

private:
    bool m_JifeiState = false;
    bool m_JidaoState = false;
    float m_acceleration = -20;
    float mInitialVelocity = 0;
    float mInitialHeight = 0;
    double mBeginTime = 0;
    double mJiFeiUpTime = 0;
    double mJiDaoUpTime = 0;
    float mJiFeiShowTime = 0;
};

}

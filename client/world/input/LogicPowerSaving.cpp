/*
 * Adds up idle time while both flags are set, and enters the saving state once it exceeds the
 * limit. A touch ends that state through an event of JoystickInput.
 */
#include "client/world/input/LogicPowerSaving.h"

#include "client/world/input/CustomManager.h"

namespace Ombrin {

using namespace Common::ClientEvent;

void LogicPowerSaving::OnInit() {
    CustomManager::GetInstance().touches().OnTouchDownEvent.Add(engine::Bind<&LogicPowerSaving::OnTouchDown>(this));
    ClientEventManager::GetInstance().RegisterEvent(CE_User_Build_End,
                                                    engine::Bind<&LogicPowerSaving::OnUserCreatedEnd>(this));
}

void LogicPowerSaving::OnUpdate(float frameTime) {
    if (!m_valid || !m_openFlag)
        return;
    m_leftTime += frameTime;
    // The value counts upwards despite its name; exactly 30 seconds isn't enough yet.
    if (m_leftTime > m_totalTime)
        EnterPowerSetting();
}

void LogicPowerSaving::EnterPowerSetting() {
    m_isPowerSaving = true;
    m_leftTime = 0;
}

void LogicPowerSaving::CloseLogicPwSetting() {
    if (std::exchange(m_openFlag, false))
        m_isPowerSaving = false;
}

void LogicPowerSaving::OnTouchDown(engine::Vector3 /*place*/) {
    CloseLogicPwSetting();
}

void LogicPowerSaving::OnUserCreatedEnd(const ClientEvent&) {
    m_isPowerSaving = false;
    m_openFlag = false;
    // Counting is possible again from here, after a reconnect or Clear had ruled it out.
    m_valid = true;
    m_leftTime = 0;
}

}

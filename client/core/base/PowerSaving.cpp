/*
 * Watches input in every update. In the Game state, after more than the threshold without any, it
 * lowers the frame rate and shows a panel; the next input brings back the earlier rate and hides
 * it.
 */
#include "client/core/base/PowerSaving.h"

#include "client/core/base/ClientStateMgr.h"
#include "client/core/neighbours/ConfigServices.h"
#include "client/core/neighbours/PanelServices.h"
#include "engine/frame/Clock.h"
#include "engine/input/Input.h"

namespace Ombrin {

void PowerSaving::Init() {
    // Without a setting the defaults of the fields stay.
    if (const auto setting = ConfigServices::Get().PowerSaving()) {
        mPowerSavingThreshold = setting->threshold;
        mPowerSavingCheck = setting->checkInterval;
        mEnterFPS = setting->frameRate;
    }
}

void PowerSaving::OnUpdate() {
    if (engine::Input::IsAnyHeld() || !engine::Input::Events().empty()) {
        mLastTouch = engine::Clock::Time();
        if (m_IsPowerSaving)
            LeavePowerSaving();
    }
    // With a check of 100, only frames 100, 200 and so on look at the idle time. The test for 0
    // has to come before the remainder, which would otherwise divide by zero.
    if (!m_IsPowerSaving && ClientStateMgr::GetInstance().cur_stateType() == EGameStateType::Game &&
        mPowerSavingCheck != 0 && engine::Clock::Frame() % mPowerSavingCheck == 0 &&
        engine::Clock::Time() - mLastTouch > mPowerSavingThreshold)
        EnterPowerSaving();
}

void PowerSaving::EnterPowerSaving() {
    m_IsPowerSaving = true;
    // Remembered before it is replaced. A call while saving is already on would remember the
    // lowered rate, so OnUpdate asks the flag first.
    mTargetFPS = engine::Clock::TargetFrameRate();
    engine::Clock::SetTargetFrameRate(mEnterFPS);
    PanelServices::Get().ShowUIPanel("PowerSavingPanel", true);
}

void PowerSaving::LeavePowerSaving() {
    m_IsPowerSaving = false;
    engine::Clock::SetTargetFrameRate(mTargetFPS);
    PanelServices::Get().ShowUIPanel("PowerSavingPanel", false);
}

}

/*
 * Watches for idle time in the game state and switches the frame rate and the panel together.
 * OnUpdate handles input first, so a key press ends saving in the same frame.
 */
#include "client/world/input/PowerSaving.h"

#include "client/config/SettingMgr.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/neighbours/PanelConst.h"
#include "client/core/neighbours/PanelServices.h"
#include "engine/frame/Clock.h"
#include "engine/input/Input.h"
#include "schema/codec/Records.h"

namespace Ombrin {

void PowerSaving::Init() {
    const auto* const setting = OMBRIN_PRESENT(Common::SettingMgr::GetInstance().cfg_setting(), power_saving);
    // Without a record the defaults of the fields stay in force.
    if (!setting)
        return;
    m_powerSavingThreshold = setting->threshold();
    m_powerSavingCheck = setting->check_internal();
    m_enterFPS = setting->enter_fps();
}

void PowerSaving::OnUpdate() {
    if (engine::Input::IsAnyHeld() || !engine::Input::Events().empty()) {
        m_lastTouch = engine::Clock::Time();
        if (m_isPowerSaving)
            LeavePowerSaving();
    }
    // The test for 0 must precede the remainder, which would divide by it. At 60 frames per
    // second, a check value of 100 looks about every 1.7 seconds.
    if (!m_isPowerSaving && ClientStateMgr::GetInstance().cur_stateType() == EGameStateType::Game &&
        m_powerSavingCheck != 0 && engine::Clock::Frame() % m_powerSavingCheck == 0 &&
        engine::Clock::Time() - m_lastTouch > m_powerSavingThreshold)
        EnterPowerSaving();
}

void PowerSaving::EnterPowerSaving() {
    m_isPowerSaving = true;
    // Call this only while not saving, or the lowered rate would be remembered as the one to
    // restore.
    m_targetFPS = engine::Clock::TargetFrameRate();
    engine::Clock::SetTargetFrameRate(m_enterFPS);
    PanelServices::Get().ShowUIPanel(PanelConst::Panel_PowerSaving, true);
}

void PowerSaving::LeavePowerSaving() {
    m_isPowerSaving = false;
    engine::Clock::SetTargetFrameRate(m_targetFPS);
    PanelServices::Get().ShowUIPanel(PanelConst::Panel_PowerSaving, false);
}

}

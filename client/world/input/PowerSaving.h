#pragma once

#include "client/core/base/SingleManager.h"

namespace Ombrin {

// Lowers the frame rate and shows a panel when the player has done nothing in the game world for a while, until he does
// something again.
class PowerSaving : public SingletonBase<PowerSaving> {
public:
    static bool IsPowerSaving() { return engine::Service<PowerSaving>::Exists() && GetInstance().m_isPowerSaving; }

    // Takes the settings.
    void Init();
    void OnUpdate();
    void EnterPowerSaving();
    void LeavePowerSaving();

private:
    bool m_isPowerSaving = false;
    // Seconds.
    float m_powerSavingThreshold = 30;
    // The idle time is looked at in frames whose number is a multiple of this; 0 switches it off.
    int m_powerSavingCheck = 100;
    int m_enterFPS = 15;
    // To return to.
    int m_targetFPS = 30;
    double m_lastTouch = 0;
};

}

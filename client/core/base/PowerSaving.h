#pragma once

#include "client/core/base/SingleManager.h"
#include "engine/input/Gestures.h"

namespace Ombrin {

// Lowers the frame rate and shows a panel when nobody touches the client in the game world, nor a key, for a while. The
// first touch ends it.
class PowerSaving : public SingletonBase<PowerSaving> {
public:
    static bool IsPowerSaving() { return engine::Service<PowerSaving>::Exists() && GetInstance().m_IsPowerSaving; }

    // Listens for touches and takes the settings.
    void Init();
    void OnUpdate();
    void EnterPowerSaving();
    void LeavePowerSaving();

private:
    void OnTouch(const engine::Gesture&) { OnPlayed(); }
    void OnPlayed();

    bool m_IsPowerSaving = false;
    // Seconds without a touch.
    float mPowerSavingThreshold = 30;
    // The idle time is looked at in frames whose number is a multiple of this; 0 switches it off.
    int mPowerSavingCheck = 100;
    int mEnterFPS = 15;
    // To return to.
    int mTargetFPS = 30;
    double mLastTouch = 0;
};

}

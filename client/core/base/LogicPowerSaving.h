#pragma once

#include "client/core/base/BaseManager.h"
#include "client/core/base/ClientEventManager.h"

namespace Ombrin {

// How long the player's character has stood idle. Nothing arms it yet.
class LogicPowerSaving : public Singleton<LogicPowerSaving> {
public:
    bool IsPowerSaving() const { return mIsPowerSaving; }

    // The character came to a stand, and is about to move.
    void OpenLogicPwSetting() {}
    void CloseLogicPwSetting();
    void EnterPowerSetting();
    void CancelPowerSaving() { mIsPowerSaving = false; }

    void OnUpdate(float frameTime) override;
    void OnReConnect() override { mValid = false; }
    void Clear() override { mValid = false; }

protected:
    void OnInit() override;

private:
    void OnTouchDown(float x, float y);
    void OnUserCreatedEnd(const Common::ClientEvent::ClientEvent& event);

    bool mIsPowerSaving = false;
    // The idle time counts.
    bool mOpenFlag = false;
    // The player's character stands in the world.
    bool mValid = false;
    float mTotalTime = 30;
    float mLeftTime = 0;
};

}

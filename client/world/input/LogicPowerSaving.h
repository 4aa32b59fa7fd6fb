#pragma once

#include "client/core/base/BaseManager.h"
#include "client/core/base/ClientEventManager.h"

namespace Ombrin {

// How long the player's character has stood idle. Nothing arms it yet.
class LogicPowerSaving : public Singleton<LogicPowerSaving> {
public:
    bool IsPowerSaving() const { return m_isPowerSaving; }

    // The character came to a stand, and is about to move.
    void OpenLogicPwSetting() {}
    void CloseLogicPwSetting();
    void EnterPowerSetting();
    void CancelPowerSaving() { m_isPowerSaving = false; }

    void OnUpdate(float frameTime) override;
    void OnReConnect() override { m_valid = false; }
    void Clear() override { m_valid = false; }

protected:
    void OnInit() override;

private:
    void OnTouchDown(engine::Vector3 place);
    void OnUserCreatedEnd(const Common::ClientEvent::ClientEvent& event);

    bool m_isPowerSaving = false;
    // The idle time counts.
    bool m_openFlag = false;
    // The player's character stands in the world.
    bool m_valid = false;
    float m_totalTime = 30;
    float m_leftTime = 0;
};

}

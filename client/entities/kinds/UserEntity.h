#pragma once

#include "client/entities/base/AIController.h"
#include "client/entities/kinds/PlayerEntity.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// The player's own character.
class UserEntity : public PlayerEntity {
public:
    // Tells the server its place in every frame of a flight.
    static inline engine::Setting<bool> s_forceFlySyncPos{false};

    enum class AutoState { None, AutoTaskTrack, AutoFight, ManualFromTrack, ManualFromFight };

    EEntityType entityType() const override { return EEntityType::User; }
    int layerMask() const override;

    AutoState autoState() const { return AutoState::None; }
    void StopTaskAutoTrack() {}
    void StartAutoFight(bool /*fromManual*/) {}
    void SetTaskAutoTrack(bool /*active*/) {}
    // Held, and moving the character.
    bool joyStickMoving() const { return false; }
    // Moved since the last report.
    float GetSumDistance() const override { return 0; }
    void UserWeaponChange() {}
    void SetPivotTran(const engine::Ref<engine::Transform>& /*body*/, float /*offset*/) {}
    void MarkPosBeforeSceneLoad(engine::Vector3 /*position*/) {}

    bool m_EnableManualOperation = true;
};

}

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

    enum class UserGameState { Normal, PlayCutscene };

    AutoState autoState() const { return AutoState::None; }
    UserGameState userGameState() const { return UserGameState::Normal; }
    // He fights by himself; or only goes on with an attack that the player began.
    bool IsAutoFight() const { return false; }
    bool IsAutoAttack() const { return false; }
    void SetAutoAttack(bool /*isOn*/) {}
    // Where he began to fight by himself, and whether it is time to go back there.
    engine::Vector3 HangupPos() const { return engine::Vector3(0); }
    bool CanReturnHangupPos() const { return false; }
    bool isGathering() const { return false; }
    bool enableAutoTaskTrack() const { return true; }
    // For his weapon, in this scene; 0 without one.
    std::int32_t cur_xpskill() const { return 0; }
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

#pragma once

#include "client/core/base/ClientEventManager.h"
#include "client/entities/kinds/PlayerEntity.h"
#include "client/entities/modules/MoveReport.h"
#include "client/world/input/UserController.h"
#include "client/world/ways/AIController.h"
#include "engine/base/Setting.h"

namespace Ombrin {

namespace Common::Config {
class ConfXP;
}

// The player's own character. It moves at once under the player's hand, and the server hears of it; and it can follow
// its task or fight by itself.
class UserEntity : public PlayerEntity {
    using Vector3 = engine::Vector3;
    using ClientEvent = Common::ClientEvent::ClientEvent;

public:
    // Tells the server its place in every frame of a flight.
    static inline engine::Setting<bool> s_forceFlySyncPos{false};

    UserEntity();
    ~UserEntity() override;

    EEntityType entityType() const override { return EEntityType::User; }
    int layerMask() const override;
    AIController* aiController() const override { return m_aiController.get(); }

    void OnUpdate(double time, float deltaTime) override;
    void Clear() override;
    // Real shadows take the place of the round ones.
    bool IsCanShowShadow() const override;
    // The camera follows what is seen of him, and its shadow is thrown.
    void OnLookChanged() override;
    void OnDeath(bool showDeadImmediately) override;
    void UpdateFightMode(int fightMode) override;
    void TargetChangedNotify() override;
    void RefreshXpStatus() override;
    // For his weapon, in this scene; 0 without one.
    std::int32_t cur_xpskill() const;
    // The animations that go with another weapon are needed soon.
    void UserWeaponChange();

    // UserInput.cpp: the player's hand.
    void OnJoystickMoveSta();
    // In the directions of the world.
    void FaceToDirMove(Vector3 direction);
    void OnJoystickMoveEnd();
    // The same for scenes in which the joystick steers something else.
    void ChangeDirMove(Vector3 direction);
    void StopDirMove();
    void OnTouchMove(Vector3 position);
    void OnMountJoystickClick();
    void OnFlyingMoveStart(Vector3 direction);
    void OnFlyingMoveEnd();
    bool joySticking() const { return m_input.isHeld; }
    // Held, and moving the character.
    bool joyStickMoving() const override { return m_input.isMoving; }
    bool CanManualMove() override;
    bool m_EnableManualOperation = true;

    // UserMovement.cpp: what he does about it, and what the server hears.
    bool MoveToPosition(Vector3 target, Vector3 forward) override;
    void ForceMove2Position(Vector3 target, float forceTime, int moveType = 0, int easeType = 1) override;
    void ActionMoveTo() override;
    void OnPosChangBefore(Vector3 pos) override;
    // Moved since the last report.
    float GetSumDistance() const override { return m_report.distance(); }
    void SendMoveReport(ReportWhen when = ReportWhen::Due) override;
    void SendStopMoveReport() override;
    void SetFlyStatus(EFlyStateType status, FlyManner manner = {}) override;
    // Lands when the target of a fight stands on the ground.
    void CheckBattle2Ground();
    // Where the server wants him, once the next scene is there.
    void MarkPosBeforeSceneLoad(Vector3 position) { m_posBeforeSceneLoad = position; }
    void SetMarkPos();

    // UserAutoState.cpp: what he does by himself. A hand on the controls interrupts it for a while.
    enum class AutoState { None, AutoTaskTrack, AutoFight, ManualFromTrack, ManualFromFight };
    AutoState autoState() const { return m_auto.state; }
    void SetAutoState(AutoState state);
    enum class UserGameState { Normal, PlayCutscene };
    UserGameState userGameState() const { return m_auto.gameState; }
    void SetUserGameState(UserGameState state);
    void SetTaskAutoTrack(bool active);
    void StopTaskAutoTrack();
    bool enableAutoTaskTrack() const { return m_auto.mayTrackTask; }
    void SetEnableAutoTaskTrack(bool enable) { m_auto.mayTrackTask = enable; }
    void StartAutoFight(bool fromManual = false);
    void StopAutoFight();
    void SetManualFight();
    // He fights by himself; or would, but for the player's hand.
    bool IsAutoFight() const { return m_auto.isFighting && m_auto.state != AutoState::ManualFromFight; }
    bool IsAutoFightOrManual() const { return m_auto.isFighting; }
    // He only goes on with an attack that the player began.
    bool IsAutoAttack() const { return m_auto.isAttacking; }
    void SetAutoAttack(bool isOn) { m_auto.isAttacking = isOn; }
    bool isGathering() const { return m_auto.isGathering || m_auto.gatherStart.has_value(); }
    void SetGathering(bool isGathering) { m_auto.isGathering = isGathering; }
    // Where he began to fight by himself, and whether it is time to go back there.
    Vector3 HangupPos() const { return m_auto.hangup; }
    void ResetHangupPos() override;
    void ForceHangupPos() override;
    bool CanReturnHangupPos() const;
    void CheckReturnHangupPosByRevive();
    bool isAttackPlayerFirst = false;

protected:
    bool BuildEntity() override;
    bool BuildEntityEnd() override;
    void DoInputProcess(float deltaTime) override;

private:
    struct Input {
        Vector3 direction{0}, flyingDirection{0};
        // The stick is held, or has just been let go.
        bool isHeld = false, isFree = false;
        bool isSteering = false, isFlying = false;
        bool isMoving = false;
        // Seconds of a dive close over the ground.
        float diveTime = 0;
    };
    struct Auto {
        AutoState state = AutoState::None;
        UserGameState gameState = UserGameState::Normal;
        bool mayTrackTask = true, isFighting = false, isAttacking = false, isGathering = false;
        // Seconds since a gathering began, while that is news.
        std::optional<float> gatherStart;
        // Seconds until he goes on by himself; none and less while nothing waits.
        float untilTrack = 0, untilIdleTrack = 0, untilFight = 0;
        Vector3 hangup{0};
    };

    void ListenToEvents();
    void ListenToInput();
    void PreloadWeaponAnimations();
    // What forbids moves and turns alike.
    bool IsHindered() const;
    // A cutscene is on, or on its way: his hands are off the controls.
    bool IsWatching() const { return m_auto.gameState == UserGameState::PlayCutscene; }
    bool CanRotate() const;
    void Steer(Vector3 direction);
    void LetGo();
    Vector3 GetInputDir() const;
    void TurnTo(Vector3 direction);
    void UpdateDownGround(float deltaTime);
    void StandHandler(bool isReset);
    void UpdateAutoState(float deltaTime);
    void CheckReturnHangupPos();

    void OnUserEntityMoveAction(const ClientEvent& event);
    void OnStartGather(const ClientEvent& event);
    void OnSwimChange(const ClientEvent& event);
    void OnEntityRemove(const ClientEvent& event);
    void OnChangeScene(const ClientEvent& event);
    void OnExecuteTask(const ClientEvent& event);
    void OnLerpCameraBreak(const ClientEvent& event);

    std::unique_ptr<AIController> m_aiController;
    // While he is there.
    std::unique_ptr<UserController> m_userController;
    Input m_input;
    Auto m_auto;
    MoveReport m_report;
    Vector3 m_posBeforeSceneLoad{0};
};

}

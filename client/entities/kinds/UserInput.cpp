// The player's hand on the controls: the stick, the button for flying, and touches of the ground.

#include "client/config/CurrentScene.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/SkillCDModule.h"
#include "client/entities/modules/SkillModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/ways/FlyManager.h"
#include "schema/config/fly.pb.h"

namespace Ombrin {

using engine::Vector3;

namespace {

// For AIController::Stop.
constexpr int ByHand = 13;

bool IsZero(Vector3 vector) {
    return engine::AreEqual(vector, Vector3(0));
}

}

// Assigning a new controller lets go of the previous one with its handlers, so a second call
// leaves one set bound.
void UserEntity::ListenToInput() {
    m_userController = std::make_unique<UserController>();
    m_userController->moveStartHandler = engine::Bind<&UserEntity::OnJoystickMoveSta>(this);
    m_userController->moveHandler = engine::Bind<&UserEntity::FaceToDirMove>(this);
    m_userController->moveEndHandler = engine::Bind<&UserEntity::OnJoystickMoveEnd>(this);
    m_userController->clickHandler = engine::Bind<&UserEntity::OnMountJoystickClick>(this);
    m_userController->touchMoveHandler = engine::Bind<&UserEntity::OnTouchMove>(this);
}

void UserEntity::OnJoystickMoveSta() {
    m_input.isHeld = true;
    StopTaskAutoTrack();
    CameraControl::Tell<&CameraControl::BreakCameraFollow>();
    CallLuaMethodManager::OnCallLuaMethod(ECLM_OnJoystickMoveSta);
}

void UserEntity::FaceToDirMove(Vector3 direction) {
    if (!CurrentScene().is_forbid_joystick_move() && m_EnableManualOperation)
        Steer(direction);
}

// Unlike FaceToDirMove this asks neither the scene nor m_EnableManualOperation. DoInputProcess
// still checks the latter, so the direction is kept but moves nobody while manual operation is
// off.
void UserEntity::ChangeDirMove(Vector3 direction) {
    Steer(direction);
}

// Records the wish to move and moves nothing itself; DoInputProcess takes the step on its next
// run. A zero direction is ignored, so the last one holds until LetGo clears it.
void UserEntity::Steer(Vector3 direction) {
    if (IsZero(direction))
        return;
    skillModule().TryBreakSkillByMove();
    m_aiController->Stop(ByHand);
    SetManualFight();
    SetAutoAttack(false);
    m_input.direction = direction;
    m_input.isSteering = true;
}

void UserEntity::OnJoystickMoveEnd() {
    LetGo();
    CallLuaMethodManager::OnCallLuaMethod(ECLM_OnJoystickMoveEnd);
}

void UserEntity::StopDirMove() {
    LetGo();
}

// isFree is a one-time note for DoInputProcess, which clears it and makes the character stand
// once. Button flight has its own fields and goes on.
void UserEntity::LetGo() {
    m_input.isHeld = m_input.isMoving = m_input.isSteering = false;
    m_input.isFree = true;
    m_input.direction = Vector3(0);
}

void UserEntity::OnMountJoystickClick() {
    CallLuaMethodManager::OnMountJoystickClick();
}

void UserEntity::OnTouchMove(Vector3 position) {
    if (CurrentScene().is_forbid_joystick_move() || !m_EnableManualOperation || IsWatching())
        return;
    // Stopped before CanManualMove is asked, so a touch interrupts the present AI action even when
    // the character cannot walk at the moment.
    m_aiController->Stop(ByHand);
    if (!CanManualMove())
        return;
    if (const std::optional<Vector3> place = m_aiController->FindTouchedPlace(position))
        m_aiController->DoTouchMoveAction(*place);
}

void UserEntity::OnFlyingMoveStart(Vector3 direction) {
    if (!isFlyingNormal()) {
        constexpr int OnlyInFlight = 50902;
        CallLuaMethodManager::ParseMsgCode(OnlyInFlight);
        return;
    }
    m_aiController->Stop(ByHand);
    StopAutoFight();
    m_input.flyingDirection = direction;
    m_input.isFlying = true;
}

// Clearing diveTime makes the next dive count its landing time from zero. The stick's direction is
// left alone, since both controls may be in use at once.
void UserEntity::OnFlyingMoveEnd() {
    m_input.isFlying = false;
    m_input.diveTime = 0;
    m_input.flyingDirection = Vector3(0);
}

bool UserEntity::IsHindered() const {
    return IsDead() || LoadingServices::Get().IsLoading() || useSkillModule()->IsInCommonCDStaus() ||
           skillCDModule().IsInYingZhiCD() || isControlled() ||
           !stateManager().animator().CanMove(EMoveStateType::Normal);
}

bool UserEntity::CanManualMove() {
    return !IsHindered() && !IsWatching() && buffModule().IsCanMove();
}

// Unlike CanManualMove this asks for the buffs' leave to rotate, not to move, so somebody held in
// place may still turn.
bool UserEntity::CanRotate() const {
    return !IsHindered() && buffModule().IsCanRotation();
}

// Turns the recorded input into at most one step. A release comes first, then idleness, then
// movement, and the earlier cases end the call.
void UserEntity::DoInputProcess(float deltaTime) {
    if (!m_EnableManualOperation || IsWatching())
        return;
    // While the flying button is held the release stays pending, and the character stands once the
    // button is up as well. The release uses up this call, so new steering takes effect on the
    // next one.
    if (m_input.isFree && !m_input.isFlying) {
        m_input.isFree = false;
        if (!moveModule().IsPassiveMove()) {
            moveModule().OnStand();
            CallLuaMethodManager::OnCallLuaMethod(ECLM_DoJoystickMoveEnd);
        }
        return;
    }
    if (!m_input.isSteering && !m_input.isFlying) {
        m_input.isMoving = false;
        return;
    }
    const Vector3 direction = GetInputDir();
    if (!CanManualMove()) {
        if (CanRotate())
            TurnTo(direction);
        return;
    }
    // What is solid may have stopped the body.
    if (const auto body = curInstance())
        OnlySetPosition(body->GetTransform().Position());
    // TurnTo flattens its own copy, so direction keeps its height for the step below. As it has
    // length one, 0.05 s at speed 6 gives a step of 0.3.
    TurnTo(direction);
    m_input.isMoving = true;
    MoveToPosition(position() + direction * (deltaTime * moveModule().movingSpeed()), forward());
}

// Height is dropped so that climbing does not tilt the body. Straight up, (0, 1, 0), leaves
// nothing to face and the old facing stays.
void UserEntity::TurnTo(Vector3 direction) {
    direction.y = 0;
    if (!IsZero(direction))
        SetForward(direction);
}

Vector3 UserEntity::GetInputDir() const {
    Vector3 direction = m_input.direction;
    const std::optional<Vector3> view = CameraControl::ViewDirection();
    if (!IsZero(direction) && isFlyingNormal() && view && !CameraControl::Instance()->isLockCamera()) {
        // Along the view one climbs and dives with the camera.
        constexpr float Sideways = 0.02f;
        // The sign tells whether the stick points with the view or against it. With the view (0,
        // -0.6, 0.8) and the stick (0, 0, -1), along is -0.8 and y becomes 0.6: backing away while
        // looking down climbs. Nearly sideways the sign would flip at a touch, so y is left as it
        // was.
        const float along = engine::Dot(direction, *view);
        if (std::abs(along) > Sideways)
            direction.y = std::copysign(1.0f, along) * view->y;
    }
    // The flying button has the last word on height, while x and z still come from the stick. With
    // the stick idle the result is straight up or down.
    if (!IsZero(m_input.flyingDirection))
        direction.y = m_input.flyingDirection.y;
    return engine::Normalized(direction);
}

void UserEntity::UpdateDownGround(float deltaTime) {
    const Common::Config::CfgFlyConfig& config = FlyManager::GetInstance().FlyConfig();
    if (!isFlyingNormal())
        return;
    // Any direction but straight down starts the count anew. Being too high, below, merely adds
    // nothing to it.
    if (!engine::AreEqual(m_input.flyingDirection, -engine::Up)) {
        m_input.diveTime = 0;
        return;
    }
    if (position().y > moveModule().groundHeight() + config.down_ground_height())
        return;
    m_input.diveTime += deltaTime;
    if (m_input.diveTime < config.down_ground_time())
        return;
    // Cleared before the attempt, so a refused drop waits the full time again instead of being
    // tried on every update. With a limit of 0.5 s and updates of 0.2 s the third one tries, at
    // 0.6.
    m_input.diveTime = 0;
    if (moveModule().fly().OnFlyingDrop(/*isMsg=*/false))
        OnFlyingMoveEnd();
}

}

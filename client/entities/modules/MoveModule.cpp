/*
 * Keeps one current move for an entity and decides which kind it is: server messages start a
 * follower, a client target starts the manual move, and a force starts the passive one. What the
 * server told is stored even when it is not acted on, so that a held-back entity can go on later
 * through Resume. In a frame, UpdatePosition advances the move, CheckEntityPosChanged notes the
 * change and schedules a look at the ground, UpdateCalcHeight takes that look, and OnUpateHeight
 * brings the entity to the height found, so their order matters.
 */
#include "client/entities/modules/MoveModule.h"

#include "client/config/CurrentScene.h"
#include "client/config/SettingMgr.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/modules/DongzuoModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/world/ways/AIController.h"
#include "client/world/ways/FlyManager.h"
#include "engine/frame/Clock.h"
#include "schema/config/fly.pb.h"

namespace Ombrin {

using Common::SettingMgr;
using engine::Vector3;

namespace {

bool IsFinite(Vector3 vector) {
    return std::isfinite(vector.x) && std::isfinite(vector.y) && std::isfinite(vector.z);
}

bool IsZero(Vector3 vector) {
    return engine::AreEqual(vector, Vector3(0));
}

}

MoveModule::MoveModule(CharacterEntity& owner)
    : BaseEntityModule(owner), m_manual(owner, *this), m_other(owner, *this), m_otherThenStop(owner, *this),
      m_passive(owner, *this), m_fly(owner, *this) {}

void MoveModule::Execute(BaseMove& move) {
    End();
    // The move is made current before it starts, because its end can already be heard within
    // ExecuteMove, and a listener may then replace it.
    m_curBaseMove = &move;
    move.ExecuteMove();
}

void MoveModule::End() {
    // The pointer is cleared before Stop, so a stopped move is no longer current while it cleans
    // up.
    if (m_curBaseMove)
        std::exchange(m_curBaseMove, nullptr)->Stop();
}

void MoveModule::ServerSetEntityMoveData(Vector3 position, Vector3 dir, float speed, Vector3 flyDir) {
    // One infinite or undefined number drops the whole message, and the earlier state stays in
    // force.
    if (!IsFinite(position) || !IsFinite(dir) || !std::isfinite(speed) || !IsFinite(flyDir))
        return;
    // On the ground the client follows small differences of height itself.
    constexpr float SmallHeight = 2;
    const float height = m_ownerEntity.position().y;
    // At a height of 10 a told 11.5 becomes 10, while 13 is taken as told.
    if (!m_ownerEntity.isFlying() && std::abs(height - position.y) < SmallHeight)
        position.y = height;
    m_state.real = {position, m_ownerEntity.isFlying() && !IsZero(flyDir) ? flyDir : dir, speed};
    m_state.isHeldBack = m_ownerEntity.isControlled();
    // The message is stored by now, so Resume or the end of the forced move can follow it later.
    if (m_state.isHeldBack || IsPassiveMove())
        return;
    m_ownerEntity.SetForward(dir);
    if (speed > 0) {
        Execute(m_other);
        return;
    }
    Execute(m_otherThenStop);
    // A very short or very long way ends within Begin. The second test spares a move that a
    // listener has begun meanwhile.
    if (m_otherThenStop.isMoveEnd() && m_curBaseMove == &m_otherThenStop)
        m_curBaseMove = nullptr;
}

void MoveModule::ServerSetEntityMoveData(Vector3 position, float angle, float speed, Vector3 flyDir) {
    ServerSetEntityMoveData(position, Utils::RadianToVector3(angle), speed, flyDir);
}

void MoveModule::HoldBack() {
    if (m_ownerEntity.IsMyEntity() || IsPassiveMove() || !IsClientMoving())
        return;
    End();
    m_state.isHeldBack = true;
}

bool MoveModule::Resume() {
    if (!m_state.isHeldBack || m_ownerEntity.IsMyEntity() || m_ownerEntity.isControlled())
        return false;
    // This clears the hold, too, since the stored message is handled as if it had just come.
    FollowServer();
    return true;
}

void MoveModule::FollowServer() {
    const ServerMove real = m_state.real;
    // With no flight direction given, the stored direction is used again, which is the one chosen
    // when the message came.
    constexpr Vector3 NoFlyDir{0};
    ServerSetEntityMoveData(real.pos, real.dir, real.speed, NoFlyDir);
}

void MoveModule::SetCurRealMove(Vector3 dir, float speed) {
    m_state.real.dir = dir;
    m_state.real.speed = speed;
    // An action takes it along; afterwards it belongs where the server wants it.
    m_state.isHeldBack |= m_ownerEntity.dongzuoModule().GetDongzuoControl();
}

void MoveModule::OnPut() {
    m_state.real.pos = m_ownerEntity.position();
    // Followers copy their target when they begin, so a running one must be started again to take
    // the new place.
    if (m_curBaseMove == &m_other || m_curBaseMove == &m_otherThenStop)
        FollowServer();
}

void MoveModule::ServerForceMove(Vector3 target, float forceTime, int move_type, int easeType) {
    if (!IsFinite(target) || !std::isfinite(forceTime))
        return;
    constexpr int Airborne = 1;
    target.y = m_ownerEntity.logicPosition().y;
    const auto ease = static_cast<engine::Ease>(easeType);
    // Both the server's and the client's place become the target, so that neither draws the entity
    // back when the force ends.
    m_state.real.pos = m_state.clientWant = target;
    m_state.clientDir = Vector3(0);
    // An ease that is not above Linear is replaced by OutSine.
    m_state.forced = {target, forceTime, ease > engine::Ease::Linear ? ease : engine::Ease::OutSine,
                      move_type == Airborne};
    Execute(m_passive);
}

bool MoveModule::IsPassiveMove() const {
    return m_curBaseMove == &m_passive && !m_passive.isMoveEnd();
}

bool MoveModule::ClientSetEntityMoveData(Vector3 target, Vector3 forward) {
    // A forced move blocks this until UpdatePosition has let go of it, even when it has already
    // ended.
    if (m_curBaseMove == &m_passive || !IsFinite(target))
        return false;
    const Vector3 from = m_ownerEntity.position();
    if (m_ownerEntity.isFlying()) {
        target.y = CheckFlyingMoveHeight(target.y);
        if (Utils::IsEqualEx(target, from))
            UpdateFlyGround();
    } else {
        target.y = from.y;
    }
    m_state.clientDir = engine::Normalized(target - from);
    m_state.clientWant = target;
    forward.y = 0;
    if (!IsZero(forward))
        m_ownerEntity.SetForward(forward);
    Execute(m_manual);
    return true;
}

bool MoveModule::IsClientMoving() const {
    return m_ownerEntity.joyStickMoving() || (m_curBaseMove && !m_curBaseMove->isMoveEnd());
}

void MoveModule::OnStand() {
    End();
    m_state.clientWant = m_state.real.pos;
    m_state.clientDir = Vector3(0);
    m_state.real.pos = m_ownerEntity.position();
    m_state.real.dir = m_ownerEntity.forward();
    m_ownerEntity.m_StandHandler(true);
}

void MoveModule::ResetMoveData() {
    End();
    m_state = {};
}

void MoveModule::Clear() {
    BaseEntityModule::Clear();
    ResetMoveData();
    moveSpeed = 0;
    m_fly.Clear();
}

float MoveModule::GetMoveSpeed() const {
    constexpr int FlyingDungeon = 13;
    // The first case that fits decides: a mount goes before the flying dungeon, that before a rise
    // by the controller, and the flight state comes last. Without wings, flying, flight skills and
    // gliding give 0.
    if (m_ownerEntity.isRiding())
        return m_ownerEntity.mountModule().moveSpeed();
    if (CurrentScene().client().map_type() == FlyingDungeon)
        return moveSpeed;
    const Common::Config::CfgFlyConfig& flying = FlyManager::GetInstance().FlyConfig();
    const AIController* const controller = m_ownerEntity.aiController();
    if (controller && controller->IsFlyUp())
        return flying.fly_up_speed();
    const WingModule* const wings = m_ownerEntity.wingModule();
    switch (m_ownerEntity.flyStatus()) {
    case EFlyStateType::EFlyState_Fly:
        return wings ? wings->GetFlySpeed() : 0;
    case EFlyStateType::EFlyState_Skill:
        return wings ? wings->GetFlySkillSpeed() : 0;
    case EFlyStateType::EFlyState_Gliding:
        return wings ? wings->GetFlyGlidingSpeed() : 0;
    case EFlyStateType::EFlyState_Drop:
        return flying.drop_move_speed() / 1000;
    default:
        return moveSpeed;
    }
}

float MoveModule::movingSpeed() const {
    return m_ownerEntity.IsMyEntity() ? GetMoveSpeed() : m_state.real.speed;
}

void MoveModule::UpdatePosition(float deltaTime) {
    if (!m_curBaseMove)
        return;
    m_curBaseMove->Update(deltaTime);
    // Whoever hears of its end may have begun the next one, or taken the entity away.
    if (!m_curBaseMove || !m_curBaseMove->isMoveEnd())
        return;
    if (m_curBaseMove != &m_passive || m_ownerEntity.IsMyEntity()) {
        m_curBaseMove = nullptr;
        return;
    }
    // As soon as nobody else holds it.
    m_state.isHeldBack = true;
    // While someone controls the entity, Resume fails and the ended move stays current, so the
    // next frame tries again.
    Resume();
}

bool MoveModule::CheckEntityPosChanged() {
    const Vector3 position = m_ownerEntity.position();
    if (m_ownerEntity.mountModule().IsPassenger() || Utils::Vector3Equal(position, m_state.lastPosition))
        return false;
    // A pending look is not put off by further movement. The own entity, players and pets are due
    // in this very frame, others after the interval: at frame 100 with an interval of 5, that is
    // frame 105.
    if (!m_state.heightFrame) {
        const bool isSoon = m_ownerEntity.IsMyEntity() || m_ownerEntity.IsPlayer() || m_ownerEntity.IsPet();
        m_state.heightFrame = engine::Clock::Frame() + (isSoon ? 0 : SettingMgr::GetInstance().height_flush_interval());
    }
    m_state.lastPosition = position;
    return true;
}

void MoveModule::UpdateCalcHeight() {
    if (!m_state.heightFrame || engine::Clock::Frame() < *m_state.heightFrame)
        return;
    m_state.heightFrame.reset();
    std::string tag;
    m_state.ground = m_ownerEntity.GetPositionHeight(m_ownerEntity.IsUser() ? &tag : nullptr);
    if (m_ownerEntity.isFlying())
        UpdateFlyGround();
    else
        m_ownerEntity.ChangeMoveZone(tag);
}

void MoveModule::UpdateFlyGround() {
    m_state.flyGround = Utils::ComputeFlyGroundHeight(m_ownerEntity.position());
}

void MoveModule::OnUpateHeight(float deltaTime) {
    FollowGround(deltaTime);
    if (!m_ownerEntity.dongzuoModule().GetDongzuoControl())
        m_fly.OnUpdate(deltaTime);
    if (const auto body = m_ownerEntity.entityDisplay().ActorInstance()) {
        // Both heights count for one frame: after the body has taken over the knock-up they return
        // to 0, and whoever wants them must set them again.
        body->m_JiFeiHeight = m_state.jifei;
        m_state.special = m_state.jifei = 0;
    }
}

void MoveModule::FollowGround(float deltaTime) {
    if (m_ownerEntity.isFlying() || m_ownerEntity.isRiding() || m_ownerEntity.isControlled())
        return;
    const float ground = m_state.jifei + m_state.ground + m_state.special;
    const float height = m_ownerEntity.position().y;
    if (Utils::floatEqual(height, ground))
        return;
    m_ownerEntity.SetPositionY(m_ownerEntity.IsMyEntity() ? MoveRules::FollowGround(height, ground, deltaTime)
                                                          : ground);
    // The logic height is the bare ground, without knock-up or arc, even while the entity is shown
    // above it.
    m_ownerEntity.SetLogicPositionY(m_state.ground);
    m_ownerEntity.ActionMoveTo();
}

void MoveModule::SetInitHeight(float height) {
    // Here 0 stands for a height not yet known.
    if (m_state.ground == 0)
        m_state.ground = height;
}

void MoveModule::RefreshHeight() {
    Vector3 position = m_ownerEntity.position();
    m_state.ground = Utils::ComputePosHeight(position);
    UpdateFlyGround();
    if (!m_ownerEntity.isFlying())
        position.y = m_state.ground;
    m_ownerEntity.SetPosition(position);
}

void MoveModule::UpdateHeight() {
    Vector3 position = m_state.real.pos;
    m_state.ground = SettingMgr::GetInstance().new_calc_height_switch() ? m_ownerEntity.GetPositionHeight()
                                                                        : Utils::ComputePosHeight(position);
    UpdateFlyGround();
    if (!m_ownerEntity.isFlying())
        position.y = m_state.ground;
    m_ownerEntity.SetPosition(position);
    m_ownerEntity.ForceHangupPos();
    // Noted as already seen, so that CheckEntityPosChanged does not take this placing for a move.
    m_state.lastPosition = position;
}

float MoveModule::CheckFlyingMoveHeight(float y) const {
    const Common::Config::CfgSceneSheet& scene = CurrentScene();
    return MoveRules::ClampFlyHeight(y, scene.fly_height_min(), scene.fly_height_max(), m_state.flyGround);
}

}

#include "client/entities/modules/MoveKinds.h"

#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/modules/MoveModule.h"
#include "client/world/navigation/NavMeshManager.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Vector3;

namespace {

constexpr float SamePlace = 1e-4f;

bool IsBlocked(const CharacterEntity& entity, Vector3 position) {
    return NavMeshManager::IsBlock(position, entity.pathLayer());
}

}

void BaseMove::ExecuteMove() {
    m_isMoveEnd = false;
    Begin();
}

void BaseMove::MoveAbort() {
    m_isMoveEnd = true;
    m_OwnerEntity.m_StandHandler(false);
}

void BaseMove::Place(Vector3 position) {
    m_OwnerEntity.SetPosition(position);
}

void BaseMove::Arrive(Vector3 position) {
    Place(position);
    MoveAbort();
}

float ManualMove::DistanceTo(Vector3 position) const {
    const Vector3 from = m_OwnerEntity.position();
    return m_OwnerEntity.isFlying() ? engine::Distance(from, position) : Utils::GetDistance(from, position);
}

void ManualMove::Begin() {
    m_MoveDir = m_movement.curClientMoveDir();
    if (DistanceTo(m_movement.curClientWantPos()) < SamePlace)
        MoveAbort();
}

void ManualMove::Update(float deltaTime) {
    if (isMoveEnd())
        return;
    Vector3 want = m_movement.curClientWantPos();
    float distance = DistanceTo(want);
    if (!m_OwnerEntity.CanManualMove() || distance < SamePlace) {
        MoveAbort();
        return;
    }
    const Vector3 from = m_OwnerEntity.position();
    const float step = m_movement.movingSpeed() * deltaTime;
    if (distance > step) {
        want = engine::Lerp(from, want, step / distance);
        distance = Utils::GetDistance(from, want);
    }
    if (!m_OwnerEntity.isFlying() && IsBlocked(m_OwnerEntity, want))
        return;

    constexpr float PetsLimit = 20;
    const float limit =
        m_OwnerEntity.IsUser() ? MoveRules::C_SERVER_CHECK_MOVE_DIS - m_OwnerEntity.GetSumDistance() : PetsLimit;
    const std::vector<MoveRules::Piece> pieces = MoveRules::CutStep(distance, limit);
    if (pieces.size() == 1 && !pieces.front().isReported) {
        Place(want);
        return;
    }
    for (const auto& [length, isReported] : pieces) {
        Place(m_OwnerEntity.position() + m_MoveDir * length);
        if (isReported)
            m_OwnerEntity.SendMoveReport(true);
    }
}

void OtherEntityMove::Begin() {
    const MoveModule::ServerMove& real = m_movement.curReal();
    m_CurTargetPos = real.pos;
    m_CurTargetDir = real.dir;
    m_MoveSpeed = real.speed;
    const Vector3 from = m_OwnerEntity.position();
    const float distance =
        m_OwnerEntity.isFlying() ? engine::Distance(from, real.pos) : Utils::GetDistanceEx(from, real.pos);
    m_MoveWithTarget = distance <= MoveRules::C_FORCE_RESET_DIS;
    if (!m_MoveWithTarget)
        Place(real.pos);
}

void OtherEntityMove::Update(float deltaTime) {
    if (m_OwnerEntity.IsNpc())
        m_OwnerEntity.SetForward(m_CurTargetDir);
    const float step = m_MoveSpeed * deltaTime;
    const Vector3 next = m_OwnerEntity.position() + m_CurTargetDir * step;
    const bool isRealPlayer = m_OwnerEntity.IsRealPlayer();
    if (isRealPlayer && m_OwnerEntity.isFlying())
        Place(MoveRules::FlyTowards(m_OwnerEntity.position(), next, m_CurTargetPos));
    else if (m_MoveWithTarget)
        Chase(next, step);
    else if (!isRealPlayer || !IsBlocked(m_OwnerEntity, next))
        Place(next);
}

void OtherEntityMove::Chase(Vector3 next, float step) {
    m_CurTargetPos += m_CurTargetDir * step;
    // What the server told is too old by now: players do not walk through walls.
    if (m_OwnerEntity.IsRealPlayer() && IsBlocked(m_OwnerEntity, m_CurTargetPos))
        m_CurTargetPos = next;
    const MoveRules::Pursuit pursuit = MoveRules::CatchUp(next, m_CurTargetPos, m_CurTargetDir, step);
    m_MoveWithTarget = pursuit.goesOn;
    Place(pursuit.position);
}

void OtherEntityMoveThenStop::Begin() {
    constexpr float ErrorRange = 0.1f, Pace = 5;
    const MoveModule::ServerMove& real = m_movement.curReal();
    m_TargetPos = real.pos;
    const float distance = Utils::GetDistanceEx(m_OwnerEntity.position(), m_TargetPos);
    if (distance > MoveRules::C_FORCE_RESET_DIS || distance < ErrorRange) {
        Arrive(m_TargetPos);
        return;
    }
    m_TargetDir = real.dir;
    m_MoveSpeed = Pace * Utils::GetDistance(m_OwnerEntity.position(), m_TargetPos);
}

void OtherEntityMoveThenStop::Update(float deltaTime) {
    if (isMoveEnd())
        return;
    const Vector3 next = m_OwnerEntity.position() + m_TargetDir * (m_MoveSpeed * deltaTime);
    if (Utils::IsXZEqual(next, m_TargetPos) || MoveRules::IsPassed(next, m_TargetPos, m_TargetDir))
        Arrive(m_TargetPos);
    else
        Place(next);
}

void PassiveMove::Begin() {
    const MoveModule::ForcedMove& forced = m_movement.forcedMove();
    m_Tweener.Kill();
    m_TargetPos = forced.target;
    if (forced.time <= 0) {
        Arrive(m_TargetPos);
        return;
    }
    m_arc.reset();
    if (forced.isAirborne) {
        StateCommand& command = m_OwnerEntity.stateManager().stateCommand();
        m_arc = MoveRules::Arc::From(command.GetJiFeiHeight(), forced.time, s_Height);
        // The way down replaces the rest of the knock-up.
        if (m_arc->start > 0)
            command.SetJiFei(false);
    }
    m_beginTime = engine::Clock::Time();
    m_StartPos = m_OwnerEntity.position();
    m_OwnerEntity.SetLogicPosition(m_TargetPos);
    m_Tweener = engine::Tween::Start(*this, {.duration = forced.time,
                                             .ease = forced.ease,
                                             .step = engine::Bind<&PassiveMove::Step>(this),
                                             .completed = engine::Bind<&PassiveMove::Complete>(this)});
}

void PassiveMove::Step(float ratio) {
    float height = m_OwnerEntity.stateManager().stateCommand().GetJiFeiHeight();
    height += m_OwnerEntity.isFlying() ? m_StartPos.y : m_movement.groundHeight();
    if (m_arc) {
        const float inAir = m_arc->HeightAt(static_cast<float>(engine::Clock::Time() - m_beginTime));
        m_movement.SetSpecialHeight(inAir);
        height += inAir;
    }
    const Vector3 way = m_TargetPos - m_StartPos;
    constexpr bool MarkLogicPos = false;
    m_OwnerEntity.SetPosition({m_StartPos.x + way.x * ratio, height, m_StartPos.z + way.z * ratio}, MarkLogicPos);
}

void PassiveMove::Complete() {
    MoveAbort();
}

void PassiveMove::Stop() {
    m_Tweener.Kill();
    BaseMove::Stop();
}

}

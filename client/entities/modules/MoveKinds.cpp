/*
 * Carries an entity towards a place in four ways that share one life cycle. ExecuteMove starts a
 * move, whose Begin reads the target from the MoveModule; Update then works out the next position
 * from the frame time, except for a forced move, which a tween drives. A move ends with MoveAbort,
 * often through Arrive, or silently with Stop. The objects are used again for later requests, so
 * Begin has to replace what an earlier run left behind.
 */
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
    // The flag is cleared before Begin, because Begin may end the move at once; the other way
    // round that end would be lost.
    m_isMoveEnd = false;
    Begin();
}

void BaseMove::MoveAbort() {
    // Set before the handler runs: a listener may start this same move again, and its cleared flag
    // must not be overwritten afterwards.
    m_isMoveEnd = true;
    m_ownerEntity.m_StandHandler(false);
}

void BaseMove::Place(Vector3 position) {
    m_ownerEntity.SetPosition(position);
}

void BaseMove::Arrive(Vector3 position) {
    Place(position);
    MoveAbort();
}

float ManualMove::DistanceTo(Vector3 position) const {
    const Vector3 from = m_ownerEntity.position();
    return m_ownerEntity.isFlying() ? engine::Distance(from, position) : Utils::GetDistance(from, position);
}

void ManualMove::Begin() {
    m_moveDir = m_movement.curClientMoveDir();
    if (DistanceTo(m_movement.curClientWantPos()) < SamePlace)
        MoveAbort();
}

void ManualMove::Update(float deltaTime) {
    if (isMoveEnd())
        return;
    Vector3 want = m_movement.curClientWantPos();
    float distance = DistanceTo(want);
    if (!m_ownerEntity.CanManualMove() || distance < SamePlace) {
        MoveAbort();
        return;
    }
    const Vector3 from = m_ownerEntity.position();
    const float step = m_movement.movingSpeed() * deltaTime;
    if (distance > step) {
        want = engine::Lerp(from, want, step / distance);
        distance = Utils::GetDistance(from, want);
    }
    Vector3 direction = m_moveDir;
    if (!m_ownerEntity.isFlying() && IsBlocked(m_ownerEntity, want)) {
        // With the wanted place itself blocked as well, the entity waits where it is; the move is
        // not over and tries again at the next update.
        if (IsBlocked(m_ownerEntity, m_movement.curClientWantPos()))
            return;
        // It lies round a corner: the way there follows the edge.
        want = NavMeshManager::MoveEdge(from, want, direction, m_ownerEntity.pathLayer());
        if (IsBlocked(m_ownerEntity, want))
            return;
        distance = Utils::GetDistance(from, want);
        direction = engine::Normalized(want - from);
    }

    constexpr float PetsLimit = 20;
    // What GetSumDistance already counts is taken off the user's limit: at 2, only 0.19 is left
    // before a report.
    const float limit =
        m_ownerEntity.IsUser() ? MoveRules::C_SERVER_CHECK_MOVE_DIS - m_ownerEntity.GetSumDistance() : PetsLimit;
    const std::vector<MoveRules::Piece> pieces = MoveRules::CutStep(distance, limit);
    if (pieces.size() == 1 && !pieces.front().isReported) {
        Place(want);
        return;
    }
    for (const auto& [length, isReported] : pieces) {
        Place(m_ownerEntity.position() + direction * length);
        if (isReported)
            m_ownerEntity.SendMoveReport(ReportWhen::Now);
    }
}

void OtherEntityMove::Begin() {
    const MoveModule::ServerMove& real = m_movement.curReal();
    m_curTargetPos = real.pos;
    m_curTargetDir = real.dir;
    m_moveSpeed = real.speed;
    const Vector3 from = m_ownerEntity.position();
    const float distance =
        m_ownerEntity.isFlying() ? engine::Distance(from, real.pos) : Utils::GetDistanceEx(from, real.pos);
    m_moveWithTarget = distance <= MoveRules::C_FORCE_RESET_DIS;
    if (!m_moveWithTarget)
        Place(real.pos);
}

// This move does not end by itself: it goes on from the last message until it is stopped or
// replaced. A flying player halts at the told place, as FlyTowards does not go beyond it and the
// target is not moved on in that branch.
void OtherEntityMove::Update(float deltaTime) {
    if (m_ownerEntity.IsNpc())
        m_ownerEntity.SetForward(m_curTargetDir);
    const float step = m_moveSpeed * deltaTime;
    const Vector3 next = m_ownerEntity.position() + m_curTargetDir * step;
    const bool isRealPlayer = m_ownerEntity.IsRealPlayer();
    if (isRealPlayer && m_ownerEntity.isFlying())
        Place(MoveRules::FlyTowards(m_ownerEntity.position(), next, m_curTargetPos));
    else if (m_moveWithTarget)
        Chase(next, step);
    else if (!isRealPlayer || !IsBlocked(m_ownerEntity, next))
        Place(next);
}

void OtherEntityMove::Chase(Vector3 next, float step) {
    m_curTargetPos += m_curTargetDir * step;
    // What the server told is too old by now: players do not walk through walls.
    if (m_ownerEntity.IsRealPlayer() && IsBlocked(m_ownerEntity, m_curTargetPos))
        m_curTargetPos = next;
    const MoveRules::Pursuit pursuit = MoveRules::CatchUp(next, m_curTargetPos, m_curTargetDir, step);
    m_moveWithTarget = pursuit.goesOn;
    Place(pursuit.position);
}

void OtherEntityMoveThenStop::Begin() {
    constexpr float ErrorRange = 0.1f, Pace = 5;
    const MoveModule::ServerMove& real = m_movement.curReal();
    m_targetPos = real.pos;
    const float distance = Utils::GetDistanceEx(m_ownerEntity.position(), m_targetPos);
    if (distance > MoveRules::C_FORCE_RESET_DIS || distance < ErrorRange) {
        Arrive(m_targetPos);
        return;
    }
    m_targetDir = real.dir;
    // Five times the distance a second: 2 units are covered at 10 a second, in about 0.2 seconds
    // when the direction leads to the target.
    m_moveSpeed = Pace * Utils::GetDistance(m_ownerEntity.position(), m_targetPos);
}

void OtherEntityMoveThenStop::Update(float deltaTime) {
    if (isMoveEnd())
        return;
    const Vector3 next = m_ownerEntity.position() + m_targetDir * (m_moveSpeed * deltaTime);
    // The direction is the server's and may miss the target, so passing it counts as arrival; a
    // zero direction, or one that leads away, ends the move at the first update.
    if (Utils::IsXZEqual(next, m_targetPos) || MoveRules::IsPassed(next, m_targetPos, m_targetDir))
        Arrive(m_targetPos);
    else
        Place(next);
}

void PassiveMove::Begin() {
    const MoveModule::ForcedMove& forced = m_movement.forcedMove();
    m_tweener.Kill();
    m_targetPos = forced.target;
    // This also keeps a duration of 0 out of the divisions in Arc::From.
    if (forced.time <= 0) {
        Arrive(m_targetPos);
        return;
    }
    m_arc.reset();
    if (forced.isAirborne) {
        StateCommand& command = m_ownerEntity.stateManager().stateCommand();
        m_arc = MoveRules::Arc::From(command.GetJiFeiHeight(), forced.time, s_Height);
        // The way down replaces the rest of the knock-up.
        if (m_arc->start > 0)
            command.SetJiFei(false);
    }
    m_beginTime = engine::Clock::Time();
    m_startPos = m_ownerEntity.position();
    // The logic position is at the target from the start, while Step shows the entity on its way.
    m_ownerEntity.SetLogicPosition(m_targetPos);
    m_tweener = engine::Tween::Start(*this, {.duration = forced.time,
                                             .ease = forced.ease,
                                             .step = engine::Bind<&PassiveMove::Step>(this),
                                             .completed = engine::Bind<&PassiveMove::Complete>(this)});
}

void PassiveMove::Step(float ratio) {
    float height = m_ownerEntity.stateManager().stateCommand().GetJiFeiHeight();
    height += m_ownerEntity.isFlying() ? m_startPos.y : m_movement.groundHeight();
    if (m_arc) {
        // The arc follows the time gone by; only x and z follow the ratio of the tween.
        const float inAir = m_arc->HeightAt(static_cast<float>(engine::Clock::Time() - m_beginTime));
        m_movement.SetSpecialHeight(inAir);
        height += inAir;
    }
    const Vector3 way = m_targetPos - m_startPos;
    m_ownerEntity.ShowAt({m_startPos.x + way.x * ratio, height, m_startPos.z + way.z * ratio});
}

void PassiveMove::Complete() {
    MoveAbort();
}

void PassiveMove::Stop() {
    // A tween left running would go on showing the entity on the old way after another move has
    // taken over.
    m_tweener.Kill();
    BaseMove::Stop();
}

}

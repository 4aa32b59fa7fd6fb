// How the player's own character moves, on the ground and in the air, and what the server hears of it.

#include "client/characters/graphics/GraphicToggleSetting.h"
#include "client/config/SettingMgr.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/manager/NetManager.h"
#include "client/platform/media/SoundManager.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/input/LogicPowerSaving.h"
#include "client/world/navigation/NavMeshManager.h"
#include "client/world/ways/FlyManager.h"
#include "schema/config/fly.pb.h"
#include "schema/protocol/message_ids.pb.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;
using engine::Vector3;

// On the ground a blocked target has two outcomes: a character following a path gets a new path
// and skips this step, while one led by hand is moved to what MoveEdge finds. In the air the mesh
// is not asked.
bool UserEntity::MoveToPosition(Vector3 target, Vector3 forward) {
    if (IsDead())
        return false;
    if (!isFlying() && NavMeshManager::IsBlock(target, pathLayer())) {
        if (m_aiController->IsFindingPath()) {
            m_aiController->ReCalculatePath();
            return false;
        }
        target = NavMeshManager::MoveEdge(position(), target, forward, pathLayer());
        // The edge search got no further than the present place, so there is no step to pass on
        // and the caller hears false.
        if (target == position())
            return false;
    }
    return PlayerEntity::MoveToPosition(target, forward);
}

// A blocked target cancels the forced move altogether; there is no search for an edge as in
// MoveToPosition, and flying makes no exception.
void UserEntity::ForceMove2Position(Vector3 target, float forceTime, int moveType, int easeType) {
    if (!IsDead() && !NavMeshManager::IsBlock(target, pathLayer()))
        PlayerEntity::ForceMove2Position(target, forceTime, moveType, easeType);
}

// Brings the body to the logical position and shows the place it really reached. Without a body
// nothing is shown or corrected.
void UserEntity::ActionMoveTo() {
    const engine::Ref<Common::ActorInstance> body = curInstance();
    if (!body)
        return;
    Vector3 reached = position();
    if (isFlying() && !m_aiController->IsFindingPath()) {
        // In the air nothing but solid things stops him.
        body->ControllerMoveTo(position(), reached);
        // The body ended elsewhere than asked, so the move module is given the reached place
        // instead of the one that was wanted.
        if (reached != position())
            moveModule().SetClientWantPos(reached);
    } else {
        reached = body->MoveTo(position());
    }
    SetShownPosition(reached);
}

// Has to run while position() is still the old place, because both the comparison and the distance
// are taken from it to pos.
void UserEntity::OnPosChangBefore(Vector3 pos) {
    const bool isSame = isFlying() ? Utils::Vector3Equal(pos, position()) : Utils::Vector3EqualRejectY(pos, position());
    if (isSame) {
        m_report.Stopped();
        LogicPowerSaving::GetInstance().OpenLogicPwSetting();
        return;
    }
    // Being moved passively adds no distance to the report, yet it still counts as activity and
    // closes power saving below.
    if (!moveModule().IsPassiveMove()) {
        const float distance = isFlying() ? engine::Distance(pos, position()) : Utils::GetDistance(pos, position());
        m_report.Moved(distance, moveModule().movingSpeed());
    }
    LogicPowerSaving::GetInstance().CloseLogicPwSetting();
}

// Power saving opens only if Stopped answers true. With isReset the waiting times for automatic
// play start again at their full settings; untilTrack does so only after manual play interrupted
// tracking or a fight.
void UserEntity::StandHandler(bool isReset) {
    if (m_report.Stopped())
        LogicPowerSaving::GetInstance().OpenLogicPwSetting();
    if (!isReset)
        return;
    const Common::SettingMgr& settings = Common::SettingMgr::GetInstance();
    if (m_auto.state == AutoState::ManualFromTrack || m_auto.state == AutoState::ManualFromFight)
        m_auto.untilTrack = settings.recover_auto_time();
    m_auto.untilIdleTrack = settings.auto_task_track_time();
}

// ReportWhen::Now passes over both CanManualMove and the timing, but not over the display, which
// must be ready in either case.
void UserEntity::SendMoveReport(ReportWhen when) {
    const bool isDemanded = when == ReportWhen::Now;
    if (!entityDisplay().isReady() || (!isDemanded && !CanManualMove()))
        return;
    if (m_report.IsLastPlace(position()))
        m_report.Stopped();
    // Flight and ground have separate timing. In the air s_forceFlySyncPos makes a report due
    // without asking IsDueInFlight; on the ground the facing is part of the question.
    const bool isDue =
        isFlying() ? s_forceFlySyncPos || m_report.IsDueInFlight() : m_report.IsDue(Utils::Vector3ToAngle(forward()));
    if (isDemanded || isDue)
        m_report.Send(*this);
}

void UserEntity::SendStopMoveReport() {
    // Marked as stopped before sending, so the report that goes out at once is made from the
    // stopped state.
    m_report.Stopped();
    SendMoveReport(ReportWhen::Now);
}

void UserEntity::SetMarkPos() {
    // A zero vector means that no place was remembered before the scene was loaded.
    if (!Common::SettingMgr::GetInstance().set_mark_pos_switch() || m_posBeforeSceneLoad == Vector3(0))
        return;
    ForceSetPostion(m_posBeforeSceneLoad);
}

void UserEntity::SetFlyStatus(EFlyStateType status, FlyManner manner) {
    using namespace Common::ClientEvent;
    // Read before the base class changes it; afterwards neither the crossing between ground and
    // air nor a repeated status could be told.
    const EFlyStateType old = flyStatus();
    PlayerEntity::SetFlyStatus(status, manner);
    // The request goes out even when the status is the same as before, since the check for that
    // comes later.
    if (manner.markServer) {
        PBProto::PBMsgFlyChangeStateRequest request;
        request.set_fly_state(status);
        NetManager::GetInstance().Send(PBProto::MSGID_FLY_CHANGE_STATE_REQUEST, request);
    }
    const bool wasFlying = old != EFlyStateType::EFlyState_Normal;
    // True only on leaving the ground or coming back to it. Passing from one airborne state to
    // another skips the camera, the sound and the new path, but still raises CE_FlyStatus_Change
    // below.
    if (wasFlying != isFlying()) {
        // A path found for the ground does not serve the air, nor the other way round, as
        // MoveToPosition minds blocked places only on the ground.
        if (m_aiController->IsFindingPath())
            m_aiController->ReCalculatePath();
        CameraControl::Tell<&CameraControl::ChangeFlyState>(isFlying());
        if (isFlying()) {
            CallLuaMethodManager::ShowHudSkill();
            SoundManager::GetInstance().PlaySound(FlyManager::GetInstance().FlyAudio());
            ClientEventManager::Raise(CE_Fly_Start);
        }
    }
    const engine::Ref<GraphicToggleSetting> picture = GraphicToggleSetting::instance();
    if (!isFlyingSkill() && !isGliding() && picture)
        picture->StopMotionBlur();
    if (status == old)
        return;
    if (isDroping()) {
        constexpr int Dives = 15;
        StopTaskAutoTrack();
        m_aiController->Stop(Dives);
    }
    ClientEventManager::Raise(CE_FlyStatus_Change);
}

void UserEntity::OnSwimChange(const ClientEvent&) {
    ChangeFsm();
    wingModule()->ResetShowAlphaState(!isFlying());
}

// Without a target, or with one that is itself flying, the flight module is not asked.
void UserEntity::CheckBattle2Ground() {
    const auto* const target = FindCharacter(UserTargetMgr::GetInstance().GetTargetID());
    if (target && !target->isFlying())
        moveModule().fly().CheckBattle2Ground();
}

}

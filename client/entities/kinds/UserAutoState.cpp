// What the player's character does by itself: it follows its task, or fights around the place where it began.

#include "client/config/CurrentScene.h"
#include "client/config/SettingMgr.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/entities/combat/FightSettingConfigManager.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/manager/UserPetManager.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/SkillModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "engine/base/Text.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;
using engine::Vector3;

namespace {

// True in the frame in which the time runs out.
bool RunsOut(float& seconds, float deltaTime) {
    // The first test leaves a finished or unset timer alone, so the answer is true just once: 0.05
    // s with steps of 0.03 goes to 0.02, then to -0.01 and true, and after that stays false.
    return seconds > 0 && (seconds -= deltaTime) <= 0;
}

}

void UserEntity::SetAutoState(AutoState state) {
    // Cleared even when the state stays the same, so a wait for the task must be set after this
    // call, not before it.
    m_auto.untilTrack = 0;
    if (std::exchange(m_auto.state, state) == state)
        return;
    constexpr auto Event = Common::ClientEvent::CE_AutoState_Change;
    ClientEventManager::Raise(Event);
    // Scripts get the enumerator as a number, from 0 for None to 4 for ManualFromFight, so
    // reordering AutoState changes what they see.
    ClientEventManager::RaiseInLua(Event, {static_cast<int>(state)});
}

// When tracking ends, a running fight takes over again. A fight held up by the player's hand
// matches neither of the last two branches, so its state and its countdown go on untouched.
void UserEntity::SetTaskAutoTrack(bool active) {
    if (active)
        SetAutoState(AutoState::AutoTaskTrack);
    else if (IsAutoFight())
        SetAutoState(AutoState::AutoFight);
    else if (!IsAutoFightOrManual())
        SetAutoState(AutoState::None);
}

void UserEntity::StopTaskAutoTrack() {
    UserTargetMgr::GetInstance().SetTaskNpcId(0);
    // Tracking is only paused here, and the return leaves the following alone. A second call finds
    // ManualFromTrack and drops the countdown, so tracking no longer resumes by itself.
    if (m_auto.state == AutoState::AutoTaskTrack) {
        SetAutoState(AutoState::ManualFromTrack);
        CallLuaMethodManager::PauseTaskAutoTrack();
        return;
    }
    if (m_auto.state == AutoState::ManualFromTrack)
        m_auto.untilTrack = 0;
    CallLuaMethodManager::StopUserFollow();
}

void UserEntity::SetManualFight() {
    // While a task is tracked the fight is not put on hold. A repeated call in ManualFromFight
    // also ends here and does not start the countdown anew.
    if (!m_auto.isFighting || (m_auto.state != AutoState::None && m_auto.state != AutoState::AutoFight))
        return;
    constexpr float WithoutSettings = 2;
    const Common::Config::CfgCommonSetting* const settings = Common::SettingMgr::GetInstance().common();
    m_auto.untilFight = settings ? static_cast<float>(settings->recover_autofight_time()) : WithoutSettings;
    SetAutoState(AutoState::ManualFromFight);
}

void UserEntity::StartAutoFight(bool fromManual) {
    m_auto.isAttacking = false;
    // A fight that already runs is not begun again; only its centre moves to the present place,
    // unless he is finding a path.
    if (IsAutoFight()) {
        ResetHangupPos();
        return;
    }
    m_auto.untilFight = 0;
    m_auto.gatherStart.reset();
    m_auto.isFighting = true;
    // Fighting is kept in isFighting, apart from the state, so it can go on beneath a tracked task
    // without replacing that state.
    if (m_auto.state != AutoState::AutoTaskTrack && m_auto.state != AutoState::ManualFromTrack)
        SetAutoState(AutoState::AutoFight);
    // Also set when he resumes after manual control, so the new centre is where the player left
    // him, not where the fight first began.
    m_auto.hangup = position();
    if (!fromManual) {
        constexpr int FightBegins = 16;
        m_aiController->Stop(FightBegins);
    }
    CallLuaMethodManager::StopUserFollow();
    ClientEventManager::Raise(Common::ClientEvent::CE_AuotBattle_Start);
}

void UserEntity::StopAutoFight() {
    UserTargetMgr::GetInstance().SetTaskNpcId(0);
    m_auto.isAttacking = false;
    if (!IsAutoFight())
        return;
    m_auto.isFighting = false;
    if (m_auto.state == AutoState::AutoFight)
        SetAutoState(AutoState::None);
    constexpr int FightEnds = 17;
    m_aiController->Stop(FightEnds);
    ClientEventManager::Raise(Common::ClientEvent::CE_AuotBattle_End);
}

void UserEntity::UpdateAutoState(float deltaTime) {
    if (m_auto.gatherStart) {
        constexpr float News = 0.5f;
        // For half a second after the event, isGathering() is true through this timer alone; later
        // it depends on the flag set by SetGathering.
        if ((*m_auto.gatherStart += deltaTime) > News)
            m_auto.gatherStart.reset();
    }
    switch (m_auto.state) {
    case AutoState::None:
        // RunsOut comes last because it also counts down: while he moves or tracking is not
        // allowed, the time stands still instead of running on.
        if (m_auto.mayTrackTask && !moveModule().IsClientMoving() && RunsOut(m_auto.untilIdleTrack, deltaTime))
            CallLuaMethodManager::RecoverTaskAutoTrack(false);
        break;
    case AutoState::ManualFromTrack:
        // A held or flying stick stops this countdown in the same way, and it goes on from where
        // it was.
        if (!m_input.isHeld && !m_input.isFlying && RunsOut(m_auto.untilTrack, deltaTime))
            CallLuaMethodManager::RecoverTaskAutoTrack(true);
        break;
    case AutoState::ManualFromFight:
        // The state is still ManualFromFight here, so IsAutoFight() is false and StartAutoFight
        // runs in full, which puts the state back to AutoFight.
        if (RunsOut(m_auto.untilFight, deltaTime))
            StartAutoFight(/*fromManual=*/true);
        break;
    default:
        break;
    }
}

void UserEntity::SetUserGameState(UserGameState state) {
    // The pets are told only of a change, and their AI is on in the Normal state alone.
    if (std::exchange(m_auto.gameState, state) != state)
        UserPetManager::GetInstance().SetAIState(state == UserGameState::Normal);
}

void UserEntity::ResetHangupPos() {
    // While he finds a path the old centre is kept, so places on the way do not replace it;
    // ForceHangupPos skips this test.
    if (!m_aiController->IsFindingPath())
        ForceHangupPos();
}

void UserEntity::ForceHangupPos() {
    if (IsAutoFight())
        m_auto.hangup = position();
}

bool UserEntity::CanReturnHangupPos() const {
    // These tests come before the one for loading, so even then a dead or controlled character is
    // not sent back.
    if (IsAutoFightClosed() || m_auto.gameState != UserGameState::Normal || !IsAutoFight() || IsDead() ||
        isControlled())
        return false;
    // Behind the loading screen nothing else counts.
    if (LoadingServices::Get().IsLoading())
        return true;
    if (isGathering() || moveModule().IsClientMoving() || m_aiController->IsFindingPath())
        return false;
    constexpr int AroundAPoint = 2;
    // A centre of exactly zero, the value after Clear, counts as none set.
    if (skillModule().isCastingSkill || useSkillModule()->IsInClientShowCDStatus() ||
        useSkillModule()->IsInCommonCDStaus() || CurrentScene().hangup_type() != AroundAPoint ||
        m_auto.hangup == Vector3(0))
        return false;
    return engine::Distance(m_auto.hangup, position()) >=
           FightSettingConfigManager::GetInstance().GetReturnHangupMinDis();
}

void UserEntity::CheckReturnHangupPos() {
    if (CanReturnHangupPos())
        m_aiController->DoMoveAction(m_auto.hangup);
}

// A living target keeps him where he is. Otherwise the search is made around the centre of the
// fight, not around himself, and he goes back only if it finds no target there.
void UserEntity::CheckReturnHangupPosByRevive() {
    const EntityManager& entities = EntityManager::GetInstance();
    const BaseEntity* const target = entities.GetEntity(UserTargetMgr::GetInstance().GetTargetID());
    if (target && !target->IsDead())
        return;
    const float range = FightSettingConfigManager::GetInstance().GetHangupFindRange();
    if (UserTargetMgr::GetTargetEntityList(entities.GetAliveEntitiesInRange(m_auto.hangup, range)).empty())
        CheckReturnHangupPos();
}

// Events.

void UserEntity::OnStartGather(const ClientEvent&) {
    m_auto.gatherStart = 0.0f;
    SetManualFight();
}

void UserEntity::OnExecuteTask(const ClientEvent&) {
    // StopAutoFight clears the task NPC and the attack flag even when no fight runs; this test
    // spares them in that case.
    if (IsAutoFight())
        StopAutoFight();
}

void UserEntity::OnUserEntityMoveAction(const ClientEvent& event) {
    const auto texts = event.GetParameter<engine::ValueList>(0);
    constexpr std::size_t Parts = 5;
    // Two ids come first, then x, y and z. A shorter list is ignored, and further texts are not
    // read.
    if (texts.size() < Parts)
        return;
    // A text that is no number counts as 0.
    const auto id = [&](std::size_t i) { return engine::ParseInteger32(texts[i].To<std::string>()).value_or(0); };
    const auto number = [&](std::size_t i) {
        const double value = engine::ParseNumber(texts[i].To<std::string>()).value_or(0);
        // An infinite value or a NaN becomes 0 as well, so that no NaN reaches the position.
        return std::isfinite(value) ? static_cast<float>(value) : 0;
    };
    m_aiController->DoMoveAction(id(0), id(1), Vector3(number(2), number(3), number(4)));
}

}

/*
 * Holds two states that are updated over and over: one keeps the animation in step with standing,
 * moving and flying, the other fights, picks up and gathers for the player. Automatic fighting
 * first asks HindranceOf what stands in the way, then tries returning to its place, skills and
 * other work in turn. A result of true means busy and renews m_checkAutoTaskTrackTime; false lets
 * idle time grow until task tracking resumes. GetAutoStateInfo puts the present situation into
 * text.
 */
#include "client/entities/combat/LogicStates.h"

#include "client/config/CurrentScene.h"
#include "client/config/SettingMgr.h"
#include "client/config/XmlCfgManager.h"
#include "client/entities/combat/FightSettingConfigManager.h"
#include "client/entities/combat/SkillSlotMgr.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/drops/DropItemEntity.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/entities/modules/SkillAutoUseModule.h"
#include "client/entities/modules/SkillModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "engine/frame/Clock.h"
#include "schema/config/xp.pb.h"

namespace Ombrin {

using engine::Clock;
using engine::Format;

void LogicMoveState::OnUpdate() {
    AnimatorStateManager& animator = m_owner.stateManager().animator();
    if (m_owner.IsDead() || !animator.canBeBreakByStand())
        return;
    const bool isMoving = m_owner.moveModule().IsClientMoving();
    const EAnimatorStateLayer layer = isMoving ? EAnimatorStateLayer::Move : EAnimatorStateLayer::Stand;
    // Those who have two paces change between them on the way.
    const float runsFrom = m_owner.GetSpeedLimit();
    // With a limit of 5, a speed of 6 gives Pao if the animator has it and otherwise Zou; a limit
    // of 0 turns running off.
    const bool isRunning = isMoving && runsFrom > 0 && m_owner.moveModule().movingSpeed() >= runsFrom &&
                           animator.IfHasState(EAniStateType::Pao);
    EAniStateType state = isRunning ? EAniStateType::Pao : isMoving ? EAniStateType::Zou : EAniStateType::ZhanLi;
    if (m_owner.isFlying())
        state = isMoving ? EAniStateType::Fly_Run : EAniStateType::Fly_Stand;
    // Without two paces the right layer is enough, and another state of that layer is left alone.
    // With them a moving owner must also be in the exact state, or passing the limit within the
    // Move layer would change nothing.
    const bool hasPace = runsFrom <= 0 || !isMoving || animator.curStateID() == state;
    if (animator.curStateLayer() == layer && hasPace)
        return;
    animator.SetState({.state = state, .needRePlay = animator.curStateLayer() == EAnimatorStateLayer::None});
}

void LogicUserAutoFightState::OnUpdate() {
    if (UpdateAutoFight())
        m_checkAutoTaskTrackTime = Clock::Time();
}

// The first test that fits wins. Casting comes last because UpdateAutoFight treats it apart: there
// a waiting skill may still break in. A player without UseSkillModule also counts as Casting, so
// None guarantees that the module exists, which UpdateSkill and DescribeSkill rely on.
LogicUserAutoFightState::Hindrance LogicUserAutoFightState::HindranceOf(const UserEntity& user) {
    using enum Hindrance;
    if (IsAutoFightClosed() || user.userGameState() != UserEntity::UserGameState::Normal ||
        (!user.IsAutoFight() && !user.IsAutoAttack()))
        return NotFighting;
    if (user.IsDead() || user.isControlled())
        return Helpless;
    if (AIControllerManager::IsCannotOperateManual())
        return NoManualOperation;
    if (user.isGathering())
        return Gathering;
    if (user.moveModule().IsClientMoving())
        return Moving;
    if (user.aiController() && user.aiController()->IsFindingPath())
        return FindingPath;
    const UseSkillModule* const skills = user.useSkillModule();
    if (!skills || user.skillModule().isCastingSkill || skills->IsInClientShowCDStatus() || skills->IsInCommonCDStaus())
        return Casting;
    return None;
}

bool LogicUserAutoFightState::UpdateAutoFight() {
    const Hindrance hindrance = HindranceOf(m_user);
    if (hindrance != Hindrance::None && hindrance != Hindrance::Casting)
        return true;
    const SkillAutoUseModule* const waiting = m_user.skillAutoUseModule();
    // Tried before giving up on Casting, so that a waiting skill can cut the running one short.
    if (sEnableSkillBreakSkill && waiting && waiting->HasTargetSkill() && m_user.skillModule().TryBreakSkillByMove())
        return true;
    if (hindrance == Hindrance::Casting)
        return true;
    if (CanReturnHangupPos()) {
        if (AIController* const controller = m_user.aiController())
            controller->DoMoveAction(m_user.HangupPos());
        return true;
    }
    // With automatic attack alone the search for other work is left out, and the player counts as
    // busy.
    return UpdateSkill() || !m_user.IsAutoFight() || CheckOtherCondition();
}

bool LogicUserAutoFightState::HasTargetsAround() const {
    const float range = FightSettingConfigManager::GetInstance().GetHangupFindRange();
    // Measured from the place where automatic fighting began, not from the player, so chasing a
    // target doesn't shift the area.
    const UserTargetMgr::Ids around = EntityManager::GetInstance().GetAliveEntitiesInRange(m_user.HangupPos(), range);
    return !UserTargetMgr::GetTargetEntityList(around).empty();
}

bool LogicUserAutoFightState::CanReturnHangupPos() {
    if (!m_user.propertyModule().IsFighting() || !m_user.CanReturnHangupPos())
        return false;
    const std::int32_t targetId = UserTargetMgr::GetInstance().GetTargetID();
    const BaseEntity* const target = FindEntity(targetId);
    // UpdatePickup stands last because it does more than ask: it sends the player to an item. It
    // may run only when the target is gone and no other is around; finding an item then puts off
    // the return.
    return (!target || target->IsDead()) && !HasTargetsAround() && !UpdatePickup();
}

bool LogicUserAutoFightState::UpdateSkill() {
    const SkillAutoUseModule* const waiting = m_user.skillAutoUseModule();
    if (waiting && waiting->HasTargetSkill())
        return true;
    UserTargetMgr& targets = UserTargetMgr::GetInstance();
    targets.CheckUserFightBack();
    const std::int32_t attacker = targets.CheckFightBackID();
    const UseSkillModule::Choice choice = m_user.useSkillModule()->GetAutoSkillSlot(m_user.IsAutoFight());
    const bool isFightingBack = attacker > 0 && attacker == choice.target;
    // Players come before what lies around, creatures after it.
    const bool isAgainstPlayer = FindEntity<PlayerEntity>(choice.target) != nullptr;
    // A target other than the attacker or a player lets an item go first, and so does having no
    // target.
    if (!isFightingBack && !isAgainstPlayer && UpdatePickup())
        return true;
    if (choice.slot < 0)
        return false;
    // XP takes the place of the chosen skill in this update. Because of the slot test above, it
    // isn't tried when there is no skill to use.
    if (!UpdateXP())
        m_user.useSkillModule()->UseSkillBySlot(choice.slot);
    return true;
}

bool LogicUserAutoFightState::UpdateXP() {
    if (!m_user.IsAutoFight() || !m_user.skillAutoUseModule() || !CanUseXp())
        return false;
    // Clearing the time makes CanUseXp begin a new wait for the next use.
    xp_auto_time.reset();
    m_user.skillAutoUseModule()->TryXPChange();
    m_user.useSkillModule()->StartCommonCD();
    return true;
}

bool LogicUserAutoFightState::CanUseXp() {
    const auto* const xp = Common::XmlCfgManager::GetInstance().GetXmlConfigByName<Common::Config::ConfXP>("xp_config");
    if (!s_autoXp || CurrentScene().forbid_use_xp() || m_user.xp_status() != EXPStatusType::EXPStatus_Normal || !xp ||
        m_user.propertyModule().currentAp() < xp->activexp_min_ap())
        return false;
    // The wait starts at the first call in which the conditions above hold. With a setting of 3
    // and a start at 100, XP is held back until 103. Conditions that fail in between don't restart
    // it.
    if (!xp_auto_time)
        xp_auto_time = Clock::Time() + Common::SettingMgr::GetInstance().xp_auto_time();
    if (Clock::Time() < *xp_auto_time)
        return false;

    // Slot 0 serves as the measure of reach: without an attack there XP needs no target; with one,
    // a target must be found and lie within its range.
    const auto slot = SkillSlotMgr::GetInstance().GetSkillDataBySlot(m_user.entityID(), 0);
    const auto* const attack = slot ? slot->GetConfSkillLogic(0) : nullptr;
    if (!attack)
        return true;
    const std::int32_t targetId = UserTargetMgr::GetInstance().GetTargetBySkill(m_user.entityID(), *attack);
    const auto* const target = FindCharacter(targetId);
    return target && engine::Distance(m_user.position(), target->position()) <=
                         UserTargetMgr::GetCanAttackRange(*attack, m_user, *target);
}

DropItemEntity* LogicUserAutoFightState::ItemToPick(const UserEntity& user, bool isFight) {
    const std::vector<DropItemEntity*> items = EntityManager::GetInstance().GetDropItemEntityList(
        user.position(), FightSettingConfigManager::GetInstance().GetWarningRange(), isFight);
    // Without a controller no item is offered. The range is taken around the player here, unlike
    // in HasTargetsAround.
    return items.empty() || !user.aiController() ? nullptr : items.front();
}

bool LogicUserAutoFightState::UpdatePickup() {
    DropItemEntity* const item = ItemToPick(m_user, true);
    if (item)
        item->TryMove2PickUp();
    return item != nullptr;
}

bool LogicUserAutoFightState::CheckOtherCondition() {
    AIController* const controller = m_user.aiController();
    // Targets nearby are no idleness, even if no skill could be used on them just now.
    if (!controller || HasTargetsAround())
        return true;
    if (DropItemEntity* const item = ItemToPick(m_user, false)) {
        item->TryMove2PickUp();
        return true;
    }
    if (CurrentScene().can_auto_gather()) {
        const std::vector<std::int32_t> gatherable =
            CallLuaMethodManager::GetCanGatherList(FightSettingConfigManager::GetInstance().GetHangupFindRange());
        const BaseEntity* const first = gatherable.empty() ? nullptr : FindEntity(gatherable.front());
        // Only an operation NPC at the head of the list is collected from, yet a list with entries
        // counts as busy either way.
        if (first && first->IsOperationNpc())
            controller->DoCollectAction(gatherable.front());
        if (!gatherable.empty())
            return true;
    }
    const float idleTime = Common::SettingMgr::GetInstance().auto_task_track_time();
    // With an idle time of 10 and the last busy update at 50, tracking resumes at 60. Clearing the
    // time makes this happen once; the next busy update sets it again. While it is empty nothing
    // resumes.
    if (m_user.enableAutoTaskTrack() && m_checkAutoTaskTrackTime &&
        Clock::Time() - *m_checkAutoTaskTrackTime >= idleTime) {
        m_checkAutoTaskTrackTime.reset();
        UserTargetMgr::GetInstance().SetTaskNpcId(0);
        CallLuaMethodManager::RecoverTaskAutoTrack(false);
    }
    return false;
}

std::string LogicUserAutoFightState::GetAutoStateInfo() {
    const UserEntity* const user = FindUser();
    if (!user)
        return "s_Inst = nul;";
    const Hindrance hindrance = HindranceOf(*user);
    const std::int32_t targetId = UserTargetMgr::GetInstance().GetTargetID();
    const BaseEntity* const target = FindEntity(targetId);
    return Format(
        "{0} , {1}", hindrance == Hindrance::None ? DescribeSkill(*user) : DescribeHindrance(*user, hindrance),
        target ? Format(" target id:{0} , logic type:{1} , ", targetId, static_cast<int>(target->entityLogicType()))
               : Format(" target is null: {0}", targetId));
}

std::string LogicUserAutoFightState::DescribeHindrance(const UserEntity& user, Hindrance hindrance) {
    switch (hindrance) {
    case Hindrance::NotFighting:
        return Format("AutoFight Failed1 {0} - {1} - {2} - {3} - {4}", IsAutoFightClosed(), false,
                      static_cast<int>(user.userGameState()), user.IsAutoFight(), user.IsAutoAttack());
    case Hindrance::Helpless:
        return Format("AutoFight Failed2 = {0}, isControlled = {1}", user.IsDead(), user.isControlled());
    case Hindrance::NoManualOperation:
        return Format("AutoFight Failed3 loading = {0}", AIControllerManager::IsCannotOperateManual());
    case Hindrance::Gathering:
        return Format("AutoFight Failed4 isGathering = {0}", true);
    case Hindrance::Moving:
        return Format("AutoFight Failed5 IsClientMoving = {0}", true);
    case Hindrance::FindingPath:
        // HindranceOf gives FindingPath only when there is a controller, so it is used untested
        // here.
        return Format("AutoFight Failed6 IsFindingPath = {0}", user.aiController()->DebugStr());
    // These share the text below the switch, which tests the module again because Casting is also
    // the answer for a player without one.
    case Hindrance::Casting:
    case Hindrance::None:
        break;
    }
    const UseSkillModule* const skills = user.useSkillModule();
    return Format("AutoFight Failed7 isCastingSkill={0}, IsInClientShowCDStatus={1}, IsInCommonCDStaus={2}",
                  user.skillModule().isCastingSkill, skills && skills->IsInClientShowCDStatus(),
                  skills && skills->IsInCommonCDStaus());
}

// Goes through the steps of UpdateSkill for the text, but looks for an item without walking to it.
// It may be called only when HindranceOf gave None, since it uses the skill module untested.
std::string LogicUserAutoFightState::DescribeSkill(const UserEntity& user) {
    if (user.skillAutoUseModule() && user.skillAutoUseModule()->HasTargetSkill())
        return Format("AutoFight HasTargetSkill = {0}", true);
    const UserTargetMgr& targets = UserTargetMgr::GetInstance();
    const UseSkillModule::Choice choice = user.useSkillModule()->GetAutoSkillSlot(user.IsAutoFight());
    const bool isKept = targets.GetTargetID() > 0 && targets.GetTargetID() == choice.target;
    const bool isAgainstPlayer = FindEntity<PlayerEntity>(choice.target) != nullptr;
    if (!isKept && !isAgainstPlayer && ItemToPick(user, true))
        return Format("AutoFight old_target={0}, new_target={1}, n_player = {2}, UpdatePickup", targets.GetTargetID(),
                      choice.target, true);
    if (choice.slot < 0)
        return Format("AutoFight Skill Failed1 solt = {0}, new_target = {1}, task_npc_id={2}", choice.slot,
                      choice.target, targets.task_npc_id());
    return Format("AutoFight Skill Succeed solt = {0}, new_target = {1}", choice.slot, choice.target);
}

}

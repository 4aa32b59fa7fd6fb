/*
 * Decides whether a character may cast a skill, sends the request and shows the user's cast
 * without waiting for an answer. Casts by slot or id meet in UseOrRecord: IsCanCastSkill refuses
 * outright, while a failed IsCanCastSkillNow leaves the skill with SkillAutoUseModule, which tries
 * it again later. TryUseSkill then finds the target, walks nearer if it is out of range, or sends
 * the request and starts the common cooldown. GetAutoSkillSlot uses the same two checks to choose
 * a skill for automatic fighting, without recording or casting it.
 */
#include "client/entities/modules/UseSkillModule.h"

#include "client/config/CurrentScene.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/combat/FightMsgHandler.h"
#include "client/entities/combat/SkillMgr.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/DongzuoModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/entities/modules/SkillAutoUseModule.h"
#include "client/entities/modules/SkillCDModule.h"
#include "client/entities/modules/SkillModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/navigation/NavMeshManager.h"
#include "client/world/ways/AIController.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Clock;

bool UseSkillModule::UseSkillBySlot(int slot, SkillManner manner) {
    const auto skill = SkillSlotMgr::GetInstance().GetSkillDataBySlot(m_ownerEntity.entityID(), slot);
    // A skill asked for by slot replaces whichever one is waiting.
    manner.isForced = true;
    return skill && UseSkillByID(skill->GetSkillID(), manner);
}

bool UseSkillModule::UseSkillByID(std::int32_t skillID, SkillManner manner) {
    const auto slot = SkillSlotMgr::GetInstance().GetSkillDataBySkillID(m_ownerEntity.entityID(), skillID);
    if (!slot) {
        UseNotSlotSkillByID(skillID, manner.isForced);
        // True here says that the request was passed on, not that the skill was cast.
        return true;
    }
    const int stage = GetCurSkillStage(*slot);
    return UseOrRecord(skillID, stage, slot->GetConfSkillLogic(stage), manner);
}

bool UseSkillModule::UseNotSlotSkillByID(std::int32_t skillID, bool isForced) {
    const SkillSlot skill(skillID, skillID);
    return UseOrRecord(skillID, 0, skill.GetConfSkillLogic(0), {isForced});
}

bool UseSkillModule::UseOrRecord(std::int32_t skillID, int skillStage, const Skill* skill, SkillManner manner) {
    // Also refuses a null skill, so the lines below may dereference it.
    if (!IsCanCastSkill(skill, manner.tellsWhy))
        return false;
    if (IsCanCastSkillNow(*skill))
        return TryUseSkill(skillID, skillStage, *skill);
    if (SkillAutoUseModule* const waiting = m_ownerEntity.skillAutoUseModule())
        waiting->SetTargetUseSkillID(skillID, manner.isForced);
    // False covers a skill that was put off as well as one that was refused. Just the id waits;
    // its stage is worked out again at the next try.
    return false;
}

bool UseSkillModule::CanUseSkillBySlot(int slot) {
    const auto skill = SkillSlotMgr::GetInstance().GetSkillDataBySlot(m_ownerEntity.entityID(), slot);
    return skill && IsCanCastSkill(skill->GetConfSkillLogic(GetCurSkillStage(*skill)));
}

bool UseSkillModule::CheckUseSkillBySlot(int slot) {
    const auto skill = SkillSlotMgr::GetInstance().GetSkillDataBySlot(m_ownerEntity.entityID(), slot);
    if (!skill)
        return false;
    const Skill* const stage = skill->GetConfSkillLogic(GetCurSkillStage(*skill));
    return IsCanCastSkill(stage) && IsCanCastSkillNow(*stage);
}

bool UseSkillModule::IsCanCastSkill(const Skill* skill, bool tellsWhy) const {
    constexpr int SpecialActionCode = 50909;
    if (!skill || CurrentScene().forbid_all_skill())
        return false;
    if (m_ownerEntity.dongzuoModule().IsSpecialDongzuo()) {
        if (tellsWhy)
            CallLuaMethodManager::ParseMsgCode(SpecialActionCode);
        return false;
    }
    if (m_ownerEntity.IsDead())
        return false;
    // Sending a user's request calls OnRestMount, and a rider over blocked ground is refused
    // before it comes to that.
    if (m_ownerEntity.isRiding() && NavMeshManager::IsBlock(m_ownerEntity.position(), m_ownerEntity.pathLayer()))
        return false;
    // The skill's own cooldown refuses it outright, so such a skill is not recorded to wait.
    return !IsInCDStatus(*skill) &&
           m_ownerEntity.buffModule().IsCanUseSkill(skill->mustbe_mask(), skill->canntbe_mask(), tellsWhy);
}

bool UseSkillModule::IsCanCastSkillNow(const Skill& skill) {
    constexpr double LongestCast = 10;
    // These hindrances pass by themselves, which is why they put a skill off instead of refusing
    // it.
    if (IsInCommonCDStaus() || IsInClientShowCDStatus() || m_ownerEntity.moveModule().IsPassiveMove())
        return false;
    if (m_ownerEntity.skillCDModule().IsInCDStatus(skill.cd_info().need_cdinfo().yingzhi_cd_id()))
        return false;
    const SkillModule& shown = m_ownerEntity.skillModule();
    if (!shown.isCastingSkill)
        return true;
    // The server's word of its end has been lost.
    if (Clock::Time() <= shown.startTime + LongestCast)
        return false;
    // Ends the old cast even when the caller merely asks, as CheckUseSkillBySlot and
    // FindAutoTarget do.
    SkillMgr::GetInstance().StopSkill(m_ownerEntity.entityID(), 0);
    return true;
}

// A pet shares the cooldowns of its player.
bool UseSkillModule::IsInCDStatus(const Skill& skill) const {
    const CharacterEntity* caster = &m_ownerEntity;
    // Without its player a pet has no cooldown to wait for here. Stiffness is still looked up on
    // the pet itself.
    if (m_ownerEntity.IsUserPet())
        caster = FindUser();
    return caster && caster->skillCDModule().IsInCDStatus(skill.cd_info().need_cdinfo().self_cd_id());
}

bool UseSkillModule::TryUseSkill(std::int32_t skillID, int skillStage, const Skill& skill) {
    constexpr int TurnRound = 1;
    std::int32_t target = 0;
    // 0 stands both for a skill that needs no target and for none found; the request is sent in
    // either case.
    if (skill.is_need_target())
        target = UserTargetMgr::GetInstance().GetTargetBySkill(m_ownerEntity.entityID(), skill);
    if (target != 0) {
        const auto* const character = FindCharacter(target);
        if (!character)
            return false;
        // Returns before the request and the cooldown, since nothing has been cast yet.
        if (!UserTargetMgr::IsValidRange(m_ownerEntity.entityID(), skill, target))
            return Approach(skillID, skill, *character);
        m_ownerEntity.LookAtTarget(target);
    }
    // Turns a user to face the other way, unless the joystick is steering. This and LookAtTarget
    // have to come before the request, which takes its angle from the forward direction.
    if (skill.beforehand_copt() == TurnRound && m_ownerEntity.IsUser() && !m_ownerEntity.joyStickMoving())
        m_ownerEntity.SetForward(-m_ownerEntity.forward());
    m_ownerEntity.SendMoveReport();
    SendUseSkillRequest(skillID, target, skillStage, Utils::Vector3ToAngle(m_ownerEntity.forward()));
    StartCommonCD();
    if (SkillAutoUseModule* const waiting = m_ownerEntity.skillAutoUseModule())
        waiting->ClearTargetSkill(skillID);
    // Stays 0 unless ShowSkillExpression shows this cast ahead of the server.
    m_PreShowSkillLogicID = 0;
    if (skill.immediate_show())
        ShowSkillExpression(skill, target);
    return true;
}

// Goes nearer, and casts it there.
bool UseSkillModule::Approach(std::int32_t skillID, const Skill& skill, const CharacterEntity& target) {
    constexpr std::int32_t Nobody = -1;
    AIController* const controller = m_ownerEntity.aiController();
    // A controller that is busy is not interrupted.
    if (!m_ownerEntity.IsMyEntity() || !controller || !controller->IsFree())
        return false;
    controller->DoAttackAction(skillID, target.position(),
                               UserTargetMgr::GetCanAttackRange(skill, m_ownerEntity, target),
                               m_ownerEntity.IsUser() ? target.entityID() : Nobody);
    // True means that the character is on its way; the controller has the skill id and the range
    // for the cast.
    return true;
}

void UseSkillModule::SendUseSkillRequest(std::int32_t skillID, std::int32_t targetID, int skillStage, float angle) {
    if (m_ownerEntity.IsUser()) {
        m_ownerEntity.SendStopMoveReport();
        m_ownerEntity.OnRestMount();
    }
    PBProto::PBMsgUseSkillRequest request;
    request.set_actor_id(m_ownerEntity.entityID());
    request.set_target_id(targetID);
    request.set_skill_id(skillID);
    request.set_skill_stage(skillStage);
    request.set_angle(angle);
    FightMsgHandler::SendRequestUseSkill(request);
}

void UseSkillModule::SendUseSkillRequestBySlot(int slot, std::int32_t targetID, int skillStage, float angle) {
    const auto skill = SkillSlotMgr::GetInstance().GetSkillDataBySlot(m_ownerEntity.entityID(), slot);
    // Sends without checking cooldowns, range or target, so these are up to the caller.
    if (skill && m_ownerEntity.IsUser())
        SendUseSkillRequest(skill->GetSkillID(), targetID, skillStage, angle);
}

void UseSkillModule::ShowSkillExpression(const Skill& skill, std::int32_t targetID) {
    if (!m_ownerEntity.IsUser())
        return;
    m_PreShowSkillLogicID = skill.id();
    // Comes after the stage has been chosen for the request, because SetClientShowInfo below moves
    // the sequence on.
    m_ownerEntity.skillModule().SetEntitySkillCast(skill.id());
    SetClientShowInfo(skill);
    // Ends what is still shown before the new cast starts to play.
    SkillMgr::GetInstance().EndSkill(m_ownerEntity.entityID(), 0);
    SkillMgr::GetInstance().PlayCastSkill(m_ownerEntity.entityID(), skill.id(), targetID);
}

int UseSkillModule::GetCurSkillStage(const SkillSlot& slot) const {
    constexpr double GoesOnWithin = 2;
    if (slot.GetSkillStageNum() < 1)
        return -1;
    // The next stage follows if the last one was shown less than 2 seconds ago. With three stages,
    // 0 leads to 1, 1 to 2, and 2 back to 0; after a longer pause it is 0 again.
    if (m_state.shownSkill != slot.GetSkillID() || Clock::Time() - m_state.shownAt >= GoesOnWithin)
        return 0;
    return (m_state.shownStage + 1) % slot.GetSkillStageNum();
}

void UseSkillModule::SetClientShowInfo(const Skill& skill) {
    // The id shared by the stages, to be compared with the slot's, and not the id of this stage's
    // record.
    m_state.shownSkill = skill.skill_id();
    m_state.shownStage = skill.skill_stage();
    m_state.shownAt = Clock::Time();
    if (!skill.cd_info().has_trigger_cdinfo())
        return;
    const CfgTriggerCDInfo& started = skill.cd_info().trigger_cdinfo();
    // 800 milliseconds hold back the next cast for 0.8 seconds.
    m_state.clientShowCD = Clock::Time() + started.show_cd_ms() / 1000.0;
    // Stiffness begins at once on the client; SetCDInfo may later overwrite the entry with the
    // time the message gives.
    m_ownerEntity.skillCDModule().SetSkillCD(started.yingzhi_cd_id(), static_cast<float>(started.yingzhi_cd_ms()));
}

void UseSkillModule::StartCommonCD() {
    m_state.commonCD = Clock::Time() + C_COMMON_CD_VAL;
}

bool UseSkillModule::IsInCommonCDStaus() const {
    return Clock::Time() < m_state.commonCD;
}

bool UseSkillModule::IsInClientShowCDStatus() const {
    return Clock::Time() < m_state.clientShowCD;
}

void UseSkillModule::EndClientShowCD() {
    // The comparison is strict, so an end at this very moment is already over.
    m_state.clientShowCD = Clock::Time();
}

void UseSkillModule::SetCDInfo(const google::protobuf::RepeatedPtrField<PBProto::PBSkillCDInfo>& cooldowns) {
    // The message gives the time left, which is counted from its handling here.
    for (const PBProto::PBSkillCDInfo& cooldown : cooldowns)
        m_ownerEntity.skillCDModule().SetSkillCD(cooldown.cd_key(), static_cast<float>(cooldown.left_ms()));
}

std::int32_t UseSkillModule::FindAutoTarget(const SkillSlot& slot) {
    const CfgSkillSheet* const skill = slot.GetConfSkill();
    if (!skill || skill->shield_auto())
        return 0;
    const bool isForTheWeak = skill->hp_threshold() >= 1;
    // The threshold is in hit points, not percent: at 500 a character with 501 passes the skill
    // over and one with 500 may use it. Below 1 there is no such condition.
    if (isForTheWeak && m_ownerEntity.propertyModule().GetCurrentHp() > skill->hp_threshold())
        return 0;
    const Skill* const stage = slot.GetConfSkillLogic(GetCurSkillStage(slot));
    if (!IsCanCastSkill(stage) || !IsCanCastSkillNow(*stage))
        return 0;
    return UserTargetMgr::GetInstance().GetTargetBySkill(m_ownerEntity.entityID(), *stage);
}

UseSkillModule::Choice UseSkillModule::GetAutoSkillSlot(bool useSkill) {
    Choice best;
    int priority = -1;
    // Without skills slot 0 is the only candidate.
    const int count = useSkill ? SkillSlotMgr::SKILL_COUNT.Get() : 1;
    for (int i = 0; i < count; ++i) {
        const auto slot = SkillSlotMgr::GetInstance().GetSkillDataBySlot(m_ownerEntity.entityID(), i);
        const std::int32_t target = slot ? FindAutoTarget(*slot) : 0;
        // An empty slot has target 0 and is skipped before it is dereferenced. Equal priorities
        // keep the lower slot: 3, 5, 5 chooses slot 1.
        if (target == 0 || slot->GetConfSkill()->priority() <= priority)
            continue;
        priority = slot->GetConfSkill()->priority();
        best = {i, target};
    }
    return best;
}

void UseSkillModule::Clear() {
    // Forgets the stage sequence too, so the next skill starts with its first stage.
    m_state = {};
    m_PreShowSkillLogicID = 0;
}

}

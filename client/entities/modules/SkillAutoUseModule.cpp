/*
 * Holds wishes that could not be granted at once and tries them again on later updates. OnUpdate
 * grants at most one at a time: the change of look first, then the XP skill, then the waiting
 * skill. UseSkillModule records skills here and takes them back once they are cast.
 */
#include "client/entities/modules/SkillAutoUseModule.h"

#include "client/entities/kinds/UserEntity.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/UseSkillModule.h"

namespace Ombrin {

SkillAutoUseModule::SkillAutoUseModule(UserEntity& user) : BaseEntityModule(user), m_user(user) {}

void SkillAutoUseModule::SetTargetUseSkillID(std::int32_t id, bool force) {
    if (m_wishes.skill == 0 || force)
        m_wishes.skill = id;
}

void SkillAutoUseModule::ClearTargetSkill(std::int32_t id) {
    if (m_wishes.skill == id)
        m_wishes.skill = 0;
}

void SkillAutoUseModule::TryXPChange() {
    UseSkillModule* const skills = m_ownerEntity.useSkillModule();
    if (skills && skills->CheckUseSkillBySlot(0))
        CastXpSkill();
}

void SkillAutoUseModule::CastXpSkill() {
    // The wish goes before the status is checked, so it lapses when the XP status is already
    // active.
    m_wishes.xp = false;
    if (m_user.xp_status() == EXPStatusType::EXPStatus_Active)
        return;
    m_user.useSkillModule()->UseNotSlotSkillByID(m_user.cur_xpskill());
    m_user.useSkillModule()->StartCommonCD();
}

void SkillAutoUseModule::OnUpdate(float /*deltaTime*/) {
    UseSkillModule* const skills = m_ownerEntity.useSkillModule();
    if (!HasTargetSkill() || !skills)
        return;
    if (m_wishes.look || m_wishes.xp) {
        if (!skills->CheckUseSkillBySlot(0))
            return;
        // A wish for the XP skill stays for a later update.
        if (std::exchange(m_wishes.look, false))
            m_user.ChangeXpMode();
        else
            CastXpSkill();
        return;
    }
    // A refused skill stays. Success can also mean that the character has set out towards its
    // target, so the wish is dropped here too.
    if (!m_ownerEntity.moveModule().IsClientMoving() && skills->UseSkillByID(m_wishes.skill))
        m_wishes.skill = 0;
}

}

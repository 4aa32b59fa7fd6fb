// What the buttons of the skill bar do.

#include "client/characters/models/LingqiManager.h"
#include "client/config/CurrentScene.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/SkillAutoUseModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/ui/game/hud/SkillSlots.h"
#include "client/ui/game/hud/UISkillBarPanel.h"
#include "client/world/navigation/NavMeshManager.h"
#include "client/world/ways/AIController.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace {

// Whom the player's hand steers; none while it may not.
UserEntity* ManualUser() {
    UserEntity* const user = FindUser();
    return user && user->m_EnableManualOperation ? user : nullptr;
}

// A rider over blocked ground gets a message, but the user is returned all the same, so the
// message alone does not stop the caller.
UserEntity* CheckIsCanAttack() {
    UserEntity* const user = ManualUser();
    if (user && user->isRiding() && NavMeshManager::IsBlock(user->position(), engine::AreaMask{user->pathLayer()}))
        CallLuaMethodManager::ParseMsgCode(MOUNT_CANNOT_LAND);
    return user;
}

void UseSkillBySlot(UserEntity& user, int slot) {
    // The flag covers the skill's use and the call to the scripts. A return added in between would
    // leave it set.
    UseSkillModule::s_ActiveUseSkill = true;
    if (user.useSkillModule()->UseSkillBySlot(slot, {.tellsWhy = true}))
        CallLuaMethodManager::OnCallLuaMethod(ECLM_UseSkillBySlot);
    UseSkillModule::s_ActiveUseSkill = false;
}

// 0 for an empty place.
std::int32_t SkillIn(int slot) {
    const auto skill =
        SkillSlotMgr::GetInstance().GetSkillDataBySlot(EntityManager::GetInstance().userEntityID(), slot);
    return skill ? skill->GetSkillID() : 0;
}

}

void UISkillBarPanel::OnSkillAttack_0() {
    if (UserEntity* const user = CheckIsCanAttack())
        UseSkillBySlot(*user, HudSkills::Attack);
}

void UISkillBarPanel::OnUseSkill(int index) {
    constexpr double LongestWait = 1;
    UserEntity* const user = CheckIsCanAttack();
    // Indices count from 0 and slots from 1, so index 2 is the button of slot 3. The index is not
    // checked here and has to be one of the items.
    const auto& item = m_uiSkillBarItems[static_cast<std::size_t>(index)];
    const int slot = index + 1;
    if (!user || !item)
        return;
    // This has to come before the question for a lock, or a locked button of an empty wing slot
    // would lead to a plain attack instead of its message.
    if (slot == LingqiManager::WingSkillSlotID() && SkillIn(slot) == 0)
        CallLuaMethodManager::ParseMsgCode(LingqiManager::WingSkillLockMsgID());
    else if (item->IsLocked())
        UseSkillBySlot(*user, HudSkills::Attack);
    else if (item->m_PressTime <= engine::Clock::Time() + LongestWait && !item->IsInCD())
        UseSkillBySlot(*user, slot);
}

void UISkillBarPanel::OnSkillMarry() {
    // An empty slot hands 0 to the scripts.
    CallLuaMethodManager::TryUseMarrySkill(SkillIn(HudSkills::Marry));
}

void UISkillBarPanel::OnSkillChange() {
    UserTargetMgr::GetInstance().ChangeTarget();
}

void UISkillBarPanel::OnXpClick() {
    UserEntity* const user = ManualUser();
    if (!user)
        return;
    if (CurrentScene().forbid_use_xp())
        CallLuaMethodManager::ParseMsgCode(FORBID_XP);
    else
        user->skillAutoUseModule()->SetRequestXPChange();
}

void UISkillBarPanel::OnClickAutoBtn() {
    UserEntity* const user = ManualUser();
    if (!user)
        return;
    // The button switches back and forth: from None it starts the automatic fight, from any other
    // state it ends what runs.
    if (user->autoState() == UserEntity::AutoState::None) {
        // The task's target is reset first, so the fight does not start with it still set.
        UserTargetMgr::GetInstance().SetTaskNpcId(0);
        user->StartAutoFight();
        return;
    }
    // The state may be another than fighting, so task tracking and the AI of the user and his pet
    // are stopped as well as the fight.
    user->SetAutoState(UserEntity::AutoState::None);
    CallLuaMethodManager::StopTaskAutoTrack();
    AIControllerManager::StopUserAndUserPetAI(Stop_NewRequest);
    user->StopAutoFight();
}

void UISkillBarPanel::OnClickSwitchBtn() {
    CallLuaMethodManager::SwitchOccu();
}

void UISkillBarPanel::ShowSkillTip(int index, bool isLongPress) {
    const std::int32_t skill = SkillIn(index + 1);
    // An empty slot shows no tip, neither for a long press nor otherwise.
    if (skill != 0 && isLongPress)
        CallLuaMethodManager::OnLongPressSkill(skill);
    else if (skill != 0)
        CallLuaMethodManager::OnEnterSkill(skill);
}

void UISkillBarPanel::ShowXpTip(bool isLongPress) {
    // Unlike the click, the tip does not ask for manual operation, so it can be read while the
    // player may not steer.
    const UserEntity* const user = FindUser();
    if (!user)
        return;
    if (isLongPress)
        CallLuaMethodManager::OnLongPressSkill(user->cur_xpskill());
    else
        CallLuaMethodManager::OnEnterSkill(user->cur_xpskill());
}

void UISkillBarPanel::HideSkillTip() {
    CallLuaMethodManager::OnExitSkill();
}

}

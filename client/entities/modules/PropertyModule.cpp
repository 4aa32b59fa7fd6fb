#include "client/entities/modules/PropertyModule.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/config/SettingMgr.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/PowerSaving.h"
#include "client/entities/combat/SkillMgr.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/LookModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Timers.h"

namespace Ombrin {

using Common::AttachedFxManager;
using namespace Common::ClientEvent;

namespace {

// The scripts are asked once a frame, whoever wants to know.
template <class Remembered, class Ask>
auto AskOnceAFrame(Remembered& remembered, std::int32_t entityId, const Ask& ask) {
    if (std::exchange(remembered.frame, engine::Clock::Frame()) != engine::Clock::Frame())
        remembered.value = ask(entityId);
    return remembered.value;
}

// Servers may name any numbers. The end of the scale stands for what lies beyond it.
std::int64_t Sum(std::int64_t a, std::int64_t b) {
    std::int64_t sum = 0;
    const bool isBeyond = __builtin_add_overflow(a, b, &sum);
    using Scale = std::numeric_limits<std::int64_t>;
    return !isBeyond ? sum : b > 0 ? Scale::max() : Scale::min();
}

}

int PropertyModule::Fight_Mode() {
    if (!m_values.scriptFightMode)
        m_values.scriptFightMode = CallLuaMethodManager::GetEntityFightMode(m_OwnerEntity.entityID());
    return *m_values.scriptFightMode;
}

std::int64_t PropertyModule::maxHp() {
    return AskOnceAFrame(m_values.maxHp, m_OwnerEntity.entityID(), CallLuaMethodManager::GetEntityMaxHp);
}

void PropertyModule::SetMaxHp(std::int64_t hp) {
    if (hp == m_values.maxHp.value)
        return;
    m_values.maxHp.value = hp;
    CallLuaMethodManager::SetEntityMaxHp(m_OwnerEntity.entityID(), hp);
}

int PropertyModule::currentAp() {
    return AskOnceAFrame(m_values.currentAp, m_OwnerEntity.entityID(), CallLuaMethodManager::GetEntityCurAp);
}

int PropertyModule::maxAp() {
    return AskOnceAFrame(m_values.maxAp, m_OwnerEntity.entityID(), CallLuaMethodManager::GetEntityMaxAp);
}

float PropertyModule::hpPercent() {
    const std::int64_t max = maxHp();
    return max <= 0 ? 0 : static_cast<float>(m_values.currentHp) / static_cast<float>(max);
}

void PropertyModule::SetCurHp(std::int64_t hp, bool callLua) {
    if (hp == m_values.currentHp)
        return;
    m_values.currentHp = hp;
    m_values.isHpToTell |= callLua;
}

void PropertyModule::SetCurrentHp(std::int64_t hp, bool updateActualHp) {
    SetCurHp(hp);
    if (updateActualHp)
        m_values.actualHp = hp;
}

void PropertyModule::AddHp(std::int64_t change) {
    SetCurHp(std::min(Sum(m_values.currentHp, change), maxHp()));
}

void PropertyModule::ReduceHp(std::int64_t change) {
    SetCurHp(std::max<std::int64_t>(Sum(m_values.currentHp, -change), 0));
}

void PropertyModule::SetCurActualHp(std::int64_t hp) {
    m_values.actualHp = hp;
    ++m_values.pendingActions;
}

void PropertyModule::RevertCurActualHp() {
    if (m_values.pendingActions > 0 && --m_values.pendingActions == 0)
        SetCurHp(m_values.actualHp);
}

void PropertyModule::OnUpdate() {
    if (std::exchange(m_values.isHpToTell, false))
        CallLuaMethodManager::SetEntityCurHp(m_OwnerEntity.entityID(), m_values.currentHp);
}

void PropertyModule::Clear() {
    BaseEntityModule::Clear();
    m_values = {};
    Radius = 0.5f;
}

void PropertyModule::SetDeath(bool showDeadImmediately, std::int32_t /*killEntityId*/) {
    const std::int32_t id = m_OwnerEntity.entityID();
    UserEntity* const user = EntityManager::GetInstance().userEntity();
    if (user && UserTargetMgr::GetInstance().GetTargetID() == id)
        user->TargetChangedNotify();

    const engine::Ref<BaseEntityModule> life = this;
    ClientEventManager::Raise(CE_Entity_Death, {id});
    ClientEventManager::RaiseInLua(CE_Entity_Death, {id});
    // Somebody may have removed the entity when it died.
    if (!life)
        return;
    m_OwnerEntity.stateManager().animator().SetState(EAniStateType::Dead, true, EAllowMoveType::NotAllow);
    SkillMgr::GetInstance().StopSkill(id, 0);
    m_OwnerEntity.OnDeath(showDeadImmediately);
}

void PropertyModule::OnDeath() {
    const std::int32_t fx = m_OwnerEntity.deathAttachFxID();
    if (fx > 0 && !PowerSaving::IsPowerSaving())
        AttachedFxManager::GetInstance().AddFxByAnimationID4EntityByID(fx, m_OwnerEntity.entityID());
    engine::Timers::After(Common::SettingMgr::GetInstance().death_delay_time(),
                          engine::Bind<&PropertyModule::DelayPlayDeath>(this));
}

void PropertyModule::DelayPlayDeath(float /*elapsed*/) {
    const std::int32_t fx = m_OwnerEntity.deathReplaceAttachFxID();
    if (fx <= 0 || !m_OwnerEntity.entityDisplay().isReady())
        return;
    if (!PowerSaving::IsPowerSaving())
        AttachedFxManager::GetInstance().AddFxByAnimationID4EntityByID(fx, m_OwnerEntity.entityID());
    m_OwnerEntity.lookModule().SetReplaced(true);
    m_OwnerEntity.lookModule().Update();
    CallLuaMethodManager::RemoveEntityHeadInfo(m_OwnerEntity.entityID());
}

void PropertyModule::SetRevive() {
    // What death has put off is not to happen any more, and what it has hidden is to be seen again.
    engine::Timers::Cancel(engine::Bind<&PropertyModule::DelayPlayDeath>(this));
    if (m_OwnerEntity.lookModule().isReplaced()) {
        m_OwnerEntity.lookModule().SetReplaced(false);
        m_OwnerEntity.ShowHeadInfo();
    }

    const engine::Ref<BaseEntityModule> life = this;
    ClientEventManager::Raise(CE_Entity_Revive, {m_OwnerEntity.entityID(), true});
    if (life)
        m_OwnerEntity.stateManager().animator().SetState(EAniStateType::Born, true, EAllowMoveType::Allow_All);
}

}

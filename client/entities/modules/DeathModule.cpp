/*
 * Shows a character's death once and takes it back on revival. OnUpdate notices a death that has
 * not been shown and starts SetDeathState, which tells the listeners, stops the character and ends
 * in the owner's OnDeath. The OnDeath here starts the effects and a timer for DelayPlayDeath,
 * which may put something else in the body's place; SetReviveState cancels that timer and undoes
 * the replacement. The flag m_isShown links them: it is set before the listeners hear of the death
 * and cleared by revival and by Clear.
 */
#include "client/entities/modules/DeathModule.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/config/SettingMgr.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/XjClockMgr.h"
#include "client/entities/combat/SkillMgr.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/LookModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/input/PowerSaving.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Timers.h"
#include "schema/config/creature.pb.h"

namespace Ombrin {

using namespace Common::ClientEvent;

namespace {

void ShowEffects(std::int32_t id, const CharacterEntity& entity) {
    // An id of 0 or below stands for no effect.
    if (id > 0 && !PowerSaving::IsPowerSaving())
        Common::AttachedFxManager::GetInstance().AddFxByAnimationID4EntityByID(id, entity.entityID());
}

}

bool DeathModule::LiesDead() const {
    // Between the dying and the next OnUpdate the owner is dead but this still answers false.
    return m_isShown && m_ownerEntity.IsDead();
}

void DeathModule::OnUpdate(float /*deltaTime*/) {
    if (!m_isShown && m_ownerEntity.IsDead())
        SetDeathState();
}

void DeathModule::SetDeathState(bool showDeadImmediately) {
    // Set first, so that a listener that asks LiesDead during the events below already gets true
    // for a dead owner, and OnUpdate can't start the death a second time.
    m_isShown = true;
    // Copied because the Lua event below still needs it when a listener of the first event has
    // removed the entity.
    const std::int32_t id = m_ownerEntity.entityID();
    UserEntity* const user = FindUser();
    if (user && UserTargetMgr::GetInstance().GetTargetID() == id)
        user->TargetChangedNotify();

    // Turns false when this module is destroyed. After the events no member may be touched before
    // it has been tested.
    const engine::Ref<BaseEntityModule> life = this;
    ClientEventManager::Raise(CE_Entity_Death, {id});
    ClientEventManager::RaiseInLua(CE_Entity_Death, {id});
    // Somebody may have removed the entity when it died.
    if (!life)
        return;
    m_ownerEntity.stateManager().animator().SetState({EAniStateType::Dead, true, EAllowMoveType::NotAllow});
    SkillMgr::GetInstance().StopSkill(id, 0);
    m_ownerEntity.OnDeath(showDeadImmediately);
}

void DeathModule::OnDeath() {
    const Common::Config::CfgCreatureArtSheet* const art = m_ownerEntity.cfgCreatureArtSheet();
    // The creature's own effect goes before that of its art sheet: with 5 and 7 it is 5, with 0
    // and 7 it is 7. Without an art sheet the result is 0 and nothing is shown.
    const std::int32_t own = art ? m_ownerEntity.cfgCreatureSheet()->client_info().death_fx_id() : 0;
    ShowEffects(art && own == 0 ? art->death_fx_id() : own, m_ownerEntity);
    // SetReviveState cancels this by binding the same method to the same object, so the two
    // bindings must stay alike.
    engine::Timers::After(Common::SettingMgr::GetInstance().death_delay_time(),
                          engine::Bind<&DeathModule::DelayPlayDeath>(this));

    m_ownerEntity.SetEntityState(EEntityStateType::EEntityState_Death);
    const std::int32_t id = m_ownerEntity.entityID();
    CallLuaMethodManager::UpdateEntityState(id, 1);
    UserTargetMgr::GetInstance().OnEntityDie(id);
}

// Some leave something else in the place of the body.
void DeathModule::DelayPlayDeath(float /*elapsed*/) {
    // Read when the delay is over, not when it began. Without a replacement effect, or while the
    // display isn't ready, the body stays as it is.
    const Common::Config::CfgCreatureArtSheet* const art = m_ownerEntity.cfgCreatureArtSheet();
    if (!art || art->death_replace_fx_id() <= 0 || !m_ownerEntity.entityDisplay().isReady())
        return;
    ShowEffects(art->death_replace_fx_id(), m_ownerEntity);
    // The mark alone is not enough here, Update follows it. SetReviveState later reads the mark to
    // know whether the head info has to come back.
    m_ownerEntity.lookModule().SetReplaced(true);
    m_ownerEntity.lookModule().Update();
    CallLuaMethodManager::RemoveEntityHeadInfo(m_ownerEntity.entityID());
}

void DeathModule::SetReviveState() {
    // The owner must have left its dead state by the next OnUpdate, or its death is shown again.
    m_isShown = false;
    // What death has put off is not to happen any more, and what it has hidden is to be seen again.
    engine::Timers::Cancel(engine::Bind<&DeathModule::DelayPlayDeath>(this));
    if (m_ownerEntity.lookModule().isReplaced()) {
        m_ownerEntity.lookModule().SetReplaced(false);
        m_ownerEntity.ShowHeadInfo();
    }

    // Listeners may remove the entity on revival as well, so the animator is touched only if the
    // module is still there.
    const engine::Ref<BaseEntityModule> life = this;
    ClientEventManager::Raise(CE_Entity_Revive, {m_ownerEntity.entityID(), true});
    if (life)
        m_ownerEntity.stateManager().animator().SetState({EAniStateType::Born, true, EAllowMoveType::Allow_All});
}

void DeathModule::Clear() {
    BaseEntityModule::Clear();
    // Without this a module used again would take the next death for one already shown.
    m_isShown = false;
}

void DeathModule::SlowMotion(float seconds) {
    constexpr float Slow = 0.2f;
    engine::Clock::SetTimeScale(Slow);
    // The delay is scaled like the game: for 5 seconds it is 1, which takes 5 seconds of normal
    // time on a clock slowed to a fifth. The lambda captures nothing, so it doesn't need the
    // entity.
    XjClockMgr::GetInstance().Add(Slow * seconds, engine::Delegate<void()>([] { engine::Clock::SetTimeScale(1); }));
}

}

/*
 * Switches characters between their full look and a fake in timed passes that share one State.
 * UpdateEntityInfo opens a pass once the interval is over, CheckHideEntity then makes a character
 * fake at once or queues it, and UpdateEntityVisible goes through the queues and shows those that
 * qualify. They must run in that order within a frame, since each later step relies on isComputing
 * and the lists as the earlier ones left them. IsUseFake stands apart and gives a first answer for
 * a character under construction.
 */
#include "client/entities/manager/EntityVisibilityManager.h"

#include "client/config/CurrentScene.h"
#include "client/config/SettingMgr.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MountModule.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

struct EntityVisibilityManager::State {
    double flushTime = 0;
    bool isComputing = true;
    bool hasScene = false;
    // Who may be shown again, also when its owner only hides it in this frame. Enemies come first.
    std::vector<engine::Ref<CharacterEntity>> enemies, others;
};

EntityVisibilityManager::State& EntityVisibilityManager::Now() {
    return engine::Service<State>::Get();
}

namespace {

bool IsEnemyPlayer(const CharacterEntity& entity) {
    const EEntityLogicType logic = entity.entityLogicType();
    return entity.IsPlayer() &&
           (logic == EEntityLogicType::EEntityLogic_Enemy || logic == EEntityLogicType::EEntityLogic_ButcherPlayer);
}

// From the second on entities are fake, up to the first they are shown; one between them stays as it is.
float ShowDistance() {
    // A 0 in the scene's record means that it has no distance of its own, so the general setting
    // applies.
    const float own = CurrentScene().client().show_distance();
    return own != 0 ? own : Common::SettingMgr::GetInstance().show_dis();
}

float HideDistance() {
    const float own = CurrentScene().client().delta_distance();
    // With a show distance of 30 and a delta of 5, a character at 32 keeps its present look and
    // one at 35 turns fake.
    return ShowDistance() + (own != 0 ? own : Common::SettingMgr::GetInstance().delta_dis());
}

bool IsOwnerFake(const CharacterEntity& entity) {
    const BaseEntity* const owner = FindEntity(entity.ownerID());
    return owner && owner->isUseFake();
}

}

void EntityVisibilityManager::OnChangeSceneInit() {
    // Lets the next UpdateEntityInfo open a pass without waiting out the old interval.
    Now().flushTime = 0;
    Now().hasScene = true;
}

void EntityVisibilityManager::UpdateEntityInfo() {
    State& state = Now();
    // Before the first scene isComputing keeps its initial true, so CheckHideEntity still
    // refreshes distances but queues nobody.
    if (!state.hasScene)
        return;
    const double now = engine::Clock::Time();
    state.isComputing = now > state.flushTime;
    if (!state.isComputing)
        return;
    state.flushTime = now + Common::SettingMgr::GetInstance().flush_interval();
    state.enemies.clear();
    state.others.clear();
}

void EntityVisibilityManager::CheckHideEntity(CharacterEntity& entity) {
    State& state = Now();
    if (!state.isComputing || !FindUser())
        return;
    entity.UpdateEntityDistance();
    if (!state.hasScene || entity.IsMyEntity() || entity.isAlwaysVisibility())
        return;
    // Whoever need not be hidden is queued, even if shown already; TryShowEntity passes over
    // those.
    if (CheckEntityNeedHide(entity))
        entity.OnChangeShowState(true);
    else
        (IsEnemyPlayer(entity) ? state.enemies : state.others).push_back(entity);
}

bool EntityVisibilityManager::CheckEntityNeedHide(const CharacterEntity& entity) {
    const EntityManager& entities = EntityManager::GetInstance();
    if (entity.isUseFake() || IsMustShowEntity(entity))
        return false;
    return IsOwnerFake(entity) || (entity.IsPlayer() && entities.isOutMaxShowPlayer()) ||
           (entity.IsPetEntity() && !entities.canShowPet()) || entity.userDistance() >= HideDistance();
}

bool EntityVisibilityManager::IsMustShowEntity(const CharacterEntity& entity) {
    const UserEntity* const user = FindUser();
    if (!user)
        return false;
    const std::int32_t id = entity.entityID();
    return entity.isAlwaysVisibility() || UserTargetMgr::GetInstance().GetTargetID() == id ||
           entity.mountModule().driverEntityID() == user->entityID() || user->mountModule().driverEntityID() == id;
}

void EntityVisibilityManager::TryShowEntity(CharacterEntity& entity) {
    const EntityManager& entities = EntityManager::GetInstance();
    if (!entity.isUseFake() || !entities.userEntity())
        return;
    // The owner is asked about again, as it may have turned fake after this character was queued.
    const bool staysFake = entity.userDistance() > ShowDistance() || IsOwnerFake(entity) ||
                           (entity.IsPlayer() && !entities.canShowPlayer()) ||
                           (entity.IsPet() && !entities.canShowPet());
    if (!staysFake || IsMustShowEntity(entity))
        entity.OnChangeShowState(false);
}

void EntityVisibilityManager::UpdateEntityVisible() {
    State& state = Now();
    if (!state.isComputing)
        return;
    for (auto* const candidates : {&state.enemies, &state.others}) {
        // Taking the list out leaves it empty, so nobody is tried twice in a pass. canShowPlayer
        // is asked anew for each player, which gives enemies the first chance at what room is
        // left.
        for (const engine::Ref<CharacterEntity>& entity : std::exchange(*candidates, {})) {
            if (entity)
                TryShowEntity(*entity);
        }
    }
}

bool EntityVisibilityManager::IsUseFake(CharacterEntity& entity) {
    if (entity.IsUser() || IsMustShowEntity(entity))
        return false;
    // Distance does not count for players here; a later pass applies it.
    if (entity.IsPlayer())
        return !EntityManager::GetInstance().canShowPlayer();
    // It has no place yet but that of its record.
    const PBProto::PBPosition& pos = entity.pbEntityData()->pos();
    // UpdateEntityDistance needs this position, so it must be set first.
    entity.OnlySetPosition({pos.x(), pos.y(), pos.z()});
    entity.UpdateEntityDistance();
    return Now().hasScene && entity.userDistance() >= ShowDistance();
}

}

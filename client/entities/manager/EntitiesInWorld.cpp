#include "client/entities/manager/EntitiesInWorld.h"

#include "client/core/utilities/Utils.h"
#include "client/entities/combat/FightSettingConfigManager.h"
#include "client/entities/combat/ShortcutOptionManager.h"
#include "client/entities/combat/SkillMgr.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/ClientEntityManager.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MountModule.h"
#include "client/world/ways/AIController.h"

namespace Ombrin {

using engine::Ref;
using engine::Vector3;

namespace {

UserEntity* TheUser() {
    return EntityManager::GetInstance().userEntity();
}

std::optional<Quarry> QuarryOf(const BaseEntity* entity) {
    if (!entity)
        return {};
    Vector3 place = entity->position();
    if (const auto* const creature = dynamic_cast<const NPCEntity*>(entity); creature && !creature->isFlying())
        place.y = Utils::ComputePosHeight(place);
    return Quarry{place, entity->entityID(), entity->IsDead()};
}

PlayerCopy CopyOf(const PlayerEntity* player, bool showsWeapon) {
    constexpr int AnyLayer = -1;
    constexpr bool IsInPanel = true;
    if (!player)
        return {};
    return {player->GetCloneEntityInstance(AnyLayer, showsWeapon, IsInPanel), player->Occupation(),
            player->weapon_occu()};
}

}

Ref<Walker> EntitiesInWorld::User() {
    const AIController* const controller = TheUser() ? AIControllerManager::UserController() : nullptr;
    return controller ? controller->walker() : nullptr;
}

void EntitiesInWorld::ForgetFight() {
    UserTargetMgr::GetInstance().SetTaskNpcId(0);
    if (!TheUser())
        return;
    TheUser()->SetAutoAttack(false);
    SkillMgr::GetInstance().SetSkillOver(TheUser()->entityID());
}

void EntitiesInWorld::ApplyMarkedPosition() {
    if (TheUser())
        TheUser()->SetMarkPos();
}

void EntitiesInWorld::SetEnableAutoTaskTrack(bool active) {
    if (TheUser())
        TheUser()->SetEnableAutoTaskTrack(active);
}

void EntitiesInWorld::StopTaskAutoTrack() {
    if (TheUser())
        TheUser()->StopTaskAutoTrack();
}

bool EntitiesInWorld::IsAutoFight() {
    return TheUser() && TheUser()->IsAutoFight();
}

void EntitiesInWorld::StartAutoFight() {
    if (TheUser())
        TheUser()->StartAutoFight(false);
}

void EntitiesInWorld::StopAutoFight() {
    if (TheUser())
        TheUser()->StopAutoFight();
}

void EntitiesInWorld::ResetHangupPosition() {
    // The walk that led here is not over yet.
    constexpr bool Forced = true;
    if (TheUser())
        TheUser()->ResetHangupPos(Forced);
}

bool EntitiesInWorld::AttacksPlayersFirst() {
    return TheUser() && TheUser()->isAttackPlayerFirst;
}

void EntitiesInWorld::SetAttacksPlayersFirst(bool first) {
    if (TheUser())
        TheUser()->isAttackPlayerFirst = first;
}

void EntitiesInWorld::ClearFightBack(int code, bool hasCooldown) {
    UserTargetMgr::GetInstance().ClearFightBackPlayer(code, hasCooldown);
}

void EntitiesInWorld::ChooseStateMachine() {
    if (TheUser())
        TheUser()->ChangeFsm();
}

void EntitiesInWorld::StopSkill() {
    if (TheUser())
        SkillMgr::GetInstance().StopSkill(TheUser()->entityID(), 0);
}

void EntitiesInWorld::ReportPosition() {
    constexpr bool Forced = true;
    if (TheUser())
        TheUser()->SendMoveReport(Forced);
}

void EntitiesInWorld::Push(Vector3 direction) {
    if (TheUser())
        TheUser()->ChangeDirMove(direction);
}

void EntitiesInWorld::EndPush() {
    if (TheUser())
        TheUser()->StopDirMove();
}

void EntitiesInWorld::SetFlyState(EFlyStateType state) {
    constexpr bool TellsServer = false;
    if (TheUser())
        TheUser()->SetFlyStatus(state, TellsServer);
}

void EntitiesInWorld::SetTarget(std::int32_t entityId) {
    UserTargetMgr::GetInstance().SetTargetForUserEntity(entityId);
}

std::optional<Quarry> EntitiesInWorld::Find(std::int32_t entityId) {
    return QuarryOf(EntityManager::GetInstance().GetEntity(entityId));
}

std::optional<Quarry> EntitiesInWorld::FindBySheet(std::int32_t sheetId) {
    return QuarryOf(EntityManager::GetInstance().GetEntityBySheetID(sheetId));
}

std::optional<std::pair<Quarry, std::int32_t>> EntitiesInWorld::FindGatherable(std::int32_t entityId) {
    const auto* const entity = EntityManager::GetInstance().GetEntity<CharacterEntity>(entityId);
    if (!entity || entity->entityLogicType() != EEntityLogicType::EEntityLogic_GatherNpc)
        return {};
    return std::pair(*QuarryOf(entity), entity->cfgCreatureSheetID());
}

bool EntitiesInWorld::HasClientEntity(std::int32_t sheetId) {
    return ClientEntityManager::GetInstance().IsExist(sheetId);
}

std::optional<Vector3> EntitiesInWorld::ClientEntityPlace(std::int32_t sheetId, bool autoTarget) {
    return ClientEntityManager::GetInstance().GetSimpleEntityPos(sheetId, autoTarget);
}

float EntitiesInWorld::FightHeight() {
    return FightSettingConfigManager::GetInstance().GetAtkHeightRange();
}

void EntitiesInWorld::ResolveTouch(const std::vector<std::int32_t>& entityIds) {
    ShortcutOptionManager::GetInstance().Resolve(entityIds);
}

engine::Transform* EntitiesInWorld::BodyOf(Body body) {
    const CharacterEntity* owner = TheUser();
    if (body == Body::Pet)
        owner = EntityManager::GetInstance().userPetEntity();
    if (!owner)
        return nullptr;
    Ref<Common::ActorInstance> shown = owner->entityDisplay().ActorInstance();
    if (shown && body == Body::Mount && owner->mountModule().riding())
        shown = owner->mountModule().mountInstance();
    return shown ? &shown->GetTransform() : nullptr;
}

void EntitiesInWorld::SetWatchesCutscene(bool watches) {
    using State = UserEntity::UserGameState;
    if (TheUser())
        TheUser()->SetUserGameState(watches ? State::PlayCutscene : State::Normal);
}

void EntitiesInWorld::ShowShadows(bool show) {
    EntityManager::GetInstance().ChangeAllShadowShowState(show);
}

PlayerCopy EntitiesInWorld::CopyOfUser(bool showsWeapon) {
    return CopyOf(TheUser(), showsWeapon);
}

PlayerCopy EntitiesInWorld::CopyOfPlayer(std::int32_t roleId, bool showsWeapon) {
    return CopyOf(EntityManager::GetInstance().GetPlayerEntityByRoleID(roleId), showsWeapon);
}

}

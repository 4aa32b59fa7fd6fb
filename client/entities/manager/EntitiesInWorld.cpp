/*
 * Turns requests from the world side into calls on the player's entity, the entity list and the
 * combat managers. The player is looked up anew through FindUser, and a request that needs him
 * does nothing, or gives an empty answer, while there is none. The place of a creature comes from
 * the live entity if it is in the current scene, else from the scene's sheet.
 */
#include "client/entities/manager/EntitiesInWorld.h"

#include "client/characters/models/PlayerInstanceUtils.h"
#include "client/config/CurrentScene.h"
#include "client/config/SheetCfgManager.h"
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
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/world/ways/AIController.h"
#include "schema/config/creature.pb.h"
#include "schema/protocol/common.pb.h"

namespace Ombrin {

using engine::Ref;
using engine::Vector3;

namespace {

// Empty for a null entity only. An NPC that does not fly has its y replaced by the computed
// height; other kinds keep their position as it is.
std::optional<Quarry> QuarryOf(const BaseEntity* entity) {
    if (!entity)
        return {};
    Vector3 place = entity->position();
    if (const auto* const creature = dynamic_cast<const NPCEntity*>(entity); creature && !creature->isFlying())
        place.y = Utils::ComputePosHeight(place);
    return Quarry{place, entity->entityID(), entity->IsDead()};
}

PlayerCopy CopyOf(const PlayerEntity* player, bool showsWeapon) {
    if (!player)
        return {};
    return {player->GetCloneEntityInstance({.is_show_weapon = showsWeapon}), player->Occupation(),
            player->weapon_occu()};
}

}

Ref<Walker> EntitiesInWorld::User() {
    // No controller is asked for while there is no player, so no walker is given without him.
    const AIController* const controller = FindUser() ? AIControllerManager::UserController() : nullptr;
    return controller ? controller->walker() : nullptr;
}

void EntitiesInWorld::StopTaskAutoTrack() {
    if (FindUser())
        FindUser()->StopTaskAutoTrack();
}

void EntitiesInWorld::FightHere(std::int32_t sheetId) {
    // Auto fight that already runs keeps its target: only a fresh start picks a creature of that
    // sheet, and if there is none the target is left alone. FindUser is asked again each time,
    // since the calls between may remove entities.
    if (FindUser() && !FindUser()->IsAutoFight()) {
        FindUser()->StartAutoFight();
        if (const BaseEntity* const wanted = EntityManager::GetInstance().GetEntityBySheetID(sheetId))
            SetTarget(wanted->entityID());
    }
    // The walk that led here is not over yet.
    if (FindUser())
        FindUser()->ForceHangupPos();
}

void EntitiesInWorld::StopSkill() {
    if (FindUser())
        SkillMgr::GetInstance().StopSkill(FindUser()->entityID(), 0);
}

void EntitiesInWorld::ReportPosition() {
    if (FindUser())
        FindUser()->SendMoveReport(ReportWhen::Now);
}

void EntitiesInWorld::Push(Vector3 direction) {
    if (FindUser())
        FindUser()->ChangeDirMove(direction);
}

void EntitiesInWorld::EndPush() {
    if (FindUser())
        FindUser()->StopDirMove();
}

void EntitiesInWorld::SetFlyState(EFlyStateType state) {
    if (FindUser())
        FindUser()->SetFlyStatus(state, {.markServer = false});
}

void EntitiesInWorld::SetTarget(std::int32_t entityId) {
    UserTargetMgr::GetInstance().SetTargetForUserEntity(entityId);
}

std::optional<Quarry> EntitiesInWorld::Find(std::int32_t entityId) {
    return QuarryOf(FindEntity(entityId));
}

std::optional<std::pair<Quarry, std::int32_t>> EntitiesInWorld::FindGatherable(std::int32_t entityId) {
    const auto* const entity = FindCharacter(entityId);
    if (!entity || entity->entityLogicType() != EEntityLogicType::EEntityLogic_GatherNpc)
        return {};
    // QuarryOf is empty for null alone, which is ruled out above, so there is a value to take.
    return std::pair(*QuarryOf(entity), entity->cfgCreatureSheetID());
}

bool EntitiesInWorld::HasClientEntity(std::int32_t sheetId) {
    return ClientEntityManager::GetInstance().IsExist(sheetId);
}

// Tries the live entity first, then the creature list of the scene's sheet. Only a live entity can
// become the target, as a record in the sheet gives no entity id. Asked for NPC 12 in scene 3
// while the player is in scene 5, it skips the entities and returns the born position just as the
// sheet has it.
std::optional<Vector3> EntitiesInWorld::GetTrackPosition(std::int32_t sceneId, std::int32_t npcId, bool auto_target) {
    const bool isHere = sceneId == CurrentScene().id();
    if (const auto near = isHere ? QuarryOf(EntityManager::GetInstance().GetEntityBySheetID(npcId)) : std::nullopt) {
        if (auto_target)
            UserTargetMgr::GetInstance().SetTargetForUserEntity(near->entityId);
        return near->place;
    }
    const auto* const scene = Common::FindSheet<Common::Config::CfgSceneSheet>(sceneId);
    if (!scene) {
        CallLuaMethodManager::ParseMsgCode(SCENE_CONFIG_NOT_EXIST, {sceneId});
        return {};
    }
    if (!scene->has_creatures())
        return {};
    for (const Common::Config::CfgCreatureInfo& creature : scene->creatures().creature()) {
        if (creature.sheet_id() != npcId)
            continue;
        const Common::Config::CfgBornPosition& born = creature.born_pos();
        Vector3 place(born.x(), born.y(), born.z());
        // The height is computed in the current scene alone; for another, the y of the sheet
        // stands.
        if (isHere && !creature.fly())
            place.y = Utils::ComputePosHeight(place);
        return place;
    }
    CallLuaMethodManager::ParseMsgCode(SCENE_NPC_NOT_EXIST);
    return {};
}

std::optional<Vector3> EntitiesInWorld::PlaceOf(std::int32_t sceneId, std::int32_t sheetId, bool autoTarget) {
    // An id without a creature sheet is not refused here but goes on to GetTrackPosition, which
    // may still find it among the entities or in the scene.
    const auto* const sheet = Common::FindSheet<Common::Config::CfgCreatureSheet>(sheetId);
    return sheet && sheet->creature_type() == PBProto::ECreature_ClientNpc
               ? ClientEntityManager::GetInstance().GetSimpleEntityPos(sheetId, autoTarget)
               : GetTrackPosition(sceneId, sheetId, autoTarget);
}

float EntitiesInWorld::FightHeight() {
    return FightSettingConfigManager::GetInstance().GetAtkHeightRange();
}

void EntitiesInWorld::ResolveTouch(const std::vector<std::int32_t>& entityIds) {
    ShortcutOptionManager::GetInstance().Resolve(entityIds);
}

engine::Transform* EntitiesInWorld::BodyOf(Body body) {
    const CharacterEntity* owner = FindUser();
    if (body == Body::Pet)
        owner = FindUserPet();
    if (!owner)
        return nullptr;
    // On foot, Body::Mount gives the player's own body. While he rides, an empty mountInstance
    // gives null and not the rider.
    Ref<Common::ActorInstance> shown = owner->entityDisplay().ActorInstance();
    if (shown && body == Body::Mount && owner->mountModule().riding())
        shown = owner->mountModule().mountInstance();
    return shown ? &shown->GetTransform() : nullptr;
}

void EntitiesInWorld::SetWatchesCutscene(bool watches) {
    using State = UserEntity::UserGameState;
    if (!FindUser())
        return;
    // The end of a cutscene sets Normal, whatever the state was before it. State and task tracking
    // change as a pair, so a call with true needs one with false after it.
    FindUser()->SetUserGameState(watches ? State::PlayCutscene : State::Normal);
    FindUser()->SetEnableAutoTaskTrack(!watches);
}

void EntitiesInWorld::ShowShadows(bool show) {
    EntityManager::GetInstance().ChangeAllShadowShowState(show);
}

PlayerCopy EntitiesInWorld::CopyOfUser(bool showsWeapon) {
    return CopyOf(FindUser(), showsWeapon);
}

PlayerCopy EntitiesInWorld::CopyOfPlayer(std::int32_t roleId, bool showsWeapon) {
    return CopyOf(EntityManager::GetInstance().GetPlayerEntityByRoleID(roleId), showsWeapon);
}

}

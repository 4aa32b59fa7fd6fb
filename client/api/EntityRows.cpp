// What scripts do with the things of the game world, by their ids.

#include "client/api/ApiTables.h"
#include "client/api/EntityLookup.h"
#include "client/config/CurrentScene.h"
#include "client/core/base/ClientEventManager.h"
#include "client/entities/combat/AnimationFxManager.h"
#include "client/entities/combat/ShortcutOptionManager.h"
#include "client/entities/combat/SkillMgr.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/manager/ClientEntityManager.h"
#include "client/entities/modules/CompanionEffects.h"
#include "client/entities/modules/DeathModule.h"
#include "client/entities/modules/DongzuoModule.h"
#include "client/entities/modules/LookModule.h"
#include "client/entities/modules/MagicWeaponModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/ways/AIController.h"
#include "client/world/ways/FlyManager.h"

namespace Ombrin {

using engine::Vector3;

namespace {

using Text = const std::string&;

// Life and death.

void ChangeState(CharacterEntity& entity, EEntityStateType state) {
    // The new state is set before anything else, as the questions below are about the entity after
    // the change.
    entity.SetEntityState(state);
    // A dead entity is held back from moving; Revive lifts this again with Resume.
    if (entity.IsDead())
        entity.moveModule().HoldBack();
    // One that dies while it is still moving on this client is put to a stand as well, or it would
    // be left in the middle of its move.
    if (entity.IsDead() && entity.moveModule().IsClientMoving())
        entity.moveModule().OnStand();
    // Raised last, so that listeners find the state and the movement already settled. It is raised
    // on every call, even when the state is the one the entity had before.
    Common::ClientEvent::ClientEventManager::Raise(Common::ClientEvent::CE_Entity_StateChange, {entity.entityID()});
}

// Undoes what ChangeState does for the dead. It sets the state directly, so it does not raise
// CE_Entity_StateChange itself.
void Revive(CharacterEntity& entity) {
    entity.deathModule().SetReviveState();
    // An entity that is no longer dead keeps its state, for example when a change of state has
    // reached it before the revival.
    if (entity.IsDead())
        entity.SetEntityState(EEntityStateType::EEntityState_Normal);
    // Outside the check above, so the movement is released even if the state was changed by
    // another call.
    entity.moveModule().Resume();
    // Only the player's own character has a place to return to; for all others the cast gives null
    // and this step is left out.
    if (auto* const user = dynamic_cast<UserEntity*>(&entity))
        user->CheckReturnHangupPosByRevive();
}

// Mounts.

void Ride(CharacterEntity& entity, std::int32_t mountId, int seatId, bool silence, int riders) {
    // A mount of 0 means getting off, and that leaves a running skill alone. Any other mount stops
    // the skill first.
    if (mountId != 0)
        SkillMgr::GetInstance().StopSkill(entity.entityID(), 0);
    // The braces take silence before the seat, the other way round from the parameters of Ride. A
    // seat of 2 without silence goes in as false, 2, riders.
    entity.mountModule().SetRiding(mountId, {silence, seatId, riders});
}

// Looks up the rider only. The driver's id is handed on unchecked to the rider's mount module, and
// an unknown rider means that nothing happens.
void RideAlong(std::int32_t driver, std::int32_t rider, Text stickBone) {
    if (CharacterEntity* const entity = FindCharacter(rider))
        entity->mountModule().RideWith(driver, stickBone);
}

// The driver is not needed, since the rider's module lets go by itself, but scripts pass both ids
// and the parameter keeps their place.
void GetOff(std::int32_t /*driver*/, std::int32_t rider) {
    if (CharacterEntity* const entity = FindCharacter(rider))
        entity->mountModule().LeaveDriver();
}

// The player's automatic modes.

void ChooseAutoState(UserEntity& user, UserEntity::AutoState state) {
    using enum UserEntity::AutoState;
    // The state is recorded before the matching mode is started or stopped, so code called from
    // here already reads the new one. States without a branch below are recorded and nothing more.
    user.SetAutoState(state);
    // Ending the automatic state means stopping all that may be running: the task track in the
    // scripts, the AI of the player and the pet, and the automatic fight.
    if (state == None) {
        CallLuaMethodManager::StopTaskAutoTrack();
        AIControllerManager::StopUserAndUserPetAI(Stop_User);
        user.StopAutoFight();
    } else if (state == AutoTaskTrack) {
        // The tracking itself belongs to the scripts, so this only calls back to them.
        CallLuaMethodManager::RecoverTaskAutoTrack(true);
    } else if (state == AutoFight) {
        // Calls StartAutoFight without asking whether a fight is on, unlike the row of that name
        // in EntityManagerToLua.
        user.StartAutoFight();
    }
}

// Clears the view first and then plays the action. The others are hidden even if the player has no
// pet, and this function does not bring them back when the seconds are over.
void ShowPartner(std::int32_t action, float seconds) {
    EntityManager::GetInstance().HideEntityExceptByEntityType(EEntityType::UserPet);
    if (UserPetEntity* const pet = FindUserPet())
        pet->PlayPartnerAction(action, seconds);
}

// Without a function the scripts ask what the player wants.
constexpr AIManner TalkManner{.track = true, .isCameraFollow = false};
// Passed as the id of the function in both rows for talking to an NPC.
constexpr std::int32_t NoFunction = 0;

// Reads without changing anything. Some rows return their answer and others fill references, and
// scripts depend on which of the two a row does.
LuaRows QueryRows() {
    return {
        {"IsClientEntityBuyEntityId",
         [](std::int32_t id) { return ClientEntityManager::GetInstance().IsClientEntityBuyEntityId(id); }},
        {"GetSheetIdBuyEntityId",
         [](std::int32_t id) { return ClientEntityManager::GetInstance().GetSheetIdBuyEntityId(id); }},
        {"GetClientEntityDistance",
         [](std::int32_t sheetId) { return ClientEntityManager::GetInstance().GetClientEntityDistance(sheetId); }},
        {"GetEntityPos", OnEntity([](BaseEntity& entity) {
             // Gives the position as one list of three numbers, x, y and z. Without the entity
             // there is no list.
             const Vector3 pos = entity.position();
             return std::optional(std::vector{pos.x, pos.y, pos.z});
         })},
        {"GetEntityPosition", OnEntity([](BaseEntity& entity, float& posX, float& posY, float& posZ) {
             // The same position as from GetEntityPos, but in three separate numbers, so no list
             // has to be made.
             const Vector3 pos = entity.position();
             posX = pos.x, posY = pos.y, posZ = pos.z;
         })},
        {"GetUserEntityFightStatue",
         OnCharacter([](CharacterEntity& entity) { return entity.propertyModule().IsPvPStatus(); })},
        {"GetUserEntityPVEStatue",
         OnCharacter([](CharacterEntity& entity) { return entity.propertyModule().IsPvEStatus(); })},
        {"GetUserIsXPStatus",
         OnUser([](UserEntity& user) { return user.xp_status() == EXPStatusType::EXPStatus_Active; })},
        {"IsAutoFight", OnUser([](UserEntity& user) { return user.IsAutoFight(); })},
        {"GetUserAutoState",
         OnUser([](UserEntity& user, int& autoState) { autoState = static_cast<int>(user.autoState()); })},
        {"EnableUserAuto", [](int& enable_auto) { enable_auto = !IsAutoFightClosed(); }},
    };
}

// Some of these look up a character and others hand the ids to a manager as they are, so only the
// former are sure to skip an unknown id here.
LuaRows FightRows() {
    return {
        {"UseSkillByID",
         OnUser([](UserEntity& user, std::int32_t skillID) { user.useSkillModule()->UseSkillByID(skillID); })},
        {"PlayAnimationFxSet",
         [](std::int32_t entityId, std::int32_t afxId) {
             // The last argument stays empty, as scripts name only the entity and the set to play.
             AnimationFxManager::GetInstance().PlayAnimationFxSetByID(entityId, afxId, {});
         }},
        {"OnUpdateFightMode", OnCharacter([](CharacterEntity& entity, int status) { entity.UpdateFightMode(status); })},
        {"SetFightMode",
         OnCharacter([](CharacterEntity& entity, int mode) { entity.propertyModule().SetFightMode(mode); })},
        {"LuaSetTarget",
         [](std::int32_t entityId) {
             // Two steps belong together: the new target is set, and the task NPC is cleared with
             // 0 so that it does not stay on beside the target.
             UserTargetMgr::GetInstance().SetTargetForUserEntity(entityId);
             UserTargetMgr::GetInstance().SetTaskNpcId(0);
         }},
        {"GetTarget", [] { return ShortcutOptionManager::GetInstance().GetTargetEntityIDs(); }},
        {"SetSceneFightBack", [](bool fightsBack) { UserTargetMgr::GetInstance().SetFightBack(fightsBack); }},
        {"LuaClearFightBack",
         [](int code, bool cooling) { UserTargetMgr::GetInstance().ClearFightBackPlayer(code, cooling); }},
        {"SetFightBackLock", [](float seconds) { UserTargetMgr::s_FightBackLock = seconds; }},
        {"SetUserPetActiveSkill", OnUserPet([](UserPetEntity& pet, int jie) { pet.SetActiveSkill(jie); })},
    };
}

// Many of these answer news about an entity that scripts have received. Life, death and the
// automatic modes need several steps in order and have functions of their own above; the rest are
// single calls.
LuaRows StateRows() {
    return {
        {"OnEntityStateChange",
         OnCharacter([](CharacterEntity& entity, EEntityStateType state) { ChangeState(entity, state); })},
        {"OnEntityLogicTypeChange",
         OnCharacter([](CharacterEntity& entity, EEntityLogicType type) { entity.SetEntityLogicType(type); })},
        {"OnEntityCurHpChange",
         OnCharacter([](CharacterEntity& entity, std::int64_t hp) { entity.propertyModule().SetScriptHp(hp); })},
        {"OnEntityRevive", OnCharacter([](CharacterEntity& entity) { Revive(entity); })},
        {"SetEntityState",
         OnCharacter([](CharacterEntity& entity, EAniStateType state, bool force, EAllowMoveType allowMove,
                        float duration, bool needReplay, float speed, float beginTime) {
             // The values go in by position, so the order in the braces has to match the fields of
             // the animator's order. Swapping duration, speed and beginTime would still compile,
             // as all three are floats.
             entity.stateManager().animator().SetState(
                 {state, force, allowMove, duration, needReplay, speed, beginTime});
         })},
        {"ResetEntityState", OnCharacter([](CharacterEntity& entity) { entity.ResetState(); })},
        {"SetDongzuoControl",
         OnCharacter([](CharacterEntity& entity, bool isOn) { entity.dongzuoModule().SetDongzuoControl(isOn); })},
        {"SetDongzuoData",
         OnCharacter([](CharacterEntity& entity, std::int32_t id, std::int32_t source, std::int32_t /*target*/) {
             // Scripts pass a target as well, but only the id and the source are used.
             entity.dongzuoModule().SetDongzuoData(id, source);
         })},
        {"SetDongzuoFlyState", OnCharacter([](CharacterEntity& entity, int up, int drop, int dropUp, int gliding) {
             // Four plain numbers by position again: up, drop, dropUp and gliding.
             entity.dongzuoModule().SetDongzuoFlyState({up, drop, dropUp, gliding});
         })},
        {"SetStateMapID",
         OnCharacter([](CharacterEntity& entity, std::int32_t mapId) { entity.SetStateMapID(mapId); })},
        {"LookAtTarget",
         OnCharacter([](CharacterEntity& entity, std::int32_t target) { entity.LookAtTarget(target); })},
        {"LookAtPoint", OnCharacter([](CharacterEntity& entity, float x, float y, float z) {
             // Turns to a fixed point, while LookAtTarget above takes the id of an entity.
             entity.LookAtPoint({x, y, z});
         })},
        {"SetEntityAlwaysVisibility",
         OnEntity([](BaseEntity& entity, bool always) { entity.SetAlwaysVisibility(always); })},
        {"SetEntityMoveSpeed", OnCharacter([](CharacterEntity& entity, float speed) {
             // Scripts give the speed in thousandths: 4500 is stored as 4.5. Code that sets
             // moveSpeed directly must use the smaller unit.
             constexpr float Thousandth = 0.001f;
             entity.moveModule().moveSpeed = speed * Thousandth;
         })},
        {"SetUserGatherState", OnUser([](UserEntity& user, bool isGathering) { user.SetGathering(isGathering); })},
        {"SetSwim", [](bool isSwimming) { FlyManager::GetInstance().SetSwim(isSwimming); }},
        {"NpcTalk", OnUser([](UserEntity& user, std::int32_t scene, std::int32_t sheet) {
             // Names the NPC by its sheet alone; the call with four arguments is chosen.
             user.aiController()->DoNpcTalkAction(scene, sheet, NoFunction, TalkManner);
         })},
        {"DoMove2NpcTalk", OnUser([](UserEntity& user, std::int32_t scene, std::int32_t entity, std::int32_t sheet) {
             // Has the entity id between the scene and the sheet, which chooses the call with five
             // arguments. Both rows track the way and leave the camera alone.
             user.aiController()->DoNpcTalkAction(scene, entity, sheet, NoFunction, TalkManner);
         })},
        {"SetTaskAutoTrack", OnUser([](UserEntity& user, bool active) { user.SetTaskAutoTrack(active); })},
        {"SetUserAutoState",
         OnUser([](UserEntity& user, UserEntity::AutoState state) { ChooseAutoState(user, state); })},
    };
}

// Sets what a character wears, carries and shows. The rows pass ids on to the modules, which do
// the actual change of looks.
LuaRows AppearanceRows() {
    return {
        {"OnWingChange", OnCharacter([](CharacterEntity& entity, std::int32_t id) {
             // Not every character has a wing module, so null is an ordinary case and the change
             // is then dropped. The weapon, Huoyuedu and Jianpo rows below follow the same
             // pattern.
             if (WingModule* const wings = entity.wingModule())
                 wings->ChangeWing(id);
         })},
        {"SetUserFlySpeedWing",
         OnUser([](UserEntity& user, std::int32_t id) { user.wingModule()->ChangeSpeedWing(id); })},
        {"OnMagicWeaponChange", OnCharacter([](CharacterEntity& entity, std::int32_t id) {
             if (MagicWeaponModule* const weapon = entity.magicWeaponModule())
                 weapon->ChangeMagicWeapon(id);
         })},
        {"PlayFabaoAction", OnCharacter([](CharacterEntity& entity, float seconds) {
             // Asks for the module again, as each call from scripts stands on its own and nothing
             // is kept between them.
             if (MagicWeaponModule* const weapon = entity.magicWeaponModule())
                 weapon->PlayFabaoAction(seconds);
         })},
        {"OnHuoyueduChange", OnCharacter([](CharacterEntity& entity, std::int32_t id) {
             if (HuoyueduModule* const effect = entity.huoyueduModule())
                 effect->ChangeHuoyueduFxID(id);
         })},
        {"OnJianpoChange", OnCharacter([](CharacterEntity& entity, std::int32_t id) {
             if (JianpoModule* const effect = entity.jianpoModule())
                 effect->ChangeJianpoFxID(id);
         })},
        {"OnEntityFashionChange", OnPlayer([](PlayerEntity& player, std::int32_t weapon, std::int32_t dress) {
             // Weapon and dress are set in one call, so scripts have to give both even if one
             // stays the same.
             player.ChangeFashion(weapon, dress);
         })},
        {"EntityAttach", OnCharacter([](CharacterEntity& entity, std::int32_t target, Text ownBone, Text targetBone) {
             // The entity looked up is the one that carries, and target is the id of the one
             // carried. EntityUnAttach therefore needs the id of the carrier.
             entity.lookModule().Carry(target, ownBone, targetBone);
         })},
        {"EntityUnAttach", OnCharacter([](CharacterEntity& entity) { entity.lookModule().PutDown(); })},
        {"SetAttachBoneParam", OnCharacter([](CharacterEntity& entity, Text bone, float px, float py, float pz,
                                              float rx, float ry, float rz, float sx, float sy, float sz) {
             // Applies only if there is a body now and it is a CharacterInstance; otherwise the
             // values are dropped and not kept for a later body. The nine numbers go in as three
             // groups of three, p, r and s.
             if (const auto body = entity.entityDisplay().ActorInstance().As<Common::CharacterInstance>())
                 body->SetAttachBoneParam(bone, {px, py, pz}, {rx, ry, rz}, {sx, sy, sz});
         })},
        {"OnEntityPetChange", OnPet([](PetEntity& pet, std::int32_t sheetId) { pet.BuildPet(sheetId); })},
        {"PlayPartnerAction", &ShowPartner},
        {"PartnerActionShowEnd", [] { EntityManager::GetInstance().PartnerActionShowEnd(); }},
    };
}

// Three rows lead to Ride and differ in how much scripts tell it. The flight rows divide in the
// same way: state changes go to FlyManager or the entity, skills to the fly part of the player's
// move module.
LuaRows MountAndFlightRows() {
    return {
        {"OnEntityMountUpdate",
         OnCharacter([](CharacterEntity& entity, std::int32_t mount) { Ride(entity, mount, 0, false, 0); })},
        {"OnEntityMountUpdate", OnCharacter([](CharacterEntity& entity, std::int32_t mount, int seat, bool silence) {
             // The longer form of the row above, which fills in seat 0 and no silence. Both give 0
             // riders; OnEntityMountUpdateEx passes the number on.
             Ride(entity, mount, seat, silence, 0);
         })},
        {"OnEntityMountUpdateEx", OnCharacter([](CharacterEntity& entity, std::int32_t mount, int seat, bool silence,
                                                 int riders) { Ride(entity, mount, seat, silence, riders); })},
        {"OnEntityMountRideNumUpdate",
         OnCharacter([](CharacterEntity& driver, int riders) { driver.mountModule().OnUpdateMountRideNum(riders); })},
        {"PlayMountAction",
         OnCharacter([](CharacterEntity& entity, float /*seconds*/) { entity.mountModule().PlayMountAction(); })},
        {"RideMultiMount", &RideAlong},
        {"RestMultiMount", &GetOff},
        {"ClearMultiMountAttachData", &DoNothing<std::int32_t>},

        {"OnFlyOpenStateChange", [](bool isOpen) { FlyManager::GetInstance().SetOpen(isOpen); }},
        {"OnEntityFlyStateChange",
         OnCharacter([](CharacterEntity& entity, EFlyStateType state, bool markServer, bool change) {
             // The two switches go in together as one value, markServer first. Both are bool, so a
             // swap would not be noticed by the compiler.
             entity.SetFlyStatus(state, {markServer, change});
         })},
        {"UseFlySkill", OnUser([](UserEntity& user, bool isMsg) { user.moveModule().fly().UseSkillFly(isMsg); })},
        {"ForceUseFlySkill",
         OnUser([](UserEntity& user, bool isMsg) { user.moveModule().fly().UseSkillFly(isMsg, true); })},
        {"ForceStopFlySkill", OnUser([](UserEntity& user) { user.moveModule().fly().ForceStopFlySkill(); })},
    };
}

}

void AddEntitiesToScripts(LuaModule& globals) {
    // The same module that the cutscene and download rows are added to, so names have to be
    // compared with those lists as well.
    LuaModule facade = globals.Module("Voltis").Module("CallCorvaneFromLua");
    // The lists are built here and copied into the loop's range; later calls from scripts use what
    // the module has taken over from them.
    for (const LuaRows& rows : {QueryRows(), FightRows(), StateRows(), AppearanceRows(), MountAndFlightRows()})
        facade.Add(rows);
}

}

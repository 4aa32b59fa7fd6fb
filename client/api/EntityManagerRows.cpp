// What scripts ask of the game world and its players, and what they stage there.

#include "client/api/ApiTables.h"
#include "client/api/EntityLookup.h"
#include "client/api/Facades.h"
#include "client/config/CurrentScene.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/combat/LogicStates.h"
#include "client/entities/combat/SpecialEffectManager.h"
#include "client/entities/manager/ClientEntityManager.h"
#include "client/entities/manager/EntitiesInWorld.h"
#include "client/entities/manager/EntityMsgHandler.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/startup/ServerZones.h"
#include "schema/config/creature.pb.h"
#include "schema/protocol/common.pb.h"

namespace Ombrin {

using Common::FindSheet;
using Common::Config::CfgCreatureSheet;
using Voltis::PlayerBuffToLua;

namespace {

using Ids = std::vector<std::int32_t>;
using Buffs = std::vector<PlayerBuffToLua>;

// Servers.

std::int32_t ServerOfGateway(std::int32_t gatewayId) {
    // The lookup may give null for a gateway it does not know, and the answer is then 0 instead of
    // a server number.
    const StartUp::ServerInfo* const server = ServerManager::instance().GetServerInfoByGatewayID(gatewayId);
    return server ? ServerNumber(server->m_serverid()) : 0;
}

// Follows the same lookup as ServerOfGateway, but an unknown gateway gives an empty name.
std::string NameOfGateway(std::int32_t gatewayId) {
    const StartUp::ServerInfo* const server = ServerManager::instance().GetServerInfoByGatewayID(gatewayId);
    return server ? server->m_servername() : std::string();
}

// Those around the player.

Ids NearbyRoles() {
    // Holds role ids, not entity ids, so the numbers do not fit the functions that look up an
    // entity. With nobody near, the list is empty.
    Ids roles;
    for (const PlayerEntity* const player : EntityManager::GetInstance().GetNearbyPlayerEntities())
        roles.push_back(player->roleID());
    return roles;
}

// Leaves gatherList untouched when nothing is within reach, so scripts see a missing list rather
// than an empty one.
void FindGatherables(std::optional<Ids>& gatherList) {
    constexpr float Radius = 2, Inner = 0;
    // The search takes an outer and an inner distance; an inner one of 0 leaves no gap around the
    // player.
    Ids found = EntityManager::GetInstance().UpdateUserEntityGatherNearby(Radius, Inner);
    if (!found.empty())
        gatherList = std::move(found);
}

// Compares x and z only, so a spot far above or below the player still counts as near. The answer
// is a number for scripts, 1 or 0.
int IsNearEnoughToDig(UserEntity& user, float x, float z) {
    constexpr float Near = 1;
    // The distance is an approximation, and one of exactly 1 is still near enough. With the player
    // at x 10 and z 20, a spot at x 10.5 and z 20 gives 1, one at x 14 gives 0.
    return Utils::fastApproxDistance(x, z, user.position().x, user.position().z) <= Near;
}

// Buffs.

PlayerBuffToLua ForScripts(const EntityBuffInfo& buff) {
    // Buffs keep their times in thousandths of a second, scripts get whole seconds: an m_AllTimes
    // of 30000 becomes 30.
    constexpr std::int32_t Second = 1000;
    // A buff without a sheet gets the id 0. The end time is divided before it is narrowed to 32
    // bits, and the order matters: 1700000000000 does not fit, 1700000000 does.
    return {.buffID = buff.m_CfgBuffSheet ? buff.m_CfgBuffSheet->id() : 0,
            .buffEndTime = static_cast<std::int32_t>(buff.m_BuffEndTime / Second),
            .buffCtn = buff.m_BuffCnt,
            .buffAllTime = buff.m_AllTimes / Second};
}

// Covers the shown buffs only, in the order of the module. A character without any gives no list
// at all, so scripts have to expect a missing value.
std::optional<Buffs> BuffsOf(CharacterEntity& entity) {
    Buffs buffs;
    for (const EntityBuffInfo& buff : entity.buffModule().GetShowBuffList())
        buffs.push_back(ForScripts(buff));
    return buffs.empty() ? std::nullopt : std::optional(std::move(buffs));
}

// The index counts from 0 through the same list that GetShowBuffCount measures: with three buffs
// shown, 0 to 2 give a buff, while -1 and 3 give nothing.
std::optional<PlayerBuffToLua> BuffAt(UserEntity& user, int index) {
    // The list is taken once and kept, so that the check of the index and the access below work on
    // the same buffs.
    const std::vector<EntityBuffInfo> buffs = user.buffModule().GetShowBuffList();
    if (index < 0 || static_cast<std::size_t>(index) >= buffs.size())
        return {};
    return ForScripts(buffs[static_cast<std::size_t>(index)]);
}

// States of animation.

// By the names that scripts use.
EAniStateType StateCalled(const std::string& name) {
    using enum EAniStateType;
    // Built at the first call and kept from then on. The keys are views, which is fine for
    // literals; a key made at run time would have to outlive the map. Upper and lower case count,
    // so "pao" does not find Pao.
    static const std::map<std::string_view, EAniStateType> States = {
        {"None", None},
        {"XiuXian", XiuXian},
        {"Pao", Pao},
        {"PaoEx", PaoEx},
        {"Zou", Zou},
        {"ZouEx", ZouEx},
        {"ZhanLi", ZhanLi},
        {"BeiZhan", BeiZhan},
        {"DuiHua", DuiHua},
        {"DuiHuaEx", DuiHuaEx},
        {"Death", Death},
        {"Dead", Dead},
        {"Born", Born},
        {"Fly_Run", Fly_Run},
        {"Fly_Stand", Fly_Stand},
        {"Attack01", Attack01},
        {"Attack02", Attack02},
        {"Attack03", Attack03},
        {"Attack04", Attack04},
        {"Attack05", Attack05},
        {"Attack01_Shou", Attack01_Shou},
        {"Attack02_Shou", Attack02_Shou},
        {"Attack03_Shou", Attack03_Shou},
        {"Attack04_Shou", Attack04_Shou},
        {"Attack05_Shou", Attack05_Shou},
        {"GetHit", GetHit},
        {"GetHit_Fly", GetHit_Fly},
        {"GetHit_Up", GetHit_Up},
        {"GetHit_Down", GetHit_Down},
        {"XuanYun", XuanYun},
        {"Skill01", Skill01},
        {"Skill02", Skill02},
        {"Skill03", Skill03},
        {"Skill04", Skill04},
        {"CaiJi", CaiJi},
        {"DaZuo", DaZuo},
        {"DefaultState", DefaultState},
        {"StaticStateCount", StaticStateCount},
        {"UnknownState", UnknownState},
    };
    const auto found = States.find(name);
    // An unknown name throws instead of falling back to some state, and the message carries the
    // name. SetEntityState looks the name up before it touches the animator, so the player's state
    // stays as it was.
    if (found == States.end())
        throw std::invalid_argument(engine::Format("there is no state \"{0}\"", name));
    return found->second;
}

// A creature may bring its own gathering animation: a gather_state above 0 is taken as the number
// of the state. An unknown creature, or one with 0 or less, gives CaiJi. The number is cast
// without a check, so the sheet has to hold a value of EAniStateType.
void Gather(PlayerEntity& player, std::int32_t creatureId) {
    const auto* const creature = FindSheet<CfgCreatureSheet>(creatureId);
    const int own = creature ? creature->client_info().gather_state() : 0;
    player.stateManager().animator().ForceState(own > 0 ? static_cast<EAniStateType>(own) : EAniStateType::CaiJi);
}

// Finds the place in one of two ways, by the type of the creature, and measures from the user's
// position. With no place found, the distance runs to the point 0, 0, 0: a player at 3, 0, 4 then
// gets 5.
float DistanceToNpc(std::int32_t sceneId, std::int32_t sheetId) {
    const auto* const sheet = FindSheet<CfgCreatureSheet>(sheetId);
    std::optional<engine::Vector3> place;
    if (sheet && sheet->creature_type() == PBProto::ECreature_ClientNpc) {
        // Client NPCs are looked up by their sheet alone, so sceneId plays no part for them. One
        // that has not been created leaves the place empty.
        if (const ClientEntity* const npc = ClientEntityManager::GetInstance().GetClientEntity(sheetId))
            place = npc->position;
    } else if (sheet) {
        // For all other creatures the place comes from the scene and the sheet, without a living
        // entity being asked for.
        place = EntitiesInWorld::GetTrackPosition(sceneId, sheetId);
    }
    return Utils::GetDistance(EntityManager::GetInstance().GetUserPosition(), place.value_or(engine::Vector3(0)));
}

// Mixes lookups by different numbers: scene, sheet, gateway and entity ids are all plain integers
// here, so the compiler does not notice when two are swapped.
LuaRows AroundRows() {
    // Scripts call these functions by the text in each row, so a change of spelling has to be made
    // in the scripts as well.
    return {
        {"GetUserSceneId", [] { return CurrentScene().id(); }},
        {"GetNpcDistance", &DistanceToNpc},
        {"GetServerIndex", OnPlayer([](PlayerEntity& player) { return ServerOfGateway(player.gateWayID()); })},
        {"GetServerIndexByGateWayID", &ServerOfGateway},
        {"GetServerNameByGateWayID", &NameOfGateway},
        {"GetNpcShowName",
         [](std::int32_t sheetId) {
             // The name comes from the sheet and not from an entity, so the creature need not be
             // in the world. An unknown sheet gives an empty name.
             const auto* const sheet = FindSheet<CfgCreatureSheet>(sheetId);
             return sheet ? sheet->client_info().show_name() : std::string();
         }},
        {"InNearestDigRange", OnUser([](UserEntity& user, float x, float z) { return IsNearEnoughToDig(user, x, z); })},
        {"GetNearbyPlayerRoleId", &NearbyRoles},
        {"UpdateUserEntityGatherNearby", &FindGatherables},
        {"GetNeaybyNpcEntityID", [] { return EntityManager::GetInstance().GetNeaybyNpcEntityID(); }},
    };
}

// Nearly all of these act on the player's own character through OnUser, so scripts pass no id for
// it. GetEntityBuffInfosById is the row that takes any character.
LuaRows PlayerRows() {
    return {
        {"UserUseSkillBySlot", OnUser([](UserEntity& user, int slot) {
             // The flag is static and up only for the length of this call, so code that runs
             // inside UseSkillBySlot can tell a skill asked for here. Work that is put off until
             // later finds it down again.
             UseSkillModule::s_ActiveUseSkill = true;
             user.useSkillModule()->UseSkillBySlot(slot);
             UseSkillModule::s_ActiveUseSkill = false;
         })},
        {"GetShowBuffCount", OnUser([](UserEntity& user) { return user.buffModule().GetShowBuffList().size(); })},
        {"GetUserBuffInfo", OnUser([](UserEntity& user, int index) { return BuffAt(user, index); })},
        {"GetUserBuffInfos", OnUser([](UserEntity& user) { return BuffsOf(user); })},
        {"GetEntityBuffInfosById", OnCharacter([](CharacterEntity& entity) { return BuffsOf(entity); })},
        {"IsUserClientMoving", OnUser([](UserEntity& user) -> int { return user.moveModule().IsClientMoving(); })},
        {"StartAutoFight", OnUser([](UserEntity& user) {
             // Asks first, so a repeated call from scripts does not start a fight mode that is
             // already on.
             if (!user.IsAutoFight())
                 user.StartAutoFight();
         })},
        {"StopAutoFight", OnUser([](UserEntity& user) { user.StopAutoFight(); })},
        {"CheckUserBattle2Ground", OnUser([](UserEntity& user) { user.moveModule().fly().CheckBattle2Ground(); })},
        {"IsEnableManualOperation", OnUser([](UserEntity& user, int& enableManualOperation) {
             // Gives the flag back through the reference as a number. It is the same field that
             // EnableManualOperation writes.
             enableManualOperation = user.m_EnableManualOperation;
         })},
        {"EnableManualOperation", OnUser([](UserEntity& user, bool active) { user.m_EnableManualOperation = active; })},
        {"SetEnableAutoTaskTrack", OnUser([](UserEntity& user, bool active) { user.SetEnableAutoTaskTrack(active); })},
        {"OnStartDialog", &AIControllerManager::OnStartDialog},
        {"StopUserAI", &AIControllerManager::StopUserAndUserPetAI},
        {"GetAutoFightState", &LogicUserAutoFightState::GetAutoStateInfo},
        {"GetFindPathState", OnUser([](UserEntity& user) { return user.aiController()->DebugStopStr(); })},
    };
}

// The prefix of each row decides what it accepts: OnEntity takes anything in the world,
// OnCharacter and OnPlayer are narrower, and an id of another kind is treated like one that does
// not exist.
LuaRows StageRows() {
    return {
        {"ForceSetEntityPosition", OnCharacter([](CharacterEntity& entity, float x, float y, float z) {
             entity.ForceSetPostion({x, y, z});
         })},
        {"SetEntityOnStand", OnCharacter([](CharacterEntity& entity) { entity.moveModule().OnStand(); })},
        {"AddTaskEffect", OnEntity([](BaseEntity& entity, std::int32_t fxId) { entity.AddTaskFx(fxId); })},
        {"RemoveTaskFx", OnEntity([](BaseEntity& entity) { entity.RemoveTaskFx(); })},
        {"AddAttachFx", OnEntity([](BaseEntity& entity, std::int32_t fxId) { entity.AddAttachFx(fxId); })},
        {"RemoveAttachFx", OnEntity([](BaseEntity& entity, std::int32_t fxId) { entity.RemoveAttachFxByID(fxId); })},
        {"RemoveAttachFxByName",
         OnEntity([](BaseEntity& entity, std::int32_t fxId) { entity.RemoveAttachFxByIDName(fxId); })},
        {"SetEntityState", OnPlayer([](PlayerEntity& player, int active, const std::string& state) {
             // Any number above 0 turns the state on, 0 and below turn it off. The other settings
             // of the animator's order keep their defaults. A row of the same name in
             // CallCorvaneFromLua takes the state as a number and sets them all.
             player.stateManager().animator().SetState({StateCalled(state), active > 0});
         })},
        {"PlayGatherState",
         OnPlayer([](PlayerEntity& player, std::int32_t creatureId) { Gather(player, creatureId); })},
        {"PlaySpecialEffect",
         [](std::int32_t source, std::int32_t effect) {
             // Both ids go to the manager as they are, without the lookup that the rows above
             // make.
             SpecialEffectManager::GetInstance().PlaySpecialEffect(source, effect);
         }},
        {"GodWeaponSwitch", [](std::int32_t entity,
                               std::int32_t weapon) { EntityManager::GetInstance().GodWeaponSwitch(entity, weapon); }},
    };
}

}

namespace {

// Those who live on this client only, by their sheets.

ClientEntityManager& ClientEntities() {
    return ClientEntityManager::GetInstance();
}

// Creates the entity first, because the head information needs the entity id that comes with it.
// If the manager returns null, no head information is added.
void CreateClientEntity(std::int32_t sheetId, std::int32_t sceneId, float x, float y, float z, float angle) {
    if (const ClientEntity* const entity = ClientEntities().CreateClientEntity(sheetId, sceneId, {x, y, z}, angle))
        CallLuaMethodManager::AddClientHeadInfo(sheetId, entity->entityID);
}

LuaRows ClientEntityRows() {
    // The first number of these rows is a sheet id, except for SendChangeFightModeRequest, which
    // goes to the message handler and not to the client entities.
    return {
        {"InitClientEntity",
         [](std::int32_t sheetId, bool isFollow, std::int32_t sceneId, float x, float y, float z, float angle) {
             ClientEntities().InitClientEntity(sheetId, isFollow, sceneId, {x, y, z}, angle);
         }},
        {"CreateClientEntity", &CreateClientEntity},
        {"UpdateClientEntity",
         [](std::int32_t sheetId, bool isFollow) { ClientEntities().UpdateEntity(sheetId, isFollow); }},
        {"ResetClientEntity",
         [](std::int32_t sheetId, std::int32_t sceneId, float x, float y, float z, float angle) {
             ClientEntities().ResetClientEntity(sheetId, sceneId, {x, y, z}, angle);
         }},
        {"DestoryClientEntity", [](std::int32_t sheetId) { ClientEntities().DestoryClientEntity(sheetId); }},
        {"SendChangeFightModeRequest", &EntityMsgHandler::SendChangeFightModeRequest},
    };
}

}

// Runs once per script module table it is given and only registers; no entity is looked up until a
// script calls a row.
void AddEntityFacadeToScripts(LuaModule& globals) {
    LuaModule facade = globals.Module("Voltis").Module("EntityManagerToLua");
    // All lists end up in one module, so a name must be checked against the other lists too before
    // it is added to one of them.
    for (const LuaRows& rows : {AroundRows(), PlayerRows(), StageRows(), ClientEntityRows()})
        facade.Add(rows);
}

}

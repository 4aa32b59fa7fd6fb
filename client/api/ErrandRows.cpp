/*
 * Gives scripts the functions that send the player's character off to talk, fight, gather, use an
 * item, enter a dungeon or walk. The helpers take ids and coordinates from the script, fetch the
 * user's AIController and hand it one action together with an AIManner, which Following makes for
 * nearly every errand. Errands of tasks get the controller through BeginTask, which raises
 * CE_Execute_Task first, while the plain ones call Controller and raise nothing. Either way the
 * controller can be null, and then the action is skipped. AddErrandsToScripts binds the helpers to
 * their script names, so the order of a helper's parameters is the order in which scripts pass
 * them.
 */
#include "client/api/ApiTables.h"
#include "client/api/EntityLookup.h"
#include "client/config/CurrentScene.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/combat/FightSettingConfigManager.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/world/scene/SceneRequests.h"
#include "client/world/ways/AIController.h"
#include "schema/config/monster_area.pb.h"

// The scripts send the player's character to do the next step of a task, or just to a place.
namespace Ombrin {

namespace {

using engine::Vector3;
using Id = std::int32_t;

// Nothing happens without somebody to send.
AIController* Controller() {
    // The user is looked up anew at every call and nothing is kept here, so the result follows a
    // user who comes or goes. Callers must test it for null.
    return FindUser() ? AIControllerManager::UserController() : nullptr;
}

// For errands of tasks, which everybody hears of first.
AIController* BeginTask() {
    // The event goes out before the controller is looked up and without any condition, so
    // listeners hear of an errand even when there is no user and it then comes to nothing.
    Common::ClientEvent::ClientEventManager::Raise(Common::ClientEvent::CE_Execute_Task);
    return Controller();
}

// Errands share this manner: the camera follows, and only the tracking is up to the script. Fields
// not named here keep their defaults; Move overwrites two of them afterwards, and FindItem builds
// a manner of its own because its camera doesn't always follow.
AIManner Following(bool isTracked) {
    return {.track = isTracked, .isCameraFollow = true};
}

// Takes a null controller, so callers can pass on what BeginTask or Controller returned without a
// test. Only ExecuteAttack2NPC lets the script choose takesTarget; for the other callers it stays
// false.
void Fight(AIController* controller, Id scene, Id npc, bool isTracked, bool takesTarget = false) {
    if (controller)
        controller->DoFightAutoAction(scene, npc, Following(isTracked), takesTarget);
}

// In a dungeon without a certain creature to fight he fights whoever is there.
void FightInDungeon(AIController* controller, Id scene, Id npc, bool isTracked) {
    // Zero stands for no certain creature. That branch speaks to the user entity directly, so
    // controller, scene and isTracked have no part in it.
    if (npc != 0)
        Fight(controller, scene, npc, isTracked);
    else if (UserEntity* const user = FindUser())
        user->StartAutoFight();
}

// The script gets false when there is no user, and otherwise the answer of DoDialogAction. The &&
// keeps a null controller from being called.
LuaSwitch Talk(Id scene, Id npc, Id dialog, bool isTracked) {
    AIController* const controller = BeginTask();
    return controller && controller->DoDialogAction(scene, npc, dialog, Following(isTracked));
}

// Works as Talk does, but the third id names a function of the NPC instead of a dialog, and the
// answer comes from DoNpcTalkAction.
LuaSwitch AskNpc(Id scene, Id npc, Id function, bool isTracked) {
    AIController* const controller = BeginTask();
    return controller && controller->DoNpcTalkAction(scene, npc, function, Following(isTracked));
}

void Watch(Id scene, Id npc, Id cutscene, bool isTracked) {
    if (AIController* const controller = BeginTask())
        controller->DoCutsceneAction(scene, npc, cutscene, Following(isTracked));
}

// The Vector3 as second argument picks the overload of DoCutsceneAction for a place, where Watch
// picks the one for an NPC. The coordinates come as whole numbers and turn into floats here.
void WatchAt(Id scene, int x, int y, int z, Id cutscene, bool isTracked) {
    if (AIController* const controller = BeginTask())
        controller->DoCutsceneAction(scene, Vector3(x, y, z), cutscene, Following(isTracked));
}

void Attack(Id scene, Id npc, bool isTracked, bool isOnlyTarget) {
    AIController* const controller = BeginTask();
    // The id is set before the fight is ordered, so the limit already holds when the fight begins.
    // It is set even without a controller, and without isOnlyTarget an id set earlier stays as it
    // was.
    if (isOnlyTarget)
        UserTargetMgr::GetInstance().SetTaskNpcId(npc);
    Fight(controller, scene, npc, isTracked);
}

void AttackByLevel(Id scene, int level, bool isTracked) {
    AIController* const controller = BeginTask();
    // The configuration chooses the opponent, and the fight takes place in the scene of its entry,
    // not in the one passed in. If level 30 and scene 1001 give an entry with scene 1002 and NPC
    // 55, he fights NPC 55 in 1002. Without an entry only the event has gone out. GetMonsterInfo
    // wants the level first.
    if (const auto* const monster = FightSettingConfigManager::GetInstance().GetMonsterInfo(level, scene))
        Fight(controller, monster->scene_id(), monster->npc_id(), isTracked);
}

void Gather(Id scene, Id npc, bool isTracked) {
    if (AIController* const controller = BeginTask())
        controller->DoCollectAction(scene, npc, Following(isTracked));
}

void GatherAt(Id scene, Id npc, bool isTracked, float x, float y, float z) {
    // Unlike Gather this takes Controller, so no CE_Execute_Task is raised. The place goes along
    // with the NPC's id to another overload of DoCollectAction.
    if (AIController* const controller = Controller())
        controller->DoCollectAction(scene, npc, {x, y, z}, Following(isTracked));
}

void UseItem(Id scene, int x, int y, int z, Id item, bool isTracked) {
    AIController* const controller = BeginTask();
    // A zero in any coordinate counts as no place given: (120, 0, 85) sends nobody, although the
    // event has already been raised.
    if (controller && x != 0 && y != 0 && z != 0)
        controller->DoUseItemAction(scene, Vector3(x, y, z), item, Following(isTracked));
}

void EnterTaskDungeon(Id scene, Id npc, Id dungeon, Id dungeonNpc, Id task, bool isTracked) {
    AIController* const controller = BeginTask();
    // The current scene decides between the two halves of the errand. With dungeon 3001, a user
    // already in 3001 fights dungeonNpc there, and scene, npc and task go unused. From any other
    // scene he is sent to npc with the task's id instead.
    if (CurrentScene().id() == dungeon)
        Fight(controller, dungeon, dungeonNpc, isTracked);
    else if (controller)
        controller->DoFBAction(scene, npc, task, Following(isTracked));
}

void HandIn(Id scene, Id npc, LuaSwitch isReady, Id task, bool isTracked) {
    AIController* const controller = BeginTask();
    // The script decides whether the items are complete. If they aren't, the event has still been
    // raised but he isn't sent.
    if (controller && isReady)
        controller->DoSubmitItemAction(scene, npc, task, Following(isTracked));
}

void GoToDungeon(Id scene, int x, int y, int z, Id dungeon, Id dungeonNpc, bool isTracked) {
    AIController* const controller = BeginTask();
    // As in EnterTaskDungeon the current scene decides, but the way in is a place instead of an
    // NPC, and inside a dungeonNpc of zero means that he fights whoever is there.
    if (CurrentScene().id() == dungeon)
        FightInDungeon(controller, dungeon, dungeonNpc, isTracked);
    else if (controller)
        controller->DoDungeonAction(scene, Vector3(x, y, z), dungeon, Following(isTracked));
}

void EnterDungeon(Id dungeon, Id dungeonNpc) {
    AIController* const controller = BeginTask();
    // Here there is no entrance to walk to: outside the dungeon it is asked for directly, which
    // needs no controller. A fight inside is tracked in any case, since scripts pass no flag for
    // it.
    if (CurrentScene().id() == dungeon)
        FightInDungeon(controller, dungeon, dungeonNpc, true);
    else
        SceneRequests::EnterDungeon(dungeon);
}

// The moves end here, apart from those of FindItem. It starts from the common manner and then sets
// offset and arrival type, whose defaults of zero and EType_Normal serve callers that don't care.
// The controller may be null.
void Move(AIController* controller, const AIDestination& destination, bool isTracked, float offset = 0,
          EAIMoveArrivedType arrivedType = EAIMoveArrivedType::EType_Normal) {
    AIManner manner = Following(isTracked);
    manner.offset = offset;
    manner.arrivedType = arrivedType;
    if (controller)
        controller->DoMoveAction(destination, manner);
}

// Keeps x and z and replaces the height with the one that Utils computes for the place, so the y
// passed in doesn't survive.
Vector3 OnGround(Vector3 place) {
    return {place.x, Utils::ComputePosHeight(place), place.z};
}

void MoveToPosition(Id scene, float x, float y, float z, bool isTracked, float offset, EAIMoveArrivedType arrivedType) {
    Move(Controller(), {scene, {}, {x, y, z}}, isTracked, offset, arrivedType);
}

void MoveToPositionOnLine(Id scene, Id line, float x, float y, float z, bool isTracked, float offset,
                          EAIMoveArrivedType arrivedType) {
    Move(Controller(), {scene, line, {x, y, z}}, isTracked, offset, arrivedType);
}

void MoveToGround(Id scene, Id line, float x, float y, float z, bool isTracked, float offset,
                  EAIMoveArrivedType arrivedType) {
    const Vector3 place(x, y, z);
    // The height is computed only if the target lies in the current scene. For (10, 0, 20) there,
    // the 0 gives way to the computed height; for another scene the script's own y goes on
    // unchanged.
    Move(Controller(), {scene, line, scene == CurrentScene().id() ? OnGround(place) : place}, isTracked, offset,
         arrivedType);
}

void MoveToEntity(Id scene, Id entityId, bool isTracked) {
    // An id that finds no entity sends nobody. The scene comes from the script and isn't compared
    // with the entity's own.
    if (const BaseEntity* const entity = FindEntity(entityId))
        Move(Controller(), {scene, {}, entity->position()}, isTracked);
}

// For an item's button: he stops fighting by himself and goes.
void FindItem(Id scene, Vector3 place, bool isCameraFollow) {
    AIController* const controller = Controller();
    if (!controller)
        return;
    // Controller returns something only when FindUser has found a user, so the user needs no
    // second test here. The fight is stopped before the walk is ordered.
    FindUser()->StopAutoFight();
    controller->DoMoveAction({scene, {}, place}, {.isCameraFollow = isCameraFollow});
}

}

// Scripts find these functions under Voltis.EntityManagerToLua. MoveToPosition stands there twice,
// with seven arguments and with eight, where the line follows the scene. ExecuteTaskBeginAction
// and ExecuteTaskTalkAction wrap Talk and AskNpc only to drop their result; the rows with WithOuts
// bind the same two functions directly. The spelling of the names belongs to the scripts, so a
// change here breaks their calls.
void AddErrandsToScripts(LuaModule& globals) {
    globals.Module("Voltis")
        .Module("EntityManagerToLua")
        .Add({
            {"ExecuteTaskBeginAction",
             [](Id scene, Id npc, Id dialog, bool isTracked) { Talk(scene, npc, dialog, isTracked); }},
            {"ExecuteTaskDialogAction", WithOuts(&Talk)},
            {"FeixieEndExecuteTaskBeginAction",
             [] {
                 if (AIController* const controller = BeginTask())
                     controller->DoFeixieAction();
             }},
            {"ExecuteTaskTalkAction",
             [](Id scene, Id npc, Id function, bool isTracked) { AskNpc(scene, npc, function, isTracked); }},
            {"ExecuteTaskNpcTalkAction", WithOuts(&AskNpc)},
            {"ExecuteTaskStoryAction", &Watch},
            {"ExecuteTaskStory2Action", &WatchAt},
            {"ExecuteTaskAttackAction", &Attack},
            {"ExecuteTaskAttack2Action", &AttackByLevel},
            {"ExecuteGatherAction", &Gather},
            {"ExecuteTaskUseItemAction", &UseItem},
            {"ExecuteTaskSoloAction", &EnterTaskDungeon},
            {"ExecuteTaskCommitItemAction", &HandIn},
            {"ExecuteTaskDungeonAction", &GoToDungeon},
            {"ExecuteTaskDungeon1Action", &EnterDungeon},
            {"ExecuteTaskMoveAction",
             [](Id scene, float x, float y, float z, bool isTracked) {
                 // Differs from MoveToPosition in raising CE_Execute_Task first, and it leaves
                 // offset and arrival type at the defaults of Move.
                 Move(BeginTask(), {scene, {}, {x, y, z}}, isTracked);
             }},
            {"SetAutoFightLimitNPC", [](Id npc) { UserTargetMgr::GetInstance().SetTaskNpcId(npc); }},
            {"ExecuteAttack2NPC", [](Id scene, Id npc, bool isTracked,
                                     bool takesTarget) { Fight(Controller(), scene, npc, isTracked, takesTarget); }},
            {"ExectuerMoveToAttack",
             [](Id scene, Id npc, bool isTracked) { Fight(Controller(), scene, npc, isTracked); }},
            {"ExecuteGatherActionByPos", &GatherAt},
            {"MoveToPosition", &MoveToPosition},
            {"MoveToPosition", &MoveToPositionOnLine},
            {"MoveToGroundPostion", &MoveToGround},
            {"MoveToEntityPos", &MoveToEntity},
            {"ItemFindPath",
             [](Id scene, float x, float y, float z) {
                 // The place is used as given and the camera doesn't follow. ItemMovePath below
                 // does the opposite on both counts: it takes the height from OnGround and lets
                 // the camera follow.
                 FindItem(scene, {x, y, z}, false);
             }},
            {"ItemMovePath",
             [](Id scene, float x, float y, float z) {
                 FindItem(scene, OnGround({x, y, z}), true);
             }},
        });
}

}

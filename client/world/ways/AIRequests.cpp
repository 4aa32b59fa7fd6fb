/*
 * Turns the wishes of callers into AIAction values and passes them through Request, which ignores
 * a repeated goal and otherwise starts ExecuteAction. Errands to a creature take their place from
 * EntitiesForWorld and their distance mostly from its sheet; those to a place use NearPlace or a
 * distance from the caller. When a creature or its sheet isn't found, the present errand goes on
 * untouched.
 */
#include "client/config/CurrentScene.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/Utils.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/world/navigation/NavMeshManager.h"
#include "client/world/scene/SwitchLineManager.h"
#include "client/world/ways/AIController.h"
#include "schema/config/creature.pb.h"

// The errands that others ask for. Each becomes an action that says where, how near, and what to do there.
namespace Ombrin {

using Common::Config::CfgCreatureSheet;
using engine::Vector3;

namespace {

// For places, which one need not hit.
constexpr float NearPlace = 2;

// The ground can be asked for in the current scene alone. For another one the height stays as
// given until ExecuteNextLeg works it out on arrival.
Vector3 OnGround(std::int32_t scene, Vector3 position) {
    if (scene == CurrentScene().id())
        position.y = Utils::ComputePosHeight(position);
    return position;
}

}

// The last step of each errand here. While he walks, scene and position alone decide whether it is
// a repeat: kind and subject aren't compared, so another errand to the very same place is ignored
// too.
void AIController::Request(AIAction action, const Manner& manner) {
    if (IsFindingPath(action.scene, action.position))
        return;
    // These two come from the manner, whatever the action held. The manner's offset isn't taken
    // over here; DoMoveAction copies it, and the others set their own.
    action.isCameraFollow = manner.isCameraFollow;
    action.arrivedType = manner.arrivedType;
    ExecuteAction(std::move(action), manner.track, manner.needServerHelp);
}

// Needs both the sheet and a place. The sheet gives two distances: the radius serves
// DoFightAutoAction, the talk distance GoToCreature.
std::optional<AIController::CreatureGoal> AIController::FindCreature(std::int32_t sceneID, std::int32_t npcID,
                                                                     bool auto_target) {
    const CfgCreatureSheet* const sheet = Common::FindSheet<CfgCreatureSheet>(npcID);
    if (!sheet)
        return {};
    const std::optional<Vector3> place = EntitiesForWorld::Get().PlaceOf(sceneID, npcID, auto_target);
    return place ? std::optional(CreatureGoal{*place, sheet->radius(), sheet->interview_distance()}) : std::nullopt;
}

// True means that the creature was found, not that a new walk began, since Request may ignore a
// repeat. The line stays 0, so he isn't sent to another one.
bool AIController::GoToCreature(EAIActionType type, std::int32_t sceneID, std::int32_t npcID, const Manner& manner,
                                AIAction::Subject subject) {
    const std::optional<CreatureGoal> goal = FindCreature(sceneID, npcID);
    if (!goal)
        return false;
    // Filled in here, so callers set just what their own kind adds, such as the task or the
    // function.
    subject.creature = npcID;
    const float offset = type == EAIAction_Cutscene ? NearPlace : goal->talkDistance;
    Request({.type = type, .scene = sceneID, .position = goal->place, .offset = offset, .subject = subject}, manner);
    return true;
}

// A missing scene or line becomes the current one, but a line given as 0 stays 0, and
// ExecuteAction then asks for no switch.
void AIController::DoMoveAction(const Destination& destination, const Manner& manner) {
    Request({.type = EAIAction_YiDong,
             .scene = destination.scene.value_or(CurrentScene().id()),
             .line = destination.line.value_or(SwitchLineManager::GetInstance().curLine()),
             .position = destination.position,
             .offset = manner.offset},
            manner);
}

// Starts no walk: the caller passes the place on to DoTouchMoveAction. In the air, or without a
// walker, the touched point comes back unchanged.
std::optional<Vector3> AIController::FindTouchedPlace(Vector3 touched) const {
    if (!m_walker || m_walker->IsFlying())
        return touched;
    // On foot he goes to the ground beside it. Where there is none, as in open water, he would hover for ever.
    constexpr float Beside = 1;
    // Limited to the areas that this walker may enter, so the nearest ground that is closed to him
    // doesn't count.
    const auto place = NavMeshManager::GetNearByPoint(touched, Beside, m_walker->WalkableAreas());
    if (!place)
        CallLuaMethodManager::ParseMsgCode(MSG_Finding_Path_Error);
    return place;
}

// The offset stays 0, so he goes to the touched point itself. The scene is the current one, so no
// portals are involved.
void AIController::DoTouchMoveAction(Vector3 position, bool isCameraFollow) {
    Request({.type = EAIAction_YiDong,
             .scene = CurrentScene().id(),
             .line = SwitchLineManager::GetInstance().curLine(),
             .position = position,
             .isTouchMove = true},
            {.isCameraFollow = isCameraFollow});
}

// A target that isn't found is stored as 0, and the attack goes to the given position. With an
// offset of 2.5 he stops 2.2 away; one of 0.2 becomes 0 rather than negative.
void AIController::DoAttackAction(std::int32_t skillID, Vector3 position, float offset, std::int32_t targetID) {
    // So much nearer, for a target that steps back.
    constexpr float Margin = 0.3f;
    const std::optional<Quarry> target = targetID > 0 ? EntitiesForWorld::Get().Find(targetID) : std::nullopt;
    // Taken before the check below and before Request, so both see the height that the errand will
    // have.
    if (target)
        position.y = target->place.y;
    if (m_controller.IsInAttackAction(CurrentScene().id(), position))
        return;
    Request({.type = EAIAction_Attack,
             .scene = CurrentScene().id(),
             .position = position,
             .offset = std::max(offset - Margin, 0.0f),
             .subject = {.skill = skillID, .target = target ? targetID : 0}},
            {});
}

// A lineId above 0 asks for that line when he is in the scene already; 0 leaves him on his own.
void AIController::DoFollowAction(std::int32_t sceneID, Vector3 position, std::int32_t lineId, const Manner& manner) {
    Request({.type = EAIAction_GenSui, .scene = sceneID, .line = lineId, .position = position, .offset = NearPlace},
            manner);
}

void AIController::DoFightAutoAction(std::int32_t sceneID, std::int32_t npcID, const Manner& manner, bool auto_target) {
    // Happens before the search, so the old target is gone even when no creature is found and no
    // errand begins.
    EntitiesForWorld::Get().SetTarget(0);
    const std::optional<CreatureGoal> goal = FindCreature(sceneID, npcID, auto_target);
    if (!goal)
        return;
    // The distance counts from the creature's edge: a radius of 1.5 lets him stop 3.5 from its
    // middle.
    Request({.type = EAIAction_FightAuto,
             .scene = sceneID,
             .position = goal->place,
             .offset = goal->radius + NearPlace,
             .subject = {.creature = npcID}},
            manner);
}

bool AIController::DoNpcTalkAction(std::int32_t sceneID, std::int32_t npcID, std::int32_t funcID,
                                   const Manner& manner) {
    return GoToCreature(EAIAction_NpcTalk, sceneID, npcID, manner, {.function = funcID});
}

// Goes to this one entity, where it stands now, instead of the place that PlaceOf gives for its
// kind. npcID supplies the sheet with the talk distance. Without either he is sent nowhere, and
// the caller isn't told.
void AIController::DoNpcTalkAction(std::int32_t sceneID, std::int32_t entityID, std::int32_t npcID, std::int32_t funcID,
                                   const Manner& manner) {
    const CfgCreatureSheet* const sheet = Common::FindSheet<CfgCreatureSheet>(npcID);
    const std::optional<Quarry> npc = EntitiesForWorld::Get().Find(entityID);
    if (!sheet || !npc)
        return;
    Request({.type = EAIAction_NpcTalk,
             .scene = sceneID,
             .position = npc->place,
             .offset = sheet->interview_distance(),
             .subject = {.creature = npcID, .function = funcID}},
            manner);
}

// False lets the caller know that the creature has no known place; the three errands after this
// one drop that answer.
bool AIController::DoDialogAction(std::int32_t sceneID, std::int32_t npcID, std::int32_t taskID, const Manner& manner) {
    return GoToCreature(EAIAction_Dialog, sceneID, npcID, manner, {.task = taskID});
}

void AIController::DoSubmitItemAction(std::int32_t sceneID, std::int32_t npcID, std::int32_t taskID,
                                      const Manner& manner) {
    GoToCreature(EAIAction_CommitItem, sceneID, npcID, manner, {.task = taskID});
}

void AIController::DoFBAction(std::int32_t sceneID, std::int32_t npcID, std::int32_t taskID, const Manner& manner) {
    GoToCreature(EAIAction_FB, sceneID, npcID, manner, {.task = taskID});
}

// The creature gives the place alone: GoToCreature uses NearPlace for this kind instead of the
// talk distance.
void AIController::DoCutsceneAction(std::int32_t sceneID, std::int32_t npcID, std::int32_t cinemaID,
                                    const Manner& manner) {
    GoToCreature(EAIAction_Cutscene, sceneID, npcID, manner, {.cutscene = cinemaID});
}

// For a cutscene at a place. The subject's creature stays 0.
void AIController::DoCutsceneAction(std::int32_t sceneID, Vector3 position, std::int32_t cinemaID,
                                    const Manner& manner) {
    Request({.type = EAIAction_Cutscene,
             .scene = sceneID,
             .position = position,
             .offset = NearPlace,
             .subject = {.cutscene = cinemaID}},
            manner);
}

// For a thing that is present as an entity, hence the current scene. The offset stays 0, so he
// walks right up to it. The creature number comes from the thing found, not from the caller.
void AIController::DoCollectAction(std::int32_t entityID, const Manner& manner) {
    const auto thing = EntitiesForWorld::Get().FindGatherable(entityID);
    if (!thing)
        return;
    Request({.type = EAIAction_Collect,
             .scene = CurrentScene().id(),
             .position = thing->first.place,
             .subject = {.creature = thing->second}},
            manner);
}

// The subject is empty because GoToCreature adds the creature.
void AIController::DoCollectAction(std::int32_t sceneID, std::int32_t npcID, const Manner& manner) {
    GoToCreature(EAIAction_Collect, sceneID, npcID, manner, {});
}

// The creature needn't be found in the world, since the caller knows the place; its sheet is still
// needed for the distance.
void AIController::DoCollectAction(std::int32_t sceneID, std::int32_t npcID, Vector3 pos, const Manner& manner) {
    const CfgCreatureSheet* const sheet = Common::FindSheet<CfgCreatureSheet>(npcID);
    if (!sheet)
        return;
    Request({.type = EAIAction_Collect,
             .scene = sceneID,
             .position = OnGround(sceneID, pos),
             .offset = sheet->interview_distance(),
             .subject = {.creature = npcID}},
            manner);
}

// The position is used as it comes, without OnGround, so in the current scene the caller must give
// a fitting height.
void AIController::DoUseItemAction(std::int32_t sceneID, Vector3 position, std::int32_t itemID, const Manner& manner) {
    Request({.type = EAIAction_Item,
             .scene = sceneID,
             .position = position,
             .offset = NearPlace,
             .subject = {.item = itemID}},
            manner);
}

// Unlike the errand for an item, the height given by the caller is replaced by that of the ground
// when the scene is the current one.
void AIController::DoDungeonAction(std::int32_t sceneID, Vector3 position, std::int32_t dungeonID,
                                   const Manner& manner) {
    Request({.type = EAIAction_Dungeon,
             .scene = sceneID,
             .position = OnGround(sceneID, position),
             .offset = NearPlace,
             .subject = {.dungeon = dungeonID}},
            manner);
}

// In the current scene ExecuteAction asks for the line first and then starts the walk. For another
// scene without portals, scene and line are asked for together.
void AIController::DoSwitchLineAction(std::int32_t sceneID, Vector3 position, std::int32_t lineID,
                                      const Manner& manner) {
    Request({.type = EAIAction_SwitchLine, .scene = sceneID, .line = lineID, .position = position, .offset = NearPlace},
            manner);
}

}

/*
 * Does what an action is for once its walk has ended. Execute first takes the steps that don't
 * depend on success, then looks up the type in Kinds and calls that row's arrive function, which
 * hands the subject to the entities, the Lua side, the server requests or the cutscenes. Name
 * reads the same table, so its order matters to both.
 */
#include "client/world/ways/AIActions.h"

#include "client/core/base/ClientEventManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/base/EntitiesForWorld.h"
#include "client/world/cutscenes/CinemaManager.h"
#include "client/world/scene/SceneRequests.h"
#include "client/world/scene/SwitchLineManager.h"
#include "client/world/ways/AIController.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;
using engine::Ref;

namespace {

// Lets the arrive functions land a walker without checking for null themselves.
void Land(const Ref<Walker>& walker) {
    if (walker)
        walker->Land();
}

// What is done on arrival.
void CastSkill(const AIAction& action, const Ref<Walker>& walker) {
    if (walker)
        walker->CastSkill(action.subject.skill);
}

void Fight(const AIAction& action, const Ref<Walker>&) {
    EntitiesForWorld::Get().FightHere(action.subject.creature);
}

void TalkToNpc(const AIAction& action, const Ref<Walker>& walker) {
    Land(walker);
    // A structured binding goes by position and has to name every member. Reordering the subject's
    // members could silently give npc and function other values.
    const auto& [skill, npc, function, task, item, dungeon, cutscene, target] = action.subject;
    // Decides which Lua call opens the talk: an npc that exists as a client entity has its own.
    if (EntitiesForWorld::Get().HasClientEntity(npc))
        CallLuaMethodManager::OpenClientNPC(npc, function);
    else
        CallLuaMethodManager::OpenNPCFunc(npc, function);
}

void PlayDialog(const AIAction& action, const Ref<Walker>& walker) {
    Land(walker);
    CallLuaMethodManager::StopDialogAction(action.subject.creature, action.subject.task);
}

void UseItem(const AIAction& action, const Ref<Walker>&) {
    ClientEventManager::RaiseInLua(Common::ClientEvent::CE_Task_UseItem, {action.subject.item});
}

void Collect(const AIAction& action, const Ref<Walker>& walker) {
    Land(walker);
    ClientEventManager::Raise(Common::ClientEvent::CE_StopToGather);
    CallLuaMethodManager::SetAutoGatherStatus(action.subject.creature);
}

void EnterDungeon(const AIAction& action, const Ref<Walker>&) {
    SceneRequests::EnterDungeon(action.subject.dungeon);
}

void EnterTaskDungeon(const AIAction& action, const Ref<Walker>&) {
    // Without a task's id nothing is sent.
    if (action.subject.task > 0)
        SceneRequests::BeginTaskDungeon(action.subject.task);
}

void SwitchLine(const AIAction& action, const Ref<Walker>&) {
    SwitchLineManager::GetInstance().SendSwitchLineRequest(action.line);
}

void PlayCutscene(const AIAction& action, const Ref<Walker>&) {
    Common::CinemaManager::GetInstance().PlayCutscene(action.subject.cutscene);
}

// For kinds that need no step of their own on arrival. EAIAction_YiDong is among them because
// Execute itself reports its end.
void Nothing(const AIAction&, const Ref<Walker>&) {}

// By EAIActionType.
constexpr struct {
    const char* name;
    void (*arrive)(const AIAction&, const Ref<Walker>&);
} Kinds[] = {
    {"EAIAction_YiDong", Nothing},       {"EAIAction_Attack", CastSkill},    {"EAIAction_GenSui", Nothing},
    {"EAIAction_FightAuto", Fight},      {"EAIAction_NpcTalk", TalkToNpc},   {"EAIAction_Dialog", PlayDialog},
    {"EAIAction_Item", UseItem},         {"EAIAction_CommitItem", Nothing},  {"EAIAction_Collect", Collect},
    {"EAIAction_Dungeon", EnterDungeon}, {"EAIAction_FB", EnterTaskDungeon}, {"EAIAction_SwitchLine", SwitchLine},
    {"EAIAction_Cutscene", PlayCutscene},
};
// Catches a missing or surplus row but not two swapped ones, so a new kind has to go in at the
// place of its enum value.
static_assert(std::size(Kinds) == EAIAction_Count);

}

// EAIAction_None has no row and is answered before the table is read.
const char* AIAction::Name(EAIActionType type) {
    return type == EAIAction_None ? "EAIAction_None" : Kinds[type].name;
}

void AIAction::Execute(const Ref<Walker>& walker, bool success) const {
    // Lua hears of both outcomes of a plain move, with success as the argument.
    if (type == EAIAction_YiDong)
        CallLuaMethodManager::OnCallLuaMethod(ECLM_MoveCallBack, engine::ValueList{success});
    // Whoever goes to a dungeon stands still now, whether he got there or not.
    if (type == EAIAction_Dungeon && walker) {
        // Standing comes before the report, so that the position sent is where the walker stopped,
        // and both come before the request to enter that the arrive function sends.
        walker->Stand();
        EntitiesForWorld::Get().ReportPosition();
        if (AIController* const controller = AIControllerManager::UserController())
            controller->Stop(Stop_NewRequest);
    }
    // A failed walk ends here: one to a dungeon has stood still, reported and stopped the
    // controller, but doesn't ask to enter.
    if (success)
        Kinds[type].arrive(*this, walker);
}

}

#pragma once

#include <deque>

#include "client/world/ways/AIActions.h"
#include "client/world/ways/NavMeshController.h"

namespace Ombrin {

// Takes the player's character, or his pet, through the world to do something: an errand says where, and what there.
// A place in another scene is reached through portals, or the server is asked to move him. What can't be done is
// dropped.
class AIController : public engine::Mortal {
    using Vector3 = engine::Vector3;

public:
    explicit AIController(engine::Ref<Walker> walker);
    // It keeps the walker.
    explicit AIController(std::unique_ptr<Walker> walker);
    const engine::Ref<Walker>& walker() const { return m_walker; }

    // AIRequests.cpp: the errands. With `track` another scene is reached on foot, and with `isCameraFollow` the camera
    // turns behind the walker. One to where he goes already changes nothing.
    using Destination = AIDestination;
    using Manner = AIManner;
    void DoMoveAction(const Destination& destination, const Manner& manner);
    void DoMoveAction(Vector3 position) { DoMoveAction({{}, {}, position}, {}); }
    void DoMoveAction(std::int32_t sceneID, std::int32_t lineID, Vector3 position) {
        DoMoveAction({sceneID, lineID, position}, {});
    }
    // Where it leads when the player touches this place. None where nobody can stand: he is told.
    std::optional<Vector3> FindTouchedPlace(Vector3 touched) const;
    void DoTouchMoveAction(Vector3 position, bool isCameraFollow = false);
    // Goes there until this near, and casts the skill. It follows a target that is given.
    void DoAttackAction(std::int32_t skillID, Vector3 position, float offset, std::int32_t targetID);
    void DoFollowAction(std::int32_t sceneID, Vector3 position, std::int32_t lineId, const Manner& manner);
    void DoFightAutoAction(std::int32_t sceneID, std::int32_t npcID, const Manner& manner, bool auto_target);
    // To a creature, by its sheet. False when it is nowhere.
    bool DoNpcTalkAction(std::int32_t sceneID, std::int32_t npcID, std::int32_t funcID, const Manner& manner);
    void DoNpcTalkAction(std::int32_t sceneID, std::int32_t entityID, std::int32_t npcID, std::int32_t funcID,
                         const Manner& manner);
    bool DoDialogAction(std::int32_t sceneID, std::int32_t npcID, std::int32_t taskID, const Manner& manner);
    void DoSubmitItemAction(std::int32_t sceneID, std::int32_t npcID, std::int32_t taskID, const Manner& manner);
    void DoFBAction(std::int32_t sceneID, std::int32_t npcID, std::int32_t taskID, const Manner& manner);
    void DoCutsceneAction(std::int32_t sceneID, std::int32_t npcID, std::int32_t cinemaID, const Manner& manner);
    void DoCutsceneAction(std::int32_t sceneID, Vector3 position, std::int32_t cinemaID, const Manner& manner);
    void DoCollectAction(std::int32_t entityID, const Manner& manner = {});
    void DoCollectAction(std::int32_t sceneID, std::int32_t npcID, const Manner& manner);
    void DoCollectAction(std::int32_t sceneID, std::int32_t npcID, Vector3 pos, const Manner& manner);
    void DoUseItemAction(std::int32_t sceneID, Vector3 position, std::int32_t itemID, const Manner& manner);
    void DoDungeonAction(std::int32_t sceneID, Vector3 position, std::int32_t dungeonID, const Manner& manner);
    void DoSwitchLineAction(std::int32_t sceneID, Vector3 position, std::int32_t lineID, const Manner& manner);
    // The next errand is reached by a teleport, which is on its way.
    void DoFeixieAction() { isFeixie = true; }

    EAIActionType curExecuteActionType() const;
    EPathStateType GetPathStateType() const { return m_controller.state(); }
    // Also while a walk waits for another scene, unless the settings see that otherwise.
    bool IsFindingPath() const;
    bool IsFindingPath(std::int32_t mapID, Vector3 position) const;
    // Stands, or has come to a stop: a new errand may begin.
    bool IsFree() const;
    // None while he doesn't walk.
    std::vector<Vector3> GetAllPaths() const;
    bool IsFlyUp() const;
    std::string GetFindInfo() const;
    std::string DebugStr() const { return m_controller.DebugStr(); }
    std::string DebugStopStr() const { return m_controller.DebugStop(); }

    // The settings may keep the player's character going.
    void Stop(int code);
    void ReCalculatePath() { m_controller.ReCalculatePath(); }
    void Resume() { m_controller.Resume(); }
    void CameraFollowBreak() { m_controller.CameraFollowBreak(); }
    void ContinueFindingPath(Vector3 position) { m_controller.ContinuePath(position); }
    void ExpectNoHelp() { m_controller.ExpectNoHelp(); }
    void OnSceneStartChange(std::int32_t sceneID);
    // Once a frame, by the owner.
    void DoUpdate(float deltaTime);

private:
    struct CreatureGoal {
        Vector3 place{0};
        float radius = 0, talkDistance = 0;
    };
    static std::optional<CreatureGoal> FindCreature(std::int32_t sceneID, std::int32_t npcID, bool auto_target = false);
    bool GoToCreature(EAIActionType type, std::int32_t sceneID, std::int32_t npcID, const Manner& manner,
                      AIAction::Subject subject);
    void Request(AIAction action, const Manner& manner);

    void ExecuteAction(AIAction action, bool track, bool needServerHelp);
    bool QueuePortals(std::int32_t targetScene);
    void ExecuteNextLeg(bool calcPos, bool needServerHelp);
    void OnLoadSceneFinished();
    void CheckActionFinish(EAIActionType type, Vector3 position);
    bool RefusesStop(int code, bool isAi) const;

    std::unique_ptr<Walker> m_ownWalker;
    engine::Ref<Walker> m_walker;
    NavMeshController m_controller;
    // The errand. While portals are walked to, where they lead in the end.
    std::optional<AIAction> m_curExecuteAction;
    std::deque<AIAction> m_pathActions;
    bool isFeixie = false;
};

// The two that there are: that of the player's character and that of his pet.
class AIControllerManager {
public:
    // None before there was a character.
    static AIController* UserController();
    // From now on it is the one of its kind: another life begins with it.
    static void Introduce(AIController& controller);
    static void StopUserAndUserPetAI(int code);
    // The loading screen is up.
    static bool IsCannotOperateManual();
    // These end the skill that the player uses.
    static void OnStartChangeScene();
    static void OnStartDialog() { OnStartChangeScene(); }
    static void OnPlayCutscene() { OnStartChangeScene(); }

private:
    struct Controllers;
};

}

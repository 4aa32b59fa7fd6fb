/*
 * Carries one errand at a time from its request to its end. ExecuteAction stores the errand, then
 * walks to it, splits the way into portal legs, or asks the server for the other scene.
 * ExecuteNextLeg hands a single leg to m_controller, and the scene events bring the next one
 * through OnLoadSceneFinished. So m_curExecuteAction has to outlive a change of scene, while
 * m_pathActions holds just the portal legs not yet begun. The manager at the end keeps the latest
 * controller for the player's character and for his pet.
 */
#include "client/world/ways/AIController.h"

#include "client/config/CurrentScene.h"
#include "client/config/SettingMgr.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/core/utilities/Utils.h"
#include "client/world/navigation/NavMeshManager.h"
#include "client/world/navigation/PortalManager.h"
#include "client/world/scene/SceneRequests.h"
#include "client/world/scene/SwitchLineManager.h"

namespace Ombrin {

using Common::SettingMgr;
using engine::Ref;
using engine::Vector3;

// m_walker is declared before m_controller, so it is copied before the argument is moved on.
// Swapping the two members would leave m_walker with a moved-from reference.
AIController::AIController(Ref<Walker> walker) : m_walker(walker), m_controller(std::move(walker)) {
    m_controller.legEnded = engine::Bind<&AIController::CheckActionFinish>(this);
    m_controller.refusesStop = engine::Bind(this, [this](int code) { return RefusesStop(code, false); });
    using namespace Common::ClientEvent;
    const auto loaded = [this](const ClientEvent&) { OnLoadSceneFinished(); };
    for (const int event : {CE_SceneEnter_Ready, CE_SameSceneTeleport})
        ClientEventManager::GetInstance().RegisterEvent(event, engine::Bind(this, loaded));
    AIControllerManager::Introduce(*this);
}

// The argument still owns the walker while the other constructor runs. m_ownWalker is declared
// first and so destroyed last, after m_controller, which refers to the walker.
AIController::AIController(std::unique_ptr<Walker> walker) : AIController(Ref<Walker>(walker.get())) {
    m_ownWalker = std::move(walker);
}

// isAi tells the settings where the stop comes from: true through Stop below, false when
// m_controller asks by itself. A pet's controller doesn't refuse.
bool AIController::RefusesStop(int code, bool isAi) const {
    return m_walker && m_walker->IsPlayersOwn() && IsFindingPath() && SettingMgr::GetInstance().Shield_Stop(code, isAi);
}

void AIController::Stop(int code) {
    if (RefusesStop(code, true))
        return;
    m_pathActions.clear();
    m_curExecuteAction.reset();
    // Last, since whoever hears of it may have another errand for him.
    m_controller.Stop(code);
}

void AIController::ExecuteAction(AIAction action, bool track, bool needServerHelp) {
    Stop(Stop_NewRequest);
    // Stop returns early when the settings refuse it, and then the portal legs of the old errand
    // are still queued.
    m_pathActions.clear();
    m_curExecuteAction = std::move(action);
    // The teleport is on its way, so the errand is just stored, and OnLoadSceneFinished begins it
    // on arrival. The flag is used up by this one errand.
    if (std::exchange(isFeixie, false))
        return;
    const AIAction& current = *m_curExecuteAction;
    if (current.scene == CurrentScene().id()) {
        if (current.line > 0)
            SwitchLineManager::GetInstance().SendSwitchLineRequest(current.line);
        ExecuteNextLeg(false, needServerHelp);
    } else if (track && QueuePortals(current.scene)) {
        // A portal leg asks for the server's help whatever the caller wanted.
        ExecuteNextLeg(false, true);
    } else {
        // The errand stays in m_curExecuteAction and goes on once the scene is entered.
        SceneRequests::SwitchScene(current.scene, current.line);
    }
}

// Each leg gets the scene in which its portal is walked to, while scene_id() says where that
// portal leads. From scene 10 with portals to 20 and 30, the legs are in 10 and 20; the last way,
// within 30, is the errand itself. False leaves the queue as it was.
bool AIController::QueuePortals(std::int32_t targetScene) {
    const auto route = Portal::PortalManager::GetInstance().GetProtalPath(targetScene);
    if (!route)
        return false;
    std::int32_t scene = CurrentScene().id();
    for (const Common::Config::CfgPortal* const portal : route->cfgPortalList) {
        m_pathActions.push_back({.type = EAIAction_YiDong,
                                 .scene = std::exchange(scene, portal->scene_id()),
                                 .position = {portal->posx(), portal->posy(), portal->posz()}});
    }
    return true;
}

// Begins the next portal leg, or the errand itself once its scene is reached, or else drops the
// errand. With a leg left for scene 20 and an errand in 30, arriving in 20 takes the leg, arriving
// in 30 clears it and walks the errand, and arriving in 25 gives up both.
void AIController::ExecuteNextLeg(bool calcPos, bool needServerHelp) {
    // The player may have come elsewhere than the portal leads.
    if (!m_pathActions.empty() && m_pathActions.front().scene != CurrentScene().id())
        m_pathActions.clear();
    AIAction leg;
    if (!m_pathActions.empty()) {
        leg = m_pathActions.front();
        m_pathActions.pop_front();
    } else if (m_curExecuteAction && m_curExecuteAction->scene == CurrentScene().id()) {
        leg = *m_curExecuteAction;
    } else {
        m_curExecuteAction.reset();
        return;
    }
    // Asked for after a scene event: a request for another scene couldn't know the ground there. A
    // blocked point on the ground leaves the height as it was given.
    if (calcPos) {
        const Vector3 ground(leg.position.x, Utils::ComputePosHeight(leg.position), leg.position.z);
        if (!NavMeshManager::IsBlock(ground))
            leg.position = ground;
        // The end of the leg is recognised by its place.
        if (m_curExecuteAction && leg.type == m_curExecuteAction->type && m_pathActions.empty() &&
            Utils::IsXZEqual(leg.position, m_curExecuteAction->position))
            m_curExecuteAction->position = leg.position;
    }
    // The leg is captured by value, since the local is gone and the errand may be another by the
    // time he arrives.
    const auto arrived = [this, leg](bool success) { leg.Execute(m_walker, success); };
    m_controller.Start({.position = leg.position,
                        .offset = leg.offset,
                        .arrivedType = leg.arrivedType,
                        .actionType = leg.type,
                        .isTouchMove = leg.isTouchMove,
                        .isCameraFollow = leg.isCameraFollow,
                        .onMoveArrived = engine::Bind(this, arrived)},
                       needServerHelp);
}

void AIController::OnLoadSceneFinished() {
    if (!m_curExecuteAction)
        return;
    // He was only put elsewhere in this scene, or on another line of it, while he goes to a portal.
    const bool isOnRoad = m_controller.IsWalking() && m_controller.startSceneID() == CurrentScene().id() &&
                          m_curExecuteAction->scene != CurrentScene().id();
    // The leg being walked has left the queue already. ExecuteNextLeg would find the next one in
    // another scene, clear the queue and drop the errand.
    if (isOnRoad)
        m_controller.ReCalculatePath();
    else
        ExecuteNextLeg(true, true);
}

// Stops the walk alone, not through Stop above, which would also forget the errand and the portal
// legs needed after loading.
void AIController::OnSceneStartChange(std::int32_t sceneID) {
    if (m_walker && m_controller.state() == EPathStateType::EPathState_Finding &&
        sceneID != m_controller.startSceneID())
        m_controller.Stop(Stop_SceneChange);
}

// A portal leg on the way ends in a scene other than the errand's, so the errand stays for the
// next scene.
void AIController::CheckActionFinish(EAIActionType type, Vector3 position) {
    if (m_curExecuteAction && m_curExecuteAction->type == type && m_curExecuteAction->scene == CurrentScene().id() &&
        engine::AreEqual(m_curExecuteAction->position, position))
        m_curExecuteAction.reset();
}

void AIController::DoUpdate(float deltaTime) {
    if (m_controller.IsWalking()) {
        m_controller.Update(deltaTime);
        m_controller.UpdateCameraFollow(deltaTime);
    }
    // Looked at after Update, during which a leg may end and take the errand with it.
    if (!m_curExecuteAction || m_curExecuteAction->type != EAIAction_Attack)
        return;
    const std::optional<Quarry> target = EntitiesForWorld::Get().Find(m_curExecuteAction->subject.target);
    if (target && !target->isDead)
        m_controller.ChangeArrivedPos(*target);
}

EAIActionType AIController::curExecuteActionType() const {
    return m_curExecuteAction && !IsFree() ? m_curExecuteAction->type : EAIAction_None;
}

bool AIController::IsFree() const {
    return m_controller.state() == EPathStateType::EPathState_None ||
           m_controller.state() == EPathStateType::EPathState_Stop;
}

// An errand in the state Stop counts here, although IsFree is true for it as well. In the state
// None it counts unless finding_path_special is set.
bool AIController::IsFindingPath() const {
    return m_controller.IsWalking() ||
           (m_curExecuteAction && (m_controller.state() != EPathStateType::EPathState_None ||
                                   !SettingMgr::GetInstance().finding_path_special()));
}

// Compares with the errand, not with the current leg: on the way to a portal in scene 10 it is
// still true for the goal in 30.
bool AIController::IsFindingPath(std::int32_t mapID, Vector3 position) const {
    return m_controller.IsWalking() && m_curExecuteAction && m_curExecuteAction->scene == mapID &&
           engine::AreEqual(m_curExecuteAction->position, position);
}

std::vector<Vector3> AIController::GetAllPaths() const {
    return m_controller.state() == EPathStateType::EPathState_Finding ? m_controller.path() : std::vector<Vector3>();
}

bool AIController::IsFlyUp() const {
    return m_controller.state() == EPathStateType::EPathState_Finding && m_controller.isFlyUp();
}

std::string AIController::GetFindInfo() const {
    return m_curExecuteAction
               ? engine::Format("[{0}, {1}, {2}]", m_curExecuteAction->scene,
                                PlaceText(m_curExecuteAction->position, 2), AIAction::Name(m_curExecuteAction->type))
               : "[Stop]";
}

struct AIControllerManager::Controllers {
    Ref<AIController> user, pet;

    static Controllers& Get() { return engine::Service<Controllers>::Get(); }
};

void AIControllerManager::Introduce(AIController& controller) {
    Controllers& controllers = Controllers::Get();
    if (controller.walker())
        (controller.walker()->IsPlayersOwn() ? controllers.user : controllers.pet) = controller;
}

AIController* AIControllerManager::UserController() {
    return Controllers::Get().user.Get();
}

// The code reaches the pet alone. The player's controller gets Stop_User, and may still refuse it.
void AIControllerManager::StopUserAndUserPetAI(int code) {
    const Controllers& controllers = Controllers::Get();
    if (controllers.user)
        controllers.user->Stop(Stop_User);
    if (controllers.pet)
        controllers.pet->Stop(code);
}

bool AIControllerManager::IsCannotOperateManual() {
    return LoadingServices::Get().IsLoading();
}

void AIControllerManager::OnStartChangeScene() {
    EntitiesForWorld::Get().StopSkill();
}

}

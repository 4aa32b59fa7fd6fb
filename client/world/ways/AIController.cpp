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

AIController::AIController(Ref<Walker> walker) : m_walker(walker), m_Controller(std::move(walker)) {
    m_Controller.legEnded = engine::Bind<&AIController::CheckActionFinish>(this);
    m_Controller.refusesStop = engine::Bind(this, [this](int code) { return RefusesStop(code, false); });
    using namespace Common::ClientEvent;
    const auto loaded = [this](const ClientEvent&) { OnLoadSceneFinished(); };
    for (const int event : {CE_SceneEnter_Ready, CE_SameSceneTeleport})
        ClientEventManager::GetInstance().RegisterEvent(event, engine::Bind(this, loaded));
    AIControllerManager::Introduce(*this);
}

AIController::AIController(std::unique_ptr<Walker> walker) : AIController(Ref<Walker>(walker.get())) {
    m_ownWalker = std::move(walker);
}

bool AIController::RefusesStop(int code, bool isAi) const {
    return m_walker && m_walker->IsPlayersOwn() && IsFindingPath() && SettingMgr::GetInstance().Shield_Stop(code, isAi);
}

void AIController::Stop(int code) {
    if (RefusesStop(code, true))
        return;
    m_PathActions.clear();
    m_CurExecuteAction.reset();
    // Last, since whoever hears of it may have another errand for him.
    m_Controller.Stop(code);
}

void AIController::ExecuteAction(AIAction action, bool track, bool needServerHelp) {
    Stop(Stop_NewRequest);
    m_PathActions.clear();
    m_CurExecuteAction = std::move(action);
    if (std::exchange(isFeixie, false))
        return;
    const AIAction& current = *m_CurExecuteAction;
    if (current.scene == CurrentScene().id()) {
        if (current.line > 0)
            SwitchLineManager::GetInstance().SendSwitchLineRequest(current.line);
        ExecuteNextLeg(false, needServerHelp);
    } else if (track && QueuePortals(current.scene)) {
        ExecuteNextLeg(false, true);
    } else {
        SceneRequests::SwitchScene(current.scene, current.line);
    }
}

bool AIController::QueuePortals(std::int32_t targetScene) {
    const auto route = Portal::PortalManager::GetInstance().GetProtalPath(targetScene);
    if (!route)
        return false;
    std::int32_t scene = CurrentScene().id();
    for (const Common::Config::CfgPortal* const portal : route->cfgPortalList) {
        m_PathActions.push_back({.type = EAIAction_YiDong,
                                 .scene = std::exchange(scene, portal->scene_id()),
                                 .position = {portal->posx(), portal->posy(), portal->posz()}});
    }
    return true;
}

void AIController::ExecuteNextLeg(bool calcPos, bool needServerHelp) {
    // The player may have come elsewhere than the portal leads.
    if (!m_PathActions.empty() && m_PathActions.front().scene != CurrentScene().id())
        m_PathActions.clear();
    AIAction leg;
    if (!m_PathActions.empty()) {
        leg = m_PathActions.front();
        m_PathActions.pop_front();
    } else if (m_CurExecuteAction && m_CurExecuteAction->scene == CurrentScene().id()) {
        leg = *m_CurExecuteAction;
    } else {
        m_CurExecuteAction.reset();
        return;
    }
    if (calcPos) {
        const Vector3 ground(leg.position.x, Utils::ComputePosHeight(leg.position), leg.position.z);
        if (!NavMeshManager::IsBlock(ground))
            leg.position = ground;
        // The end of the leg is recognised by its place.
        if (m_CurExecuteAction && leg.type == m_CurExecuteAction->type && m_PathActions.empty() &&
            Utils::IsXZEqual(leg.position, m_CurExecuteAction->position))
            m_CurExecuteAction->position = leg.position;
    }
    const auto arrived = [this, leg](bool success) { leg.Execute(m_walker, success); };
    m_Controller.Start({.position = leg.position,
                        .offset = leg.offset,
                        .arrivedType = leg.arrivedType,
                        .actionType = leg.type,
                        .isTouchMove = leg.isTouchMove,
                        .isCameraFollow = leg.isCameraFollow,
                        .onMoveArrived = engine::Bind(this, arrived)},
                       needServerHelp);
}

void AIController::OnLoadSceneFinished() {
    if (!m_CurExecuteAction)
        return;
    // He was only put elsewhere in this scene, or on another line of it, while he goes to a portal.
    const bool isOnRoad = m_Controller.IsWalking() && m_Controller.startSceneID() == CurrentScene().id() &&
                          m_CurExecuteAction->scene != CurrentScene().id();
    if (isOnRoad)
        m_Controller.ReCalculatePath();
    else
        ExecuteNextLeg(true, true);
}

void AIController::OnSceneStartChange(std::int32_t sceneID) {
    if (m_walker && m_Controller.state() == EPathStateType::EPathState_Finding &&
        sceneID != m_Controller.startSceneID())
        m_Controller.Stop(Stop_SceneChange);
}

void AIController::CheckActionFinish(EAIActionType type, Vector3 position) {
    if (m_CurExecuteAction && m_CurExecuteAction->type == type && m_CurExecuteAction->scene == CurrentScene().id() &&
        engine::AreEqual(m_CurExecuteAction->position, position))
        m_CurExecuteAction.reset();
}

void AIController::DoUpdate(float deltaTime) {
    if (m_Controller.IsWalking()) {
        m_Controller.Update(deltaTime);
        m_Controller.UpdateCameraFollow(deltaTime);
    }
    if (!m_CurExecuteAction || m_CurExecuteAction->type != EAIAction_Attack)
        return;
    const std::optional<Quarry> target = EntitiesForWorld::Get().Find(m_CurExecuteAction->subject.target);
    if (target && !target->isDead)
        m_Controller.ChangeArrivedPos(*target);
}

EAIActionType AIController::curExecuteActionType() const {
    return m_CurExecuteAction && !IsFree() ? m_CurExecuteAction->type : EAIAction_None;
}

bool AIController::IsFree() const {
    return m_Controller.state() == EPathStateType::EPathState_None ||
           m_Controller.state() == EPathStateType::EPathState_Stop;
}

bool AIController::IsFindingPath() const {
    return m_Controller.IsWalking() ||
           (m_CurExecuteAction && (m_Controller.state() != EPathStateType::EPathState_None ||
                                   !SettingMgr::GetInstance().finding_path_special()));
}

bool AIController::IsFindingPath(std::int32_t mapID, Vector3 position) const {
    return m_Controller.IsWalking() && m_CurExecuteAction && m_CurExecuteAction->scene == mapID &&
           engine::AreEqual(m_CurExecuteAction->position, position);
}

std::vector<Vector3> AIController::GetAllPaths() const {
    return m_Controller.state() == EPathStateType::EPathState_Finding ? m_Controller.path() : std::vector<Vector3>();
}

bool AIController::IsFlyUp() const {
    return m_Controller.state() == EPathStateType::EPathState_Finding && m_Controller.isFlyUp();
}

std::string AIController::GetFindInfo() const {
    return m_CurExecuteAction
               ? engine::Format("[{0}, {1}, {2}]", m_CurExecuteAction->scene,
                                PlaceText(m_CurExecuteAction->position, 2), AIAction::Name(m_CurExecuteAction->type))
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

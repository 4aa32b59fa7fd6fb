/*
 * These methods do the flying half of the controller's work and share its path, corner index and
 * flags with the walking half. CalculateFlyPath hands a route to OnPathFound; after that, each
 * Update calls UpdateFlyUp, then TryStraightFlight, and UpdateFlySkill after the step. The first
 * two return true when they have used up the frame.
 */
#include "client/config/SettingMgr.h"
#include "client/core/utilities/Utils.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/scene/SceneRequests.h"
#include "client/world/ways/FlyManager.h"
#include "client/world/ways/NavMeshController.h"

// The part of a walk that is flown: up to a plane, over it, and straight on as soon as nothing stands in the way.
namespace Ombrin {

using engine::Vector3;

void NavMeshController::CalculateFlyPath() {
    m_followTimer = 0;
    m_climbTo.reset();
    const FlyManager& rules = FlyManager::GetInstance();
    const FlyRoutes routes({m_walker->Place(), m_walker->Facing(), m_walker->WalkableAreas()}, m_leg.position,
                           {rules.FlySkyPathDistance(), rules.FlyPathDisDelta()});
    std::optional<FlyRoute> route = routes.Find();
    if (!route) {
        // Without a route the state and any older path stay as they are. A new leg thus remains in
        // its start state, where Update lets it wait for the server.
        if (m_needsServerHelp && m_leg.actionType != EAIAction_Attack)
            SceneRequests::HelpFindPath(m_leg.position);
        return;
    }
    // Both are set before OnPathFound, whose listeners may start another leg that these lines
    // would otherwise overwrite. A climb holds the skill check back until UpdateFlyUp has
    // finished.
    m_climbTo = route->climbTo;
    m_isFlySkillChecked = m_climbTo.has_value();
    OnPathFound(std::move(route->corners));
}

bool NavMeshController::TryStraightFlight() {
    if (!m_triesStraightFlight || !m_walker->IsFlying())
        return false;
    m_triesStraightFlight = false;
    m_isFlySkillChecked = false;
    if (!FlyRoutes::IsStraightPathFree(m_walker->Place(), m_leg.position))
        return false;
    m_climbTo.reset();
    OnPathFound({m_walker->Place(), m_leg.position});
    return true;
}

bool NavMeshController::UpdateFlyUp(float deltaTime) {
    constexpr float SameHeight = 0.1f;
    if (!m_climbTo || !m_walker->IsFlying())
        return false;
    const Vector3 place = m_walker->Place(), plane = *m_climbTo;
    // Only the height is compared, and MoveTowards doesn't overshoot the plane.
    if (std::abs(place.y - plane.y) >= SameHeight) {
        m_walker->StepTo(engine::MoveTowards(place, plane, m_walker->WalkingSpeed() * deltaTime),
                         engine::Normalized(plane - place));
        return true;
    }
    m_climbTo.reset();
    // The old direction was taken from where the climb began, so it is measured anew from up here.
    m_nextDir = engine::Normalized(m_path[m_pathIndex] - place);
    m_isFlySkillChecked = false;
    m_triesStraightFlight = true;
    return false;
}

bool NavMeshController::CheckCanFlySkill() const {
    if (!m_walker->IsFlying() || m_pathIndex >= m_path.size() ||
        Utils::GetDistance(m_walker->Place(), m_path[m_pathIndex]) <=
            FlyManager::GetInstance().m_AutoFlySkillDistance())
        return false;
    const Common::SettingMgr& settings = Common::SettingMgr::GetInstance();
    if (CameraControl* const camera = CameraControl::Instance())
        camera->StartCameraFollow(0, settings.camera_follow_stop_angle_fly(), settings.camera_follow_speed_fly());
    return true;
}

void NavMeshController::UpdateFlySkill(float deltaTime) {
    // The exchange allows one check each time the flag is lowered. An empty timer means that no
    // skill is due, while zero means that the delay has just begun.
    if (!std::exchange(m_isFlySkillChecked, true) && CheckCanFlySkill())
        m_flySkillTimer = 0;
    if (!m_flySkillTimer)
        return;
    *m_flySkillTimer += deltaTime;
    if (*m_flySkillTimer <= FlyManager::GetInstance().m_FlySkillUseDelayTime())
        return;
    m_flySkillTimer.reset();
    if (m_walker->IsFlying())
        m_walker->UseFlySkill();
}

}

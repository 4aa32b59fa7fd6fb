/*
 * Runs one leg at a time from request to end. Start clears the old leg, and Approach either
 * finishes at once or has a path computed, which OnPathFound stores and announces. Update then
 * moves the walker towards the corner at m_pathIndex, until SetArrived or Stop reports the result
 * and StopMove clears everything. Listeners and the walker may call back in at nearly every stage,
 * so methods remember m_legNumber or m_pathNumber before such a call and give up if it has
 * changed.
 */
#include "client/world/ways/NavMeshController.h"

#include "client/config/CurrentScene.h"
#include "client/config/SettingMgr.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/utilities/Utils.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/navigation/NavMeshManager.h"
#include "engine/base/Log.h"
#include "engine/render/LineRenderer.h"

namespace Ombrin {

using Common::SettingMgr;
using Common::ClientEvent::ClientEventManager;
using engine::Vector3;

namespace {

constexpr float SameHeight = 0.1f;
// By EPathStateType.
constexpr const char* StateNames[] = {"EPathState_None", "EPathState_Start", "EPathState_Finding", "EPathState_Pause",
                                      "EPathState_Stop"};

// To native handlers at once, and to the scripts.
void Tell(std::int32_t event) {
    ClientEventManager::Raise(event);
    ClientEventManager::RaiseInLuaLater(event);
}

Vector3 DirectionTo(Vector3 from, Vector3 to) {
    return engine::Normalized(to - from);
}

// Straight above or below: no walk leads there.
bool IsUpright(Vector3 direction) {
    // A zero direction passes the first test, so a corner on which the walker already stands
    // counts as upright too. The second test catches steep directions such as (0.01, 0.99995, 0),
    // whose x is above the tolerance but whose y is within 0.0001 of 1.
    constexpr float Tolerance = 0.0001f;
    return (std::abs(direction.x) <= Tolerance && std::abs(direction.z) <= Tolerance) ||
           std::abs(std::abs(direction.y) - 1) <= Tolerance;
}

}

std::string PlaceText(Vector3 place, int decimals) {
    return engine::Format(decimals == 4 ? "({0:F4}, {1:F4}, {2:F4})" : "({0:F2}, {1:F2}, {2:F2})", place.x, place.y,
                          place.z);
}

bool NavMeshController::IsWalking() const {
    return m_state == EPathStateType::EPathState_Start || m_state == EPathStateType::EPathState_Finding;
}

// A leg that is replaced ends silently: Reset drops its onMoveArrived without calling it, and
// legEnded isn't raised. The new number tells methods still running for the old leg to leave this
// one alone.
void NavMeshController::Start(Leg leg, bool needServerHelp) {
    if (!m_walker)
        return;
    // Nothing is left of one that this takes the place of.
    Reset();
    ++m_legNumber;
    m_leg = std::move(leg);
    m_firstPosition = m_leg.position;
    m_state = EPathStateType::EPathState_Start;
    m_startSceneID = CurrentScene().id();
    m_startPosition = m_walker->Place();
    m_needsServerHelp = needServerHelp;
    // If the walker can't move yet, taking off or mounting waits for Update. Otherwise OnPathFound
    // sees to it as soon as there is a path.
    m_isSpeedUpDue = !m_walker->MayWalk();
    m_isFirstPath = true;
    Approach();
}

// From here to the destination, if one isn't there already.
void NavMeshController::Approach() {
    if (IsArrivedRange()) {
        SetArrived();
        return;
    }
    m_mayTakeOff = true;
    m_triesStraightFlight = false;
    CalculatePath();
}

void NavMeshController::ContinuePath(Vector3 pos) {
    if (!IsWalking())
        return;
    m_leg.position = pos;
    m_needsServerHelp = false;
    Approach();
}

void NavMeshController::ChangeArrivedPos(const Quarry& quarry) {
    // The distance is measured from the last position accepted, so small moves add up. With a
    // threshold of 2, a quarry that moves away in a line by 0.5 at a time causes a new path on the
    // fourth move.
    if (m_state != EPathStateType::EPathState_Finding ||
        engine::Distance(quarry.place, m_leg.position) < SettingMgr::GetInstance().recalc_distance())
        return;
    m_leg.position = quarry.place;
    if (IsArrivedRange())
        SetArrived();
    else
        CalculatePath();
}

void NavMeshController::ReCalculatePath() {
    if (!m_walker || m_state != EPathStateType::EPathState_Finding)
        return;
    // Only plain walking and plain flight can be given a new path; in any other flight state the
    // leg ends.
    const PBProto::EFlyStateType flight = m_walker->FlyState();
    if (CurrentScene().id() != m_startSceneID)
        Stop(Stop_OtherScene);
    else if (flight == PBProto::EFlyState_Normal || flight == PBProto::EFlyState_Fly)
        CalculatePath();
    else
        Stop(Stop_OtherFlight);
}

void NavMeshController::CalculatePath() {
    if (!m_walker)
        return;
    if (m_walker->IsFlying()) {
        CalculateFlyPath();
        return;
    }
    const engine::AreaMask areas = m_walker->WalkableAreas();
    engine::NavigationPath path = engine::Navigation::FindPath(m_walker->Place(), m_leg.position, areas);
    if (!path.isComplete && m_leg.offset > 0) {
        // Who stands beside the ground is reached from its edge.
        if (const auto edge = engine::Navigation::Nearest(m_leg.position, m_leg.offset, areas))
            path = engine::Navigation::FindPath(m_walker->Place(), *edge, areas);
    }
    if (path.isComplete)
        OnPathFound(std::move(path.corners));
    else
        OnNoPath();
}

void NavMeshController::OnPathFound(Corners corners) {
    // The number is kept so that, after the event below, it shows whether a listener has already
    // brought in a newer path.
    const int number = ++m_pathNumber;
    m_path = NavMeshManager::RemoveSamePoint(std::move(corners));
    if (!m_walker->IsFlying()) {
        const SettingMgr& settings = SettingMgr::GetInstance();
        // The first path on foot in a leg has an offset of its own. A path found in flight doesn't
        // use up that first turn.
        const float offset =
            std::exchange(m_isFirstPath, false) ? settings.first_point_offset() : settings.point_offset();
        m_path = NavMeshManager::ComputePath(std::move(m_path), offset);
    }
    // Corner 0 is where the walker stands, so the walk heads for corner 1. If just one corner is
    // left, there is nothing to walk and Update ends the leg, unless it has arrived.
    m_pathIndex = 1;
    CalcMoveDir();
    m_state = EPathStateType::EPathState_Finding;
    m_followTimer = 0;
    DrawPath();
    if (m_leg.isTouchMove)
        return;
    Tell(Common::ClientEvent::CE_FindingPath_Start);
    // A listener may have replaced or stopped the walk. If the walker couldn't move at the start,
    // the speed-up is left to Update.
    if (number == m_pathNumber && IsWalking() && !m_isSpeedUpDue)
        CheckSpecialMove();
}

void NavMeshController::OnNoPath() {
    // Each approach has one take-off to spend. Once it is spent, a further failure to find a path
    // on foot ends the leg.
    if (m_walker->IsPlayersOwn() && m_mayTakeOff && CallLuaMethodManager::CheckCanFly()) {
        TakeOffStraight();
        return;
    }
    if (m_leg.actionType != EAIAction_Attack)
        CallLuaMethodManager::ParseMsgCode(MSG_Finding_Path_Error);
    Stop(Stop_NoPath);
}

void NavMeshController::TakeOffStraight() {
    ++m_pathNumber;
    m_path = {m_walker->Place(), m_leg.position};
    m_pathIndex = 1;
    m_nextDir = DirectionTo(m_walker->Place(), m_leg.position);
    m_state = EPathStateType::EPathState_Finding;
    m_followTimer = 0;
    m_mayTakeOff = false;
    // Called last, with the path, state and flag already set, because the walker may ask for a new
    // way from inside this call.
    m_walker->TakeOff();
}

void NavMeshController::CheckSpecialMove() {
    // Cleared before anything else, so that the attempt is made once, even if nothing comes of it.
    m_isSpeedUpDue = false;
    if (!m_walker || !m_walker->IsPlayersOwn() || m_walker->IsFlying())
        return;
    const std::vector<float> destination{m_leg.position.x, m_leg.position.y, m_leg.position.z};
    if (m_mayTakeOff && CallLuaMethodManager::CanAutoFly(destination)) {
        m_mayTakeOff = false;
        m_walker->TakeOff();
    } else if (CallLuaMethodManager::CanAutoRide(destination)) {
        m_walker->Ride();
    }
}

bool NavMeshController::CalcMoveDir() {
    // On foot, upright corners are skipped. From (0, 0, 0) with corners (0, 2, 0) and (3, 2, 0)
    // ahead, the first is passed over and the walker heads straight for the second. If all that
    // remain are upright, the index runs off the end and Update finds the path ended. In flight no
    // corner is skipped, since the walker can rise to it.
    for (; m_walker && m_pathIndex < m_path.size(); ++m_pathIndex) {
        m_nextDir = DirectionTo(m_walker->Place(), m_path[m_pathIndex]);
        if (m_walker->IsFlying())
            return m_nextDir != Vector3(0);
        if (!IsUpright(m_nextDir))
            return true;
    }
    return false;
}

void NavMeshController::Update(float deltaTime) {
    if (m_state == EPathStateType::EPathState_Pause)
        return;
    // Arrival comes before the check for free movement, so a walker that is held fast at its
    // destination still finishes.
    if (IsArrivedRange()) {
        SetArrived();
        return;
    }
    if (!m_walker || !m_walker->MayWalk())
        return;
    const int leg = m_legNumber;
    if (m_isSpeedUpDue)
        CheckSpecialMove();
    if (leg != m_legNumber)
        return;
    if (m_pathIndex >= m_path.size()) {
        // The server was asked for a way: he waits for it, but not for ever.
        if (m_state == EPathStateType::EPathState_Start && m_needsServerHelp && m_leg.actionType != EAIAction_Attack)
            UpdateForceExit(deltaTime);
        else
            Stop(Stop_PathEnded);
        return;
    }
    if (UpdateFlyUp(deltaTime)) {
        if (leg == m_legNumber)
            UpdateForceExit(deltaTime);
        return;
    }
    if (leg != m_legNumber || TryStraightFlight())
        return;
    Step(deltaTime);
    // Both tests are needed: a new leg changes the number, while a leg that just ended keeps it
    // and only changes the state.
    if (leg != m_legNumber || !IsWalking())
        return;
    UpdateFlySkill(deltaTime);
    UpdateForceExit(deltaTime);
}

void NavMeshController::Step(float deltaTime) {
    const int leg = m_legNumber, path = m_pathNumber;
    const Vector3 corner = m_path[m_pathIndex];
    m_nextPos = m_walker->Place() + m_nextDir * m_walker->WalkingSpeed() * deltaTime;
    // The product turns negative once the step would end beyond the corner. With the corner at x =
    // 10, a walker at 9.9 and a step of 0.2 along x, the next place is 10.1 and the product -0.1,
    // so the step is cut to 10. A step that ends exactly on the corner gives 0, and the corner is
    // passed on a later frame.
    const bool isPassed = engine::Dot(m_nextDir, corner - m_nextPos) < 0;
    if (isPassed)
        m_nextPos = corner;
    const bool hasMoved = m_walker->StepTo(m_nextPos, m_nextDir);
    // A step that the walker didn't make leaves the corner ahead. If StepTo brought in another leg
    // or path, the index belongs to that one and must not be advanced.
    if (isPassed && hasMoved && leg == m_legNumber && path == m_pathNumber)
        PassCorner();
}

void NavMeshController::PassCorner() {
    if (m_pathIndex + 1 < m_path.size()) {
        ++m_pathIndex;
        m_triesStraightFlight = CalcMoveDir() && m_walker->IsFlying();
        return;
    }
    // In the air one never comes to stand exactly there.
    constexpr float FlightOffset = 1;
    const float offset = m_leg.offset;
    const bool isFlying = m_walker->IsFlying();
    // The wider offset serves this one test. It is put back before SetArrived, whose listeners may
    // start a leg with an offset of its own.
    if (isFlying)
        m_leg.offset = std::max(offset, FlightOffset);
    const bool isThere = IsArrivedRange();
    m_leg.offset = offset;
    if (isThere)
        SetArrived();
    else if (isFlying)
        m_triesStraightFlight = true;
}

void NavMeshController::UpdateForceExit(float deltaTime) {
    const Vector3 place = m_walker->Place();
    // Only unbroken standing counts: a single frame with movement sets the timer back to 0.
    // Climbing and waiting for the server are timed in the same way.
    m_standingTimer = Utils::IsEqualEx(place, m_lastPosition) ? m_standingTimer + deltaTime : 0;
    m_lastPosition = place;
    if (m_standingTimer < SettingMgr::GetInstance().force_exit_time())
        return;
    // Set back before Stop, which may be refused; the walk then gets another full period before it
    // is stopped again.
    m_standingTimer = 0;
    m_lastPosition = Vector3(0);
    engine::LogError("UpdateForceExit !!!!!!!!!!!!!!!!!!!!!!");
    Stop(Stop_Stuck);
}

bool NavMeshController::IsArrivedRange() const {
    if (!m_walker)
        return false;
    const Vector3 place = m_walker->Place();
    const float height = std::abs(place.y - m_leg.position.y);
    // Standing on the very spot is enough, whatever the offset or the action.
    if (Utils::IsXZEqual(place, m_leg.position) && height <= SameHeight)
        return true;
    // Take an offset of 2 and a walker 1 to the side of the destination and 5 below it. By level
    // distance, as on foot with the normal type, that is 1 and counts as arrived; in flight it is
    // about 5.1 and doesn't.
    const bool isLevel = m_leg.arrivedType == EAIMoveArrivedType::EType_Force2D ||
                         (m_leg.arrivedType == EAIMoveArrivedType::EType_Normal && !m_walker->IsFlying());
    const float distance =
        isLevel ? Utils::GetDistance(place, m_leg.position) : engine::Distance(place, m_leg.position);
    if (distance > m_leg.offset)
        return false;
    // An attack also needs the height to be within fighting range, so a target on a ledge overhead
    // isn't reached just by standing under it.
    return m_leg.actionType != EAIAction_Attack || height <= EntitiesForWorld::Get().FightHeight();
}

void NavMeshController::SetArrived() {
    // Callers come here after IsArrivedRange was true, which also means that there is a walker.
    // The state is changed before any listener is called, so a nested arrival returns here.
    if (m_state == EPathStateType::EPathState_Stop)
        return;
    const int leg = m_legNumber;
    m_state = EPathStateType::EPathState_Stop;
    if (m_walker->IsPlayersOwn() && m_walker->FlyState() == PBProto::EFlyState_Skill)
        m_walker->EndFlySkill();
    // The delegate is moved out of the leg before it is called. It therefore runs once, and a
    // listener that starts a new leg can replace m_leg without destroying the delegate that is
    // running.
    std::exchange(m_leg.onMoveArrived, {})(true);
    if (leg != m_legNumber)
        return;
    legEnded(m_leg.actionType, m_firstPosition);
    if (leg == m_legNumber)
        StopMove(Stop_Arrived);
}

void NavMeshController::Stop(int code) {
    const int leg = m_legNumber;
    legEnded(m_leg.actionType, m_firstPosition);
    // The listener is asked only while a leg is under way, paused ones included. Arrival doesn't
    // pass through here, so it can't be refused.
    if (m_state == EPathStateType::EPathState_None || m_state == EPathStateType::EPathState_Stop || refusesStop(code))
        return;
    m_state = EPathStateType::EPathState_Stop;
    std::exchange(m_leg.onMoveArrived, {})(false);
    // If the callback has started another leg, StopMove would wipe it out.
    if (leg == m_legNumber)
        StopMove(code);
}

void NavMeshController::StopMove(int code) {
    // Composed before Reset, which clears the destination named in it. The text outlives the leg
    // for DebugStop.
    m_stopText =
        m_walker ? engine::Format("last stop code:{0}, start pos:{1}, arrive pos:{2}, self pos:{3}", code,
                                  PlaceText(m_startPosition), PlaceText(m_leg.position), PlaceText(m_walker->Place()))
                 : std::string();
    Reset();
    if (m_walker)
        m_walker->Stand();
    // Told last, when the state is already none, so a listener can start the next walk without
    // having it cleared here.
    Tell(Common::ClientEvent::CE_FindingPath_End);
}

void NavMeshController::Reset() {
    // The camera must be released before m_leg is cleared, because the leg holds the flag that
    // says it was following.
    if (CameraControl* const camera = CameraControl::Instance(); camera && m_leg.isCameraFollow)
        camera->StopCameraFollow();
    m_state = EPathStateType::EPathState_None;
    m_leg = {};
    m_firstPosition = m_nextPos = m_nextDir = m_lastPosition = Vector3(0);
    m_path.clear();
    // With an empty path, index 1 means that there is no corner to go to. The leg and path numbers
    // aren't reset, since methods further up the call chain still compare them.
    m_pathIndex = 1;
    m_climbTo.reset();
    m_isFlySkillChecked = true;
    m_isFollowBroken = false;
    m_followTimer = m_followBrokenTimer = m_standingTimer = 0;
    DrawPath();
}

void NavMeshController::Pause() {
    // A leg that has no path yet can't be paused. Resume goes on along the stored path without
    // computing it again.
    if (m_state == EPathStateType::EPathState_Finding)
        m_state = EPathStateType::EPathState_Pause;
}

void NavMeshController::Resume() {
    if (m_state == EPathStateType::EPathState_Pause)
        m_state = EPathStateType::EPathState_Finding;
}

bool NavMeshController::IsInAttackAction(std::int32_t sceneID, Vector3 pos) const {
    // The position compared is the present one, which may have followed a moving quarry, not the
    // one first asked for.
    return m_leg.actionType == EAIAction_Attack && sceneID == m_startSceneID && engine::AreEqual(m_leg.position, pos);
}

void NavMeshController::CameraFollowBreak() {
    if (!m_leg.isCameraFollow || !IsWalking())
        return;
    m_isFollowBroken = true;
    // Each further turn of the camera starts the recovery time over.
    m_followBrokenTimer = 0;
}

void NavMeshController::UpdateCameraFollow(float deltaTime) {
    CameraControl* const camera = CameraControl::Instance();
    if (!m_leg.isCameraFollow || !camera || !m_walker || !m_walker->IsPlayersOwn())
        return;
    const SettingMgr& settings = SettingMgr::GetInstance();
    if (m_isFollowBroken) {
        m_followBrokenTimer += deltaTime;
        // While the player has control, the follow delay stands still but isn't lost. If it had
        // already run out, following resumes in the very frame in which the recovery time ends.
        m_isFollowBroken = m_followBrokenTimer <= settings.camera_follow_recover_time();
        if (m_isFollowBroken)
            return;
    }
    m_followTimer += deltaTime;
    if (m_followTimer < settings.camera_follow_delay())
        return;
    if (m_walker->IsFlying())
        camera->StartCameraFollow(settings.camera_follow_angle(), settings.camera_follow_stop_angle_fly(),
                                  settings.camera_follow_speed_fly());
    else
        camera->StartCameraFollow(settings.camera_follow_angle(), settings.camera_follow_stop_angle(),
                                  settings.camera_follow_speed());
}

std::string NavMeshController::DebugStr() const {
    if (!m_walker)
        return "Entity Is Null !!!";
    return engine::Format("path state:{0}, start pos:{1}, arrive pos:{2}, self pos:{3}, next pos:{4}, next dir:{5}, "
                          "is arrive:{6}, offset:{7}",
                          StateNames[static_cast<int>(m_state)], PlaceText(m_startPosition), PlaceText(m_leg.position),
                          PlaceText(m_walker->Place()), PlaceText(m_nextPos), PlaceText(m_nextDir),
                          IsArrivedRange() ? "True" : "False", m_leg.offset);
}

std::string NavMeshController::DebugStop() const {
    if (!m_walker)
        return "Entity Is Null !!!";
    return engine::Format("path state:{0}, start pos:{1}, arrive pos:{2}, self pos:{3}, \n last stop msg:{4}",
                          StateNames[static_cast<int>(m_state)], PlaceText(m_startPosition), PlaceText(m_leg.position),
                          PlaceText(m_walker->Place()), m_stopText);
}

void NavMeshController::DrawPath() const {
    if (!IsShowDebugPath || !m_walker || !m_walker->IsPlayersOwn())
        return;
    engine::Ref<engine::Object> line = engine::Object::Find("path_line");
    // The line is found by name and used again, so each new path replaces the points of the last.
    // Reset comes here with an empty path, which clears it.
    if (!line) {
        line = engine::Object::Create("path_line");
        line->Persist();
    }
    const engine::Ref<engine::LineRenderer> drawn = line->GetOrAddComponent<engine::LineRenderer>();
    drawn->look.startWidth = drawn->look.endWidth = 0.05f;
    drawn->points = m_path;
}

}

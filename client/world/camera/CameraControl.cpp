/*
 * Drives the game camera around its target. A named state gives distance, yaw, pitch, height and
 * field of view; callers change the goals, and LateInFrame carries them out once a frame: first a
 * running turn, then the blend between states, then the place on an orbit around the target,
 * shortened by obstacles if wanted. The yaw and pitch numbers and m_cameraTargetQuaternion
 * describe the same goal, so whoever changes one has to renew the other. m_view is the rotation
 * really shown and trails behind it.
 */
#include "client/world/camera/CameraControl.h"

#include "client/core/base/ClientEventManager.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/resources/typed/SharedLoad.h"
#include "client/world/camera/CameraCollider.h"
#include "client/world/camera/CameraShake.h"
#include "engine/assets/Resources.h"
#include "engine/base/Log.h"
#include "engine/effects/Blur.h"
#include "engine/effects/PencilDrawing.h"
#include "engine/frame/Clock.h"
#include "engine/physics/Physics.h"

namespace Ombrin {

using engine::Quaternion;
using engine::Ref;
using engine::Vector3;

namespace {

constexpr const char* BuiltInStates = "Camera/CameraStateInfoList";
// Degrees at which a turn has arrived.
constexpr float TurnPrecision = 2.5f;

Vector3 Level(Vector3 direction) {
    return {direction.x, 0, direction.z};
}

}

void CameraControl::Created() {
    // Destroying the object also ends in Destroyed, which therefore clears s_Instance only when it
    // is this very rig.
    if (s_Instance) {
        // The next scene brought another rig.
        GetObject().Destroy();
        return;
    }
    if (!cameraStateInfoList)
        cameraStateInfoList = engine::Resources::Load<CameraStateInfoList>(BuiltInStates);
    // Without states the rig never becomes the instance, so Tell goes on doing nothing.
    if (!cameraStateInfoList) {
        engine::LogError("CameraStateInfoList don't exist!");
        return;
    }
    s_Instance = this;
    GetObject().Persist();
    Common::ResourceManager::SetCacheOwner(Common::ECacheOwner::Camera, Bind(this, [this](bool) { Clear(); }));
    const engine::Object& rig = GetObject();
    m_mainCamera = rig.GetComponentInChildren<engine::Camera>(engine::Search::WithInactive);
    m_shake = rig.GetComponentInChildren<CameraShake>(engine::Search::WithInactive);
    drawingPaper3 = rig.GetComponentInChildren<engine::PencilDrawing>(engine::Search::WithInactive);
    blurRadial = rig.GetComponentInChildren<engine::RadialBlur>(engine::Search::WithInactive);
    m_collider = rig.GetComponentInChildren<CameraCollider>(engine::Search::WithInactive);
    if (m_mainCamera)
        m_layers = m_mainCamera->layers;
    // Comes last, as it needs the state list, sets the field of view on the camera and sizes the
    // collider found above.
    SetCameraState("Normal", true);
}

void CameraControl::Destroyed() {
    if (s_Instance == Ref(this))
        s_Instance = nullptr;
}

void CameraControl::Clear() {
    if (m_collider)
        m_collider->Clear();
}

void CameraControl::ResizeCollider() {
    if (m_collider)
        m_collider->SetColliderSize(viewDis);
}

const CameraStateInfo* CameraControl::GetRealStateByName(const std::string& name) const {
    if (!cameraStateInfoList)
        return nullptr;
    // The "_L" variant is optional: a locked view without one falls back to the plain name.
    const CameraStateInfo* const locked = IsViewLocked() ? cameraStateInfoList->Find(name + "_L") : nullptr;
    return locked ? locked : cameraStateInfoList->Find(name);
}

void CameraControl::ChangeCameraState(const std::string& stateName, bool isSmooth) {
    // An empty list has no first entry to fall back on below, and LeavePlace relies on an empty
    // name changing nothing.
    if (stateName.empty() || !cameraStateInfoList || cameraStateInfoList->m_CameraStateInfoList.empty())
        return;
    // Kept as asked for, without "_L", so that SetLockSetting can look the same name up again
    // under the other lock.
    m_curStateName = stateName;
    const CameraStateInfo* const found = GetRealStateByName(stateName);
    // Copied, so the state in use outlives a list that LoadCameraState replaces. An unknown name
    // takes the first state of the list.
    m_wanted = found ? *found : cameraStateInfoList->m_CameraStateInfoList.front();
    if (!isSmooth)
        m_current = m_wanted;
    // A smooth change leaves distance and angles to BlendState, which moves them over the next
    // frames.
    if (!isSmooth && found) {
        viewDis = m_current.m_Distance;
        zoomAngleX = m_current.m_MouseX;
        zoomAngleY = m_current.m_MouseY;
        SetTargetQuaternion();
        m_turn.isLerping = false;
    }
    // A state with 0 or less keeps the present field of view. Unlike the angles it isn't blended
    // but changes at once.
    fieldOfView = m_wanted.m_FieldOfView > 0 ? m_wanted.m_FieldOfView : fieldOfView;
    if (m_mainCamera)
        m_mainCamera->fieldOfView = fieldOfView;
}

void CameraControl::SetCameraState(const std::string& name, bool isForceMove) {
    ChangeCameraState(name, !isForceMove);
    SetCameraInfo(isForceMove);
}

void CameraControl::EnterPlace(const std::string& stateName) {
    // Only the outermost state is kept: from "Normal" into one place and on into a second,
    // "Normal" is still the one to return to.
    if (m_stateOutside.empty())
        m_stateOutside = m_curStateName;
    ChangeCameraState(stateName, true);
}

void CameraControl::LeavePlace() {
    ChangeCameraState(std::exchange(m_stateOutside, {}), true);
}

void CameraControl::SetCameraInfo(bool isForceMove) {
    // StartCameraFollow may have left its own speed behind; this brings back the default.
    m_turn.speed = Turn().speed;
    viewDis = m_wanted.m_Distance;
    zoomAngleX = CameraStateExtensions::HalfTurn(m_wanted.m_MouseX);
    zoomAngleY = m_wanted.m_MouseY;
    SetTargetQuaternion();
    ResizeCollider();
    // With no time passed, only a forced move changes the rotation here; otherwise the coming
    // frames turn it.
    UpdateCameraPos(isForceMove, 0);
}

void CameraControl::LoadCameraState() {
    using namespace Common::Resource;
    const auto loaded = [this](AssetResource& resource) {
        // If the package holds several state lists, the last one wins. The state in use stays
        // until the next change by name.
        for (const Ref<engine::Asset>& asset : resource.LoadAllAssets()) {
            if (const auto states = asset.As<CameraStateInfoList>())
                cameraStateInfoList = states;
        }
    };
    m_statesTask = StartLoading(std::string(ResourceConst::CameraStateFile), EBundleType::EBundle_CamerState,
                                EAssetType::EAsset_Default, engine::Bind(this, loaded));
}

void CameraControl::SetTargetQuaternion() {
    m_cameraTargetQuaternion = engine::Euler(zoomAngleY, zoomAngleX, 0);
}

void CameraControl::UpdateMouseXYAngle() {
    const Vector3 angles = engine::EulerAngles(m_cameraTargetQuaternion);
    zoomAngleX = CameraStateExtensions::HalfTurn(angles.y);
    zoomAngleY = CameraStateExtensions::HalfTurn(angles.x);
}

void CameraControl::SetLockCamera(bool lock) {
    m_isLockCamera = lock;
    SetCameraView(lock ? ECameraView_Lock : ECameraView_Free);
}

void CameraControl::SetCameraView(ECameraViewType view) {
    m_cameraViewType = view;
    if (IsViewLocked())
        TurnTo(m_wanted.m_MouseY, m_wanted.m_MouseX, m_wanted.m_Distance);
}

void CameraControl::SetLockSetting(bool lock) {
    // The new setting has to be stored before the state is looked up, because GetRealStateByName
    // asks whether the view is locked.
    if (std::exchange(m_lockSetting, lock) == lock)
        return;
    ChangeCameraState(m_curStateName, false);
    // The change above has cancelled any running turn, so this one is started after it. It sets
    // out from m_view, which that change left alone.
    if (lock)
        TurnTo(m_wanted.m_MouseY, m_wanted.m_MouseX, m_wanted.m_Distance);
}

void CameraControl::TurnTo(float pitch, float yaw, float distance) {
    m_turn.isLerping = true;
    m_turn.isFollowing = false;
    m_turn.goal = engine::Euler(pitch, yaw, 0);
    m_turn.distance = distance;
}

void CameraControl::StartCameraFollow(float followAngle, float stopAngle, float speed) {
    // A turn with a goal of its own goes before following.
    if (IsViewLocked() || !targetTrans || m_turn.isLerping)
        return;
    const float between = engine::AngleBetween(Level(targetTrans->Forward()), Level(GetTransform().Forward()));
    // Two angles keep it from flickering on and off: with 30 to start and 5 to stop, a gap of 20
    // doesn't start a follow but does keep a running one going.
    m_turn.isFollowing = between > (m_turn.isFollowing ? stopAngle : followAngle);
    if (!m_turn.isFollowing)
        return;
    // Yaw comes from the target, pitch from the state. The goal is fixed here, so it moves along
    // with the target only if this is called again and again.
    m_turn.goal = engine::Euler(m_current.m_MouseY, targetTrans->EulerAngles().y, 0);
    m_turn.speed = speed;
}

void CameraControl::BreakCameraFollow() {
    StopCameraFollow();
    // Raised whether or not a follow was running.
    Common::ClientEvent::ClientEventManager::Raise(Common::ClientEvent::CE_LerpCamera_Break);
}

void CameraControl::UpdateTurn(float time) {
    if (!m_turn.isLerping && !m_turn.isFollowing)
        return;
    if (m_turn.isLerping)
        viewDis = engine::Lerp(viewDis, m_turn.distance, time);
    // Covers a share of what is left: at speed 6 and a frame of 0.02 seconds, 12 percent. It sets
    // out from m_view, so the turn continues from what is on the screen.
    m_cameraTargetQuaternion = engine::Slerp(m_view, m_turn.goal, m_turn.speed * time);
    // HasReached compares these angles, so they have to be renewed first.
    UpdateMouseXYAngle();
    // Yaw and pitch alone decide the arrival; up to TurnPrecision degrees of each may be left when
    // the turn ends.
    if (HasReached(m_turn.goal))
        m_turn.isLerping = m_turn.isFollowing = false;
    ResizeCollider();
}

bool CameraControl::HasReached(Quaternion goal) const {
    const Vector3 angles = engine::EulerAngles(goal);
    // The two sides may count a direction differently, such as -179 and 181, hence a difference
    // round the circle and no plain subtraction.
    return std::abs(engine::DeltaAngle(zoomAngleX, angles.y)) <= TurnPrecision &&
           std::abs(engine::DeltaAngle(zoomAngleY, angles.x)) <= TurnPrecision;
}

void CameraControl::LateInFrame() {
    const float time = engine::Clock::FrameTime();
    UpdateTurn(time);
    m_viewDisOffset = m_pulse.Advance(time);
    // A view locked by the scene is a forced move: it follows without smoothing and ignores
    // obstacles.
    UpdateCameraPos(isLockCamera(), time);
    if (targetTrans) {
        if (m_mainCamera)
            m_mainCamera->fieldOfView = fieldOfView;
        // Raised after place and field of view are set, so listeners see this frame's values and
        // can still adjust them.
        onCameraExtraMoveDelegate.Raise(*this);
    }
    UpdateTransition(time);
}

void CameraControl::BlendState() {
    if (!CameraStateExtensions::IsNeedSlerpState(m_current, m_wanted))
        return;
    // The step isn't scaled by the frame time; it is taken once per call. Until the blend is done
    // it overwrites distance and angles, including what a turn has just set.
    CameraStateExtensions::Slerp(m_current, m_wanted, SmoothBetweenState);
    viewDis = m_current.m_Distance;
    zoomAngleX = m_current.m_MouseX;
    zoomAngleY = m_current.m_MouseY;
    SetTargetQuaternion();
    ResizeCollider();
}

void CameraControl::UpdateCameraPos(bool isForceMove, float time) {
    BlendState();
    // A turn has already eased the target rotation in UpdateTurn; smoothing it again would make it
    // lag.
    const bool isSmooth = !isForceMove && !m_turn.isLerping && !m_turn.isFollowing;
    m_view = isSmooth ? engine::Slerp(m_view, m_cameraTargetQuaternion, SmoothCameraRotation * time)
                      : m_cameraTargetQuaternion;
    if (!targetTrans)
        return;
    CameraOrbit orbit{targetTrans->Position(), m_current.m_Height, OrbitDirection(m_current, m_view), viewDis};
    if (isCollider && !isForceMove) {
        const auto find = [this](const engine::Ray& ray, float length) -> std::optional<float> {
            const auto hit = engine::Physics::CastRay(ray, length, cullingLayer);
            return hit ? std::optional(hit->distance) : std::nullopt;
        };
        // Only this orbit is shortened, not viewDis, so the camera goes back to its full distance
        // once the way is free.
        orbit = AvoidObstacles(orbit, {cullingH, m_current.m_MinDis}, find);
    }
    // Added after the obstacles are dealt with, so a zoom pulse shows even where the distance was
    // cut short.
    orbit.distance += m_viewDisOffset;
    GetTransform().SetPosition(orbit.Place());
    GetTransform().LookAt(orbit.LookPoint());
}

void CameraControl::Fields(engine::FieldList& fields) {
    fields.Add("states", &CameraControl::cameraStateInfoList);
    fields.Add("stateSmoothing", &CameraControl::SmoothBetweenState);
    fields.Add("rotationSmoothing", &CameraControl::SmoothCameraRotation);
    fields.Add("lowestHeight", &CameraControl::cullingH);
    fields.Add("obstacles", &CameraControl::cullingLayer);
    fields.Add("avoidsObstacles", &CameraControl::isCollider);
    fields.Add("swipeSensitivity", &CameraControl::m_mouseSensitivity);
    fields.Add("pinchSensitivity", &CameraControl::S_MouseSensitivity);
    fields.Add("lowestPitch", &CameraControl::minLimitY);
    fields.Add("highestPitch", &CameraControl::maxLimitY);
    fields.Add("gyro", &CameraControl::m_gyro);
}

}

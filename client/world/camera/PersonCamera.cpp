/*
 * Places a camera on an orbit around a target at the end of each frame. Input and state changes
 * write the wanted yaw, pitch and distance, and LateInFrame eases the camera towards them. Two
 * states take part: lerpState is the goal, and currentState follows it a part at a time and is
 * what the orbit is built from. The target's place and the view's rotation are smoothed
 * separately, in targetPos and m_view. SetCameraInfo is the way to stand at the target without
 * that lag.
 */
#include "client/world/camera/PersonCamera.h"

#include "engine/frame/Clock.h"
#include "engine/physics/Physics.h"

namespace Ombrin {

using engine::Clock;
using engine::Object;
using engine::Ref;
using engine::Transform;
using engine::Vector3;

// A search that finds nothing is repeated at the next call, so this may be asked before the scene
// has its camera.
PersonCamera* PersonCamera::instance() {
    if (!s_instance) {
        s_instance = Object::FindComponent<PersonCamera>();
        if (s_instance)
            s_instance->GetObject().Persist();
    }
    return s_instance.Get();
}

void PersonCamera::Created() {
    GetObject().Persist();
    mainCamera = GetObject().GetComponentInChildren<engine::Camera>();
    if (!CameraStateList)
        CameraStateList = engine::MakeAsset<CameraStateInfoList>();
    ChangeState("Normal", false);
}

// The state is copied, so the blend does not depend on the list afterwards. The list must hold at
// least one state, since an unknown name takes the front one.
void PersonCamera::ChangeState(const std::string& stateName, bool hasSmooth) {
    const CameraStateInfo* const state = CameraStateList->Find(stateName);
    lerpState = state ? *state : CameraStateList->m_CameraStateInfoList.front();
    if (!hasSmooth)
        currentState = lerpState;
    ApplyFieldOfView(lerpState);
}

void PersonCamera::ApplyFieldOfView(const CameraStateInfo& state) const {
    if (mainCamera && state.m_FieldOfView > 0)
        mainCamera->fieldOfView = state.m_FieldOfView;
}

// Choosing the locked view starts the turn in LerpCamera. Choosing the free view does not end a
// turn that is under way; a swipe in SetRotation does.
void PersonCamera::SetCameraView(ECameraView view) {
    m_cameraView = view;
    isLerpCamera = isLerpCamera || view == LockView;
}

void PersonCamera::BlendState() {
    CameraStateExtensions::Slerp(currentState, lerpState, SmoothBetweenState);
}

void PersonCamera::LerpCamera(float time) {
    constexpr float Reached = 0.1f;
    // Without HalfTurn the yaw would unwind whole turns on its way. A yaw of 400 becomes 40, and
    // with a goal of 45 and a frame of 0.02 seconds it goes to 40.1.
    mouseX = engine::Lerp(CameraStateExtensions::HalfTurn(mouseX), lerpState.m_MouseX, time);
    mouseY = engine::Lerp(mouseY, lerpState.m_MouseY, time);
    distance = engine::Lerp(distance, lerpState.m_Distance, time);
    // The yaw alone decides when the turn is over.
    isLerpCamera = std::abs(mouseX - lerpState.m_MouseX) > Reached;
}

std::optional<float> PersonCamera::FindWall(const engine::Ray& ray, float length) const {
    const auto hit = isCollider ? engine::Physics::CastRay(ray, length, cullingLayer) : std::nullopt;
    return hit ? std::optional(hit->distance) : std::nullopt;
}

// The direction comes from the smoothed m_view, not from mouseX and mouseY, and the distance from
// the member, not from the state.
CameraOrbit PersonCamera::OrbitAround(Vector3 place) const {
    return {place, currentState.m_Height, OrbitDirection(currentState, m_view), distance};
}

void PersonCamera::LateInFrame() {
    constexpr float Inset = 0.5f;
    const float time = Clock::FrameTime();
    if (isLerpCamera)
        LerpCamera(time);
    BlendState();
    if (!target)
        return;
    // The part grows with the frame's time: a SmoothFollow of 10 and a frame of 0.02 seconds cover
    // a fifth of the remaining way.
    targetPos = engine::Slerp(targetPos, target->Position(), SmoothFollow * time);
    CameraOrbit orbit = OrbitAround(targetPos);
    // Before a wall it does not lag behind.
    if (FindWall({orbit.LookPoint(), orbit.direction}, distance))
        orbit.target = target->Position();
    orbit = AvoidObstacles(orbit, {cullingHeight, currentState.m_MinDis, Inset},
                           [this](const engine::Ray& ray, float length) { return FindWall(ray, length); });
    GetTransform().SetPosition(orbit.Place());
    constexpr float TurnSpeed = 3.5f;
    Look(orbit.LookPoint(), TurnSpeed * time);
    // The view turns after the camera is placed, so new angles move the camera from the next frame
    // on.
    m_view = engine::Slerp(m_view, engine::Euler({mouseY, mouseX, 0}), SmoothCameraRotation * time);
    ApplyFieldOfView(currentState);
    // Raised last, so that listeners find the camera where this frame has put it and may move it
    // further.
    cameraExtraMovement.Raise(*this);
}

// The part counts with a lockTarget only; otherwise the camera faces the point at once.
void PersonCamera::Look(Vector3 point, float part) {
    if (!lockTarget) {
        GetTransform().LookAt(point);
        return;
    }
    const Vector3 way = lockTarget->Position() - GetTransform().Position();
    // Where the camera stands on the lockTarget there is no direction to look in, and the rotation
    // stays.
    if (glm::dot(way, way) >= 1e-10f)
        GetTransform().SetRotation(engine::Slerp(GetTransform().Rotation(), engine::LookRotation(way), part));
}

// Takes the target's place as it is and turns the whole way, with a part of 1. The state still
// blends by one step only.
void PersonCamera::SetCameraInfo() {
    BlendState();
    if (!target)
        return;
    targetPos = target->Position();
    CameraOrbit orbit = OrbitAround(targetPos);
    // It may stand a little nearer to a wall than while it moves.
    constexpr float LessRoom = 0.3f;
    if (const auto wall = FindWall({orbit.LookPoint(), orbit.direction}, distance))
        orbit.height = LookHeight(orbit.height, cullingHeight, *wall + LessRoom, currentState.m_MinDis, distance);
    GetTransform().SetPosition(orbit.Place());
    Look(orbit.LookPoint(), 1);
}

void PersonCamera::SetDistance(float value) {
    if (mIsOnJoystickGUI)
        return;
    if (m_cameraView == FreeView) {
        // The upper bound is raised to the lower one if need be, because std::clamp requires them
        // in order. At a sensitivity of 0.05 a value of 10 brings the camera 0.5 nearer.
        distance = std::clamp(distance - S_MouseSensitivity * value, currentState.m_MinDis,
                              std::max(currentState.m_MinDis, currentState.m_MaxDis));
        return;
    }
    CameraZoom zoom{distance, mouseX, mouseY};
    // In the locked view the sign of the value chooses the direction and its size does not matter.
    // Zero counts as the negative direction.
    zoom.Step(value > 0, lerpState, currentState);
    distance = zoom.distance;
    mouseX = zoom.yaw;
    mouseY = zoom.pitch;
}

void PersonCamera::SetRotation(Vector2 value) {
    if (m_cameraView == LockView)
        return;
    // A swipe takes over from a turn that is still running, which would otherwise pull the yaw and
    // pitch back.
    isLerpCamera = false;
    SwipeCamera(mouseX, mouseY, value, m_mouseSensitivity, Y_MinLimit, Y_MaxLimit);
}

void PersonCamera::CopyDummySetting() {
    const Ref<Object> dummy = Object::Find("DummyCamera");
    const Ref<engine::Camera> camera = dummy ? dummy->GetComponent<engine::Camera>() : nullptr;
    // Without both cameras nothing changes, and the dummy stays as it is.
    if (!camera || !mainCamera)
        return;
    dummy->SetActive(false);
    GetTransform().SetLocalPosition(dummy->GetTransform().LocalPosition());
    GetTransform().SetLocalRotation(dummy->GetTransform().LocalRotation());
    mainCamera->fieldOfView = camera->fieldOfView;
}

void PersonCamera::Fields(engine::FieldList& fields) {
    fields.Add("target", &PersonCamera::target);
    fields.Add("lockTarget", &PersonCamera::lockTarget);
    fields.Add("states", &PersonCamera::CameraStateList);
    fields.Add("yaw", &PersonCamera::mouseX);
    fields.Add("pitch", &PersonCamera::mouseY);
    fields.Add("distance", &PersonCamera::distance);
    fields.Add("sensitivity", &PersonCamera::m_mouseSensitivity);
    fields.Add("zoomSensitivity", &PersonCamera::S_MouseSensitivity);
    fields.Add("blending", &PersonCamera::SmoothBetweenState);
    fields.Add("turning", &PersonCamera::SmoothCameraRotation);
    fields.Add("following", &PersonCamera::SmoothFollow);
    fields.Add("lowestPitch", &PersonCamera::Y_MinLimit);
    fields.Add("highestPitch", &PersonCamera::Y_MaxLimit);
    fields.Add("lowestHeight", &PersonCamera::cullingHeight);
    fields.Add("obstacles", &PersonCamera::cullingLayer);
    fields.Add("avoidsObstacles", &PersonCamera::isCollider);
    fields.Add("view", &PersonCamera::m_cameraView);
}

// Half the height is the near distance times the tangent of half the field of view: 1 and 60
// degrees give 0.577, and a picture of 16 to 9 makes half the width 1.026. The rotation is the
// camera's present one; only the place is supposed. The picture's height must not be 0.
ClipPlanePoints ClipPlanePoints::At(const engine::Camera& camera, Vector3 place) {
    const engine::Rect picture = camera.PixelRect();
    const float height = camera.nearPlane * std::tan(camera.fieldOfView * engine::DegreesToRadians / 2);
    const Vector3 up = camera.GetTransform().Up() * height;
    const Vector3 right = camera.GetTransform().Right() * (height * picture.width / picture.height);
    const Vector3 middle = place + camera.GetTransform().Forward() * camera.nearPlane;
    return {middle + up - right, middle + up + right, middle - up - right, middle - up + right};
}

}

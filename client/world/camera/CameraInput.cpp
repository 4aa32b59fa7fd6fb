/*
 * Turns input into the orbit's zoomAngleX, zoomAngleY and viewDis, and hands new angles on through
 * SetTargetQuaternion or TurnTo and new distances through ResizeCollider.
 */
#include "client/config/SettingMgr.h"
#include "client/world/camera/CameraControl.h"

// The player's fingers, flights and skills change the goals of the game camera.
namespace Ombrin {

void CameraControl::SetCameraDir(Vector2 dirVal) {
    if (IsViewLocked())
        return;
    // A turn that is still under way ends here, so that it and the swipe do not both steer the
    // angles.
    m_turn.isLerping = false;
    BreakCameraFollow();
    SwipeCamera(zoomAngleX, zoomAngleY, dirVal, m_mouseSensitivity, minLimitY, maxLimitY);
    SetTargetQuaternion();
}

void CameraControl::SetMouseY(float value) {
    zoomAngleY = CameraStateExtensions::ClampAngleVal(value, minLimitY, maxLimitY);
    SetTargetQuaternion();
}

void CameraControl::ChangeFlyState(bool isFly) {
    if (!IsViewLocked())
        TurnTo(isFly ? Common::SettingMgr::GetInstance().camera_fly_angle() : m_current.m_MouseY, zoomAngleX, viewDis);
}

void CameraControl::SetViewDistance(float value) {
    if (m_isJoystickDrag)
        return;
    // A positive value brings the camera nearer: from 10, with a sensitivity of 0.05, a value of
    // 20 leads to 9.
    viewDis = std::max(std::min(viewDis - S_MouseSensitivity * value, m_current.m_MaxDis), m_current.m_MinDis);
    ResizeCollider();
}

void CameraControl::SetLockViewDis(float disVal) {
    CameraZoom zoom{viewDis, zoomAngleX, zoomAngleY};
    zoom.Step(disVal > 0, m_wanted, m_current);
    viewDis = zoom.distance;
    zoomAngleX = zoom.yaw;
    zoomAngleY = zoom.pitch;
    ResizeCollider();
}

void CameraControl::ModifyMouseSensitivity(float change, bool reset) {
    constexpr float First = 0.05f;
    S_MouseSensitivity = reset ? First : S_MouseSensitivity + change;
}

void CameraControl::StartCameraZoom(float viewDisOffset, float duration, int count) {
    // Advance divides by the duration, so zero must not get in. A new pulse replaces a running one
    // and starts at time 0.
    if (count > 0 && duration > 0 && viewDisOffset != 0 && m_mainCamera)
        m_pulse = {viewDisOffset, duration, count};
}

}

/*
 * Keeps two views of distance, yaw and pitch: m_wanted, which input changes at once, and m_view,
 * which glides after it. EachFrame raises the drag event, whose listener Drag turns or tilts
 * m_wanted, and pinches reach it through Zoom. Approach then moves m_view and works out the place,
 * which LateInFrame gives to the transform. Near the ground, a tilt that would sink the camera
 * shortens the distance instead, and the earlier distance is remembered so that it can be
 * restored. Limits, speeds and the first view come from a DataHolder.
 */
#include "client/world/camera/CameraSmoothFollow.h"

#include "engine/assets/Resources.h"
#include "engine/frame/Clock.h"
#include "engine/render/Camera.h"

namespace Ombrin {

using engine::Clock;
using engine::Input;
using engine::Object;
using engine::Ref;
using engine::Transform;
using engine::Vector3;

namespace {

// For content without such a resource.
Ref<DataHolder> MakeUsualData() {
    const Ref<DataHolder> data = engine::MakeAsset<DataHolder>();
    data->m_Scroll_MouseSpeed = 10;
    data->m_Scroll_MouseYMax = 89.5f;
    data->m_Scroll_MouseYMin = -89.5f;
    data->m_Scroll_BottomDistance = 0;
    data->m_Scale_DistanceMin = 3;
    data->m_Scale_DistanceMax = 30;
    data->m_Scale_MouseScrollSpeed = 20;
    return data;
}

// How far a turn may be outside before whole turns are taken off.
float WithinATurn(float angle) {
    // 370 becomes 10 and -730 becomes -10, but 720 becomes 360, since exactly one turn is let
    // through. The sign is kept.
    return std::abs(angle) > 360 ? angle - std::copysign(360 * std::ceil(std::abs(angle) / 360 - 1), angle) : angle;
}

}

CameraSmoothFollow* CameraSmoothFollow::instance() {
    // The search by tag runs only while no instance is known.
    const Ref<Object> camera = _instance ? nullptr : Object::FindWithTag("MainCamera");
    if (camera) {
        _instance = camera->GetOrAddComponent<CameraSmoothFollow>();
        camera->Persist();
    }
    return _instance.Get();
}

void CameraSmoothFollow::Created() {
    _instance = *this;
    OnCustomDragEvent.Add(engine::Bind<&CameraSmoothFollow::Drag>(this));
    if (const Ref<Object> stick = Object::Find("easyJoystick"))
        m_easyJoystick = stick->GetComponent<engine::VirtualJoystick>();
    if (m_easyJoystick)
        m_heard.push_back(m_easyJoystick->moved.Subscribe(
            engine::Bind(this, [this](Vector2 axis) { m_isCanFallow = IsCanFallow(axis); })));
    // Zoom takes a positive value as nearer, so the sign sets which way each gesture goes. Pinches
    // do nothing while the stick is held or while the fingers count as a drag.
    const auto pinched = [this](float sign) {
        return engine::Bind(this, [this, sign](const engine::Gesture& gesture) {
            if (!(m_easyJoystick && m_easyJoystick->IsHeld()) && !IsDrag())
                Zoom(sign * gesture.pinch);
        });
    };
    m_heard.push_back(engine::Gestures::PinchedIn().Subscribe(pinched(-1)));
    m_heard.push_back(engine::Gestures::PinchedOut().Subscribe(pinched(1)));

    m_dataHolder = engine::Resources::Load<DataHolder>("dataHolder");
    if (!m_dataHolder)
        m_dataHolder = MakeUsualData();
    // Both views start equal, so the camera does not glide at the beginning.
    m_view =
        m_wanted = {m_dataHolder->m_Desired_distance, m_dataHolder->m_Desired_angle_x, m_dataHolder->m_Desired_angle_y};
}

bool CameraSmoothFollow::IsCanFallow(Vector2 axis) {
    constexpr float Widest = 80;
    // The angle is measured from straight up: (1, 1) is 45 degrees and passes, (1, 0) is 90 and
    // does not. A centred stick gives 0 and passes too, which is why Approach also asks whether it
    // is held.
    return std::abs(std::atan2(axis.x, axis.y) * engine::RadiansToDegrees) <= Widest;
}

// One finger turns the camera beside the stick, a second one while the first holds the stick.
bool CameraSmoothFollow::IsDrag() const {
    const std::size_t fingers = Input::Touches().size();
    if (!m_easyJoystick)
        return fingers <= 1;
    if (m_easyJoystick->IsHeld())
        return fingers == 2;
    const engine::Rect& area = m_easyJoystick->Area();
    const Vector2 corner = Vector2(area.x + area.width, area.y + area.height) * m_easyJoystick->ScreenRatio();
    const Vector2 pointer = Input::PointerPosition();
    // Everything left of and below the stick's far corner is kept for the stick. No fingers at all
    // is allowed, so that a mouse can drag.
    return fingers <= 1 && (pointer.x > corner.x || pointer.y > corner.y);
}

// The pivot's local offset is added without the character's rotation, so the centre does not swing
// round when he turns. The pivot must be set; callers check that first.
Vector3 CameraSmoothFollow::Centre() const {
    const Transform* const character = m_cameraPivot->Parent();
    return (character ? character->Position() : Vector3(0)) + m_cameraPivot->LocalPosition();
}

bool CameraSmoothFollow::IsAtGround() const {
    const Transform* const character = m_cameraPivot ? m_cameraPivot->Parent() : nullptr;
    return character && GetTransform().Position().y - character->Position().y < m_dataHolder->m_Scroll_BottomDistance;
}

float CameraSmoothFollow::LimitDistance(float distance) const {
    return std::max(std::min(distance, m_dataHolder->m_Scale_DistanceMax), m_dataHolder->m_Scale_DistanceMin);
}

void CameraSmoothFollow::Drag(Vector2 drag) {
    // More in one frame is a finger that was put down elsewhere.
    constexpr float Jump = 20, PullIn = 5;
    if (islock || std::abs(drag.x) >= Jump || std::abs(drag.y) >= Jump)
        return;
    const DataHolder& data = *m_dataHolder;
    const bool turns = std::abs(drag.x) >= std::abs(drag.y);
    const float height = static_cast<float>(engine::Screen::Height());
    // With speed 4, a height of 750, limits of -75 and 75 and a drag of 0.5 this is 4 * 0.5 * 750
    // / 150 = 10. At the ground that pulls the camera 50 nearer, elsewhere it lowers the pitch by
    // 40, both before limits.
    const float tilt =
        turns ? 0 : data.m_Scroll_MouseSpeed * drag.y * height / (data.m_Scroll_MouseYMax - data.m_Scroll_MouseYMin);
    if (turns)
        m_wanted.yaw += data.m_Scroll_MouseSpeed * drag.x * static_cast<float>(engine::Screen::Width()) / 360;
    // A sideways drag has a tilt of 0 and comes in here as well: it stores the distance but leaves
    // it as it is, within the limits.
    if (tilt >= 0 && IsAtGround()) {
        // The first distance is kept through later drags; otherwise each pull would overwrite the
        // one to go back to.
        m_isGroundDistance = m_isGroundDistance.value_or(m_wanted.distance);
        m_wanted.distance = LimitDistance(m_wanted.distance - tilt * PullIn);
        return;
    }
    // An empty optional compares as less than any number, so without a stored distance this is
    // false.
    m_isRecoverGroundDistance = m_isGroundDistance > m_wanted.distance;
    const float pitch =
        std::min(WithinATurn(m_wanted.pitch - tilt * data.m_Scroll_MouseSpeed), data.m_Scroll_MouseYMax);
    // At the ground the lower limit is left out; only tilts that raise the pitch get this far
    // there.
    m_wanted.pitch = IsAtGround() ? pitch : std::max(pitch, data.m_Scroll_MouseYMin);
}

void CameraSmoothFollow::Zoom(float value) {
    if (islock)
        return;
    const float step = value * m_dataHolder->m_Scale_MouseScrollSpeed;
    // At the ground a step away counts as 0, so zooming out cannot work against the pull towards
    // the character.
    m_wanted.distance =
        LimitDistance(m_wanted.distance - (IsAtGround() ? std::max(step, 0.0f) : step * Clock::FrameTime()));
}

void CameraSmoothFollow::EachFrame() {
    const auto& touches = Input::Touches();
    // With several fingers the last one in the list decides. An empty list is the mouse.
    const bool moves = touches.empty() || touches.back().phase == engine::TouchPhase::Moved;
    if ((Input::IsButtonHeld(0) || Input::IsButtonHeld(1)) && moves && IsDrag())
        OnCustomDragEvent.Raise({Input::Axis("Mouse X"), Input::Axis("Mouse Y")});
    // Drag and Zoom do nothing while islock is set, so of these three only the yaw can still
    // change, when Approach swings it behind the character.
    if (islock) {
        m_dataHolder->m_Desired_distance = m_wanted.distance;
        m_dataHolder->m_Desired_angle_x = m_wanted.yaw;
        m_dataHolder->m_Desired_angle_y = m_wanted.pitch;
    }
    Approach(Clock::FrameTime());
    if (!m_isRecoverGroundDistance)
        return;
    constexpr float Recovery = 25;
    // Also true when nothing is stored, so the flag may stay set after the way back is done. Until
    // then the camera moves out by 25 times the zoom speed per second, and waits while it is at
    // the ground.
    if (m_isGroundDistance <= m_wanted.distance)
        m_isGroundDistance.reset();
    else if (!IsAtGround())
        Zoom(-Recovery);
}

void CameraSmoothFollow::Approach(float seconds) {
    constexpr float BehindTime = 2, TurnTime = 0.08f, DistanceTime = 0.1f;
    const Transform* const character = m_cameraPivot ? m_cameraPivot->Parent() : nullptr;
    // Only the wanted yaw is led here, slowly; the view follows it below with its own short delay,
    // as it does after a drag.
    if (character && m_isCanFallow && m_easyJoystick && m_easyJoystick->IsHeld())
        m_wanted.yaw = engine::SmoothDampAngle(m_wanted.yaw, character->LocalEulerAngles().y, m_fallowXSmooth,
                                               BehindTime, seconds);
    m_view.yaw = engine::SmoothDamp(m_view.yaw, m_wanted.yaw, m_speed.yaw, TurnTime, seconds);
    m_view.pitch = engine::SmoothDamp(m_view.pitch, m_wanted.pitch, m_speed.pitch, TurnTime, seconds);
    m_view.distance = engine::SmoothDamp(m_view.distance, m_wanted.distance, m_speed.distance, DistanceTime, seconds);
    if (m_cameraPivot)
        m_desired_position = Centre() + engine::Euler({m_view.pitch, m_view.yaw, 0}) * Vector3(0, 0, -m_view.distance);
}

void CameraSmoothFollow::LateInFrame() {
    if (!m_cameraPivot)
        return;
    // The place has to be set before LookAt, which turns the camera from where it stands.
    GetTransform().SetPosition(m_desired_position);
    GetTransform().LookAt(Centre());
}

void CameraSmoothFollow::Fields(engine::FieldList& fields) {
    fields.Add("isFixed", &CameraSmoothFollow::islock);
    fields.Add("pivot", &CameraSmoothFollow::m_cameraPivot);
}

void DataHolder::Fields(engine::FieldList& fields) {
    fields.Add("dragSpeed", &DataHolder::m_Scroll_MouseSpeed);
    fields.Add("highestPitch", &DataHolder::m_Scroll_MouseYMax);
    fields.Add("lowestPitch", &DataHolder::m_Scroll_MouseYMin);
    fields.Add("groundHeight", &DataHolder::m_Scroll_BottomDistance);
    fields.Add("nearest", &DataHolder::m_Scale_DistanceMin);
    fields.Add("farthest", &DataHolder::m_Scale_DistanceMax);
    fields.Add("zoomSpeed", &DataHolder::m_Scale_MouseScrollSpeed);
    fields.Add("distance", &DataHolder::m_Desired_distance);
    fields.Add("yaw", &DataHolder::m_Desired_angle_x);
    fields.Add("pitch", &DataHolder::m_Desired_angle_y);
}

}

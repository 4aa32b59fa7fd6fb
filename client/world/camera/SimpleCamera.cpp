/*
 * Keeps a camera looking at a pivot, from a pitch, a yaw and a distance. StartSimpleCamera picks
 * one of the stored places and either jumps there or starts a timed move, which Step carries on in
 * each late update. Swipes change the view directly, and pinches go to the neighbouring place
 * through MoveIndex. What changes the view sets m_isOutdated, and LateInFrame is where the
 * transform is written. Places and a pivot must be set before a place can be started.
 */
#include "client/world/camera/SimpleCamera.h"

#include "client/characters/graphics/GraphicToggleSetting.h"
#include "client/characters/shadows/SimpleShadowMgr.h"
#include "client/core/base/OmbrinGame.h"
#include "client/world/camera/CameraControl.h"
#include "engine/frame/Clock.h"
#include "engine/graphics/Graphics.h"
#include "engine/ui/EventSystem.h"

namespace Ombrin {

using engine::DeltaAngle;
using engine::Gesture;
using engine::Gestures;
using engine::Lerp;

namespace {

bool IsOverInterface(int finger) {
    const engine::Ref<engine::EventSystem> events = engine::EventSystem::Current();
    // Without an event system a finger counts as being over the scene.
    return events && events->IsOverInterface(finger);
}

}

void SimpleCamera::Fields(engine::FieldList& fields) {
    fields.Add("mStartY", &SimpleCamera::mStartY);
    fields.Add("mEndY", &SimpleCamera::mEndY);
    fields.Add("mAngleSpeed", &SimpleCamera::mAngleSpeed);
    fields.Add("mRotationX_Min", &SimpleCamera::mRotationX_Min);
    fields.Add("mRotationX_Max", &SimpleCamera::mRotationX_Max);
    fields.Add("mPinchThreshold", &SimpleCamera::mPinchThreshold);
    fields.Add("mDisableRotationX", &SimpleCamera::mDisableRotationX);
}

// The subscriptions are made once and kept in m_gestures, not renewed when the component is
// switched on. So the handlers have to ask IsWorking, or rely on m_swiping, which Disabled
// empties.
void SimpleCamera::Created() {
    const auto listen = [this](Gestures::Heard& heard, auto react) {
        m_gestures.push_back(heard.Subscribe(Bind(this, react)));
    };
    listen(Gestures::SwipeStarted(), [this](const Gesture& gesture) {
        if (IsWorking() && !IsOverInterface(gesture.finger))
            m_swiping = gesture.finger;
    });
    listen(Gestures::Swiped(), [this](const Gesture& gesture) { OnSwipe(gesture); });
    listen(Gestures::SwipeEnded(), [this](const Gesture&) {
        m_swiping.reset();
        // Arms the pinch again, which OnPinch disarms after a step.
        m_pinch = 0;
    });
    listen(Gestures::PinchedIn(), [this](const Gesture& gesture) { OnPinch(gesture, 1); });
    listen(Gestures::PinchedOut(), [this](const Gesture& gesture) { OnPinch(gesture, -1); });
}

void SimpleCamera::Enabled() {
    CameraControl::EnableShadows(false);
    SimpleShadowMgr::GetInstance().ShowShadow(false);
    const auto settings = GraphicToggleSetting::instance();
    Finish(settings ? settings->GetCurProfile() : nullptr);
}

void SimpleCamera::Finish(const engine::Ref<engine::PostProfile>& profile) {
    if (const auto finish = GetComponent<engine::PostProcessing>()) {
        finish->profile = profile;
        // Without a profile the effect is switched off altogether.
        finish->SetEnabled(static_cast<bool>(profile));
    }
}

void SimpleCamera::Disabled() {
    m_swiping.reset();
    Finish(nullptr);
    if (!OmbrinGame::is_playing)
        return;
    CameraControl::EnableShadows(true);
    SimpleShadowMgr::GetInstance().ShowShadow(true);
}

// The pivot, the present view and a move that is under way stay.
void SimpleCamera::ResetCamera() {
    m_index = 0;
    m_infos.clear();
}

void SimpleCamera::SetTargetPivot(const engine::Ref<engine::Transform>& pivot) {
    m_pivot = pivot;
    m_isOutdated = true;
}

// An index out of range or a missing pivot leaves everything as it was, the current index too.
void SimpleCamera::StartSimpleCamera(int index, Change change) {
    if (index < 0 || index >= static_cast<int>(m_infos.size()) || !m_pivot)
        return;
    const CameraInfo& info = m_infos[static_cast<std::size_t>(index)];
    const engine::Vector3 present = GetTransform().EulerAngles();
    m_view.pitch = present.x;
    m_view.yaw = present.y;
    m_index = index;
    // The half turn puts the camera before the figure: with a target_y of 0 it looks against the
    // pivot's own yaw. For a pivot at 90 this gives 270.
    const float side = change.keepsSide ? m_view.yaw : info.target_y + m_pivot->EulerAngles().y + 180;
    m_goal = ShortWay(m_view, {info.target_x, side, info.distance}, mStartY, mEndY);
    if (change.isSmooth) {
        // Nothing is timed by a speed or a distance of 0.
        const auto seconds = [](float way, float by) { return by > 0 ? std::abs(way) / by : 0; };
        // The angles are timed by mAngleSpeed, the distance by its present size. A turn of 90 at
        // 180 a second takes 0.5 seconds, and so does going from 8 to 4.
        m_move = Move{engine::Clock::Time(),
                      {seconds(m_goal.pitch - m_view.pitch, mAngleSpeed), seconds(m_goal.yaw - m_view.yaw, mAngleSpeed),
                       seconds(m_goal.distance - m_view.distance, m_view.distance)}};
        return;
    }
    // A move left running would pull the view away again in the next Step.
    m_move.reset();
    m_view = m_goal;
    m_isOutdated = true;
}

// From is brought to within half a turn as well, so that the two can be interpolated directly.
// From 350 to 20, with a least of 5 and a before of 10: from becomes -10, the turn is 30, and the
// goal is -10 + 30 - 10 = 10. If before exceeds the turn, the yaw stays where it is. The pitch is
// not shortened.
SimpleCamera::View SimpleCamera::ShortWay(View& from, View to, float least, float before) {
    from = {DeltaAngle(0, from.pitch), DeltaAngle(0, from.yaw), from.distance};
    to.pitch = DeltaAngle(0, to.pitch);
    const float turn = DeltaAngle(from.yaw, to.yaw);
    if (std::abs(turn) < least)
        to.yaw = from.yaw;
    else
        to.yaw = from.yaw + turn - std::copysign(std::min(before, std::abs(turn)), turn);
    return to;
}

void SimpleCamera::Step() {
    const auto elapsed = static_cast<float>(engine::Clock::Time() - m_move->start);
    const auto part = [elapsed](float length) { return length > 0 ? engine::Clamp01(elapsed / length) : 1.0f; };
    const View parts{part(m_move->length.pitch), part(m_move->length.yaw), part(m_move->length.distance)};
    // Each step starts at the present view, not at the move's beginning, so the move is quicker
    // than an even one. A way of 90 in 0.5 seconds is at 18 after 0.1 and at 46.8 after 0.2. A
    // part of 1 lands on the goal exactly.
    m_view = {Lerp(m_view.pitch, m_goal.pitch, parts.pitch), Lerp(m_view.yaw, m_goal.yaw, parts.yaw),
              Lerp(m_view.distance, m_goal.distance, parts.distance)};
    m_isOutdated = true;
    if (std::min({parts.pitch, parts.yaw, parts.distance}) >= 1)
        m_move.reset();
}

void SimpleCamera::LateInFrame() {
    if (m_move)
        Step();
    // Without a pivot the mark is not taken away, so the change is applied once there is one.
    if (!m_pivot || !std::exchange(m_isOutdated, false))
        return;
    const engine::Vector3 direction = engine::Euler(m_view.pitch, m_view.yaw, 0) * engine::Forward;
    GetTransform().SetPosition(m_pivot->Position() - direction * m_view.distance);
    GetTransform().LookAt(m_pivot->Position());
}

void SimpleCamera::OnSwipe(const Gesture& gesture) {
    if (m_swiping != gesture.finger)
        return;
    // Measured against the screen's height: 108 pixels of 1080 turn by 10 degrees.
    engine::Vector2 turn = gesture.swipe * 100.0f / static_cast<float>(engine::Screen::Height());
    if (mDisableRotationX)
        turn.y = 0;
    // The larger direction wins, so a slanting swipe does not change both angles.
    if (std::abs(turn.x) > std::abs(turn.y))
        m_view.yaw += turn.x;
    else
        m_view.pitch -= turn.y;
    // This holds after a sideways swipe too and brings a place's pitch into the limits.
    m_view.pitch = std::clamp(m_view.pitch, mRotationX_Min, mRotationX_Max);
    m_isOutdated = true;
}

void SimpleCamera::OnPinch(const Gesture& gesture, int step) {
    if (!IsWorking() || !m_pinch || IsOverInterface(gesture.finger))
        return;
    *m_pinch += static_cast<float>(step) * gesture.pinch;
    // Pinching in adds and pinching out subtracts, so the step's sign turns the sum into progress
    // in its own direction. After 30 in and 20 out the sum is 10, short of a threshold of 50.
    if (*m_pinch * static_cast<float>(step) <= mPinchThreshold)
        return;
    // One pinch makes one step; more movement does nothing until a swipe has ended.
    m_pinch.reset();
    MoveIndex(step);
}

// Stops at the first and the last place instead of going round. With no places last is -1, and
// nothing starts.
void SimpleCamera::MoveIndex(int step) {
    const int last = static_cast<int>(m_infos.size()) - 1;
    if (m_index + step >= 0 && m_index + step <= last)
        StartSimpleCamera(m_index + step, {.isSmooth = true, .keepsSide = true});
}

}

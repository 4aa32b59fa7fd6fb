/*
 * Gathers raw input and hands it to the world: gestures and the wheel go through JoystickInput to
 * the camera, while moves from the on-screen stick and the keys reach the same listeners. The
 * manager subscribes to those moves itself to know whether one is under way. Resting and the
 * camera's hidden world silence new gestures, and DoUpdate has to run each frame because keys and
 * wheel are polled.
 */
#include "client/world/input/CustomManager.h"

#include "client/world/camera/CameraControl.h"
#include "client/world/input/PointerRay.h"
#include "engine/graphics/Graphics.h"
#include "engine/ui/EventSystem.h"

namespace Ombrin {

using engine::Gesture;
using engine::Gestures;

JoystickInput::JoystickInput() {
    Gestures::PinchedIn().Add(engine::Bind(this, [this](const Gesture& gesture) { On_Pinch(gesture, -1); }));
    Gestures::PinchedOut().Add(engine::Bind(this, [this](const Gesture& gesture) { On_Pinch(gesture, 1); }));
    Gestures::SwipeStarted().Add(engine::Bind<&JoystickInput::On_SwipeStart>(this));
    Gestures::Swiped().Add(engine::Bind<&JoystickInput::On_Swipe>(this));
    Gestures::SwipeEnded().Add(engine::Bind<&JoystickInput::On_SwipeEnd>(this));
    Gestures::TouchStarted().Add(engine::Bind(this, [this](const Gesture& gesture) {
        OnTouchDownEvent.Raise({gesture.startPosition.x, gesture.startPosition.y, 0});
    }));
}

bool JoystickInput::IsListening() const {
    const CameraControl* const camera = CameraControl::Instance();
    return active && !CustomManager::GetInstance().IsResting() && camera && !camera->IsWorldHidden();
}

// Without an event system no interface can cover the finger, so the finger counts as heard.
bool JoystickInput::HearsFinger(int finger) const {
    const engine::Ref<engine::EventSystem> events = engine::EventSystem::Current();
    return IsListening() && !(events && events->IsOverInterface(finger));
}

void JoystickInput::On_Pinch(const Gesture& gesture, float sign) const {
    CameraControl* const camera = CameraControl::Instance();
    if (camera && HearsFinger(gesture.finger))
        camera->SetViewDistance(sign * gesture.pinch);
}

void JoystickInput::UpdateWheel() const {
    // One notch is a pinch of so many pixels.
    constexpr float Notch = 15;
    CameraControl* const camera = CameraControl::Instance();
    const float wheel = engine::Input::Wheel().y;
    // A wheel value of 2 acts like a pinch of 30 pixels, and -1 like one of 15 the other way.
    if (camera && wheel != 0 && HearsFinger(engine::Input::MouseFinger))
        camera->SetViewDistance(wheel * Notch);
}

void JoystickInput::On_SwipeStart(const Gesture& gesture) {
    // The start alone decides: a swipe refused here stays ignored until its end, and an accepted
    // one may cross the interface later.
    if (IsListening() && !PointerRay::BeganOnInterface(gesture.finger))
        m_swipeList.insert(gesture.finger);
}

void JoystickInput::On_Swipe(const Gesture& gesture) const {
    CameraControl* const camera = CameraControl::Instance();
    if (!active || !camera || !m_swipeList.contains(gesture.finger))
        return;
    // Dividing by the screen's height makes turns alike on all resolutions: 108 pixels on a height
    // of 1080 give 10.
    const float scale = m_screen_Reciprocal.value_or(1 / static_cast<float>(engine::Screen::Height()));
    camera->SetCameraDir(gesture.swipe * scale * 100.0f);
}

void JoystickInput::ModifyScreen_Reciprocal(float change, bool reset) {
    // The first change starts from the screen's own value and from then on no longer follows its
    // height. At a height of 1000, adding 0.0005 to 0.001 makes swipes turn half as far again. A
    // result of zero or less is dropped, as it would stop or reverse the turning.
    const float changed = m_screen_Reciprocal.value_or(1 / static_cast<float>(engine::Screen::Height())) + change;
    if (reset)
        m_screen_Reciprocal.reset();
    else if (changed > 0)
        m_screen_Reciprocal = changed;
}

JoystickInput& CustomManager::touches() {
    // Made on demand, so others can subscribe to touches or set their state before OnInit has run.
    if (!m_touches)
        m_touches = std::make_unique<JoystickInput>();
    return *m_touches;
}

void CustomManager::OnInit() {
    touches();
    // The keys must exist before the two bindings below, which would otherwise reach the stick
    // alone.
    m_keys = std::make_unique<Common::KeyInput>();
    BindMoveStart(engine::Bind<&CustomManager::beginMove>(this));
    BindMoveEnd(engine::Bind<&CustomManager::endMove>(this));
    isInited = true;
}

void CustomManager::DoUpdate(float) {
    if (m_keys)
        m_keys->OnUpdate();
    if (m_touches)
        m_touches->UpdateWheel();
}

// Both sources get the same handler. The matching UnBind call needs an equal one, or the listener
// stays subscribed.
void CustomManager::BindMoveStart(const Handler& handler) {
    JoystickEvents::Get().moveStarted.Add(handler);
    if (m_keys)
        m_keys->OnMoveDirectionStartEvent.Add(handler);
}
void CustomManager::BindMove(const MoveHandler& handler) {
    JoystickEvents::Get().moved.Add(handler);
    if (m_keys)
        m_keys->OnMoveDirectionEvent.Add(handler);
}
void CustomManager::BindMoveEnd(const Handler& handler) {
    JoystickEvents::Get().moveEnded.Add(handler);
    if (m_keys)
        m_keys->OnMoveDirectionEndEvent.Add(handler);
}
void CustomManager::UnBindMoveStart(const Handler& handler) {
    JoystickEvents::Get().moveStarted.Remove(handler);
    if (m_keys)
        m_keys->OnMoveDirectionStartEvent.Remove(handler);
}
void CustomManager::UnBindMove(const MoveHandler& handler) {
    JoystickEvents::Get().moved.Remove(handler);
    if (m_keys)
        m_keys->OnMoveDirectionEvent.Remove(handler);
}
void CustomManager::UnBindMoveEnd(const Handler& handler) {
    JoystickEvents::Get().moveEnded.Remove(handler);
    if (m_keys)
        m_keys->OnMoveDirectionEndEvent.Remove(handler);
}

void CustomManager::BindSpeedModifer(const engine::Delegate<void(float)>& handler) {
    if (m_keys)
        m_keys->OnSpeedModifer.Add(handler);
}
void CustomManager::UnBindSpeedModifer(const engine::Delegate<void(float)>& handler) {
    if (m_keys)
        m_keys->OnSpeedModifer.Remove(handler);
}

void CustomManager::Rest(bool isResting) {
    m_isResting = isResting;
    // Switching the keys off also ends a move that they hold, so listeners get their end event; by
    // then IsResting already answers true.
    if (m_keys)
        m_keys->SetActive(!isResting);
}

void CustomManager::EnterState(EInputState state) {
    // Unknown leaves the present state as it was.
    if (state != EInputState::Unknown)
        touches().active = state == EInputState::Enable;
}

}

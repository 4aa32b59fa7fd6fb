/*
 * Turns the pointer events of an object into clicks, double clicks, long presses and drags. The
 * pointer methods note times and flags, and EachFrame raises what only the passing of time can
 * decide: a long press, or a single click that no second one followed. Both use the unscaled
 * clock, so they must not be mixed with scaled times.
 */
#include "client/ui/framework/events/EventTriggerListener.h"

#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Clock;
using engine::PointerEvent;

namespace {

constexpr double LongPressSeconds = 1;
// A finger that leaves soon after the long press clicks all the same.
constexpr double LongestClickSeconds = 1.35;

}

EventTriggerListener& EventTriggerListener::Get(engine::Object& go) {
    return *go.GetOrAddComponent<EventTriggerListener>();
}

void EventTriggerListener::LongPress(bool start) {
    m_checkLongPress = start;
    m_staPressedTime = Clock::UnscaledTime();
}

void EventTriggerListener::OnPointerDown(PointerEvent&) {
    LongPress(true);
    m_isLongPress = false;
    onDown.Raise();
}

// m_isLongPress stays as it is, since a click that follows still asks for it; the next
// OnPointerDown resets it.
void EventTriggerListener::OnPointerUp(PointerEvent&) {
    LongPress(false);
    onUp.Raise();
}

void EventTriggerListener::Click() {
    onClick.Raise();
    onGuideClick(GetObject());
}

void EventTriggerListener::DoubleClick() {
    onDoubleClick.Raise();
    onGuideDoubleClick(GetObject());
}

void EventTriggerListener::OnPointerClick(PointerEvent& event) {
    const double now = Clock::UnscaledTime();
    // Works for a click that comes before OnEndDrag, which resets m_isDragging.
    if (m_isLockClick && m_isDragging)
        return;
    // Matters only when somebody listens for long presses: let go after 1.2 seconds the press
    // still clicks, after 1.5 it does not.
    if (m_isLongPress && !onLongPress.IsEmpty() && now - event.pressTime > LongestClickSeconds)
        return;
    const bool isSecond = m_lastClickTime >= 0 && now - m_lastClickTime < s_DoubleClickInterval;
    m_lastClickTime = now;
    // With exclusion the first click just sets the flag, and EachFrame raises it once the interval
    // is over. A second click in time clears the flag, so that only the double click is heard.
    // Without exclusion the second click raises both.
    if (m_enableClickExclusion)
        m_checkClickEvent = !isSecond;
    else
        Click();
    if (isSecond)
        DoubleClick();
}

void EventTriggerListener::OnBeginDrag(PointerEvent& event) {
    onBeginDrag(GetObject());
    onBeginDrag1(event);
    onBeginDrag_Pos(GetObject(), event.pressPosition);
}

void EventTriggerListener::OnDrag(PointerEvent& event) {
    m_isDragging = true;
    LongPress(false);
    onDrag(GetObject(), event.delta);
    onDrag1(event);
    onGuideDragClick(GetObject());
}

void EventTriggerListener::OnEndDrag(PointerEvent& event) {
    m_isDragging = false;
    onEndDrag(GetObject());
    onEndDrag1(event);
}

void EventTriggerListener::EachFrame() {
    const double now = Clock::UnscaledTime();
    if (m_checkLongPress && now - m_staPressedTime > LongPressSeconds) {
        m_isLongPress = true;
        // Cleared before the handlers run, so that one press raises this once and a handler can
        // call LongPress(true) to wait again.
        m_checkLongPress = false;
        onLongPress.Raise();
        onGuidePressClick(GetObject());
    }
    if (m_checkClickEvent && now - m_lastClickTime >= s_DoubleClickInterval) {
        m_checkClickEvent = false;
        Click();
    }
}

// Whoever is hidden under a finger never hears that it left.
void EventTriggerListener::Disabled() {
    // A single click that still waits for a second one is dropped as well.
    m_isDragging = m_checkLongPress = m_isLongPress = m_checkClickEvent = false;
}

}

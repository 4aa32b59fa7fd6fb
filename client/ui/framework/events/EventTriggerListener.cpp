#include "client/ui/framework/events/EventTriggerListener.h"

#include "engine/frame/Clock.h"

using engine::Clock;
using engine::PointerEvent;

namespace Ombrin {

namespace {

constexpr double LongPressSeconds = 1;
// A finger that leaves soon after the long press clicks all the same.
constexpr double LongestClickSeconds = 1.35;

}

EventTriggerListener& EventTriggerListener::Get(engine::Object& go) {
    return *go.GetOrAddComponent<EventTriggerListener>();
}

void EventTriggerListener::LongPress(bool start) {
    m_CheckLongPress = start;
    m_StaPressedTime = Clock::UnscaledTime();
}

void EventTriggerListener::OnPointerDown(PointerEvent&) {
    LongPress(true);
    m_IsLongPress = false;
    onDown.Raise();
}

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
    if (m_IsLockClick && m_IsDragging)
        return;
    if (m_IsLongPress && !onLongPress.IsEmpty() && now - event.pressTime > LongestClickSeconds)
        return;
    const bool isSecond = m_LastClickTime >= 0 && now - m_LastClickTime < s_DoubleClickInterval;
    m_LastClickTime = now;
    if (m_EnableClickExclusion)
        m_CheckClickEvent = !isSecond;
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
    m_IsDragging = true;
    LongPress(false);
    onDrag(GetObject(), event.delta);
    onDrag1(event);
    onGuideDragClick(GetObject());
}

void EventTriggerListener::OnEndDrag(PointerEvent& event) {
    m_IsDragging = false;
    onEndDrag(GetObject());
    onEndDrag1(event);
}

void EventTriggerListener::EachFrame() {
    const double now = Clock::UnscaledTime();
    if (m_CheckLongPress && now - m_StaPressedTime > LongPressSeconds) {
        m_IsLongPress = true;
        m_CheckLongPress = false;
        onLongPress.Raise();
        onGuidePressClick(GetObject());
    }
    if (m_CheckClickEvent && now - m_LastClickTime >= s_DoubleClickInterval) {
        m_CheckClickEvent = false;
        Click();
    }
}

// Whoever is hidden under a finger never hears that it left.
void EventTriggerListener::Disabled() {
    m_IsDragging = m_CheckLongPress = m_IsLongPress = m_CheckClickEvent = false;
}

}

/*
 * Turns pointer events into something that lasts or is told to others: an object shown during a
 * press, a button locked for a while after its click, a hold reported once it has lasted, and
 * swipes that reach Lua. Where time counts, for the lock and the hold, the handlers note what
 * happened and EachFrame acts on it. Swipes are judged in OnDrag, from one drag event to the next.
 */
#include "client/ui/framework/widgets/buttons/PressWidgets.h"

#include "client/core/base/ClientEventManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;
using engine::Clock;
using engine::PointerEvent;

namespace {

// Pixels between two steps of a drag that make it a swipe.
constexpr float SwipeStep = 10;

}

void RivexButtonEx::Show(bool isPressed) const {
    if (m_PressShowObj)
        m_PressShowObj->SetActive(isPressed);
}

void RivexButtonFobid::Created() {
    m_button = GetComponent<engine::Button>();
    if (m_button)
        m_button->clicked.Add(engine::Bind<&RivexButtonFobid::OnClick>(this));
    m_image = GetComponent<engine::Image>();
    m_Text = GetObject().GetComponentInChildren<engine::Text>();
    // This is what comes back after each countdown.
    if (m_Text)
        m_content = m_Text->GetText();
}

void RivexButtonFobid::OnClick() {
    if (m_isForbid)
        return;
    SetFobid(true);
    m_endTime = Clock::Time() + m_ForbidTime;
}

void RivexButtonFobid::EachFrame() {
    if (!m_isForbid)
        return;
    const double left = m_endTime - Clock::Time();
    // The text is rounded to the nearest second: 4.6 left reads 5, and 0.4 reads 0.
    if (left <= 0)
        SetFobid(false);
    else if (m_Text)
        m_Text->SetText(std::to_string(std::lround(left)));
}

void RivexButtonFobid::SetFobid(bool isForbidden) {
    m_isForbid = isForbidden;
    if (m_button)
        m_button->SetInteractive(!isForbidden);
    if (m_image)
        m_image->SetTakesHits(!isForbidden);
    if (m_Text && !isForbidden)
        m_Text->SetText(m_content);
}

void RivexRepeatButton::OnPointerDown(PointerEvent&) {
    isPointerDown = true;
    hadInvoke = onclick_flag = false;
    recordTime = Clock::Time();
}

void RivexRepeatButton::EachFrame() {
    if (!isPointerDown || hadInvoke || onclick_flag || Clock::Time() - recordTime <= interval)
        return;
    hadInvoke = true;
    onPress.Raise();
}

void RivexRepeatButton::OnPointerUp(PointerEvent&) {
    Release();
}

void RivexRepeatButton::Release() {
    // Lifting the finger and being disabled both lead here, and the exchange lets one press raise
    // onRelease once. A press too short for onPress raises it as well.
    if (std::exchange(isPointerDown, false))
        onRelease.Raise();
}

void RivexRepeatButton::OnBeginDrag(PointerEvent& event) {
    _startFingerFlag = true;
    m_lastY = event.position.y;
}

void RivexRepeatButton::OnDrag(PointerEvent& event) {
    // The way since the last drag event, not since the start: a finger that moves 8 pixels an
    // event makes no swipe, however far it goes.
    const float step = event.position.y - std::exchange(m_lastY, event.position.y);
    const bool isBack = step < -SwipeStep && !_startFingerFlag, isAway = step > SwipeStep && _startFingerFlag;
    if (!isBack && !isAway)
        return;
    // From now on just the opposite direction counts, so going on the same way does not tell Lua
    // again.
    _startFingerFlag = isBack;
    ClientEventManager::RaiseInLua(Common::ClientEvent::CE_RecordVoice_State, {isBack});
}

void SkillDragEvent::OnBeginDrag(PointerEvent& event) {
    _startFingerFlag = true;
    _startTouchPos = event.position;
}

void SkillDragEvent::OnDrag(PointerEvent& event) {
    const engine::Vector2 step = event.position - std::exchange(_startTouchPos, event.position);
    const bool isRight = step.x > SwipeStep;
    if (!_startFingerFlag || (!isRight && step.y >= -SwipeStep))
        return;
    // One change for a drag; OnBeginDrag allows the next.
    _startFingerFlag = false;
    m_ShengbingQuickChange = true;
    // Right goes before down: a step of 12 right and 15 down gives 1 here and 1 to Lua, 15
    // straight down gives 2 and 0.
    m_RightFlag = isRight ? 1 : 2;
    CallLuaMethodManager::QuitChangeGodWeapon(isRight ? 1 : 0);
}

}

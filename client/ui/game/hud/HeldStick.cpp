/*
 * Follows one finger over one or more objects and reports when it takes, moves and releases them.
 * Each StickPart passes its pointer events to the shared HeldStick, which ignores pointers other
 * than the one it holds. FloatingStick stands apart and only does the sums for a base that follows
 * the finger.
 */
#include "client/ui/game/hud/HeldStick.h"

#include "client/core/base/OmbrinGame.h"
#include "client/ui/framework/events/EventTriggerListener.h"

namespace Ombrin {

using engine::PointerEvent;
using engine::Vector2;

void HeldStick::Add(const engine::Ref<engine::Object>& part) {
    if (!part)
        return;
    part->GetOrAddComponent<StickPart>()->stick = *this;
    // Whoever pulls the knob does not press the button that it may be.
    EventTriggerListener::Get(*part).SetLockClick(true);
}

void HeldStick::End(bool isByFinger) {
    // The finger is forgotten before the call, so the handler finds IsHeld false, and a second End
    // reports nothing.
    if (std::exchange(m_finger, {}))
        released(isByFinger);
}

void HeldStick::Take(const PointerEvent& event, bool isPress) {
    if (m_finger || isPress != m_isTakenByPress)
        return;
    m_finger = event.pointer;
    // The press and not the present position: when a drag takes the stick, the way gone until then
    // is part of the first movement.
    m_place = event.pressPosition;
    taken(m_place);
}

void HeldStick::Move(const PointerEvent& event) {
    if (m_finger == event.pointer)
        moved(event.position - std::exchange(m_place, event.position));
}

void HeldStick::LetGo(const PointerEvent& event, bool isPress) {
    if (m_finger == event.pointer && isPress == m_isTakenByPress)
        End(true);
}

void StickPart::OnPointerDown(PointerEvent& event) {
    if (stick)
        stick->Take(event, true);
}

void StickPart::OnPointerUp(PointerEvent& event) {
    if (stick)
        stick->LetGo(event, true);
}

void StickPart::OnBeginDrag(PointerEvent& event) {
    if (stick)
        stick->Take(event, false);
}

void StickPart::OnDrag(PointerEvent& event) {
    if (stick)
        stick->Move(event);
}

void StickPart::OnEndDrag(PointerEvent& event) {
    if (stick)
        stick->LetGo(event, false);
}

void StickPart::Disabled() {
    if (stick && OmbrinGame::is_playing)
        stick->Release();
}

Vector2 FloatingStick::Move(Vector2 by, float reach) {
    finger += by;
    const Vector2 offset = finger - base;
    const float excess = engine::Length(offset) - reach;
    // With a reach of 50 and an offset of 80 the base goes 30 after the finger. The offset
    // returned is still 80, and Knob cuts it to 50.
    if (excess > 0)
        base += engine::Normalized(offset) * excess;
    return offset;
}

Vector2 FloatingStick::Knob(Vector2 offset, float reach) {
    return engine::Length(offset) > reach ? engine::Normalized(offset) * reach : offset;
}

}

/*
 * Turns a drag into a vector no longer than `limit` and moves the knob and its base to match.
 * Release empties the vector and puts both back when the finger lifts or the object is disabled.
 */
#include "client/arena/ui/ZarnJoystick.h"

#include "client/ui/framework/widgets/layout/AutoUIScale.h"

namespace Vortak_UI {

using engine::Vector2;
using engine::Vector3;

void ZarnJoystick::Created() {
    InterfaceComponent::Created();
    if (move)
        m_initialPos = move->LocalPosition();
}

void ZarnJoystick::OnBeginDrag(engine::PointerEvent& event) {
    if (!move || !canvasCamera)
        return;
    move->SetLocalPosition(Vector3(event.pressPosition * Ombrin::AutoUIScale::s_UIScreenScale.Get(), 0));
    // Read after the base has moved, as OnDrag measures the finger from here.
    m_screenPos = Vector2(canvasCamera->WorldToScreen(GetTransform().Position()));
}

void ZarnJoystick::OnDrag(engine::PointerEvent& event) {
    const Vector2 way = event.position - m_screenPos;
    const auto reach = static_cast<float>(limit);
    // With a limit of 50, a way of (60, 80) is 100 long and becomes (30, 40).
    m_value = engine::Length(way) > reach ? engine::Normalized(way) * reach : way;
    GetTransform().SetLocalPosition(Vector3(m_value * Ombrin::AutoUIScale::s_UIScreenScale.Get(), 0));
}

void ZarnJoystick::Release() {
    m_value = Vector2(0);
    GetTransform().SetLocalPosition(Vector3(0));
    if (move)
        move->SetLocalPosition(m_initialPos);
}

void ZarnJoystick::Fields(engine::FieldList& fields) {
    fields.Add("limit", &ZarnJoystick::limit);
    fields.Add("move", &ZarnJoystick::move);
    fields.Add("canvasCamera", &ZarnJoystick::canvasCamera);
}

}

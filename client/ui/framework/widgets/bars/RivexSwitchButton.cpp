/*
 * Shows one of two marks for the slider's value and turns a tap into a flip. The press clears
 * m_isDrag, a drag sets it, and the click flips the value if no drag came between.
 */
#include "client/ui/framework/widgets/bars/RivexSwitchButton.h"

namespace Ombrin {

void RivexSwitchButton::Fields(engine::FieldList& fields) {
    Slider::Fields(fields);
    fields.Add("m_OpenRect", &RivexSwitchButton::m_OpenRect);
    fields.Add("m_CloseRect", &RivexSwitchButton::m_CloseRect);
}

void RivexSwitchButton::Enabled() {
    Slider::Enabled();
    m_changes = changed.Subscribe(engine::Bind<&RivexSwitchButton::OnValueChanged>(this));
    // The value may have changed while nobody listened here.
    OnValueChanged(Value());
}

void RivexSwitchButton::Disabled() {
    m_changes.End();
    Slider::Disabled();
}

void RivexSwitchButton::OnValueChanged(float value) {
    // The fraction is cut off: 0.9 on the way still counts as off.
    const bool isOn = static_cast<int>(value) == 1;
    if (m_OpenRect)
        m_OpenRect->SetLocalScale(engine::Vector3(isOn ? 1 : 0));
    if (m_CloseRect)
        m_CloseRect->SetLocalScale(engine::Vector3(isOn ? 0 : 1));
}

// A plain slider would go to where it is pressed.
void RivexSwitchButton::OnPointerDown(engine::PointerEvent&) {
    m_isDrag = false;
}

void RivexSwitchButton::OnDrag(engine::PointerEvent& event) {
    m_isDrag = true;
    Slider::OnDrag(event);
}

void RivexSwitchButton::OnPointerClick(engine::PointerEvent&) {
    if (!m_isDrag && IsUsable())
        SetOn(!IsOn());
}

}

/*
 * Turns clicks into events: a button tells its listeners, while a toggle flips its state, fades
 * its mark and then raises its change.
 */
#include "engine/ui/Button.h"

namespace engine {

void Button::Fields(FieldList& fields) {
    Selectable::Fields(fields);
    fields.Add("calls", &Button::calls);
}

void Button::Click() {
    if (IsWorking() && IsUsable())
        BoundCall::Tell(clicked, calls);
}

void Toggle::Fields(FieldList& fields) {
    Selectable::Fields(fields);
    fields.Add("on", &Toggle::m_isOn);
    fields.Add("mark", &Toggle::m_mark);
}

void Toggle::Enabled() {
    Selectable::Enabled();
    ShowMark(0);
}

void Toggle::SetOn(bool isOn) {
    // Stores first, so that the mark and the listeners meet the new state; setting the same value
    // again neither fades nor raises.
    if (std::exchange(m_isOn, isOn) == isOn)
        return;
    ShowMark(colours.fadeSeconds);
    changed.Raise(isOn);
}

void Toggle::SetMark(Ref<Graphic> mark) {
    m_mark = std::move(mark);
    ShowMark(0);
}

void Toggle::ShowMark(float seconds) {
    if (m_mark)
        m_mark->FadeTint({1, 1, 1, m_isOn ? 1.0f : 0.0f}, seconds);
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (IsUsable())
        SetOn(!m_isOn);
}

}

/*
 * Declares two controls that answer a pointer click and a submit alike, since both handlers of
 * each end in the same action, which does nothing while the control is not usable.
 */
#pragma once

#include "engine/object/BoundCall.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Button : public Selectable, public PointerClickHandler, public SubmitHandler {
public:
    Event<> clicked;
    std::vector<BoundCall> calls;

    void Click();

    void OnPointerClick(PointerEvent&) override { Click(); }
    void OnSubmit(PointerEvent&) override { Click(); }
    static void Fields(FieldList& fields);
};

// On or off, with a graphic that shows only while it is on.
class Toggle : public Selectable, public PointerClickHandler, public SubmitHandler {
public:
    Event<bool> changed;

    bool IsOn() const { return m_isOn; }
    // Works even while the control is not usable, because only the click handler checks that.
    void SetOn(bool isOn);
    void SetMark(Ref<Graphic> mark);

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit(PointerEvent& event) override { OnPointerClick(event); }
    void Enabled() override;
    static void Fields(FieldList& fields);

private:
    void ShowMark(float seconds);

    bool m_isOn = false;
    Ref<Graphic> m_mark;
};

}

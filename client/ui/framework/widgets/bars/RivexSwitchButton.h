#pragma once

#include "engine/ui/Slider.h"

namespace Ombrin {

// On or off: a slider between 0 and 1 that is tapped, or drawn to the other side.
class RivexSwitchButton : public engine::Slider, public engine::PointerClickHandler {
public:
    bool IsOn() const { return static_cast<int>(Value()) == 1; }
    void SetOn(bool isOn) { SetValue(isOn ? 1 : 0); }

    void OnPointerDown(engine::PointerEvent& event) override;
    void OnDrag(engine::PointerEvent& event) override;
    void OnPointerClick(engine::PointerEvent& event) override;
    void Enabled() override;
    void Disabled() override;
    static void Fields(engine::FieldList& fields);

private:
    void OnValueChanged(float value);

    // One of them is seen.
    engine::Ref<engine::RectTransform> m_OpenRect, m_CloseRect;
    bool m_isDrag = false;
    engine::Subscription m_changes;
};

}

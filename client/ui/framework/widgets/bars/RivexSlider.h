#pragma once

#include "engine/ui/Slider.h"

namespace Ombrin {

// Moves a slider to its values in place of letting it jump there.
class RivexSlider : public engine::Component {
public:
    // Seconds for the whole way; for each step of a slider with whole numbers.
    float m_subTime = 0.3f;
    // Before a new value begins to show.
    float m_delayTime = 0;
    // Otherwise values show at once, after the delay.
    bool isNewSlider = false;
    // The next value shows at once. So it is while this is switched off.
    bool mFirst = true;

    // The one that it is given, or that of its object.
    engine::Ref<engine::Slider> GetSlider() const;

    // Where it goes.
    float Value() const { return m_value; }
    void SetValue(float value);
    // What is seen now. Setting it is not animated.
    float SliderValue() const { return Ask(&engine::Slider::Value); }
    void SetSliderValue(float value);
    // Below the present value, or with `isOver`, it fills to its end and starts over from 0: another level.
    void SetTaskSlider(float newValue, bool isOver);

    float MinValue() const { return Ask(&engine::Slider::Min); }
    void SetMinValue(float value);
    float MaxValue() const { return Ask(&engine::Slider::Max); }
    void SetMaxValue(float value);

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    float Ask(float (engine::Slider::*question)() const) const;
    // Without taking it for a change by the player.
    void Show(float value);
    void OnSlideValueChange(float value);
    float NextValue();

    engine::Ref<engine::Slider> m_slider;
    engine::Subscription m_changes;
    bool m_isShowing = false;

    float m_value = 0;
    // The whole way, as it was when the value was set.
    float distance = 0;
    float delayTime = 0;
    // Since the last step of whole numbers.
    float time = 0;
    bool m_taskSlider = false;
};

}

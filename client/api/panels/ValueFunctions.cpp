#include "client/api/panels/PanelFunctions.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"

using engine::Slider;
using engine::Toggle;
using engine::Tween;

namespace Ombrin {

namespace {

using Numbers = engine::Event<float>::Handler;

// One slider fills at a time: the next one stops it where it is.
struct FillingSlider {
    Tween tween;

    static void Fill(const engine::Ref<Slider>& slider, float from, float to, float seconds,
                     engine::Delegate<void()> then = {}) {
        engine::TweenPlan plan;
        plan.ease = engine::Ease::OutCirc;
        plan.completed = std::move(then);
        engine::Service<FillingSlider>::Get().tween = Tween::Value(
            *slider, from, to, seconds, engine::Bind(slider.Get(), [slider](float value) { slider->SetValue(value); }),
            std::move(plan));
    }
};

constexpr auto SetSliderValueAnim = [](Slider& slider, float start, float end, float duration) {
    engine::Service<FillingSlider>::Get().tween.Kill();
    if (start <= end)
        return FillingSlider::Fill(slider, start, end, duration);
    // Past the top: it starts over.
    FillingSlider::Fill(slider, start, 1, duration / 2,
                        engine::Bind(&slider, [filled = engine::Ref(slider), end, duration] {
                            FillingSlider::Fill(filled, 0, end, duration / 2);
                        }));
};

}

PanelRows ValueFunctions() {
    return {
        {"SetToggleisOn", [](Toggle& toggle, bool isOn) { toggle.SetOn(isOn); }},
        {"GetToggleValue", [](Toggle& toggle) -> LuaSwitch { return toggle.IsOn(); }},
        {"OnToggleValueChange",
         [](Toggle& toggle, engine::Event<bool>::Handler changed) { toggle.changed.Add(std::move(changed)); }},

        {"SetSwitchBtnValue", [](Slider& slider, float value) { slider.SetValue(value); }},
        {"OnSwitchBtnValueChanged", [](Slider& slider, Numbers changed) { slider.changed.Add(std::move(changed)); }},
        {"SetSliderValueAnim", SetSliderValueAnim},
    };
}

}

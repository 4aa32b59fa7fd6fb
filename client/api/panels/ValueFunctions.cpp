/*
 * Gives scripts the rows for widgets that hold a value: sliders, tab groups and toggles, along
 * with the holders of money bars and charge sliders. Setters and getters go straight to the
 * widget, while the helpers above the table handle what takes several steps, such as a fill that
 * wraps around or a listener that replaces another. The tween of the current fill is shared state,
 * kept in one service for all panels.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/ui/framework/widgets/bars/RivexDoubleDeckSlider.h"
#include "client/ui/framework/widgets/bars/RivexSlider.h"
#include "client/ui/framework/widgets/buttons/RivexTab.h"
#include "client/ui/framework/widgets/layout/ItemPanels.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"

namespace Ombrin {

using engine::Slider;
using engine::Toggle;
using engine::Tween;
using Voltis::PanelWidgets;

namespace {

using Numbers = engine::Event<float>::Handler;

// One slider fills at a time: the next one stops it where it is.
struct FillingSlider {
    // Handle of the fill started last, whichever slider it belongs to.
    Tween tween;

    static void Fill(const engine::Ref<Slider>& slider, float from, float to, float seconds,
                     engine::Delegate<void()> then = {}) {
        // OutCirc starts fast and slows down towards the end value.
        engine::TweenPlan plan;
        plan.ease = engine::Ease::OutCirc;
        plan.completed = std::move(then);
        // Storing the new handle does not stop the old tween, so the caller kills that first. The
        // second half of a wrapped fill is stored here too, which lets a later call stop either
        // half.
        engine::Service<FillingSlider>::Get().tween = Tween::Value(
            *slider, from, to, seconds, engine::Bind(slider.Get(), [slider](float value) { slider->SetValue(value); }),
            std::move(plan));
    }
};

// Plays a slider from start to end. An end below the start means that the bar filled up in
// between: with start 0.6, end 0.2 and a duration of 2 it goes from 0.6 to 1 in one second, then
// from 0 to 0.2 in another. This takes 1 as the top of the slider.
constexpr auto SetSliderValueAnim = [](Slider& slider, float start, float end, float duration) {
    // Has to come before Fill, which overwrites the handle.
    engine::Service<FillingSlider>::Get().tween.Kill();
    if (start <= end)
        return FillingSlider::Fill(slider, start, end, duration);
    // Past the top: it starts over.
    FillingSlider::Fill(slider, start, 1, duration / 2,
                        engine::Bind(&slider, [filled = engine::Ref(slider), end, duration] {
                            // Runs when the first half completes. The slider is held as a Ref,
                            // because this happens long after the call has returned.
                            FillingSlider::Fill(filled, 0, end, duration / 2);
                        }));
};

constexpr auto SetUnseenValue = [](RivexSlider& slider, float value) {
    // Cleared before SetValue, so that the call already finds mFirst false.
    slider.mFirst = false;
    slider.SetValue(value);
};

// The same id can stand for two sliders. The animated one goes first, also when it moves nothing.
constexpr auto HearSlider = [](PanelWidgets& panel, int id, Numbers changed) {
    // A plain Slider is looked up only if the id gives no RivexSlider. Handlers add up:
    // registering twice calls both.
    const engine::Ref<RivexSlider> animated = panel.widgets.Get<RivexSlider>(id);
    if (const auto slider = animated ? animated->GetSlider() : panel.widgets.Get<Slider>(id))
        slider->changed.Add(std::move(changed));
};

constexpr auto SetDoubleDeck = [](RivexDoubleDeckSlider& slider, float current, float next, float largest) {
    // One negative number rejects the whole call, and the slider keeps what it showed.
    if (current < 0 || next < 0 || largest < 0)
        return;
    slider.SetCurNum(current);
    slider.SetPertubeNum(largest);
    // Comes last, when the current and the largest number are already in place.
    slider.SetNextNum(next);
};

// Takes the place of the function before.
constexpr auto HearTabs = [](PanelWidgets& panel, RivexTabGroup& tabs, const LuaFunction& clicked) {
    // Returns before Forget, so a call without a function leaves the earlier listener in place and
    // cannot be used to remove it.
    if (!clicked || panel.PanelId() < 0)
        return;
    // Forget goes first; after Listen it would drop the new listener as well.
    panel.Forget(tabs);
    panel.Listen(tabs, tabs.onClick, clicked);
};

// Passes the callback to the holder. Without one nothing is registered at all.
constexpr auto AddMoneyBar = [](AddMoneyPanel& holder, engine::Delegate<void()> placed) {
    if (placed)
        holder.RegisterFunc(std::move(placed));
};

// As AddMoneyBar, but isShown goes along with the callback, so without a callback it has no effect
// either.
constexpr auto AddChargeSlider = [](ChargeSliderPanel& holder, bool isShown, engine::Delegate<void()> placed) {
    if (placed)
        holder.RegisterFunc(isShown, std::move(placed));
};

}

PanelRows ValueFunctions() {
    using Animated = RivexSlider;
    // Similar names can mean different widgets: SetSliderValue takes a RivexSlider, while
    // SetSliderValueAnim and the SwitchBtn rows take the engine's Slider.
    return {
        {"SetSliderValue", [](Animated& slider, float value) { slider.SetValue(value); }},
        {"QuickSetSliderValue", [](Animated& slider, float value) { slider.SetSliderValue(value); }},
        {"NotFirstSetSliderValue", SetUnseenValue},
        {"SetTaskSlider", [](Animated& slider, float value, bool isOver) { slider.SetTaskSlider(value, isOver); }},
        {"SetSliderDelayTime", [](Animated& slider, float seconds) { slider.m_delayTime = seconds; }},
        {"SetSliderSubTime", [](Animated& slider, float seconds) { slider.m_subTime = seconds; }},
        {"SetIsNewSlider", [](Animated& slider, bool isAnimated) { slider.isNewSlider = isAnimated; }},
        {"SetSliderMinValue", OfPanel([](Animated& slider, float value) { slider.SetMinValue(value); })},
        {"SetSliderMaxValue", OfPanel([](Animated& slider, float value) { slider.SetMaxValue(value); })},
        {"GetSliderValue", OfPanel([](Animated& slider) { return slider.SliderValue(); })},
        {"GetSliderMinValue", OfPanel([](Animated& slider) { return slider.MinValue(); })},
        {"GetSliderMaxValue", OfPanel([](Animated& slider) { return slider.MaxValue(); })},
        {"OnSliderValueChanged", HearSlider},
        {"SetDoubleDeckSliderValue", SetDoubleDeck},

        {"SetUITabClick", HearTabs},
        {"SetActiveTab", [](RivexTabGroup& tabs, int index) { tabs.SetActiveTab(index); }},
        {"SelectIndex", [](RivexTabGroup& tabs) -> LuaId { return {tabs.SelectIndex()}; }},
        {"SetTabRedPointActive",
         [](RivexTabGroup& tabs, int tab, LuaSwitch isShown) { tabs.SetTabRedPointActive(tab, isShown); }},
        {"SetTabTagActive", [](RivexTabGroup& tabs, int tab, int tag) { tabs.SetTabTagActive(tab, tag); }},

        {"AddUIMoneyBar", AddMoneyBar},
        {"AddUIChargeSlider", AddChargeSlider},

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

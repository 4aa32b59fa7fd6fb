/*
 * Keeps the value that is wanted apart from the one that the slider shows, and brings the second
 * to the first. SetValue stores the target, starts the delay and reckons the way to go; EachFrame
 * waits the delay out, then shows either the target or the next step from NextValue.
 * SetSliderValue cuts all this short, and a change made on the slider itself comes in there too.
 */
#include "client/ui/framework/widgets/bars/RivexSlider.h"

#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Clock;

void RivexSlider::Fields(engine::FieldList& fields) {
    fields.Add("m_subTime", &RivexSlider::m_subTime);
    fields.Add("m_delayTime", &RivexSlider::m_delayTime);
    fields.Add("m_slider", &RivexSlider::m_slider);
    fields.Add("isNewSlider", &RivexSlider::isNewSlider);
}

void RivexSlider::Created() {
    m_slider = GetSlider();
    if (m_slider)
        m_changes = m_slider->changed.Subscribe(engine::Bind<&RivexSlider::OnSlideValueChange>(this));
}

void RivexSlider::Enabled() {
    SetSliderValue(m_value);
    mFirst = false;
}

void RivexSlider::Disabled() {
    SetSliderValue(m_value);
    mFirst = true;
}

engine::Ref<engine::Slider> RivexSlider::GetSlider() const {
    return m_slider ? m_slider : GetComponent<engine::Slider>();
}

float RivexSlider::Ask(float (engine::Slider::*question)() const) const {
    const auto slider = GetSlider();
    return slider ? (slider.Get()->*question)() : 0;
}

void RivexSlider::SetMinValue(float value) {
    if (const auto slider = GetSlider())
        slider->SetMin(value);
}

void RivexSlider::SetMaxValue(float value) {
    if (const auto slider = GetSlider())
        slider->SetMax(value);
}

void RivexSlider::Show(float value) {
    const auto slider = GetSlider();
    if (!slider)
        return;
    // Tells OnSlideValueChange that the change is our own. Without it a step to 0.1 on the way to
    // 1 would be taken for a new target, and the motion would end there.
    m_isShowing = true;
    slider->SetValue(value);
    m_isShowing = false;
}

void RivexSlider::OnSlideValueChange(float value) {
    if (!m_isShowing)
        SetSliderValue(value);
}

void RivexSlider::SetSliderValue(float value) {
    m_value = value;
    m_taskSlider = false;
    Show(value);
}

void RivexSlider::SetTaskSlider(float newValue, bool isOver) {
    if (newValue == m_value)
        return;
    // Before SetValue, which needs it to reckon the way.
    m_taskSlider = newValue < m_value || isOver;
    SetValue(newValue);
}

void RivexSlider::SetValue(float value) {
    // One that found no room may have it now.
    const bool isOnItsWay = isNewSlider || delayTime > 0;
    if (std::exchange(m_value, value) == value && (isOnItsWay || SliderValue() == value))
        return;
    delayTime = m_delayTime;
    time = 0;
    if (!isNewSlider)
        mFirst = false;
    // With a maximum of 100, 90 shown and 30 wanted, the way through the end is 100 - 90 + 30 =
    // 40; straight back it is -60.
    if (isNewSlider ? mFirst : m_delayTime <= 0)
        SetSliderValue(value);
    else
        distance = m_taskSlider ? MaxValue() - SliderValue() + value : value - SliderValue();
}

void RivexSlider::EachFrame() {
    if (!isNewSlider && delayTime <= 0)
        return;
    delayTime -= Clock::FrameTime();
    if (delayTime > 0 || (SliderValue() == m_value && !m_taskSlider))
        return;
    if (!isNewSlider || std::exchange(mFirst, false))
        Show(m_value);
    else
        Show(NextValue());
}

float RivexSlider::NextValue() {
    const float shown = SliderValue();
    float next = shown;
    if (m_subTime <= 0 || distance == 0 || !m_slider) {
        m_taskSlider = false;
        return m_value;
    }
    if (m_slider->HasWholeNumbers()) {
        time += Clock::FrameTime();
        if (time < m_subTime)
            return shown;
        time = 0;
        next += distance > 0 ? 1.0f : -1.0f;
    } else {
        // A share of the whole way, not of what is left, so the pace stays even: of 40 in 0.3
        // seconds, a frame of 0.1 takes about 13.3.
        next += distance * Clock::FrameTime() / m_subTime;
    }
    if (m_taskSlider && distance > 0) {
        if (next < MaxValue())
            return next;
        // From 0 it goes on at the same pace, as distance still holds the whole way.
        m_taskSlider = false;
        return 0;
    }
    return distance > 0 ? std::min(next, m_value) : std::max(next, m_value);
}

}

/*
 * Shows a value, a possible gain and a largest value on two sliders and a text. Each setter checks
 * its number, stores it and calls Refresh, which draws only while the value fits below the largest
 * one.
 */
#include "client/ui/framework/widgets/bars/RivexDoubleDeckSlider.h"

#include "engine/base/Format.h"

namespace Ombrin {

void RivexDoubleDeckSlider::Fields(engine::FieldList& fields) {
    fields.Add("m_fristSlider", &RivexDoubleDeckSlider::m_fristSlider);
    fields.Add("m_secondSlider", &RivexDoubleDeckSlider::m_secondSlider);
    fields.Add("m_text", &RivexDoubleDeckSlider::m_text);
    fields.Add("m_cur_num", &RivexDoubleDeckSlider::m_cur_num);
    fields.Add("m_pertube_num", &RivexDoubleDeckSlider::m_pertube_num);
    fields.Add("m_next_num", &RivexDoubleDeckSlider::m_next_num);
}

void RivexDoubleDeckSlider::SetCurNum(float value) {
    m_cur_num = value;
    // Above the largest value Refresh draws nothing, so the first slider is filled here. At 120 of
    // 100 it is full; SetPertubeNum(200) then brings it to 0.6.
    if (m_fristSlider && value > m_pertube_num)
        m_fristSlider->SetValue(1);
    Refresh();
}

void RivexDoubleDeckSlider::SetPertubeNum(float value) {
    if (value <= 0 || value < m_cur_num)
        return;
    m_pertube_num = value;
    Refresh();
}

void RivexDoubleDeckSlider::SetNextNum(float value) {
    if (value < 0 || value == m_next_num)
        return;
    m_next_num = value;
    Refresh();
}

void RivexDoubleDeckSlider::Refresh() {
    if (m_cur_num > m_pertube_num || m_pertube_num <= 0)
        return;
    const bool hasGain = m_next_num > 0;
    if (m_fristSlider)
        m_fristSlider->SetValue(m_cur_num / m_pertube_num);
    // With 30, a gain of 20 and 100 the sliders stand at 0.3 and 0.5; 90 and 20 would pass the end
    // and stop at 1.
    if (m_secondSlider)
        m_secondSlider->SetValue(hasGain ? std::min((m_next_num + m_cur_num) / m_pertube_num, 1.0f) : 0);
    if (m_text)
        m_text->SetText(
            hasGain ? engine::Format("{0}<color=#00ff00><b>+{1}</b></color>/{2}", m_cur_num, m_next_num, m_pertube_num)
                    : engine::Format("{0}/{1}", m_cur_num, m_pertube_num));
}

}

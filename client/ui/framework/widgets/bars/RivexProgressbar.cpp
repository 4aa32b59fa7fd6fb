/*
 * Draws one value between 0 and 1 as a stack of layers, with a second slider that trails behind
 * after a loss. SetValue moves the front slider at once through Refresh and works out start and
 * speed of the trail; EachFrame then moves the trail until it meets the value. LayerAt does the
 * split into layers for both sliders.
 */
#include "client/ui/framework/widgets/bars/RivexProgressbar.h"

#include "client/core/utilities/ObjectCommonUtils.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Clamp01;
using engine::Clock;
using engine::Colour;
using engine::Object;
using engine::Ref;
using engine::Vector2;

// Gives the number of the topmost layer, counted from 1, and how full it is. 0.55 of 4 layers is
// 2.2, so layer 3 is filled to 0.2. Exactly 0.5 is layer 2 and full, not an empty layer 3.
BarLayer LayerAt(float value, int count) {
    if (value >= 1)
        return {std::max(count, 0), 1};
    if (value <= 0 || count <= 0)
        return {};
    const float layers = value * static_cast<float>(count);
    const float number = std::ceil(layers);
    return {static_cast<int>(number), layers - (number - 1)};
}

void RivexProgressbar::Fields(engine::FieldList& fields) {
    fields.Add("m_fristSlider", &RivexProgressbar::m_fristSlider);
    fields.Add("m_lastSlider", &RivexProgressbar::m_lastSlider);
    fields.Add("m_background", &RivexProgressbar::m_background);
    fields.Add("m_textlist", &RivexProgressbar::m_textlist);
    fields.Add("m_bloodNumText", &RivexProgressbar::m_bloodNumText);
    fields.Add("m_FristFill", &RivexProgressbar::m_FristFill);
    fields.Add("m_subTime", &RivexProgressbar::m_subTime);
    fields.Add("m_bloodColor", &RivexProgressbar::m_bloodColor);
    fields.Add("m_Count", &RivexProgressbar::m_Count);
    fields.Add("m_Value", &RivexProgressbar::m_Value);
}

void RivexProgressbar::Started() {
    Refresh();
    // The trail begins at rest on the value, so nothing moves when the bar first appears.
    m_signvalue = m_lastValue = m_Value;
    ShowLast();
}

void RivexProgressbar::SetCount(int count) {
    if (std::exchange(m_Count, count) == count)
        return;
    Refresh();
    ShowLast();
}

void RivexProgressbar::SetColorNum(int count) {
    // A new number turns all colours black, while the same number keeps them. SetColor fills them
    // in afterwards and throws for an index outside this number.
    if (count != ColorNum())
        m_bloodColor.assign(static_cast<std::size_t>(std::max(count, 0)), Colour{0, 0, 0, 1});
}

void RivexProgressbar::SetColor(Colour color, int index) {
    m_bloodColor.at(static_cast<std::size_t>(index)) = color;
    Refresh();
}

void RivexProgressbar::SetWidth(float width) {
    if (std::exchange(m_windth, width) != width)
        RefreshSize();
}

void RivexProgressbar::SetHeight(float height) {
    if (std::exchange(m_height, height) != height)
        RefreshSize();
}

void RivexProgressbar::SetValue(float value) {
    if (value == m_Value)
        return;
    m_Value = Clamp01(value);
    Refresh();
    // It starts from where it last came to rest, and whole layers go at once.
    m_lastValue = m_signvalue;
    if (m_Count > 0) {
        const float step = 1 / static_cast<float>(m_Count);
        // The slider shows only the share within a layer, so the trail keeps less than one layer
        // to run. With 4 layers, a rest at 0.9 and a new value of 0.2, the loss of 0.7 holds two
        // whole steps of 0.25, and the trail starts at 0.4. With an m_subTime of 0.5 its speed is
        // 0.4 a second. A gain takes off no steps.
        m_lastValue = Clamp01(m_lastValue - std::max(std::trunc((m_lastValue - m_Value) / step), 0.0f) * step);
    }
    m_speed = m_subTime > 0 ? (m_lastValue - m_Value) / m_subTime : 0;
    m_isFollowing = true;
}

void RivexProgressbar::EachFrame() {
    if (!m_isFollowing)
        return;
    // After whole layers there may be less left than a number can tell.
    constexpr float Nothing = 1e-5f;
    m_lastValue -= m_speed * Clock::FrameTime();
    // A gain gives a negative speed and an m_subTime of 0 gives none; in both cases the trail
    // jumps to the value in the first frame.
    if (m_lastValue - m_Value <= Nothing || m_speed <= 0) {
        m_lastValue = m_signvalue = m_Value;
        m_isFollowing = false;
    }
    ShowLast();
}

void RivexProgressbar::ShowLast() const {
    if (m_lastSlider)
        m_lastSlider->SetValue(LayerAt(m_lastValue, m_Count).share);
}

Colour RivexProgressbar::ColourOf(int layer) const {
    // Colours repeat from the bottom: with three of them, layer 5 has index 4 and takes the
    // second. Layer 0 uses the first.
    const int index = std::max(layer - 1, 0);
    return m_bloodColor.empty() ? Colour() : m_bloodColor[static_cast<std::size_t>(index) % m_bloodColor.size()];
}

void RivexProgressbar::Refresh() {
    const Ref<Object> next = ObjectCommonUtils::GetChild(Object::Find("root_bg"), "Background");
    if (!next)
        return;
    const BarLayer layer = LayerAt(m_Value, m_Count);
    if (m_fristSlider)
        m_fristSlider->SetValue(layer.share);
    if (m_bloodNumText)
        m_bloodNumText->SetText(std::to_string(layer.number));
    if (m_FristFill)
        m_FristFill->SetColour(ColourOf(layer.number));
    // What lies behind is the next layer down in its own colour; under the last layer there is
    // nothing to show.
    next->SetActive(layer.number > 1);
    if (m_background && layer.number > 1)
        m_background->SetColour(ColourOf(layer.number - 1));
}

void RivexProgressbar::RefreshSize() const {
    const Vector2 size(std::max(m_windth, 0.0f), std::max(m_height, 0.0f));
    const auto resize = [](engine::Transform* transform, Vector2 to) {
        if (auto* const rect = engine::RectTransform::Of(transform))
            rect->SetSizeDelta(to);
    };
    for (const Ref<engine::Slider>& slider : {m_fristSlider, m_lastSlider}) {
        // The sliders get twice the height of the background and the text: a height of 20 makes
        // them 40. Negative sizes count as 0.
        if (slider)
            resize(&slider->GetTransform(), {size.x, 2 * size.y});
    }
    if (m_background)
        resize(&m_background->GetTransform(), size);
    if (m_textlist)
        resize(&m_textlist->GetTransform(), size);
}

}

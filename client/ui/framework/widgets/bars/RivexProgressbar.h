#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// Which of several layers a share of the whole lies in, counted from 1, and how full that one is.
struct BarLayer {
    int number = 0;
    float share = 0;
};
BarLayer LayerAt(float value, int count);

// The life of somebody who has much of it: several bars that lie on one another. A second bar follows the loss.
class RivexProgressbar : public engine::Component {
public:
    // Of the whole, 0 to 1.
    float Value() const { return m_Value; }
    void SetValue(float value);
    // How many layers there are.
    int Count() const { return m_Count; }
    void SetCount(int count);
    // Seconds until the second bar has caught up.
    float m_subTime = 0.3f;
    // Where the second bar is, of the whole.
    float LastValue() const { return m_lastValue; }

    // Layers take them in turn. Another number of them begins with black ones.
    int ColorNum() const { return static_cast<int>(m_bloodColor.size()); }
    void SetColorNum(int count);
    void SetColor(engine::Colour color, int index);

    void SetWidth(float width);
    void SetHeight(float height);

    void Started() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    void Refresh();
    void ShowLast() const;
    void RefreshSize() const;
    engine::Colour ColourOf(int layer) const;

    engine::Ref<engine::Slider> m_fristSlider, m_lastSlider;
    engine::Ref<engine::Image> m_background, m_FristFill;
    engine::Ref<engine::Object> m_textlist;
    engine::Ref<engine::Text> m_bloodNumText;
    std::vector<engine::Colour> m_bloodColor;

    float m_Value = 0;
    int m_Count = 0;
    float m_lastValue = 0;
    // Of the whole, a second.
    float m_speed = 0;
    // Where the second bar last came to rest.
    float m_signvalue = 0;
    bool m_isFollowing = false;
    float m_windth = 0, m_height = 0;
};

}

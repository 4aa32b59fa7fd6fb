#pragma once

#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// A value of a largest one, and behind it what it would be after a gain: "30+<green>20</green>/100".
class RivexDoubleDeckSlider : public engine::Component {
public:
    float CurNum() const { return m_cur_num; }
    void SetCurNum(float value);
    // Nothing below the value is taken.
    float PertubeNum() const { return m_pertube_num; }
    void SetPertubeNum(float value);
    void SetNextNum(float value);

    void Started() override { Refresh(); }
    static void Fields(engine::FieldList& fields);

private:
    void Refresh();

    engine::Ref<engine::Slider> m_fristSlider, m_secondSlider;
    engine::Ref<engine::Text> m_text;
    float m_cur_num = 0, m_pertube_num = 1, m_next_num = 0;
};

}

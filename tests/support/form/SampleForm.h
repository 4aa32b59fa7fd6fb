#pragma once

#include "tests/support/form/WidgetKit.h"

namespace Ombrin::Sample {

// A form with every widget, in Chinese and English: to look at, to play with, and for tests that use it as a player
// does.
class SampleForm {
public:
    // Into the running scene, on a canvas of its own. It needs an event system to be used, and outlives this record.
    SampleForm();

    engine::Ref<engine::Object> root;
    engine::Ref<engine::InputField> name, password;
    engine::Ref<engine::Dropdown> profession;
    engine::Ref<engine::Slider> volume, level;
    engine::Ref<engine::Toggle> remember, music;
    engine::Ref<engine::Button> enter, reset;
    engine::Ref<engine::ScrollView> list;
    engine::Ref<engine::Text> status;

private:
    // At the left side, 0, or the right one, 1: the scene is seen between them.
    engine::RectTransform& AddPanel(float side, float width, std::string title);
    void AddInputs(engine::Transform& panel);
    void AddPictures(engine::Transform& panel);
    void Connect() const;

    WidgetKit m_kit;
};

}

#pragma once

#include "engine/base/Setting.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// Shows something on its object while a finger is on it.
class RivexButtonEx : public engine::Component, public engine::PointerDownHandler, public engine::PointerUpHandler {
public:
    engine::Ref<engine::Object> m_PressShowObj;

    void Created() override { Show(false); }
    void Disabled() override { Show(false); }
    void OnPointerDown(engine::PointerEvent&) override { Show(true); }
    void OnPointerUp(engine::PointerEvent&) override { Show(false); }
    static void Fields(engine::FieldList& fields) { fields.Add("m_PressShowObj", &RivexButtonEx::m_PressShowObj); }

private:
    void Show(bool isPressed) const;
};

// Lets its button rest for some seconds after each click, and counts them down in the button's text.
class RivexButtonFobid : public engine::Component {
public:
    int m_ForbidTime = 5;

    void Created() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields) { fields.Add("m_ForbidTime", &RivexButtonFobid::m_ForbidTime); }

private:
    void OnClick();
    void SetFobid(bool isForbidden);

    engine::Ref<engine::Button> m_button;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Text> m_Text;
    std::string m_content;
    bool m_isForbid = false;
    double m_endTime = 0;
};

// Pressed and held, as when somebody speaks. Drawing the finger up while holding takes it back.
class RivexRepeatButton : public engine::Component,
                          public engine::PointerDownHandler,
                          public engine::PointerUpHandler,
                          public engine::PointerClickHandler,
                          public engine::BeginDragHandler,
                          public engine::DragHandler {
public:
    // Once for each press, when it has lasted this long.
    engine::Event<> onPress;
    float interval = 0.1f;
    engine::Event<> onRelease;

    void OnPointerDown(engine::PointerEvent& event) override;
    void OnPointerUp(engine::PointerEvent& event) override;
    void OnPointerClick(engine::PointerEvent&) override { onclick_flag = true; }
    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnDrag(engine::PointerEvent& event) override;
    void EachFrame() override;
    void Disabled() override { Release(); }
    static void Fields(engine::FieldList& fields) { fields.Add("interval", &RivexRepeatButton::interval); }

private:
    void Release();

    bool isPointerDown = false;
    bool hadInvoke = false;
    bool onclick_flag = false;
    double recordTime = 0;
    float m_lastY = 0;
    bool _startFingerFlag = false;
};

// A quick swipe over it changes the weapon: to the right for the next one, down for the one before.
class SkillDragEvent : public engine::Component, public engine::BeginDragHandler, public engine::DragHandler {
public:
    // A weapon change waits for its skills, and where the last swipe went: 1 right, 2 down.
    static inline engine::Setting<bool> m_ShengbingQuickChange{false};
    static inline engine::Setting<std::int32_t> m_RightFlag{0};

    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnDrag(engine::PointerEvent& event) override;

private:
    engine::Vector2 _startTouchPos{0};
    bool _startFingerFlag = false;
};

}

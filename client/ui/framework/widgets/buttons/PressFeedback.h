#pragma once

#include "client/ui/framework/widgets/effects/UIFxController.h"
#include "engine/base/Setting.h"
#include "engine/object/Component.h"

namespace Ombrin {

enum class UIAudioType {
    None,
    close_btn,
    click_btn,
    switch_btn,
    entrance_btn,
    equip_btn,
    choose_btn,
    tap_btn,
    login_btn,
    check_btn,
    change_btn,
    cross_btn
};
// By their numbers.
inline constexpr std::string_view UIAudioTypeNames[] = {"none",         "close_btn", "click_btn",  "switch_btn",
                                                        "entrance_btn", "equip_btn", "choose_btn", "tap_btn",
                                                        "login_btn",    "check_btn", "change_btn", "cross_btn"};

// Plays a sound when something happens to its object.
class UIPlaySound : public engine::Component {
public:
    enum class Trigger { OnClick, OnDown, OnEnter, OnExit, OnUp, OnEnable, OnDisable };

    // Plays the sound of a kind.
    static inline engine::Setting<engine::Delegate<void(UIAudioType)>> onPlayUISound;

    UIAudioType m_AudioType = UIAudioType::None;
    Trigger trigger = Trigger::OnClick;
    // Seconds, of real time or of the game's.
    float delay = 0;
    bool ignoreTimeScale = true;

    void PlaySound() const;

    void Created() override;
    void Enabled() override { Hear(Trigger::OnEnable); }
    void Disabled() override { Hear(Trigger::OnDisable); }
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    void Hear(Trigger what);
    double Now() const;

    // When the sound that waits is to be heard.
    std::optional<double> m_soundTime;
};

// Lets a button shrink under the finger and spring back, as "ui_buttonscale_config" says for its kind.
class ButtonScaleForClick : public engine::Component {
public:
    // Of the configuration; 0 for none.
    int m_scaleType = 0;
    // Does not scale with the button.
    engine::Ref<engine::Object> m_child;

    // True switches it off.
    void SetIsVaild(bool isOff) { m_IsValid = isOff; }

    void Created() override;
    void Disabled() override { Rest(); }
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    // To this scale, in so many seconds. After the first one it waits for the finger to leave.
    struct Phase {
        float scale = 1;
        float seconds = 0.12f;
    };

    void OnDown();
    void OnUp() { m_isReleased = true; }
    void Rest();
    void SetScale(float scale) { GetTransform().SetLocalScale(engine::Vector3(scale)); }

    bool m_IsValid = false;

    std::array<Phase, 3> m_phases;
    // None, the count of phases, while it rests.
    std::size_t m_phase = 3;
    float m_circleTimer = 0;
    bool m_isReleased = true;
};

// Plays an effect when its object is clicked.
class UIPlayEffect : public engine::Component {
public:
    void Created() override;
    static void Fields(engine::FieldList& fields);

private:
    void OnClick();

    std::string mEffectName;
    engine::Ref<UIFxController> mController;
};

}

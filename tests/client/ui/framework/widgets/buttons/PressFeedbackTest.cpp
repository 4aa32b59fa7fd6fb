/*
 * Checks what a button gives back when touched: a change of size and a sound. The fixture writes
 * small configurations and prepares an inactive button; a test adds the component it is about,
 * sets its fields and only then activates the object. Size is read from the transform between
 * steps, sounds through the static onPlayUISound delegate or the players found in the scene.
 */
#include "client/platform/media/SoundPlayer.h"
#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/ui/framework/widgets/buttons/UIAudioManager.h"
#include "engine/base/Format.h"
#include "engine/frame/Clock.h"
#include "engine/ui/Image.h"
#include "schema/config/ui_style.pb.h"
#include "tests/support/config/ConfigTexts.h"
#include "tests/support/interface/InterfaceFixture.h"

using namespace engine;
using namespace Ombrin;

namespace {

class PressFeedbackTest : public InterfaceTest {
protected:
    // Scale group 1 goes to 0.8 in 0.1 seconds under the finger, and after the release to 1.1 and
    // back to 1. One audio type gets two entries, of which just 7001 has a sheet row. Double
    // braces in the format text stand for single ones.
    PressFeedbackTest() {
        config.Named<Common::Config::CfgUIButtonScaleConfig>("ui_buttonscale_config", R"(button_group {
            scale_type: 1 first_scale: 0.8 second_scale: 1.1 init_scale: 1 first_time: 0.1 second_time: 0.1 })");
        config.Named<Common::Config::CfgUIAudioConfig>(
            "ui_audio_config",
            engine::Format("audio {{ audio_type: {0} audio_id: 7001 }} audio {{ audio_type: {0} audio_id: 7002 }}",
                           static_cast<int>(UIAudioType::tap_btn)));
        config.Sheet<Common::Config::ConfAudio>(R"(id: 7001 audio_name: "tap")");
        config.Open();
        object->SetActive(false);
        object->AddComponent<Image>();
        object->AddComponent<EventTriggerListener>();
    }
    float Scale() const { return object->GetTransform().LocalScale().x; }

    ConfigTexts config;
    const Ref<Object> object = AddRect("button", {0, 0, 100, 100}).GetObject();
};

}

TEST_F(PressFeedbackTest, AButtonShrinksAndSpringsBack) {
    const Ref<ButtonScaleForClick> feedback = object->AddComponent<ButtonScaleForClick>();
    const Ref<Object> label = Object::CreateWith<RectTransform>("label", &object->GetTransform());
    feedback->m_child = label;
    feedback->m_scaleType = 1;
    object->SetActive(true);
    Step({MouseMove{{50, 50}}, MouseButton{0, true}}, 0.05);
    // Half of the 0.1 seconds is over, so the scale is halfway between 1 and 0.8. The label hangs
    // on the canvas meanwhile, where it does not shrink with its old parent.
    EXPECT_NEAR(Scale(), 0.9f, 1e-3);
    EXPECT_EQ(label->GetTransform().Parent(), &canvas->GetTransform());
    Step({}, 0.06);
    Step({}, 0.5);
    EXPECT_NEAR(Scale(), 0.8f, 1e-3);
    Step({MouseButton{0, false}}, 0.01);
    Step({}, 0.1);
    EXPECT_NEAR(Scale(), 1.1f, 1e-3);
    Step({}, 0.1);
    EXPECT_EQ(Scale(), 1);
    EXPECT_EQ(label->GetTransform().Parent(), &object->GetTransform());

    // Hidden under the finger it rests.
    Step({MouseButton{0, true}}, 0.05);
    object->SetActive(false);
    // No step lies between, so hiding alone must restore the scale and the label's parent.
    EXPECT_EQ(Scale(), 1);
    EXPECT_EQ(label->GetTransform().Parent(), &object->GetTransform());
}

TEST_F(PressFeedbackTest, SoundsComeWithWhatHappens) {
    std::vector<UIAudioType> heard;
    UIPlaySound::onPlayUISound = Delegate<void(UIAudioType)>([&](UIAudioType type) { heard.push_back(type); });
    const Ref<UIPlaySound> sound = object->AddComponent<UIPlaySound>();
    sound->m_AudioType = UIAudioType::tap_btn;
    sound->delay = 0.5f;
    object->SetActive(true);
    // With the game's time standing still the delay of 0.5 seconds must run on all the same:
    // silent after 0.4, heard after 0.6.
    Clock::SetTimeScale(0);
    ClickAt({50, 50});
    Step({}, 0.4);
    EXPECT_TRUE(heard.empty());
    Step({}, 0.2);
    EXPECT_EQ(heard, std::vector{UIAudioType::tap_btn});
    sound->trigger = UIPlaySound::Trigger::OnDisable;
    sound->delay = 0;
    object->SetActive(false);
    EXPECT_EQ(heard.size(), 2u);
}

TEST_F(PressFeedbackTest, EachKindOfSoundHasItsNumber) {
    // Called for its effect: the manager has to exist before the delegate is used, as it is what
    // answers with a SoundPlayer.
    UIAudioManager::GetInstance();
    UIPlaySound::onPlayUISound(UIAudioType::tap_btn);
    UIPlaySound::onPlayUISound(UIAudioType::equip_btn);
    const auto playing = Object::FindComponents<SoundPlayer>();
    // Of the two entries for tap_btn the earlier one plays, and equip_btn has no entry and adds no
    // player.
    ASSERT_EQ(playing.size(), 1u);
    EXPECT_EQ(playing.front()->confAudio().id(), 7001);
}

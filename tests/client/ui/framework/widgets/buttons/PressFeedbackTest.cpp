#include "client/config/XmlCfgManager.h"
#include "client/core/neighbours/SoundServices.h"
#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/ui/framework/widgets/buttons/UIAudioManager.h"
#include "engine/frame/Clock.h"
#include "engine/ui/Image.h"
#include "schema/codec/Codec.h"
#include "schema/config/ui_style.pb.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/interface/InterfaceFixture.h"
#include "tools/config/PackWriter.h"

#include <fstream>

using namespace engine;
using namespace Ombrin;

namespace {

class PressFeedbackTest : public InterfaceTest {
protected:
    PressFeedbackTest() {
        Common::Config::CfgUIButtonScaleConfig config;
        auto& row = *config.add_button_group();
        row.set_scale_type(1);
        row.set_first_scale(0.8f);
        row.set_second_scale(1.1f);
        row.set_init_scale(1);
        row.set_first_time(0.1f);
        row.set_second_time(0.1f);
        Common::Config::CfgUIAudioConfig sounds;
        for (const int id : {7001, 7002}) {
            auto& sound = *sounds.add_audio();
            sound.set_audio_type(static_cast<int>(UIAudioType::tap_btn));
            sound.set_audio_id(id);
        }
        std::ofstream(folder / "xml_config.dat", std::ios::binary) << Tools::WriteXmlPack(
            "xml_config.dat", {{"ui_buttonscale_config", config.GetDescriptor()->full_name(), Encode(config)},
                               {"ui_audio_config", sounds.GetDescriptor()->full_name(), Encode(sounds)}});
        Common::XmlCfgManager::GetInstance().OnInit(folder.Path());
        object->SetActive(false);
        object->AddComponent<Image>();
        object->AddComponent<EventTriggerListener>();
    }
    float Scale() const { return object->GetTransform().LocalScale().x; }

    ScratchFolder folder;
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
    struct Platform : SoundServices {
        std::vector<int> heard;
        void PlaySound(int soundId, bool) override { heard.push_back(soundId); }
    };
    const Platform& platform = SoundServices::Install(std::make_unique<Platform>());
    UIAudioManager::GetInstance();
    UIPlaySound::onPlayUISound(UIAudioType::tap_btn);
    UIPlaySound::onPlayUISound(UIAudioType::equip_btn);
    EXPECT_EQ(platform.heard, std::vector{7001});
}

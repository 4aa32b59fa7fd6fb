/*
 * Plays the sounds of the interface: a kind that arrives through the static hook of UIPlaySound is
 * looked up in the config, and the row's audio id goes to SoundManager.
 */
#include "client/ui/framework/widgets/buttons/UIAudioManager.h"

#include "client/config/XmlCfgManager.h"
#include "client/platform/media/SoundManager.h"
#include "schema/config/ui_style.pb.h"

namespace Ombrin {

void UIAudioManager::OnInit() {
    UIPlaySound::onPlayUISound = engine::Bind<&UIAudioManager::OnPlayUISound>(this);
}

void UIAudioManager::OnPlayUISound(UIAudioType type) {
    using namespace Common::Config;
    const auto* const config =
        Common::XmlCfgManager::GetInstance().GetXmlConfigByName<CfgUIAudioConfig>("ui_audio_config");
    if (!config)
        return;
    if (const auto* const row = FindFirst(config->audio(), &CfgUIAudioInfo::audio_type, static_cast<int>(type))) {
        SoundManager::GetInstance().PlaySound(row->audio_id());
        return;
    }
    // A negative kind becomes a huge unsigned number, so the one comparison below guards both ends
    // of the table of names.
    const auto number = static_cast<std::size_t>(type);
    engine::LogWarning("OnPlayUISound Can't find uiAudioType:{0}  val:{1}",
                       number < std::size(UIAudioTypeNames) ? UIAudioTypeNames[number] : "", static_cast<int>(type));
}

}

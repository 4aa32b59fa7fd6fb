/*
 * Plays a scene's music at once if it can, or else asks for the missing bundles and plays it on
 * their arrival. s_current holds the latest wish, against which late arrivals are checked.
 */
#include "client/world/scene/SceneMusic.h"

#include "client/config/CurrentScene.h"
#include "client/config/SheetCfgManager.h"
#include "client/platform/media/SoundManager.h"
#include "client/resources/partial/MiniClientManager.h"
#include "schema/config/effect.pb.h"

namespace Ombrin {

void SceneMusic::Play() {
    if (CurrentScene().has_client())
        Change(CurrentScene().client().music_id());
}

void SceneMusic::Change(std::int32_t audio_id) {
    // Set first, for the callback below: if 7 is awaited and 9 is chosen meanwhile, the arrival of
    // 7 finds 9 here and stays silent.
    s_current = audio_id;
    const auto play = [audio_id] { SoundManager::GetInstance().PlaySound(audio_id, true); };
    MiniClientManager& client = MiniClientManager::GetInstance();
    const auto* const sound = client.isMiniClient() ? Common::FindSheet<Common::Config::ConfAudio>(audio_id) : nullptr;
    std::vector<std::string> missing;
    if (!sound || sound->audio_name().empty() ||
        client.CheckResExistByName(sound->audio_name(), EBundleType::EBundle_Audio, missing))
        return play();
    client.RaiseResPriority(missing);
    const auto arrived = [play, audio_id](bool isSuccess, const engine::ValueList&) {
        if (isSuccess && audio_id == s_current)
            play();
    };
    client.RegisterResUpdateDel(missing, MiniClientManager::ResUpdateComplete(arrived));
}

void SceneMusic::Stop() {
    // Also keeps music that is still being fetched from starting after the stop.
    s_current = 0;
    SoundManager::GetInstance().StopSceneMusic();
}

}

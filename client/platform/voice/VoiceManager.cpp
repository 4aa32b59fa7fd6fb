/*
 * Connects voices to the game's life: the start prepares GMEManager under a guard, the return to
 * the login leaves its room, and SwitchAudio hands SoundManager the switch for recordings.
 */
#include "client/platform/voice/VoiceManager.h"

#include "client/platform/media/SoundManager.h"
#include "client/platform/voice/GMEManager.h"
#include "engine/base/Log.h"

namespace Ombrin::Common {

void VoiceManager::OnInit() {
    engine::Guarded("voices", [] { gcloud_voice::GMEManager::instance().Init(); });
}

void VoiceManager::ReturnLogin() {
    gcloud_voice::GMEManager::instance().ExitRoom();
}

void VoiceManager::SwitchAudio(bool isOn) {
    SoundManager::GetInstance().ChangeAudioListener("voicemgr_record", isOn);
}

}

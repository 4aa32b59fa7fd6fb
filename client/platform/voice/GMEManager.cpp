/*
 * Ties the voice service to the account that is logged in. Each frame calls Init, which does
 * nothing while the account stays the same and otherwise ends the old session and begins a new
 * one, and then polls the service. m_isInited is set only at the end of a successful Init, and the
 * other calls to the service depend on it.
 */
#include "client/platform/voice/GMEManager.h"

#include "client/core/base/Account.h"
#include "client/core/base/OwnChannel.h"
#include "client/core/base/RootUtility.h"
#include "client/platform/voice/VoiceService.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Preferences.h"

namespace gcloud_voice {

using Ombrin::VoiceService;

GMEManager& GMEManager::instance() {
    return Ombrin::RootUtility::Only(m_instance);
}

void GMEManager::Init() {
    const Ombrin::StartUp::ADIDConfig& channel = Ombrin::OwnChannel();
    if (channel.useyoumivoice() || channel.voiceappid().empty() || channel.voiceappkey().empty() ||
        channel.ktappkey() == "0")
        return;
    const std::int32_t account = Ombrin::Account::Get().voiceId;
    // Also true after a failed attempt, because the account is stored before the service is tried.
    // So a failure is not repeated and logged in every frame, but waits for another account.
    if (m_account == account)
        return;
    Uninit();
    m_account = account;
    // Voice id 0 stands for no login: the old session is ended and none begins.
    if (account == 0)
        return;
    const std::string user = std::to_string(account);
    engine::Preferences::SetText("UserID", user);
    m_voiceDirectory = Ombrin::ResourcePath::persistentDataPath() + "/VoiceData";
    engine::MakeFolder(m_voiceDirectory);
    VoiceService& service = VoiceService::Get();
    if (!service.Exists()) {
        engine::LogInfo("mITMGContextInstance null");
        return;
    }
    const int code = service.Init(channel.voiceappid(), user, channel.voiceappkey());
    if (code != 0) {
        engine::LogError("GME Init Failed {0}", code);
        return;
    }
    engine::LogInfo("GME Init suc {0}", user);
    m_speechLanguage = channel.voicelanguage().empty() ? "cmn-Hant-TW" : channel.voicelanguage();
    m_isInited = true;
}

void GMEManager::Uninit() {
    // The exchange makes a second call harmless for the service: it is ended only if it was begun.
    if (std::exchange(m_isInited, false))
        VoiceService::Get().Uninit();
    m_forbiddedMembers.clear();
    m_roomId.clear();
    m_wantJoinRoomId.clear();
    m_curJoinState = m_wantJoinState = GRealTimeVoiceState::RealTimeVoiceOther;
    // Their ends are not reported any more.
    SetRecordFlag(false);
    m_isPlaying = false;
}

void GMEManager::EachFrame() {
    Init();
    if (m_isInited)
        VoiceService::Get().Poll();
}

void GMEManager::PauseChanged(bool isPaused) {
    if (m_isInited)
        VoiceService::Get().SetPaused(isPaused);
}

void GMEManager::FocusChanged(bool hasFocus) {
    // Nobody holds the button any more.
    if (!hasFocus && m_recordFlag)
        CancelRecording();
}

}

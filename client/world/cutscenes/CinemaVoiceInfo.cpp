/*
 * Asks AudioResManager for a voice clip by name, sets it on the source when it arrives, and on
 * destruction takes it off the source and gives up the use of it.
 */
#include "client/world/cutscenes/CinemaVoiceInfo.h"

#include "client/resources/typed/AudioResManager.h"

namespace Ombrin {

using Common::Resource::AudioResManager;
using engine::Ref;

CinemaVoiceInfo::CinemaVoiceInfo(const std::string& voiceName, const Ref<engine::AudioSource>& audioSource) {
    // Without a name or a source both members stay empty, so the destructor has nothing to give
    // back.
    if (voiceName.empty() || !audioSource)
        return;
    m_audioName = voiceName;
    m_audioSource = audioSource;
    const auto arrived = [this](const std::string&, const Ref<engine::AudioClip>& clip) {
        if (m_audioSource)
            m_audioSource->SetClip(clip);
    };
    AudioResManager::GetInstance().LoadRes(voiceName, engine::Bind(this, arrived));
}

CinemaVoiceInfo::~CinemaVoiceInfo() {
    if (m_audioSource)
        m_audioSource->SetClip(nullptr);
    // It counts as a user from the request on.
    if (!m_audioName.empty() && AudioResManager::Exists())
        AudioResManager::GetInstance().RemoveAudioResRef(m_audioName);
}

}

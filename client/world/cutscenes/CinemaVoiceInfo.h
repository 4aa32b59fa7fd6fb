#pragma once

#include "engine/audio/AudioSource.h"

namespace Ombrin {

// A voice on its way to the source that will speak with it. It is given back with this.
class CinemaVoiceInfo : public engine::Mortal {
public:
    CinemaVoiceInfo(const std::string& voiceName, const engine::Ref<engine::AudioSource>& audioSource);
    ~CinemaVoiceInfo() override;

private:
    std::string m_audioName;
    engine::Ref<engine::AudioSource> m_audioSource;
};

}

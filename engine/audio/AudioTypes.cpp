/*
 * Registers the two audio components and, for both sound file endings, a loader that builds a clip
 * from the bytes.
 */
#include "engine/audio/AudioTypes.h"

#include "engine/assets/AssetTypes.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"

namespace engine {

void AddAudioTypes() {
    for (const char* const ending : {".ogg", ".wav"})
        AssetTypes::Add(ending, [](std::string bytes) { return std::make_unique<AudioClip>(std::move(bytes)); });
    Types::Add<AudioSource, AudioListener>();
}

}

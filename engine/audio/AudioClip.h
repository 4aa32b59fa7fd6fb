#pragma once

#include "engine/audio/SoundStream.h"
#include "engine/object/Asset.h"

namespace engine {

// A sound that any number of sources can play. Short ones lie decoded in memory, long ones are decoded while they play.
class AudioClip final : public Asset {
public:
    AudioClip(int frequency, int channels, Samples samples);
    // The bytes of an Ogg or WAV file. Throws the reason when they hold no sound.
    explicit AudioClip(std::string bytes);
    // Absent, with a log line, when the bytes hold no sound.
    static Ref<AudioClip> FromFile(std::string bytes, std::string name);

    // In seconds.
    float Length() const { return static_cast<float>(m_shape.Seconds()); }
    int Frequency() const { return m_shape.frequency; }
    int Channels() const { return m_shape.channels; }
    bool IsStreamed() const { return m_file != nullptr; }

    // Goes on also when the clip is destroyed meanwhile.
    std::unique_ptr<SoundStream> Open() const;

private:
    SoundShape m_shape;
    // One of the two.
    std::shared_ptr<const Samples> m_samples;
    std::shared_ptr<const std::string> m_file;
};

}

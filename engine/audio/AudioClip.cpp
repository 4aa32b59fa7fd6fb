/*
 * Turns samples or the bytes of a sound file into a clip and gives each playing a stream of its
 * own. Streams over decoded samples share them with the clip and have only their position to
 * themselves.
 */
#include "engine/audio/AudioClip.h"

#include "engine/audio/SoundFile.h"
#include "engine/base/Log.h"

namespace engine {

namespace {

// In seconds; in stereo this is 1.7 MB.
constexpr double LongestInMemory = 10;

class SamplesInMemory final : public SoundStream {
public:
    SamplesInMemory(SoundShape shape, std::shared_ptr<const Samples> samples)
        : m_shape(shape), m_samples(std::move(samples)) {}

    SoundShape Shape() const override { return m_shape; }
    // Positions count one sample per channel, m_at counts single ones: 100 in stereo is 200.
    // Beyond the end it stops at the end, where Read returns nothing.
    void Seek(std::int64_t position) override {
        m_at = std::min(static_cast<std::size_t>(position * m_shape.channels), m_samples->size());
    }
    Samples Read(std::size_t count) override {
        const std::size_t from = m_at;
        m_at = std::min(from + count * static_cast<std::size_t>(m_shape.channels), m_samples->size());
        return {m_samples->begin() + static_cast<std::ptrdiff_t>(from),
                m_samples->begin() + static_cast<std::ptrdiff_t>(m_at)};
    }

private:
    SoundShape m_shape;
    std::shared_ptr<const Samples> m_samples;
    std::size_t m_at = 0;
};

}

// The length is worked out before the samples are moved away, since m_shape is declared before
// m_samples.
AudioClip::AudioClip(int frequency, int channels, Samples samples)
    : m_shape{frequency, channels, static_cast<std::int64_t>(samples.size()) / channels},
      m_samples(std::make_shared<Samples>(std::move(samples))) {}

AudioClip::AudioClip(std::string bytes) {
    auto file = std::make_shared<const std::string>(std::move(bytes));
    const std::unique_ptr<SoundStream> stream = OpenSoundFile(file);
    m_shape = stream->Shape();
    if (m_shape.Seconds() > LongestInMemory) {
        m_file = std::move(file);
        return;
    }
    Samples samples = stream->Read(static_cast<std::size_t>(*m_shape.length));
    // What was really decoded counts, not what the file announced, so playing ends where the
    // samples do.
    m_shape.length = static_cast<std::int64_t>(samples.size()) / m_shape.channels;
    m_samples = std::make_shared<Samples>(std::move(samples));
}

Ref<AudioClip> AudioClip::FromFile(std::string bytes, std::string name) {
    Ref<AudioClip> clip;
    // The name is set only if the clip was made; otherwise the reference stays empty.
    if (Guarded("Sound \"" + name + "\"", [&] { clip = MakeAsset<AudioClip>(std::move(bytes)); }))
        clip->SetName(std::move(name));
    return clip;
}

std::unique_ptr<SoundStream> AudioClip::Open() const {
    return m_file ? OpenSoundFile(m_file) : std::make_unique<SamplesInMemory>(m_shape, m_samples);
}

}

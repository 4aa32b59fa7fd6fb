#pragma once

#include "engine/audio/AudioSource.h"

namespace Vortak {

// Short sounds of one kind, beside one another. A source that has ended is used again for the same clip.
class SoundSlots {
public:
    explicit SoundSlots(std::size_t most = std::numeric_limits<std::size_t>::max()) : m_most(most) {}

    // Nothing without a clip, and while as many as are allowed sound already.
    void Play(engine::Transform& home, const engine::Ref<engine::AudioClip>& clip, double now);
    // Takes back those that have ended by this time.
    void Free(double now);

private:
    struct Slot {
        engine::Ref<engine::AudioSource> source;
        double endTime;
    };

    engine::Ref<engine::AudioSource> Take(engine::Transform& home, const engine::Ref<engine::AudioClip>& clip);

    std::size_t m_most;
    std::vector<Slot> m_playing;
    std::vector<engine::Ref<engine::AudioSource>> m_idle;
};

}

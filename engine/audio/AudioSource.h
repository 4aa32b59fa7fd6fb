#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioOutput.h"
#include "engine/object/LateOrder.h"
#include "engine/object/Object.h"

namespace engine {

class Playback;

// Plays a sound at its object's place. Time runs by the clock and not by the device, so a sound ends when it would also
// where nobody hears it. It falls silent with its object.
class AudioSource final : public Component {
public:
    static constexpr int Order = LateOrder::Sound;

    // Each time when it is enabled, at the end of that frame: whoever switches this off before is in time.
    bool playsOnCreation = true;

    AudioSource();
    ~AudioSource() override;

    const Ref<AudioClip>& Clip() const { return m_clip; }
    // Another one ends what plays.
    void SetClip(Ref<AudioClip> clip);

    // From the start. Nothing happens without a clip or while this does not work.
    void Play();
    // Beside the clip, which it does not disturb.
    void PlayOnce(const AudioClip& clip, float volume = 1);
    // In place of the clip: the sound of a film.
    void Play(std::unique_ptr<SoundStream> stream);
    // All that sounds here.
    void Stop();
    void Pause();
    // From where it was paused.
    void Resume();
    // False while it is paused, but true while only all sounds are.
    bool IsPlaying() const;

    // 0 to 1.
    float Volume() const { return m_volume; }
    void SetVolume(float volume);
    // How fast it plays: 0.1 to 3.
    float Pitch() const { return m_pitch; }
    void SetPitch(float pitch);
    void SetLoops(bool loops);
    // 0 is heard everywhere, 1 at its place.
    float SpatialBlend() const { return m_spatialBlend; }
    void SetSpatialBlend(float blend);
    // It is at its loudest up to the nearer distance, and silent from the farther one on.
    float MinDistance() const { return m_minDistance; }
    float MaxDistance() const { return m_maxDistance; }
    void SetDistances(float min, float max);
    // Goes on while all sounds are paused.
    void SetIgnoresPause(bool ignoresPause);

    void Enabled() override;
    void Disabled() override;
    void FieldsChanged() override;
    void LateInFrame() override;
    static void Fields(FieldList& fields);

private:
    Ref<AudioClip> m_clip;
    float m_volume = 1;
    float m_pitch = 1;
    bool m_loops = false;
    float m_spatialBlend = 0;
    float m_minDistance = 1, m_maxDistance = 500;
    bool m_ignoresPause = false;

    // What it will begin with at the end of the frame.
    Ref<AudioClip> m_firstClip;
    std::unique_ptr<Playback> m_playing;
    struct Once {
        std::unique_ptr<Playback> playback;
        float volume;
    };
    std::vector<Once> m_once;
};

}

#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/tween/Tween.h"
#include "schema/config/effect.pb.h"

namespace Ombrin {

// The numbers stand in the audio sheet, and scripts pass them.
enum class ESoundType {
    ESound_Normal,
    ESound_Music,
    ESound_UI,
    ESound_Skill,
    ESound_Talk,
    ESound_Voice,
};
constexpr int SoundTypeCount = 6;

// One of SoundManager's players: it plays one sound of the audio sheet at a time, from the delay before its first play
// to the end of its last one.
class SoundPlayer final : public engine::Component {
public:
    using Row = Common::Config::ConfAudio;
    using EndCallback = engine::Delegate<void()>;

    // Seconds in which music comes and goes.
    static constexpr float C_SMOOTH_TIME = 1.5f;

    // `afterOtherMusic`: another music is fading out, and this one rises when that has nearly gone.
    void Begin(std::int64_t id, const Row& row, EndCallback ended, bool afterOtherMusic);
    // Tells its end.
    void StopSound();
    // Lets the running play come to its end.
    void DelayStopSound();
    void SmoothStopMusic();
    // A sound that fades out does so all the same.
    void PauseSound();
    void ContinuPlaySound();
    // Once a frame.
    void Update();

    // To a part of its volume, and back to that of its type.
    void TweenVolume(float endVolume, float duration);
    void ResumeVolume(float duration);
    // The player's settings have changed.
    void ChangVolume(float volume);

    bool IsFree() const { return m_state == State::Free; }
    bool IsFadingOut() const { return m_state == State::FadingOut; }
    // Its time has come, and nobody let it begin.
    bool IsOverdue() const;
    std::int64_t uSoundID() const { return IsFree() ? -1 : m_id; }
    const Row& confAudio() const { return m_row; }
    ESoundType soundType() const { return static_cast<ESoundType>(m_row.audio_type()); }

    void Created() override;

private:
    enum class State { Free, Waiting, Playing, Interval, Paused, FadingIn, FadingOut };

    void OnAudioLoaded(std::int64_t id, const engine::Ref<engine::AudioClip>& clip);
    void PlaySound();
    void StartClip();
    void FadeIn();
    void EndFade();
    // As far as the player's settings allow.
    float Allowed(float volume) const;
    void SetVolume(float volume);
    void FadeSource(float volume, float seconds);

    engine::Ref<engine::AudioSource> m_source;
    State m_state = State::Free;
    // What it was doing when it was paused.
    State m_pausedState = State::Free;
    std::int64_t m_id = -1;
    Row m_row;
    EndCallback m_ended;
    bool m_waitsForOtherMusic = false;
    // -1 is without end.
    int m_playsLeft = 0;
    // Since when it waits for its first or its next play.
    double m_waitsSince = 0;

    enum class ClipState { Loading, Loaded, Missing };
    ClipState m_clipState = ClipState::Missing;
    engine::Ref<engine::AudioClip> m_clip;

    // Without what scripts do to it for a while.
    float m_volume = 1;
    // A player has one fade: the next one ends it, and so does the end of the sound.
    engine::Tween m_fade;
    // Where the music rises to.
    float m_fadeInVolume = 0;
    std::optional<float> m_tweenEndVolume;
};

}

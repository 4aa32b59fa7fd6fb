/*
 * Takes one row of the audio sheet from its delay through its repeats to its end, as a small state
 * machine around an AudioSource. Begin asks for the clip and waits; Update starts each play and
 * notices when one has ended; StopSound frees the player and calls back. Clip and delay run side
 * by side, and whichever is later starts the sound. Music passes through a fade at both ends,
 * during which m_volume follows the fade.
 */
#include "client/platform/media/SoundPlayer.h"

#include "client/platform/media/SoundManager.h"
#include "client/resources/typed/AudioResManager.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using Common::Resource::AudioResManager;
using engine::Bind;
using engine::Clock;
using engine::Tween;

namespace {

constexpr double LoadSeconds = 10;
// Before the other music has quite gone.
constexpr float OtherMusicSeconds = 1.125f;
constexpr int WithoutEnd = -1;

double SecondsSince(double time) {
    return Clock::UnscaledTime() - time;
}

engine::TweenPlan FadePlan(engine::Ease ease = engine::Ease::Linear) {
    return {.ease = ease, .ignoresTimeScale = true};
}

}

void SoundPlayer::Created() {
    m_source = GetObject().GetOrAddComponent<engine::AudioSource>();
    m_source->playsOnCreation = false;
    // Keeps these sounds audible while SoundManager pauses the engine's audio for the scene.
    m_source->SetIgnoresPause(true);
}

void SoundPlayer::Begin(std::int64_t id, const Row& row, EndCallback ended, bool afterOtherMusic) {
    m_state = State::Waiting;
    m_id = id;
    m_row = row;
    m_ended = std::move(ended);
    m_waitsForOtherMusic = afterOtherMusic;
    m_playsLeft = row.audio_playtimes();
    m_waitsSince = Clock::UnscaledTime();
    m_volume = SoundManager::GetInstance().GetVolume(soundType());
    m_tweenEndVolume.reset();
    m_clipState = ClipState::Loading;
    // Asked for last, so that OnAudioLoaded finds the id and state of this sound whenever it is
    // called.
    AudioResManager::GetInstance().LoadRes(
        row.audio_name(),
        AudioResManager::AudioComplete(Bind(
            this, [this, id](const std::string&, const engine::Ref<engine::AudioClip>& clip) { OnAudioLoaded(id, clip); })));
}

void SoundPlayer::OnAudioLoaded(std::int64_t id, const engine::Ref<engine::AudioClip>& clip) {
    // It may play something else by now.
    if (id != uSoundID())
        return;
    m_clip = clip;
    m_clipState = clip ? ClipState::Loaded : ClipState::Missing;
    // The delay was over before the clip came. PlaySound has already counted this play, so only
    // the clip is started.
    if (m_state == State::Playing)
        StartClip();
}

void SoundPlayer::Update() {
    if (IsFree() || IsFadingOut() || m_state == State::Paused)
        return;
    // A clip that cannot be had, or takes over ten seconds, ends the sound, and its callback is
    // still called.
    if (m_clipState == ClipState::Missing ||
        (m_clipState == ClipState::Loading && SecondsSince(m_waitsSince) > LoadSeconds)) {
        StopSound();
        return;
    }
    if (m_state == State::Waiting) {
        if (!IsOverdue())
            return;
    } else {
        if (m_clipState == ClipState::Loading || m_source->IsPlaying())
            return;
        // The interval counts from the moment the source falls silent. With 500 the next play
        // comes half a second later at the earliest; with 0 it starts in this same call.
        if (m_playsLeft == WithoutEnd) {
            if (m_state == State::Playing) {
                m_state = State::Interval;
                m_waitsSince = Clock::UnscaledTime();
            }
            if (m_state == State::Interval && SecondsSince(m_waitsSince) * 1000 >= m_row.interval())
                PlaySound();
            return;
        }
        // With two plays, the first leaves 1 and the second 0, and the next silence ends the
        // sound. A count of 0 in the sheet still gives one play, because the waiting state does
        // not come through here.
        if (m_playsLeft < 1) {
            StopSound();
            return;
        }
    }
    // While everything is paused, music tries again at each update, whereas other sounds are given
    // up.
    if (!SoundManager::GetInstance().IsAllPaused())
        PlaySound();
    else if (soundType() != ESoundType::ESound_Music)
        StopSound();
}

bool SoundPlayer::IsOverdue() const {
    return m_state == State::Waiting && SecondsSince(m_waitsSince) * 1000 >= m_row.audio_delay();
}

// Counts the play even if the clip is still loading. A count of -1 is left alone and so never runs
// out.
void SoundPlayer::PlaySound() {
    m_state = State::Playing;
    if (m_playsLeft > 0)
        --m_playsLeft;
    StartClip();
}

void SoundPlayer::StartClip() {
    if (!m_clip)
        return;
    m_fade.Kill();
    m_source->SetClip(m_clip);
    m_source->Play();
    // Sets the full volume first, since FadeIn takes its target from m_volume.
    SetVolume(SoundManager::GetInstance().GetVolume(soundType()));
    if (soundType() == ESoundType::ESound_Music)
        FadeIn();
}

void SoundPlayer::StopSound() {
    if (IsFree())
        return;
    EndFade();
    m_state = State::Free;
    m_source->Stop();
    m_source->SetClip(nullptr);
    m_clip = nullptr;
    // Needs the name in m_row, so it has to come before the callback, which may give this player
    // another row.
    AudioResManager::GetInstance().RemoveAudioResRef(m_row.audio_name());
    // It may begin another sound, and that here.
    const EndCallback ended = std::exchange(m_ended, nullptr);
    ended();
}

// Zero plays left make Update stop the sound at the next silence, even one without end. A sound
// that is waiting, between plays or still fading in stops at once.
void SoundPlayer::DelayStopSound() {
    if (m_state == State::Playing && m_source->IsPlaying())
        m_playsLeft = 0;
    else
        StopSound();
}

void SoundPlayer::PauseSound() {
    if (IsFree() || IsFadingOut() || m_state == State::Paused)
        return;
    // Turns a rising music into a playing one first, so the state saved below is Waiting, Playing
    // or Interval.
    EndFade();
    m_pausedState = std::exchange(m_state, State::Paused);
    m_source->Pause();
}

// A play starts over without using up another one. Waiting times were not held: a delay of 1000
// ms, paused for two seconds, is over on return.
void SoundPlayer::ContinuPlaySound() {
    if (m_state != State::Paused)
        return;
    if (m_pausedState == State::Playing) {
        m_state = State::Playing;
        StartClip();
    } else {
        m_state = m_pausedState;
    }
}

void SoundPlayer::EndFade() {
    m_fade.Kill();
    if (m_state != State::FadingIn)
        return;
    m_state = State::Playing;
    m_waitsForOtherMusic = false;
    // The rise has been writing its steps into m_volume, so the target is put back.
    m_volume = m_fadeInVolume;
}

float SoundPlayer::Allowed(float volume) const {
    const SoundManager& sounds = SoundManager::GetInstance();
    if (!sounds.CanPlay(soundType()))
        return 0;
    // With a limit of 0.3, a volume of 0.8 becomes 0.3 and one of 0.2 stays.
    const float limit = sounds.GetVolume(soundType());
    return engine::Clamp01(limit > 0 ? std::min(volume, limit) : volume);
}

void SoundPlayer::SetVolume(float volume) {
    m_volume = Allowed(volume);
    m_source->SetVolume(m_volume);
}

// A rise goes on towards the new target, and a fade to silence can only be made quieter. Otherwise
// the new volume takes the place of a running script fade.
void SoundPlayer::ChangVolume(float volume) {
    if (m_state == State::FadingIn) {
        m_fadeInVolume = Allowed(volume);
    } else if (IsFadingOut()) {
        SetVolume(std::min(volume, m_volume));
    } else {
        m_fade.Kill();
        SetVolume(volume);
    }
}

void SoundPlayer::FadeIn() {
    m_state = State::FadingIn;
    // Saved before the volume drops to 0. The fade then sets a part of it: halfway to 0.3 is 0.15.
    m_fadeInVolume = m_volume;
    SetVolume(0);
    engine::TweenPlan plan = FadePlan();
    plan.delay = m_waitsForOtherMusic ? OtherMusicSeconds : 0;
    plan.completed = Bind(this, [this] {
        EndFade();
        SetVolume(m_volume);
    });
    m_fade = Tween::Value(*this, 0, 1, C_SMOOTH_TIME,
                          Bind(this, [this](float part) { SetVolume(m_fadeInVolume * part); }), std::move(plan));
}

void SoundPlayer::SmoothStopMusic() {
    if (IsFree() || IsFadingOut())
        return;
    // Kill, not EndFade, which would restore the full target: music caught halfway up sinks from
    // where it is.
    m_fade.Kill();
    m_state = State::FadingOut;
    engine::TweenPlan plan = FadePlan();
    plan.completed = Bind<&SoundPlayer::StopSound>(this);
    // Taking the smaller value keeps a setting lowered during the fade from being raised again by
    // the next step.
    m_fade = Tween::Value(*this, m_source->Volume(), 0, C_SMOOTH_TIME,
                          Bind(this, [this](float volume) { SetVolume(std::min(volume, m_volume)); }), std::move(plan));
}

// Writes to the source alone and leaves m_volume, from which later script fades are reckoned.
void SoundPlayer::FadeSource(float volume, float seconds) {
    m_fade = Tween::Value(*this, m_source->Volume(), volume, seconds, Bind(this, [this](float now) {
                              m_source->SetVolume(SoundManager::GetInstance().CanPlay(soundType()) ? now : 0);
                          }),
                          FadePlan(engine::Ease::OutQuad));
}

void SoundPlayer::TweenVolume(float endVolume, float duration) {
    if (IsFree() || IsFadingOut() || m_tweenEndVolume == endVolume)
        return;
    EndFade();
    m_tweenEndVolume = endVolume;
    // Cut to hundredths: half of 0.25 is 0.125 and becomes 0.12.
    FadeSource(std::trunc(m_volume * endVolume * 100) / 100, duration);
}

void SoundPlayer::ResumeVolume(float duration) {
    if (IsFree() || IsFadingOut())
        return;
    EndFade();
    m_tweenEndVolume.reset();
    m_volume = SoundManager::GetInstance().GetVolume(soundType());
    FadeSource(m_volume, duration);
}

}

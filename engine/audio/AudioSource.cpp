/*
 * Turns a source's settings and place into what its playbacks are told in each frame. Play and
 * PlayOnce only create a Playback; LateInFrame starts the clip noted on enabling, works out how it
 * is heard, updates the playbacks and removes those that have ended. FieldsChanged keeps the
 * values in range and passes on what the main playback needs.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/Audio.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/Playback.h"

namespace engine {

// Defined here because destroying a unique_ptr needs the whole Playback, which the header only
// declares.
AudioSource::AudioSource() = default;
AudioSource::~AudioSource() = default;

void AudioSource::SetClip(Ref<AudioClip> clip) {
    if (clip != m_clip)
        m_playing.reset();
    m_clip = std::move(clip);
}

void AudioSource::Play() {
    if (m_clip)
        Play(m_clip->Open());
}

void AudioSource::Play(std::unique_ptr<SoundStream> stream) {
    // A start by hand replaces the automatic one, which would otherwise begin the clip again at
    // the end of the frame.
    m_firstClip = nullptr;
    m_playing.reset();
    if (IsWorking())
        m_playing = std::make_unique<Playback>(std::move(stream), Playback::Settings{m_pitch, m_loops, m_ignoresPause});
}

// Never loops, or it would never leave m_once. Later changes of pitch don't reach it, but those of
// the source's volume do.
void AudioSource::PlayOnce(const AudioClip& clip, float volume) {
    if (IsWorking())
        m_once.push_back({std::make_unique<Playback>(clip.Open(), Playback::Settings{m_pitch, false, m_ignoresPause}),
                          Clamp01(volume)});
}

void AudioSource::Stop() {
    m_firstClip = nullptr;
    m_playing.reset();
    m_once.clear();
}

void AudioSource::Pause() {
    if (IsPlaying())
        m_playing->SetPaused(true);
}

void AudioSource::Resume() {
    if (m_playing && m_playing->IsPaused())
        m_playing->SetPaused(false);
}

bool AudioSource::IsPlaying() const {
    return m_playing && !m_playing->IsPaused() && !m_playing->HasEnded();
}

void AudioSource::SetVolume(float volume) {
    m_volume = Clamp01(volume);
}

void AudioSource::SetPitch(float pitch) {
    m_pitch = pitch;
    FieldsChanged();
}

void AudioSource::SetLoops(bool loops) {
    m_loops = loops;
    FieldsChanged();
}

void AudioSource::SetSpatialBlend(float blend) {
    m_spatialBlend = Clamp01(blend);
}

void AudioSource::SetDistances(float min, float max) {
    m_minDistance = min;
    m_maxDistance = max;
    FieldsChanged();
}

void AudioSource::SetIgnoresPause(bool ignoresPause) {
    m_ignoresPause = ignoresPause;
    FieldsChanged();
}

// Fields can be written without their setters, so the ranges are enforced here. The nearer
// distance comes first, as the farther one depends on it: 10 and 5 become 10 and 10.1. Hear
// divides by a term that would be zero if both were equal.
void AudioSource::FieldsChanged() {
    m_volume = Clamp01(m_volume);
    m_pitch = std::clamp(m_pitch, 0.1f, 3.0f);
    m_spatialBlend = Clamp01(m_spatialBlend);
    m_minDistance = std::max(m_minDistance, 0.01f);
    m_maxDistance = std::max(m_maxDistance, m_minDistance * 1.01f);
    if (m_playing)
        m_playing->Change({m_pitch, m_loops, m_ignoresPause});
}

void AudioSource::Enabled() {
    FieldsChanged();
    m_firstClip = playsOnCreation ? m_clip : nullptr;
}

void AudioSource::Disabled() {
    Stop();
}

void AudioSource::LateInFrame() {
    // A clip exchanged since enabling doesn't start by itself.
    if (m_firstClip && playsOnCreation && m_firstClip == m_clip)
        Play();
    m_firstClip = nullptr;

    // Without a listener or a blend this stays as it is: full gain and no direction.
    Hearing hearing;
    if (const Transform* const listener = Audio::Listener(); listener && m_spatialBlend > 0)
        hearing = Hear(*listener, GetTransform().Position(), m_spatialBlend, m_minDistance, m_maxDistance);
    hearing.gain *= m_volume * Audio::Volume();
    const auto hasEnded = [](Playback& playback, const Hearing& heard) {
        playback.Update(heard);
        if (!playback.HasEnded())
            return false;
        // The voice may still have samples to play. Destroying the playback without this would cut
        // them off.
        playback.LetGo();
        return true;
    };
    if (m_playing && hasEnded(*m_playing, hearing))
        m_playing.reset();
    std::erase_if(m_once, [&](const Once& one) {
        Hearing heard = hearing;
        // Volumes multiply: 0.5 each for source, all sounds and this one make 0.125 before
        // distance counts.
        heard.gain *= one.volume;
        return hasEnded(*one.playback, heard);
    });
}

void AudioSource::Fields(FieldList& fields) {
    fields.Add("playsOnCreation", &AudioSource::playsOnCreation);
    fields.Add("clip", &AudioSource::m_clip);
    fields.Add("volume", &AudioSource::m_volume);
    fields.Add("pitch", &AudioSource::m_pitch);
    fields.Add("loops", &AudioSource::m_loops);
    fields.Add("spatialBlend", &AudioSource::m_spatialBlend);
    fields.Add("minDistance", &AudioSource::m_minDistance);
    fields.Add("maxDistance", &AudioSource::m_maxDistance);
    fields.Add("ignoresPause", &AudioSource::m_ignoresPause);
    // The cast picks the overload without a stream.
    fields.Operation("Play", static_cast<void (AudioSource::*)()>(&AudioSource::Play));
    fields.Operation("Stop", &AudioSource::Stop);
}

}

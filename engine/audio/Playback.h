#pragma once

#include "engine/audio/AudioOutput.h"

namespace engine {

// One playing of a sound. It keeps its time by the clock and leads the voice of the output along, if there is one.
class Playback {
public:
    struct Settings {
        float pitch = 1;
        bool loops = false;
        bool ignoresPause = false;
    };

    Playback(std::unique_ptr<SoundStream> stream, Settings settings);
    // Cuts it off.
    ~Playback();
    Playback(const Playback&) = delete;
    Playback& operator=(const Playback&) = delete;

    void Change(Settings settings);
    void SetPaused(bool isPaused);
    bool IsPaused() const { return m_isPaused; }
    bool HasEnded() const;

    // Once a frame. Of the hearing, `pitch` and `isPaused` are known here.
    void Update(Hearing hearing);
    // Has ended, but what the device still has is heard.
    void LetGo();

private:
    struct Reading;

    double Now() const;
    // What has no end can't begin anew.
    bool Loops() const { return m_settings.loops && m_shape.length; }
    // Since the start, in seconds of the sound; it grows past the end of a round.
    double Position() const;
    bool IsOutOfStep(Voice& voice) const;
    std::shared_ptr<Voice> BeginVoice();
    void DropVoice();
    void ReadFrom(double seconds);
    // None while nothing is there.
    std::optional<Samples> TakeSamples();

    SoundShape m_shape;
    Settings m_settings;
    bool m_isPaused = false;
    // The position at some moment, and that moment.
    double m_position = 0, m_since = 0;

    bool m_hasBegun = false;
    std::weak_ptr<Voice> m_voice;
    bool m_hasSamples = false;
    // The position of its first sample.
    double m_voiceStart = 0;
    // Of the device, as far as it matters.
    double m_latency = 0;
    std::shared_ptr<Reading> m_reading;
};

}

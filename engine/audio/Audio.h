#pragma once

#include "engine/audio/AudioOutput.h"

namespace engine {

class AudioListener;
class Transform;

// What holds for all sounds. Until somebody chooses an output, and while there is none, they keep their time in
// silence: they begin, pause and end as they would.
class Audio {
public:
    using OutputMaker = std::function<std::unique_ptr<AudioOutput>()>;
    // Opens it on a worker, and again when the device is lost; what plays goes on where it is by then. OpenAlOutput has
    // the one for the system's speakers.
    static void Use(OutputMaker maker);

    // Holds every sound but those that ignore it.
    static bool IsPaused();
    static void SetPaused(bool isPaused);
    // 0 to 1.
    static float Volume();
    static void SetVolume(float volume);

private:
    friend class AudioListener;
    friend class AudioSource;
    friend class Playback;
    struct State;

    // Stands still while all is paused.
    static double PausableTime();
    // Gone when the output is.
    static std::weak_ptr<Voice> MakeVoice(const SoundShape& shape);
    static void Drop(const Voice& voice);
    static void Add(AudioListener& listener);
    static void Remove(const AudioListener& listener);
    // Where the ears are, if there are any.
    static const Transform* Listener();
};

}

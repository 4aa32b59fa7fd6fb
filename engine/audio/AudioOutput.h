#pragma once

#include "engine/audio/SoundStream.h"
#include "engine/base/Math.h"

namespace engine {

// How a sound reaches the ears.
struct Hearing {
    float gain = 1;
    float pitch = 1;
    // As the listener has it: x right, y up, z ahead. Zero is everywhere, with the channels as they are.
    Vector3 direction{0};
    bool isPaused = false;
};

// One sound in a device.
class Voice {
public:
    virtual ~Voice() = default;
    // Plays after what it has already.
    virtual void Add(const Samples& samples) = 0;
    virtual void Set(const Hearing& hearing) = 0;
    // Of what it has. 0 when it fell silent.
    virtual double SecondsLeft() = 0;
    // Of what it was given, how much has been heard; and how long the device takes to let one hear it.
    virtual double SecondsHeard() = 0;
    virtual double Latency() = 0;

    // Nobody looks after it any more: it goes when it has fallen silent.
    bool isLetGo = false;
};

// What has to be done for us by a sound library.
class AudioOutput {
public:
    virtual ~AudioOutput() = default;
    // None when the device plays as many as it can.
    virtual std::unique_ptr<Voice> Make(const SoundShape& shape) = 0;
    // Somebody pulled the plug.
    virtual bool IsLost() const = 0;
};

}

#pragma once

#include "engine/audio/SoundStream.h"

namespace engine {

// What is said to this machine, as one channel. Listens from its opening until it goes.
class Microphone {
public:
    using Opener = std::function<std::unique_ptr<Microphone>(int frequency)>;

    // None without a device. It is the system's own unless somebody chose another.
    static std::unique_ptr<Microphone> Open(int frequency);
    static void Use(Opener opener);

    virtual ~Microphone() = default;
    // All since the last call. What nobody takes for a second is lost.
    virtual Samples Read() = 0;
};

}

#pragma once

#include "engine/audio/SoundFile.h"

// Sounds to play, made on the spot.
namespace engine {

// All channels alike.
Samples Tone(double seconds, int frequency, int channels = 1, double pitch = 440);
std::string MakeWav(const Samples& samples, int frequency, int channels = 1);

}

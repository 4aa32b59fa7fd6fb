/*
 * Makes sine tones as 16-bit samples and wraps such samples into a WAV file in memory.
 */
#include "tests/support/sound/SoundFiles.h"

#include <cmath>

namespace engine {

Samples Tone(double seconds, int frequency, int channels, double pitch) {
    Samples samples;
    // One value is inserted once per channel, so the channels interleave: half a second at 8000 Hz
    // in stereo gives 4000 steps and 8000 samples.
    for (int i = 0; i < static_cast<int>(seconds * frequency); ++i)
        samples.insert(samples.end(), static_cast<std::size_t>(channels),
                       static_cast<std::int16_t>(16000 * std::sin(2 * M_PI * pitch * i / frequency)));
    return samples;
}

std::string MakeWav(const Samples& samples, int frequency, int channels) {
    // Copies the lowest bytes first, as WAV wants them, which relies on a little-endian machine.
    const auto number = [](std::size_t value, std::size_t bytes) {
        return std::string(reinterpret_cast<const char*>(&value), bytes);
    };
    const std::size_t size = samples.size() * 2;
    const auto width = static_cast<std::size_t>(channels * 2), rate = static_cast<std::size_t>(frequency);
    return "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(width / 2, 2) +
           number(rate, 4) + number(rate * width, 4) + number(width, 2) + number(16, 2) + "data" + number(size, 4) +
           std::string(reinterpret_cast<const char*>(samples.data()), size);
}

}

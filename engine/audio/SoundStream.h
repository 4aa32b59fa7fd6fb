#pragma once

namespace engine {

// 16 bits each; those of several channels lie side by side.
using Samples = std::vector<std::int16_t>;

struct SoundShape {
    // What claims to have more is damaged, and would fill the memory.
    static constexpr int HighestFrequency = 192000;

    // Samples a second.
    int frequency = 44100;
    // One or two.
    int channels = 1;
    // In samples of one channel. None while nobody knows the end: such a sound lasts until it is stopped.
    std::optional<std::int64_t> length;

    double Seconds() const { return static_cast<double>(length.value_or(0)) / frequency; }
};

// Where a playing sound comes from. Any thread may use it, but one at a time.
class SoundStream {
public:
    virtual ~SoundStream() = default;

    virtual SoundShape Shape() const = 0;
    // What is read next, in samples of one channel since the start.
    virtual void Seek(std::int64_t position) = 0;
    // The next samples, `count` of each channel. Fewer at the end, or when no more are there yet.
    virtual Samples Read(std::size_t count) = 0;
    // Takes long enough to be left to a worker.
    virtual bool IsSlow() const { return false; }
};

}

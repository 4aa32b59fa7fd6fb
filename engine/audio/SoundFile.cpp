/*
 * Decodes Ogg or WAV bytes in memory to 16-bit samples with libsndfile, and encodes samples to Ogg
 * bytes. The library sees no real file: it calls static functions that get the object as a `void*`
 * and move a byte position through the string. The constructor opens the handle, checks the shape
 * and settles the length before any caller reads. Counting, `Seek` and `Read` share that one
 * handle and so one reading position.
 */
#include "engine/audio/SoundFile.h"

#include <cmath>
#include <cstdio>
#include <stdexcept>

#include <sndfile.h>

namespace engine {

namespace {

constexpr int MostChannels = 2;

class SoundFile final : public SoundStream {
public:
    // The library keeps `this` for its callbacks, so the object must stay where it was made.
    explicit SoundFile(std::shared_ptr<const std::string> bytes) : m_bytes(std::move(bytes)) {
        SF_VIRTUAL_IO access{Size, SeekByte, ReadBytes, nullptr, Tell};
        SF_INFO info{};
        m_file.reset(sf_open_virtual(&access, SFM_READ, &info, this));
        if (!m_file)
            throw std::runtime_error(sf_strerror(nullptr));
        if (info.channels > MostChannels || info.samplerate <= 0 || info.samplerate > SoundShape::HighestFrequency)
            throw std::runtime_error("a sound has one or two channels and at most 192000 samples a second");
        m_shape = {info.samplerate, info.channels, info.frames};
        // An Ogg file that was cut off does not say where it ends.
        if (info.frames == SF_COUNT_MAX)
            m_shape.length = CountSamples();
        // Checked after the counting, which gives 0 when nothing could be decoded.
        if (m_shape.length <= 0)
            throw std::runtime_error("there is no sound in it");
    }

    SoundShape Shape() const override { return m_shape; }
    void Seek(std::int64_t position) override { sf_seek(m_file.get(), position, SEEK_SET); }
    bool IsSlow() const override { return true; }

    Samples Read(std::size_t count) override {
        const auto channels = static_cast<std::size_t>(m_shape.channels);
        std::vector<float> values(count * channels);
        // Counts in samples of one channel, so 100 of a stereo sound fill 200 values. What came
        // back sets the size of the result.
        const sf_count_t read = sf_readf_float(m_file.get(), values.data(), static_cast<sf_count_t>(count));
        Samples samples(static_cast<std::size_t>(std::max<sf_count_t>(read, 0)) * channels);
        // Compressed music swings beyond the largest sample.
        std::transform(values.begin(), values.begin() + static_cast<std::ptrdiff_t>(samples.size()), samples.begin(),
                       [](float value) {
                           // 0.5 becomes 16384, and 1.0 becomes 32768, which is clamped to 32767.
                           // Without the clamp it would not fit in 16 bits.
                           return static_cast<std::int16_t>(std::lrint(std::clamp(value * 32768, -32768.0f, 32767.0f)));
                       });
        return samples;
    }

private:
    // Decodes a second at a time until nothing comes, then goes back to the start for the first
    // real `Read`. Needs frequency and channels in `m_shape`: a stereo second at 44100 yields
    // 88200 values and counts as 44100.
    std::int64_t CountSamples() {
        std::int64_t count = 0;
        while (const std::size_t read = Read(static_cast<std::size_t>(m_shape.frequency)).size())
            count += static_cast<std::int64_t>(read) / m_shape.channels;
        Seek(0);
        return count;
    }

    static SoundFile& Of(void* self) { return *static_cast<SoundFile*>(self); }
    static sf_count_t Size(void* self) { return static_cast<sf_count_t>(Of(self).m_bytes->size()); }
    static sf_count_t Tell(void* self) { return Of(self).m_at; }
    // The position stays between 0 and the size, which `ReadBytes` relies on for its remaining
    // count.
    static sf_count_t SeekByte(sf_count_t offset, int from, void* self) {
        const sf_count_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? Tell(self) : Size(self);
        return Of(self).m_at = std::clamp<sf_count_t>(start + offset, 0, Size(self));
    }
    // Near the end it gives fewer bytes than asked, and 0 at the end.
    static sf_count_t ReadBytes(void* to, sf_count_t count, void* self) {
        count = std::clamp<sf_count_t>(count, 0, Size(self) - Tell(self));
        std::copy_n(Of(self).m_bytes->data() + Tell(self), count, static_cast<char*>(to));
        Of(self).m_at += count;
        return count;
    }

    // Declared before `m_file`, as is `m_at`, so that both outlive the handle whose callbacks use
    // them.
    std::shared_ptr<const std::string> m_bytes;
    sf_count_t m_at = 0;
    std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> m_file{nullptr, sf_close};
    SoundShape m_shape;
};

}

std::string MakeOgg(const Samples& samples, int frequency, int channels, OggKind kind) {
    struct Target {
        std::string bytes;
        sf_count_t at = 0;
        static Target& Of(void* self) { return *static_cast<Target*>(self); }
    } target;
    SF_VIRTUAL_IO access{};
    access.get_filelen = [](void* to) { return static_cast<sf_count_t>(Target::Of(to).bytes.size()); };
    access.tell = [](void* to) { return Target::Of(to).at; };
    access.seek = [](sf_count_t offset, int, void* to) { return Target::Of(to).at = offset; };
    access.write = [](const void* from, sf_count_t count, void* to) {
        Target::Of(to).bytes.append(static_cast<const char*>(from), static_cast<std::size_t>(count));
        return Target::Of(to).at += count, count;
    };
    SF_INFO info{};
    info.samplerate = frequency;
    info.channels = channels;
    info.format = SF_FORMAT_OGG | (kind == OggKind::Opus ? SF_FORMAT_OPUS : SF_FORMAT_VORBIS);
    SNDFILE* const file = sf_open_virtual(&access, SFM_WRITE, &info, &target);
    if (!file)
        return {};
    sf_write_short(file, samples.data(), static_cast<sf_count_t>(samples.size()));
    // Closing writes out what the encoder still holds, so the bytes are complete only after it.
    sf_close(file);
    return std::move(target.bytes);
}

std::unique_ptr<SoundStream> OpenSoundFile(std::shared_ptr<const std::string> bytes) {
    return std::make_unique<SoundFile>(std::move(bytes));
}

}

/*
 * Keeps a queue of samples for each speaker and adds the queues together when the output asks for
 * sound. Add fills the queues, and Mix, reached through the Stream that Listen hands out, empties
 * them, so a sample is heard once. Filling and reading may happen on different threads, so
 * whatever touches the queues, the blocked names or the volume takes m_lock first.
 */
#include "client/platform/voice/rooms/RoomSound.h"

#include "client/platform/voice/rooms/VoicePacket.h"

namespace Ombrin {

using engine::Samples;

namespace {

// Who lags further behind has the oldest cut off.
constexpr std::size_t MostWaiting = VoicePacket::Frequency / 2;

}

// Shares ownership of the room, so the queues stay valid as long as somebody can still read from
// the stream.
class RoomSound::Stream final : public engine::SoundStream {
public:
    explicit Stream(std::shared_ptr<RoomSound> room) : m_room(std::move(room)) {}
    engine::SoundShape Shape() const override { return {VoicePacket::Frequency, 1, {}}; }
    // It is always now.
    void Seek(std::int64_t) override {}
    Samples Read(std::size_t count) override { return m_room->Mix(count); }

private:
    std::shared_ptr<RoomSound> m_room;
};

std::unique_ptr<engine::SoundStream> RoomSound::Listen(std::shared_ptr<RoomSound> room) {
    return std::make_unique<Stream>(std::move(room));
}

void RoomSound::Add(const std::string& name, Samples samples) {
    const std::lock_guard guard(m_lock);
    if (m_blocked.contains(name))
        return;
    Samples& voice = m_voices[name];
    voice.insert(voice.end(), samples.begin(), samples.end());
    // The limit is 16,000 / 2 = 8,000 samples, half a second. With 7,900 waiting and 320 added
    // there are 8,220, and the oldest 220 go.
    if (voice.size() > MostWaiting)
        voice.erase(voice.begin(), voice.end() - static_cast<std::ptrdiff_t>(MostWaiting));
}

void RoomSound::SetVolume(float volume) {
    const std::lock_guard guard(m_lock);
    m_volume = volume;
}

void RoomSound::Block(const std::string& name, bool block) {
    const std::lock_guard guard(m_lock);
    if (!block) {
        m_blocked.erase(name);
        return;
    }
    m_blocked.insert(name);
    // What already waits goes too, so the speaker falls silent at once.
    m_voices.erase(name);
}

void RoomSound::Clear() {
    const std::lock_guard guard(m_lock);
    m_voices.clear();
    m_blocked.clear();
}

Samples RoomSound::Mix(std::size_t count) {
    const std::lock_guard guard(m_lock);
    // Floats leave room above 16 bits: at volume 1, two samples of 20,000 make 40,000, which the
    // clamp below brings down to 32,767. Where a queue is shorter than count, the rest of its
    // share stays 0.
    std::vector<float> sum(count);
    for (auto voice = m_voices.begin(); voice != m_voices.end();) {
        Samples& samples = voice->second;
        const std::size_t taken = std::min(count, samples.size());
        for (std::size_t i = 0; i < taken; ++i)
            sum[i] += samples[i];
        samples.erase(samples.begin(), samples.begin() + static_cast<std::ptrdiff_t>(taken));
        // Erasing makes the iterator invalid, so the loop goes on from the one that erase returns.
        voice = samples.empty() ? m_voices.erase(voice) : std::next(voice);
    }
    Samples mixed(count);
    std::transform(sum.begin(), sum.end(), mixed.begin(), [this](float value) {
        return static_cast<std::int16_t>(std::clamp(value * m_volume, -32768.0f, 32767.0f));
    });
    return mixed;
}

}

#include "engine/audio/Playback.h"

#include <cmath>

#include "engine/audio/Audio.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Workers.h"

namespace engine {

namespace {

// What a voice has in hand: a frame that takes this long interrupts no music.
constexpr double SecondsAhead = 2;
constexpr double SecondsAtOnce = 0.5;
// Between a film's sound and its pictures.
constexpr double LargestLag = 0.15;

// A looping sound goes on at its start; the seam can't be heard.
Samples ReadOn(SoundStream& stream, std::optional<std::int64_t> from, std::size_t count, bool loops) {
    const auto channels = static_cast<std::size_t>(stream.Shape().channels);
    if (from)
        stream.Seek(*from);
    Samples samples = stream.Read(count);
    while (loops && samples.size() < count * channels) {
        stream.Seek(0);
        const Samples more = stream.Read(count - samples.size() / channels);
        if (more.empty())
            break;
        samples.insert(samples.end(), more.begin(), more.end());
    }
    return samples;
}

}

struct Playback::Reading {
    std::unique_ptr<SoundStream> stream;
    // Where to go on, when not where the last samples ended.
    std::optional<std::int64_t> from;
    std::optional<Samples> ready;
    bool isUnderWay = false;
    bool isAtEnd = false;
};

Playback::Playback(std::unique_ptr<SoundStream> stream, Settings settings)
    : m_shape(stream->Shape()), m_settings(settings), m_since(Now()),
      m_reading(std::make_shared<Reading>(Reading{std::move(stream)})) {}

Playback::~Playback() {
    DropVoice();
}

double Playback::Now() const {
    return m_settings.ignoresPause ? Clock::RealTime() : Audio::PausableTime();
}

double Playback::Position() const {
    return m_isPaused ? m_position : m_position + (Now() - m_since) * m_settings.pitch;
}

bool Playback::HasEnded() const {
    return !m_settings.loops && m_shape.length && Position() >= m_shape.Seconds();
}

void Playback::Change(Settings settings) {
    m_position = Position();
    const bool wasLooping = std::exchange(m_settings, settings).loops;
    m_since = Now();
    if (wasLooping == settings.loops)
        return;
    if (wasLooping && m_shape.length)
        m_position = std::fmod(m_position, m_shape.Seconds());
    // It has samples in hand that go by the old rule.
    DropVoice();
}

void Playback::SetPaused(bool isPaused) {
    m_position = Position();
    m_since = Now();
    m_isPaused = isPaused;
}

// Whether one hears something else than what it is time for.
bool Playback::IsOutOfStep(Voice& voice) const {
    const bool ranDry = m_hasSamples && !m_reading->isAtEnd && voice.SecondsLeft() <= 0;
    // Music may come late all through, but the pictures of a film don't wait for a device that wakes up slowly.
    const bool hasPictures = !m_shape.length;
    return ranDry || (hasPictures && std::abs(m_voiceStart + voice.SecondsHeard() - Position()) > LargestLag);
}

void Playback::DropVoice() {
    if (const auto voice = m_voice.lock())
        Audio::Drop(*voice);
    m_voice.reset();
}

std::shared_ptr<Voice> Playback::BeginVoice() {
    m_voice = Audio::MakeVoice(m_shape);
    m_hasSamples = false;
    // What has only just begun is heard from its start, even if that took a moment.
    m_voiceStart = std::exchange(m_hasBegun, true) ? Position() + m_latency : m_position;
    ReadFrom(m_voiceStart);
    return m_voice.lock();
}

void Playback::Update(Hearing hearing) {
    auto voice = m_voice.lock();
    if (voice && IsOutOfStep(*voice)) {
        m_latency = m_shape.length ? 0 : voice->Latency();
        DropVoice();
        voice = nullptr;
    }
    if (!voice)
        voice = BeginVoice();
    if (!voice)
        return;
    hearing.pitch = m_settings.pitch;
    hearing.isPaused = m_isPaused || (Audio::IsPaused() && !m_settings.ignoresPause);
    voice->Set(hearing);
    while (voice->SecondsLeft() < SecondsAhead) {
        const std::optional<Samples> samples = TakeSamples();
        if (!samples)
            return;
        voice->Add(*samples);
        m_hasSamples = true;
    }
}

void Playback::LetGo() {
    if (const auto voice = m_voice.lock())
        voice->isLetGo = true;
    m_voice.reset();
}

void Playback::ReadFrom(double seconds) {
    if (Loops())
        seconds = std::fmod(seconds, m_shape.Seconds());
    m_reading->from = std::llround(seconds * m_shape.frequency);
    m_reading->ready.reset();
    m_reading->isAtEnd = false;
}

std::optional<Samples> Playback::TakeSamples() {
    if (!m_reading->ready && !m_reading->isUnderWay && !m_reading->isAtEnd) {
        const auto count = static_cast<std::size_t>(SecondsAtOnce * m_shape.frequency);
        const bool mayEnd = m_shape.length && !m_settings.loops;
        const auto found = std::make_shared<Samples>();
        const auto read = [=, reading = m_reading, loops = Loops(),
                           from = std::exchange(m_reading->from, std::nullopt)] {
            *found = ReadOn(*reading->stream, from, count, loops);
        };
        const auto take = [=, reading = m_reading, wanted = count * static_cast<std::size_t>(m_shape.channels)] {
            reading->isUnderWay = false;
            // Somebody wants to go on elsewhere by now.
            if (reading->from)
                return;
            reading->isAtEnd = mayEnd && found->size() < wanted;
            if (!found->empty())
                reading->ready = std::move(*found);
        };
        m_reading->isUnderWay = true;
        if (m_reading->stream->IsSlow()) {
            Workers::Run(read, take);
        } else {
            read();
            take();
        }
    }
    return std::exchange(m_reading->ready, std::nullopt);
}

}

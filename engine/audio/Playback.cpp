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
    if (const auto voice = m_voice.lock())
        Audio::Drop(*voice);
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
    // The voice has samples in hand that go by the old rule.
    if (const auto voice = m_voice.lock())
        Audio::Drop(*voice);
    m_voice.reset();
}

void Playback::SetPaused(bool isPaused) {
    m_position = Position();
    m_since = Now();
    m_isPaused = isPaused;
}

void Playback::Update(Hearing hearing) {
    auto voice = m_voice.lock();
    if (!voice) {
        m_voice = Audio::MakeVoice(m_shape);
        voice = m_voice.lock();
        const bool isNew = !std::exchange(m_hasBegun, true);
        if (!voice)
            return;
        ReadFrom(isNew ? m_position : Position());
    }
    hearing.pitch = m_settings.pitch;
    hearing.isPaused = m_isPaused || (Audio::IsPaused() && !m_settings.ignoresPause);
    voice->Set(hearing);
    double left = voice->SecondsLeft();
    // It ran dry: what was missed is over.
    if (left <= 0 && std::exchange(m_hasSamples, false) && !m_reading->isAtEnd)
        ReadFrom(Position());
    while (left < SecondsAhead) {
        const std::optional<Samples> samples = TakeSamples();
        if (!samples)
            return;
        voice->Add(*samples);
        m_hasSamples = true;
        left = voice->SecondsLeft();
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

/*
 * Plays sounds through OpenAL: the output owns the device and its context, each voice a source and
 * a queue of buffers. Add queues samples and starts a source that stands still, while SecondsLeft
 * also clears away what has been played. The voices' calls act on the current context, so they
 * must be gone before the output.
 */
#include "engine/audio/OpenAlOutput.h"

#include <deque>

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alext.h>

#include "engine/base/Log.h"

namespace engine {

namespace {

class OpenAlVoice final : public Voice {
public:
    OpenAlVoice(ALuint source, const SoundShape& shape) : m_source(source), m_shape(shape) {
        // The position is taken from the listener, and distance changes nothing: Hearing's gain
        // already contains it.
        alSourcei(m_source, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(m_source, AL_ROLLOFF_FACTOR, 0);
    }
    ~OpenAlVoice() override {
        alSourceStop(m_source);
        // Buffers can't be deleted while a source still holds them, so they are detached first.
        alSourcei(m_source, AL_BUFFER, 0);
        alDeleteSources(1, &m_source);
        for (const Part& part : m_parts)
            alDeleteBuffers(1, &part.buffer);
    }

    void Add(const Samples& samples) override {
        // 44100 samples in stereo at 44100 Hz are half a second.
        Part part{0, static_cast<double>(samples.size()) / m_shape.channels / m_shape.frequency};
        alGenBuffers(1, &part.buffer);
        alBufferData(part.buffer, m_shape.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                     static_cast<ALsizei>(samples.size() * sizeof(std::int16_t)), m_shape.frequency);
        alSourceQueueBuffers(m_source, 1, &part.buffer);
        m_parts.push_back(part);
        GoOn();
    }

    void Set(const Hearing& hearing) override {
        const bool isSomewhere = hearing.direction != Vector3(0);
        alSourcef(m_source, AL_GAIN, hearing.gain);
        alSourcef(m_source, AL_PITCH, hearing.pitch);
        // OpenAL's listener looks along negative z, while Hearing has z ahead.
        alSource3f(m_source, AL_POSITION, hearing.direction.x, hearing.direction.y, -hearing.direction.z);
        alSourcei(m_source, AL_SOURCE_SPATIALIZE_SOFT, isSomewhere);
        // Stereo without a direction goes to the speakers unchanged.
        alSourcei(m_source, AL_DIRECT_CHANNELS_SOFT, !isSomewhere && m_shape.channels > 1);
        if (std::exchange(m_isPaused, hearing.isPaused) == hearing.isPaused)
            return;
        if (m_isPaused)
            alSourcePause(m_source);
        else
            GoOn();
    }

    // Only finished buffers leave the queue, and the one now playing counts in full: halfway
    // through the first of two half seconds this gives 1, not 0.75. It reaches 0 once the last is
    // finished.
    double SecondsLeft() override {
        ALint played = 0;
        alGetSourcei(m_source, AL_BUFFERS_PROCESSED, &played);
        for (; played > 0 && !m_parts.empty(); --played) {
            alSourceUnqueueBuffers(m_source, 1, &m_parts.front().buffer);
            alDeleteBuffers(1, &m_parts.front().buffer);
            m_secondsGone += m_parts.front().seconds;
            m_parts.pop_front();
        }
        double seconds = 0;
        for (const Part& part : m_parts)
            seconds += part.seconds;
        return seconds;
    }

    // The offset counts from the front of the queue, so the removed parts are added. With 0.5
    // gone, an offset of 0.2 and a latency of 0.05, 0.65 seconds have been heard.
    double SecondsHeard() override {
        const auto [played, latency] = Progress();
        return m_secondsGone + played - latency;
    }
    double Latency() override { return Progress()[1]; }

private:
    struct Part {
        ALuint buffer;
        double seconds;
    };

    // How much of the parts has left for the device, and how long that takes.
    std::array<double, 2> Progress() const {
        std::array<double, 2> progress{};
        alGetSourcedvSOFT(m_source, AL_SEC_OFFSET_LATENCY_SOFT, progress.data());
        return progress;
    }

    // A source that ran dry stands still until it is told.
    void GoOn() {
        ALint state = 0;
        alGetSourcei(m_source, AL_SOURCE_STATE, &state);
        // Samples added during a pause only wait; Set calls this again when the pause ends.
        if (!m_isPaused && state != AL_PLAYING && !m_parts.empty())
            alSourcePlay(m_source);
    }

    ALuint m_source;
    SoundShape m_shape;
    std::deque<Part> m_parts;
    double m_secondsGone = 0;
    bool m_isPaused = false;
};

}

std::unique_ptr<AudioOutput> OpenAlOutput::OpenSpeakers() {
    if (ALCdevice* const device = alcOpenDevice(nullptr))
        return std::make_unique<OpenAlOutput>(device);
    return nullptr;
}

OpenAlOutput::OpenAlOutput(ALCdevice* device, const ALCint* attributes)
    : m_device(device), m_context(alcCreateContext(device, attributes)) {
    alcMakeContextCurrent(m_context);
}

OpenAlOutput::~OpenAlOutput() {
    // A context must not be current when it is destroyed, and it must go before its device.
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(m_context);
    alcCloseDevice(m_device);
}

std::unique_ptr<Voice> OpenAlOutput::Make(const SoundShape& shape) {
    ALuint source = 0;
    // Clears any earlier error, so that the check below speaks only of alGenSources.
    alGetError();
    alGenSources(1, &source);
    return alGetError() == AL_NO_ERROR ? std::make_unique<OpenAlVoice>(source, shape) : nullptr;
}

bool OpenAlOutput::IsLost() const {
    // Counts as connected if the query leaves the value alone.
    ALCint isConnected = ALC_TRUE;
    alcGetIntegerv(m_device, ALC_CONNECTED, 1, &isConnected);
    return !isConnected;
}

}

/*
 * Records 16-bit mono sound through OpenAL and hands out whatever has gathered. Open calls the
 * opener that Use stored last, or the system's own if there was none.
 */
#include "engine/audio/Microphone.h"

#include <AL/al.h>
#include <AL/alc.h>

#include "engine/base/Service.h"

namespace engine {

namespace {

class OpenAlMicrophone final : public Microphone {
public:
    explicit OpenAlMicrophone(ALCdevice* device) : m_device(device) { alcCaptureStart(device); }
    ~OpenAlMicrophone() override { alcCaptureCloseDevice(m_device); }

    // Asks first how many samples wait, since OpenAL refuses a request for more than it has.
    Samples Read() override {
        ALCint count = 0;
        alcGetIntegerv(m_device, ALC_CAPTURE_SAMPLES, 1, &count);
        Samples samples(static_cast<std::size_t>(std::max(count, 0)));
        alcCaptureSamples(m_device, samples.data(), count);
        return samples;
    }

private:
    ALCdevice* m_device;
};

std::unique_ptr<Microphone> OpenOfSystem(int frequency) {
    // The last argument is the buffer's size in samples; as many as the frequency make one second.
    ALCdevice* const device =
        alcCaptureOpenDevice(nullptr, static_cast<ALCuint>(frequency), AL_FORMAT_MONO16, frequency);
    return device ? std::make_unique<OpenAlMicrophone>(device) : nullptr;
}

struct Chosen {
    Microphone::Opener opener = OpenOfSystem;
};

}

std::unique_ptr<Microphone> Microphone::Open(int frequency) {
    return Service<Chosen>::Get().opener(frequency);
}

void Microphone::Use(Opener opener) {
    Service<Chosen>::Get().opener = std::move(opener);
}

}

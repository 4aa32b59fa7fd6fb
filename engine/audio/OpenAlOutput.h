#pragma once

#include <AL/alc.h>

#include "engine/audio/AudioOutput.h"

namespace engine {

// Sounds through OpenAL. There can be one at a time.
class OpenAlOutput final : public AudioOutput {
public:
    // The system's speakers, if there are any.
    static std::unique_ptr<AudioOutput> OpenSpeakers();

    // Takes an open device. `attributes` are those of its context.
    explicit OpenAlOutput(ALCdevice* device, const ALCint* attributes = nullptr);
    ~OpenAlOutput() override;

    std::unique_ptr<Voice> Make(const SoundShape& shape) override;
    bool IsLost() const override;

private:
    ALCdevice* m_device;
    ALCcontext* m_context;
};

}

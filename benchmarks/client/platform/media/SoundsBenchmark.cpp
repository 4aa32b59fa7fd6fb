/*
 * Times a frame of 64 sounds playing at once, from the sound manager down to the mixing. OpenMixer
 * gives the engine a loopback device in place of speakers, and each pass steps the world and the
 * manager and then asks the device for one frame of samples. At the end the last mixed buffer is
 * checked for sound.
 */
#include <atomic>

#include <benchmark/benchmark.h>

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>

#include "client/platform/media/SoundManager.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioTypes.h"
#include "engine/audio/OpenAlOutput.h"
#include "tests/support/resources/PackageWorld.h"
#include "tests/support/sound/SoundFiles.h"

using namespace Ombrin;

namespace {

constexpr int Frequency = 44100, FramesASecond = 60;

// Mixes as the system's speakers would, when it is told to.
std::atomic<ALCdevice*> s_device = nullptr;
std::unique_ptr<engine::AudioOutput> OpenMixer() {
    constexpr ALCint Attributes[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, Frequency, 0};
    // A loopback device mixes only on request, so the benchmark needs no sound hardware and sets
    // the pace itself.
    s_device = alcLoopbackOpenDeviceSOFT(nullptr);
    return std::make_unique<engine::OpenAlOutput>(s_device, Attributes);
}

// A frame of 64 sounds, with all that they cost: their players, what is decoded for them, and the mixing.
void SoundsAtOnce(benchmark::State& state) {
    engine::AddAudioTypes();
    PackageWorld world;
    world.Write("prefab/audio/song.bundle", {{"song.wav", engine::MakeWav(engine::Tone(30, 32000), 32000)}});
    world.Start();
    // The opener must be in place before the first sound is played.
    engine::Audio::Use(&OpenMixer);
    SoundManager& sounds = SoundManager::GetInstance();
    for (int id = 1; id <= 64; ++id) {
        SoundPlayer::Row row;
        row.set_id(id);
        row.set_audio_name("song");
        row.set_audio_playtimes(-1);
        sounds.PlaySound(row, true);
    }
    // 44,100 / 60 = 735 samples for each of two channels, so 1,470 floats. The mixer is asked for
    // 735, as it counts both channels as one.
    std::vector<float> mixed(Frequency / FramesASecond * 2);
    const auto pass = [&] {
        world.Step(1, 1.0 / FramesASecond);
        sounds.DoUpdate(1.0f / FramesASecond);
        // Null until OpenMixer has run.
        if (s_device)
            alcRenderSamplesSOFT(s_device, mixed.data(), Frequency / FramesASecond);
    };
    // A second of frames lets loading and the start of the sounds pass before the timing.
    for (int frame = 0; frame < FramesASecond; ++frame)
        pass();
    for (auto _ : state)
        pass();
    float loudest = 0;
    for (const float sample : mixed)
        loudest = std::max(loudest, std::abs(sample));
    // Silence would mean that the sounds never played and the time says nothing.
    if (loudest == 0)
        state.SkipWithError("nothing is heard");
    state.SetLabel("target: 500 us, 3 % of a core");
}
BENCHMARK(SoundsAtOnce)->Unit(benchmark::kMicrosecond)->MeasureProcessCPUTime();

}

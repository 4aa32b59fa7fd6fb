#include <atomic>

#include <gtest/gtest.h>

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>

#include "engine/audio/Audio.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/OpenAlOutput.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "tests/support/sound/SoundFiles.h"

using namespace engine;

namespace {

constexpr int Frequency = 44100;

// Mixes into memory, and can be unplugged.
class MemoryOutput : public AudioOutput {
public:
    static inline std::atomic<ALCdevice*> s_device = nullptr;
    static inline std::atomic<bool> s_isPlugged = true;

    static std::unique_ptr<AudioOutput> Open() { return s_isPlugged ? std::make_unique<MemoryOutput>() : nullptr; }
    // Opened beside the frames, it is heard once it is ready.
    MemoryOutput() { s_device = m_device; }
    ~MemoryOutput() override { s_device = nullptr; }
    std::unique_ptr<Voice> Make(const SoundShape& shape) override { return m_output.Make(shape); }
    bool IsLost() const override { return !s_isPlugged; }

private:
    static constexpr ALCint Attributes[] = {ALC_FORMAT_CHANNELS_SOFT,
                                            ALC_STEREO_SOFT,
                                            ALC_FORMAT_TYPE_SOFT,
                                            ALC_FLOAT_SOFT,
                                            ALC_FREQUENCY,
                                            Frequency,
                                            ALC_HRTF_SOFT,
                                            ALC_FALSE,
                                            0};
    ALCdevice* const m_device = alcLoopbackOpenDeviceSOFT(nullptr);
    OpenAlOutput m_output{m_device, Attributes};
};

// Says in each sample what time of the film it is, and has no end.
class FilmTime final : public SoundStream {
public:
    SoundShape Shape() const override { return {Frequency, 2, {}}; }
    void Seek(std::int64_t position) override { m_at = position; }
    Samples Read(std::size_t count) override {
        Samples samples;
        for (const std::int64_t end = m_at + static_cast<std::int64_t>(count); m_at < end; ++m_at)
            samples.insert(samples.end(), 2, static_cast<std::int16_t>(m_at * 3000 / Frequency));
        return samples;
    }

private:
    std::int64_t m_at = 0;
};

struct Loudness {
    float left = 0, right = 0;
};

class Heard : public testing::Test {
protected:
    Heard() {
        MemoryOutput::s_isPlugged = true;
        Audio::Use(MemoryOutput::Open);
        Frame::Step(0);
    }
    ~Heard() override { EndServices(); }

    // Runs frames, and gives the loudest sample of each ear.
    Loudness Listen(double seconds) {
        Loudness loudest;
        for (double left = seconds; left > 1e-6; left -= 0.02) {
            Frame::Step(0.02);
            std::vector<float> mixed(Frequency / 50 * 2);
            if (MemoryOutput::s_device && !isAsleep)
                alcRenderSamplesSOFT(MemoryOutput::s_device, mixed.data(), Frequency / 50);
            for (std::size_t i = 0; i < mixed.size(); i += 2) {
                loudest.left = std::max(loudest.left, std::abs(mixed[i]));
                loudest.right = std::max(loudest.right, std::abs(mixed[i + 1]));
            }
            heard.insert(heard.end(), mixed.begin(), mixed.end());
        }
        return loudest;
    }
    void Play(const Samples& samples, int channels = 1) {
        source->SetClip(MakeAsset<AudioClip>(Frequency, channels, samples));
        source->Play();
    }

    std::vector<float> heard;
    bool isAsleep = false;
    Ref<Object> bell = Object::Create("bell");
    Ref<AudioSource> source = bell->AddComponent<AudioSource>();
};

}

TEST_F(Heard, IsAsLoudAsItsVolumesSay) {
    EXPECT_EQ(Listen(0.1).left, 0);
    Play(Tone(1, Frequency, 2), 2);
    EXPECT_NEAR(Listen(0.1).left, 0.49, 0.02);
    source->SetVolume(0.5f);
    Listen(0.1);
    EXPECT_NEAR(Listen(0.1).right, 0.245, 0.02);
    Audio::SetVolume(0.5f);
    Listen(0.1);
    EXPECT_NEAR(Listen(0.1).right, 0.122, 0.02);
    source->Pause();
    Listen(0.1);
    EXPECT_EQ(Listen(0.1).right, 0);
    source->Resume();
    EXPECT_GT(Listen(0.1).right, 0);
    Audio::SetPaused(true);
    Listen(0.1);
    EXPECT_EQ(Listen(0.1).right, 0);
    Audio::SetPaused(false);
    EXPECT_GT(Listen(0.1).right, 0);
    source->Stop();
    Listen(0.1);
    EXPECT_EQ(Listen(0.1).right, 0);
    source->PlayOnce(*source->Clip());
    EXPECT_GT(Listen(0.1).right, 0);
}

TEST_F(Heard, ComesFromWhereItStands) {
    source->SetLoops(true);
    Play(Tone(1, Frequency));
    source->SetDistances(2, 20);
    bell->GetTransform().SetPosition({5, 0, 0});
    const Loudness everywhere = Listen(0.2);
    EXPECT_NEAR(everywhere.left, everywhere.right, 0.01);

    const Ref<Object> head = Object::Create("head");
    head->AddComponent<AudioListener>();
    source->SetSpatialBlend(1);
    Listen(0.1);
    const Loudness right = Listen(0.1);
    EXPECT_GT(right.right, right.left * 2);
    head->GetTransform().SetEulerAngles({0, 180, 0});
    Listen(0.1);
    const Loudness left = Listen(0.1);
    EXPECT_GT(left.left, left.right * 2);
    bell->GetTransform().SetPosition({10, 0, 0});
    Listen(0.1);
    EXPECT_LT(Listen(0.1).left, left.left * 0.5f);
    bell->GetTransform().SetPosition({20, 0, 0});
    Listen(0.1);
    EXPECT_EQ(Listen(0.1).left, 0);
}

TEST_F(Heard, LongSoundsArriveWhole) {
    const Samples tone = Tone(12, Frequency, 2, 441);
    source->SetClip(AudioClip::FromFile(MakeWav(tone, Frequency, 2), "music"));
    ASSERT_TRUE(source->Clip()->IsStreamed());
    source->SetLoops(true);
    source->Play();
    Listen(24.5);
    const auto start = std::find_if(heard.begin(), heard.end(), [](float value) { return value != 0; });
    ASSERT_LT(start - heard.begin(), Frequency / 10);
    // The tone fits the sound's length, so that it runs through the seam.
    float worst = 0;
    for (std::size_t i = 0; i < tone.size() * 2; ++i)
        worst =
            std::max(worst, std::abs(start[static_cast<std::ptrdiff_t>(i)] - tone[(i + 2) % tone.size()] / 32768.0f));
    EXPECT_LT(worst, 0.001);
}

TEST_F(Heard, AShortClickIsHeardToItsEnd) {
    Play(Samples(Frequency / 100 * 2, 16000), 2);
    Listen(0.1);
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_NEAR(std::count_if(heard.begin(), heard.end(), [](float value) { return value > 0.4f; }), 882, 8);
}

TEST_F(Heard, GoesOnWhenTheDeviceComesBack) {
    // Grows louder all the time, so one hears where it is.
    Samples samples(Frequency * 9 * 2);
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = static_cast<std::int16_t>(i * 30000 / samples.size());
    Play(samples, 2);
    const float before = Listen(1).left;
    const LogCapture log;
    MemoryOutput::s_isPlugged = false;
    EXPECT_EQ(Listen(4).left, 0);
    EXPECT_TRUE(log.Contains("sound device"));
    EXPECT_TRUE(source->IsPlaying());
    MemoryOutput::s_isPlugged = true;
    Listen(3);
    EXPECT_NEAR(Listen(0.1).left, before * 8.1f, 0.02);
    Listen(1);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(Heard, AFilmDoesNotWaitForADeviceThatWakesUp) {
    isAsleep = true;
    source->Play(std::make_unique<FilmTime>());
    Listen(2);
    isAsleep = false;
    EXPECT_NEAR(Listen(2).left * 32768 / 3000, 4, 0.2);
}

TEST_F(Heard, MayGoWhileItIsDecoded) {
    for (int i = 0; i < 20; ++i) {
        const Ref<Object> object = Object::Create("music");
        const Ref<AudioSource> music = object->AddComponent<AudioSource>();
        music->SetClip(AudioClip::FromFile(MakeWav(Tone(11, 8000), 8000), "music"));
        music->Play();
        Listen(0.02);
        if (i % 2)
            Assets::Destroy(music->Clip());
        object->DestroyNow();
    }
    EXPECT_EQ(Listen(0.1).left, 0);
}

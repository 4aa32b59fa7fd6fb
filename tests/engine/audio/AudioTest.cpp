#include <cstring>

#include <gtest/gtest.h>

#include "engine/assets/AssetTypes.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/AudioTypes.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "tests/support/sound/SoundFiles.h"

using namespace engine;

// The library forgets this when the headers of an Ogg file are cut off.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:vorbis_info_init";
}

TEST(AudioClip, TellsWhatAFileHolds) {
    const std::string wav = MakeWav(Tone(1, 8000), 8000);
    const auto with = [&](std::size_t at, std::uint32_t value, std::size_t bytes) {
        std::string changed = wav;
        std::memcpy(&changed[at], &value, bytes);
        return changed;
    };
    const std::string ogg = MakeOgg(Tone(2, 22050, 2), 22050, 2);
    const std::string longOgg = MakeOgg(Tone(30, 22050), 22050);
    const struct {
        const char* name;
        std::string bytes;
        // 0 for what is refused.
        float length = 0;
        int frequency = 0, channels = 0;
        bool isStreamed = false;
    } cases[] = {
        {"wav", wav, 1, 8000, 1},
        {"stereo", MakeWav(Tone(1, 44100, 2), 44100, 2), 1, 44100, 2},
        {"ogg", ogg, 2, 22050, 2},
        {"long ogg", longOgg, 30, 22050, 1, true},
        {"long wav", MakeWav(Tone(12, 8000), 8000), 12, 8000, 1, true},
        {"claims to be larger", with(40, 0x7ffffff0, 4), 1, 8000, 1},
        {"claims to be endless", with(40, 0xffffffff, 4), 1, 8000, 1},
        {"cut off", wav.substr(0, 44 + 8000), 0.5f, 8000, 1},
        {"empty", ""},
        {"no sound at all", "dong"},
        {"header only", wav.substr(0, 44)},
        {"half a header", wav.substr(0, 30)},
        {"no channels", with(22, 0, 2)},
        {"too many channels", with(22, 6, 2)},
        {"no frequency", with(24, 0, 4)},
        {"ogg without sound", ogg.substr(0, 200)},
    };
    for (const auto& example : cases) {
        const LogCapture log;
        const Ref<AudioClip> clip = AudioClip::FromFile(example.bytes, "bell");
        EXPECT_EQ(clip != nullptr, example.length > 0) << example.name;
        EXPECT_EQ(log.Contains("Sound \"bell\""), example.length == 0) << example.name;
        if (!clip)
            continue;
        EXPECT_NEAR(clip->Length(), example.length, 0.001) << example.name;
        EXPECT_EQ(clip->Frequency(), example.frequency) << example.name;
        EXPECT_EQ(clip->Channels(), example.channels) << example.name;
        EXPECT_EQ(clip->IsStreamed(), example.isStreamed) << example.name;
    }
    // Wherever it is cut, there is a part or a reason.
    for (std::size_t size = 0; size < ogg.size(); size += 97) {
        const LogCapture log;
        const Ref<AudioClip> clip = AudioClip::FromFile(ogg.substr(0, size), "part");
        EXPECT_TRUE(clip ? clip->Length() < 2 : log.Count(LogLevel::Error) == 1) << size;
    }
    EndServices();
}

TEST(AudioClip, ReadsFromAnywhereAlsoInAFileThatWasCutOff) {
    const Samples tone = Tone(30, 22050);
    const std::string ogg = MakeOgg(tone, 22050);
    for (const std::string& bytes : {ogg, ogg.substr(0, ogg.size() * 2 / 3)}) {
        const Ref<AudioClip> clip = AudioClip::FromFile(bytes, "music");
        ASSERT_TRUE(clip && clip->IsStreamed());
        const std::unique_ptr<SoundStream> stream = clip->Open();
        for (const double second : {15.0, 3.0, 0.0, 17.0}) {
            const auto position = static_cast<std::int64_t>(second * 22050);
            stream->Seek(position);
            const Samples read = stream->Read(10000);
            ASSERT_EQ(read.size(), 10000u) << second;
            // The first samples after a jump fade in.
            for (std::size_t i = 100; i < read.size(); i += 100)
                EXPECT_NEAR(read[i], tone[static_cast<std::size_t>(position) + i], 2000) << second;
        }
    }
    EndServices();
}

TEST(AudioClip, IsSharedWhenCopied) {
    AddAudioTypes();
    const std::unique_ptr<Asset> clip = (*AssetTypes::Find(".wav"))(MakeWav(Tone(1, 8000), 8000));
    EXPECT_TRUE(dynamic_cast<AudioClip*>(clip.get()));
    EXPECT_FALSE(clip->MakeCopy());
    EndServices();
}

// Nothing is heard here: sounds keep their time all the same.
class SilentSource : public testing::Test {
protected:
    ~SilentSource() override { EndServices(); }

    static Ref<AudioClip> MakeClip(double seconds) { return MakeAsset<AudioClip>(8000, 1, Tone(seconds, 8000)); }
    void Play(double seconds) {
        source->SetClip(MakeClip(seconds));
        source->Play();
    }
    // How long it goes on, in steps of a quarter of a second; -1 for more than ten seconds.
    double SecondsToEnd() {
        for (double seconds = 0; seconds <= 10; seconds += 0.25) {
            if (!source->IsPlaying())
                return seconds;
            Frame::Step(0.25);
        }
        return -1;
    }

    Ref<Object> bell = Object::Create("bell");
    Ref<AudioSource> source = bell->AddComponent<AudioSource>();
};

TEST_F(SilentSource, EndsWhenItWouldBeOver) {
    EXPECT_EQ(SecondsToEnd(), 0);
    source->Play();
    EXPECT_FALSE(source->IsPlaying()) << "without a clip";

    Play(2);
    EXPECT_EQ(SecondsToEnd(), 2);
    Play(2);
    Frame::Step(1.5);
    source->Play();
    EXPECT_EQ(SecondsToEnd(), 2) << "it begins anew";
    source->SetPitch(2);
    source->Play();
    EXPECT_EQ(SecondsToEnd(), 1);
    source->Play();
    source->Stop();
    EXPECT_EQ(SecondsToEnd(), 0);
    source->Play();
    source->SetClip(source->Clip());
    EXPECT_TRUE(source->IsPlaying());
    source->SetClip(MakeClip(1));
    EXPECT_FALSE(source->IsPlaying()) << "another clip";
}

TEST_F(SilentSource, StandsStillWhilePaused) {
    Play(2);
    Frame::Step(0.5);
    source->Pause();
    EXPECT_FALSE(source->IsPlaying());
    Frame::Step(5);
    source->Resume();
    EXPECT_EQ(SecondsToEnd(), 1.5);
    source->Resume();
    EXPECT_FALSE(source->IsPlaying());

    source->Play();
    source->Pause();
    source->Play();
    EXPECT_EQ(SecondsToEnd(), 2) << "Play ends a pause";
}

TEST_F(SilentSource, GoesRoundUntilItNoLongerLoops) {
    source->SetLoops(true);
    Play(2);
    EXPECT_EQ(SecondsToEnd(), -1);
    source->Play();
    Frame::Step(6.5);
    source->SetLoops(false);
    EXPECT_EQ(SecondsToEnd(), 1.5) << "the running round ends";
}

TEST_F(SilentSource, APauseOfAllSoundsSparesThoseThatIgnoreIt) {
    const Ref<AudioSource> other = bell->AddComponent<AudioSource>();
    other->SetIgnoresPause(true);
    other->SetClip(MakeClip(2));
    other->Play();
    Play(2);
    Frame::Step(1);
    Audio::SetPaused(true);
    Frame::Step(3);
    EXPECT_FALSE(other->IsPlaying());
    EXPECT_TRUE(source->IsPlaying()) << "it has not ended";
    source->Play();
    Frame::Step(3);
    Audio::SetPaused(false);
    EXPECT_EQ(SecondsToEnd(), 2);
}

TEST_F(SilentSource, ValuesStayInTheirRange) {
    source->SetVolume(7);
    EXPECT_EQ(source->Volume(), 1);
    source->SetVolume(-1);
    EXPECT_EQ(source->Volume(), 0);
    source->SetPitch(0);
    EXPECT_GT(source->Pitch(), 0);
    source->SetSpatialBlend(2);
    EXPECT_EQ(source->SpatialBlend(), 1);
    source->SetDistances(10, 5);
    EXPECT_LT(source->MinDistance(), source->MaxDistance());
    Audio::SetVolume(3);
    EXPECT_EQ(Audio::Volume(), 1);
}

namespace {

// Takes over when a sound of its object begins.
class Keeper : public Component {
public:
    void Created() override { GetComponent<AudioSource>()->playsOnCreation = false; }
};

}

TEST_F(SilentSource, BeginsByItselfUnlessSomebodyKeepsIt) {
    source->SetClip(MakeClip(2));
    Frame::Step(0.1);
    EXPECT_FALSE(source->IsPlaying()) << "the clip came later";

    const Ref<Object> copy = bell->Copy();
    Frame::Step(0.1);
    EXPECT_TRUE(copy->GetComponent<AudioSource>()->IsPlaying());
    copy->SetActive(false);
    EXPECT_FALSE(copy->GetComponent<AudioSource>()->IsPlaying());
    copy->GetComponent<AudioSource>()->Play();
    EXPECT_FALSE(copy->GetComponent<AudioSource>()->IsPlaying());
    copy->SetActive(true);
    Frame::Step(0.1);
    EXPECT_TRUE(copy->GetComponent<AudioSource>()->IsPlaying());

    bell->AddComponent<Keeper>();
    const Ref<Object> kept = bell->Copy();
    Frame::Step(0.1);
    EXPECT_FALSE(kept->GetComponent<AudioSource>()->IsPlaying());
}

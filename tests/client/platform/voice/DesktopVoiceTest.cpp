/*
 * Lets two voice clients talk through a relay and a web server in the same process, and checks who
 * hears whom. Singer takes the place of the microphone and Heard that of the loudspeakers, so a
 * tone goes from m_here over the relay to m_there and ends as a number in s_loudest. The clients
 * are driven by Wait, which polls both, steps the frame and updates the web until its condition
 * holds. The fixture writes the servers' addresses to phone.json before either client is
 * initialised.
 */
#include <cmath>

#include <gtest/gtest.h>

#include "client/platform/voice/DesktopVoice.h"
#include "devserver/operator/PlayerServices.h"
#include "devserver/voice/VoiceRelay.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioTypes.h"
#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/frame/Frame.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/sound/SoundFiles.h"

using namespace Ombrin;
using engine::Samples;

namespace {

// Says a tone at the speed of speech.
struct Singer : engine::Microphone {
    // One reading lasts 0.02 seconds, the length of a frame in Wait, so speech and game time
    // advance together.
    Samples Read() override { return engine::Tone(0.02, VoicePacket::Frequency); }
};

// What the loudspeakers get.
struct Heard : engine::AudioOutput {
    struct Sound : engine::Voice {
        void Add(const Samples& samples) override {
            // The cast comes before abs because -32768 has no positive counterpart in 16 bits.
            for (const std::int16_t sample : samples)
                s_loudest = std::max(s_loudest.load(), std::abs(static_cast<int>(sample)));
            left += static_cast<double>(samples.size()) / VoicePacket::Frequency;
        }
        void Set(const engine::Hearing&) override {}
        // A frame goes by between two questions.
        double SecondsLeft() override { return left = std::max(left - 0.02, 0.0); }
        double SecondsHeard() override { return 0; }
        double Latency() override { return 0; }

        double left = 0;
    };
    std::unique_ptr<engine::Voice> Make(const engine::SoundShape&) override { return std::make_unique<Sound>(); }
    bool IsLost() const override { return false; }

    // Static, because the voices are made inside the audio engine and the tests hold none of them.
    static inline std::atomic<int> s_loudest = 0;
};

}

class DesktopVoiceTest : public testing::Test {
protected:
    // The members are built by now, so the relay has its port and the web server its address for
    // the file.
    DesktopVoiceTest() {
        engine::AddAudioTypes();
        const engine::Json voices = engine::Json::Members{{"rooms", engine::Format("127.0.0.1:{0}", m_relay.Port())},
                                                          {"messages", m_web.Address()}};
        engine::ReplaceFile(engine::Folders::Own() + "/phone.json",
                            engine::Json(engine::Json::Members{{"voices", voices}}).Dump());
        engine::Microphone::Use([](int) { return std::make_unique<Singer>(); });
        engine::Audio::Use([] { return std::make_unique<Heard>(); });
        m_here.Init("app", "1", "key");
        m_there.Init("app", "2", "key");
    }
    // The clients leave while relay and web server still run, as members are destroyed after this
    // body.
    ~DesktopVoiceTest() override {
        m_here.Uninit();
        m_there.Uninit();
        engine::EndServices();
    }
    template <class Condition>
    bool Wait(Condition condition) {
        // At most 500 frames of 0.02 seconds, ten seconds of game time. The condition is asked
        // before each frame, so a counter that waits for more than 50 lets 50 frames pass, which
        // is one second.
        for (int i = 0; i < 500 && !condition(); ++i) {
            m_here.Poll();
            m_there.Poll();
            engine::Frame::Step(0.02);
            engine::Web::Update();
            // The servers need real time to answer, not only game time.
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return condition();
    }
    // The code of the answer.
    int Enter(DesktopVoice& voice, const std::string& room) {
        std::optional<int> code;
        voice.EnterRoom(room, VoiceService::DoneWith([&](int result, const std::string&) { code = result; }));
        Wait([&] { return code.has_value(); });
        // No answer within the wait gives -99, which no test expects.
        return code.value_or(-99);
    }
    bool IsHeard() {
        // Forgets what was loud before. A test that expects silence therefore runs through the
        // whole wait.
        Heard::s_loudest = 0;
        return Wait([] { return Heard::s_loudest > 1000; });
    }

    ScratchFolder m_folder;
    VoiceRelay m_relay{"app", "key"};
    PlayerServices m_services;
    HttpServer m_web{ByEndPoint(m_services.EndPoints())};
    DesktopVoice m_here, m_there;
};

TEST(VoicePacketTest, WhatSaysNothingHoldsNobodyUp) {
    VoicePacketReader reader;
    // Four mebibytes of zeros stand before the one real packet. A single Next has to get past
    // them, and in less than five seconds.
    reader.Add(std::string(4 << 20, '\0'));
    reader.Add(VoicePacket{VoicePacket::Kind::Speech, "ann", "good morning"}.Encode());
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(reader.Next()->content, "good morning");
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

TEST_F(DesktopVoiceTest, WhoIsInTheRoomHearsTheOthers) {
    EXPECT_EQ(Enter(m_here, "pavilion"), 0);
    EXPECT_EQ(Enter(m_there, "pavilion"), 0);
    // Only one side speaks and only the other listens, so what is heard has crossed the relay.
    m_here.EnableMic(true);
    m_there.EnableSpeaker(true);
    EXPECT_TRUE(IsHeard());

    // Volumes go to 200, and a game that is paused neither hears nor speaks.
    m_there.SetSpeakerVolume(5);
    // Gives sound already on its way a second to run out, before IsHeard starts to measure. The
    // later waits do the same.
    Wait([count = 0]() mutable { return ++count > 50; });
    EXPECT_FALSE(IsHeard());
    m_there.SetSpeakerVolume(100);
    EXPECT_TRUE(IsHeard());
    m_here.SetPaused(true);
    Wait([count = 0]() mutable { return ++count > 50; });
    EXPECT_FALSE(IsHeard());
    m_here.SetPaused(false);
    EXPECT_TRUE(IsHeard());

    // "1" is the user name m_here gave to Init.
    m_there.BlockMember("1", true);
    Wait([count = 0]() mutable { return ++count > 50; });
    EXPECT_FALSE(IsHeard());
    m_there.BlockMember("1", false);
    EXPECT_TRUE(IsHeard());

    // The room one is already in is refused with 1002. After the move to the lake the listener is
    // still in the pavilion and hears nothing.
    EXPECT_EQ(m_here.SwitchRoom("pavilion"), 1002);
    EXPECT_EQ(m_here.SwitchRoom("lake"), 0);
    Wait([count = 0]() mutable { return ++count > 50; });
    EXPECT_FALSE(IsHeard());
}

TEST_F(DesktopVoiceTest, WhoDoesNotKnowTheKeyStaysOutside) {
    // Replaces the key from the fixture; the relay was made with "key".
    m_here.Init("app", "1", "guessed");
    EXPECT_EQ(Enter(m_here, "pavilion"), VoiceService::Failed);
    EXPECT_FALSE(m_here.IsInRoom());
}

TEST_F(DesktopVoiceTest, AMessageIsRecordedKeptAndPlayedElsewhere) {
    std::optional<VoiceService::Recording> kept;
    const engine::Delegate<void(const VoiceService::Recording&)> done(
        [&](const VoiceService::Recording& recording) { kept = recording; });
    ASSERT_EQ(m_here.StartRecording(m_folder / "said.ogg", done), 0);
    // A second recording is refused, and the first goes on undisturbed.
    EXPECT_EQ(m_here.StartRecording(m_folder / "twice.ogg", done), VoiceService::Failed);
    // A hundred frames of 0.02 seconds make the 2000 milliseconds expected below.
    Wait([count = 0]() mutable { return ++count > 100; });
    EXPECT_EQ(m_here.StopRecording(), 0);
    ASSERT_TRUE(Wait([&] { return kept.has_value(); }));
    EXPECT_EQ(kept->code, 0);
    EXPECT_NEAR(m_here.Milliseconds(kept->path), 2000, 100);

    std::string text;
    m_here.SpeechToText(kept->fileId, "en-GB",
                        VoiceService::DoneWith([&](int, const std::string& said) { text = said; }));
    EXPECT_TRUE(Wait([&] { return !text.empty(); }));

    std::optional<int> code, end;
    // The other client has only the file's id, so the sound must come from the web server.
    m_there.Download(kept->fileId, m_folder / "heard.ogg", VoiceService::Done([&](int result) { code = result; }));
    ASSERT_TRUE(Wait([&] { return code.has_value(); }));
    EXPECT_EQ(*code, 0);
    Heard::s_loudest = 0;
    m_there.Play(m_folder / "heard.ogg", VoiceService::Done([&](int result) { end = result; }));
    EXPECT_TRUE(Wait([&] { return end.has_value(); }));
    EXPECT_GT(Heard::s_loudest, 1000);
    EXPECT_EQ(end, 0);

    // Stopped before a single frame. The code is read without a wait, so the answer has to come
    // from within StopRecording.
    ASSERT_EQ(m_here.StartRecording(m_folder / "short.ogg", done), 0);
    m_here.StopRecording();
    EXPECT_EQ(kept->code, 4103) << "too short";
}

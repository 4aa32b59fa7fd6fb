/*
 * Drives GMEManager over a voice service that notes what it is asked and holds its answers back
 * until it is polled. A call to the manager reaches Service, which queues an answer, and the next
 * frame steps deliver it; the tests then compare the noted calls and what the scripts were told.
 * VoiceTest logs an account in and takes away the first "init" before each test, so the lists
 * begin empty. The tests under NoVoiceTest set up their own surroundings, with no service or with
 * one that must stay untouched.
 */
#include "client/core/base/Account.h"
#include "client/core/base/OwnChannel.h"
#include "client/platform/voice/GMEManager.h"
#include "client/platform/voice/VoiceService.h"
#include "engine/audio/Audio.h"
#include "engine/base/Format.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectWorld.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using gcloud_voice::GMEManager;
using testing::ElementsAre;

namespace {

// Answers in the next poll.
struct Service : VoiceService {
    std::vector<std::string> calls;
    std::vector<std::function<void()>> answers;
    // The codes are read when the answer is given, not when the question is asked, so a test may
    // change them up to the next step.
    int enterCode = 0, convertCode = 0, volume = 101;
    Recording recording{.code = 0, .fileId = "f1", .path = "p"};
    // Kept from StartRecording until the answer to StopRecording; another start replaces it.
    engine::Delegate<void(const Recording&)> recorded;
    Done played;
    std::string downloaded;

    template <class... Args>
    void Note(std::string_view pattern, const Args&... args) {
        calls.push_back(engine::Format(pattern, args...));
    }
    bool Exists() const override { return true; }
    int Init(const std::string&, const std::string& user, const std::string&) override {
        // The comma notes the call first and then returns 0.
        return Note("init {0}", user), 0;
    }
    void Uninit() override { Note("end"); }
    void Poll() override {
        // The exchange lets an answer ask something new while the loop runs. The new answer goes
        // into the fresh list and waits for the next poll.
        for (const auto& answer : std::exchange(answers, {}))
            answer();
    }
    void EnterRoom(const std::string& room, DoneWith done) override {
        Note("enter {0}", room);
        answers.push_back([this, done] { done(enterCode, "full"); });
    }
    int ExitRoom(engine::Delegate<void()> left) override {
        Note("exit");
        answers.push_back([left] { left(); });
        return 0;
    }
    void EnableMic(bool on) override { Note("mic {0}", on ? 1 : 0); }
    void EnableSpeaker(bool on) override { Note("speaker {0}", on ? 1 : 0); }
    void SetSpeakerVolume(int value) override { Note("volume {0}", value); }
    int SpeakerVolume() override { return volume; }
    int StartRecording(const std::string&, engine::Delegate<void(const Recording&)> done) override {
        // Starting and stopping a recording are not noted, and neither is a download, so they are
        // missing from the expected lists.
        recorded = done;
        return 0;
    }
    int StopRecording() override {
        answers.push_back([this] { recorded(recording); });
        return 0;
    }
    void CancelRecording() override { Note("cancel"); }
    void SetMicVolume(int value) override { Note("mic volume {0}", value); }
    void Upload(const std::string& path, DoneWith done) override {
        Note("upload {0}", path);
        answers.push_back([done] { done(0, "f2"); });
    }
    void SpeechToText(const std::string& file, const std::string&, DoneWith done) override {
        Note("convert {0}", file);
        answers.push_back([this, done] { done(convertCode, "hello"); });
    }
    // 2600 milliseconds reach the scripts as 2, in whole seconds.
    int Milliseconds(const std::string&) override { return 2600; }
    void Download(const std::string&, const std::string& path, Done done) override {
        // Keeps the name behind the last slash; without a slash npos + 1 is 0 and the whole path
        // stays.
        downloaded = path.substr(path.rfind('/') + 1);
        answers.push_back([done] { done(0); });
    }
    void Play(const std::string&, Done ended) override {
        Note("play");
        // Nothing ends the sound by itself: it plays until StopPlaying queues the answer.
        played = ended;
    }
    int StopPlaying() override {
        Note("stop");
        answers.push_back([this] { played(0); });
        return 0;
    }
};

class VoiceTest : public testing::Test {
protected:
    VoiceTest() {
        OwnChannel().set_voiceappid("app");
        OwnChannel().set_voiceappkey("key");
        voices.Init();
        // The app's id and key are there, but without a voice id the service must not be
        // initialised.
        engine::Frame::Step(0.1);
        EXPECT_THAT(service.calls, ElementsAre()) << "nobody is logged in";
        Account::Get().voiceId = 77;
        Step();
        EXPECT_THAT(Take(), ElementsAre("init 77"));
    }
    ~VoiceTest() override { engine::EndServices(); }
    // Half a second in five frames, enough for answers that lead to further questions, such as
    // convert, upload and convert again.
    static void Step() {
        for (int i = 0; i < 5; ++i)
            engine::Frame::Step(0.1);
    }
    std::vector<std::string> Take() { return std::exchange(service.calls, {}); }

    // Installed before the manager is fetched, since members are built in this order.
    Service& service = VoiceService::Install(std::make_unique<Service>());
    LuaCallRecorder lua;
    GMEManager& voices = GMEManager::instance();
};

}

TEST_F(VoiceTest, OneRoomAtATime) {
    voices.JoinTeamRoom("team");
    Step();
    EXPECT_THAT(Take(), ElementsAre("enter team", "mic 1", "speaker 1"));
    EXPECT_EQ(voices.ForbidMemberVoice("5", true), 0);
    // The new room is entered only after the old one has been left. An audience listens without
    // speaking, hence mic 0 and speaker 1, and who was silenced in the old room is forgotten.
    voices.AudienceJoinGuildRoom("guild");
    Step();
    EXPECT_THAT(Take(), ElementsAre("exit", "mic 0", "speaker 0", "enter guild", "mic 0", "speaker 1"));
    EXPECT_FALSE(voices.IsMemberVoiceForbidded("5"));

    voices.ExitRoom();
    Step();
    // This room turns the player away. The next one is then entered without an "exit" before it,
    // as there is nothing to leave.
    service.enterCode = 9;
    voices.AnchorJoinGuildRoom("closed");
    Step();
    service.enterCode = 0;
    Take();
    voices.AnchorJoinGuildRoom("open");
    Step();
    EXPECT_THAT(Take(), ElementsAre("enter open", "mic 1", "speaker 1"));

    // The manager counts to 100 and the service to 200: 35 becomes 70 and 50 becomes 100. On the
    // way back 101 is halved to 50.
    voices.SetSpeakVolume(35);
    voices.SetMicVolume(50);
    EXPECT_THAT(Take(), ElementsAre("volume 70", "mic volume 100"));
    EXPECT_EQ(voices.GetSpeakerVolume(), 50);

    Account::Get().voiceId = 78;
    Step();
    EXPECT_THAT(Take(), ElementsAre("end", "init 78")) << "another account speaks under its own name";
}

TEST_F(VoiceTest, AMessageReachesTheScripts) {
    EXPECT_EQ(voices.StartRecording(), 0);
    EXPECT_TRUE(voices.IsSpeaking());
    voices.StopRecording();
    Step();
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("CallMethodFromCS.BeginRecording()",
                                             "CallMethodFromCS.OnSpeechToText(6, \"f1\", 2, \"hello\")"));
    // With this code the recording is uploaded again from its path, and the new id "f2" is
    // converted. As the conversion fails too, the scripts get an empty text, although the service
    // said "hello".
    service.recording.code = 32775;
    service.convertCode = 5;
    voices.StartRecording();
    voices.StopRecording();
    Step();
    EXPECT_THAT(Take(), ElementsAre("convert f1", "upload p", "convert f2"));
    EXPECT_EQ(lua.TakeCalls().back(), "CallMethodFromCS.OnSpeechToText(7, \"f2\", 2, \"\")");
    // Nothing is uploaded or converted for this code.
    service.recording.code = 4103;
    voices.StartRecording();
    voices.StopRecording();
    Step();
    EXPECT_THAT(Take(), ElementsAre()) << "too short";
}

TEST_F(VoiceTest, TheGameIsSilentWhileSomebodyRecords) {
    // Each case ends a recording in its own way and lists what the service must have noted by
    // then. Logging out comes last, because it takes the service away from the recordings.
    const struct {
        const char* what;
        std::function<void()> end;
        std::vector<std::string> calls;
    } cases[] = {
        {"sent", [&] { voices.StopRecording(); }, {}},
        {"taken back", [&] { voices.CancelRecording(); }, {"cancel"}},
        {"another window came", [&] { engine::ObjectWorld::TellFocus(false); }, {"cancel"}},
        {"logged out",
         [&] {
             Account::Get().voiceId = 0;
             engine::Frame::Step(0.1);
         },
         {"end"}},
    };
    for (const auto& [what, end, calls] : cases) {
        voices.StartRecording();
        EXPECT_TRUE(engine::Audio::IsPaused());
        end();
        // The sound must be back at once. Only the logout takes a frame, the one inside its own
        // step.
        EXPECT_FALSE(engine::Audio::IsPaused()) << what;
        EXPECT_FALSE(voices.IsSpeaking()) << what;
        EXPECT_EQ(Take(), calls) << what;
    }
}

TEST_F(VoiceTest, TheNextMessageBeginsWhileTheLastIsKept) {
    voices.StartRecording();
    // The first recording is still unanswered when the second begins. Its answer arrives during
    // Step and must not end the second.
    voices.StopRecording();
    voices.StartRecording();
    Step();
    EXPECT_TRUE(voices.IsSpeaking());
}

TEST_F(VoiceTest, ASecondRequestStopsWhatPlays) {
    // The first request plays, the second only stops it, and the third plays again.
    for (int request = 0; request < 3; ++request) {
        voices.PlayReocrdFile("f1");
        Step();
    }
    EXPECT_THAT(Take(), ElementsAre("play", "stop", "play"));
    EXPECT_EQ(service.downloaded, "2.silk_down") << "each has a file of its own";
    // Succeeds while something plays. Once the end has been answered there is nothing to stop,
    // which gives -1.
    EXPECT_EQ(voices.StopPlayReocrdFile(), 0);
    Step();
    EXPECT_EQ(voices.StopPlayReocrdFile(), -1);
}

// No service is installed here, so each request must return -1 instead of reaching for one.
TEST(NoVoiceTest, WithoutAServiceThereAreNoVoices) {
    GMEManager& voices = GMEManager::instance();
    voices.Init();
    EXPECT_EQ(voices.StartRecording(), -1);
    EXPECT_EQ(voices.ExitRoom(), -1);
    EXPECT_EQ(voices.ForbidMemberVoice("5", true), -1);
    engine::EndServices();
}

TEST(NoVoiceTest, OtherChannelsHaveAServiceOfTheirOwn) {
    StartUp::ADIDConfig& channel = OwnChannel();
    const Service& service = VoiceService::Install(std::make_unique<Service>());
    channel.set_voiceappid("app");
    channel.set_voiceappkey("key");
    // Everything else a login needs is set, so this switch alone keeps the manager away from the
    // service.
    channel.set_useyoumivoice(true);
    Account::Get().voiceId = 77;
    GMEManager::instance().EnableMic(true);
    engine::Frame::Step(0.1);
    EXPECT_THAT(service.calls, ElementsAre());
    engine::EndServices();
}

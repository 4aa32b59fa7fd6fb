/*
 * Plays short films through VideoPlayer and checks its events, picture numbers, sound and drawn
 * pixels. Frame::Step moves time by hand, so films from disk can be checked to the exact picture,
 * while those from the local HttpServer arrive in real time and are polled for. The fixture's
 * handlers note events in heard in the order they come, and TakeHeard reads and empties that list.
 * This program also defines its own getaddrinfo, so that the look-up of one host name can be held
 * up until a test lets it go.
 */
#include <dlfcn.h>
#include <netdb.h>

#include <atomic>
#include <cstring>
#include <semaphore>
#include <thread>

#include <gmock/gmock.h>

#include "devserver/web/HttpServer.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "engine/film/FilmReader.h"
#include "engine/film/FilmTypes.h"
#include "engine/film/VideoPlayer.h"
#include "engine/frame/Frame.h"
#include "engine/opengl/OpenGl.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/folders/Folders.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Its name server takes its time.
constexpr std::string_view SlowHost = "films.example";
// The look-up releases the first when it begins; the test releases the second when it may answer.
std::counting_semaphore<> s_lookUps{0}, s_answers{0};
// Lets a test see whether the look-up was over at a given moment.
std::atomic<bool> s_hasAnswered = false;

}

// Dynamic linking searches the program before the C library, so calls made by libraries arrive
// here too.
extern "C" int getaddrinfo(const char* host, const char* port, const addrinfo* hints, addrinfo** found) {
    if (host && host == SlowHost) {
        s_lookUps.release();
        // The wait is limited so that a test that never releases it can't hang for good. Once one
        // look-up has been answered, later ones don't wait.
        if (!s_hasAnswered)
            (void)s_answers.try_acquire_for(std::chrono::seconds(10));
        s_hasAnswered = true;
        return EAI_NONAME;
    }
    // RTLD_NEXT finds the definition that follows this one. A plain call would only come back
    // here.
    static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return real(host, port, hints, found);
}

namespace {

// Two seconds with 25 pictures each and a tone. The upper half is red, then blue, the lower half white.
const std::string Colours = SourceFolder() + "/tests/engine/film/colours.mp4";

class FilmTest : public testing::Test {
protected:
    FilmTest() {
        player->source = Colours;
        player->prepared.Add(Hear("prepared"));
        player->started.Add(Hear("started"));
        player->ended.Add(Hear("ended"));
        // By the time a failure is told, the player must already have left its prepared and
        // playing states.
        player->failed.Add(Bind(player.Get(), [this](VideoPlayer&, const std::string& text) {
            EXPECT_FALSE(player->IsPrepared() || player->IsPlaying());
            heard.push_back(text);
        }));
    }
    // Ends the services while cinema and player still exist, as members are destroyed after this
    // body.
    ~FilmTest() override { EndServices(); }

    Delegate<void(VideoPlayer&)> Hear(const char* what) {
        return Bind(player.Get(), [this, what](VideoPlayer&) { heard.emplace_back(what); });
    }
    std::vector<std::string> TakeHeard() { return std::exchange(heard, {}); }
    static void Run(double seconds) {
        // One step is one picture at 25 a second. The repeated subtraction leaves a tiny rounding
        // error, and comparing with 1e-6 instead of 0 keeps it from adding a step.
        for (; seconds > 1e-6; seconds -= 0.04)
            Frame::Step(0.04);
    }
    // For what comes over the network.
    bool WaitFor(const std::function<bool()>& isMet) {
        // Gives up after 10,000 rounds, at least 20 seconds of real time, while film time moves on
        // by 0.01 seconds a round.
        for (int i = 0; i < 10000 && !isMet(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            Frame::Step(0.01);
        }
        return isMet();
    }

    std::vector<std::string> heard;
    // Must stand before player, whose initialiser uses it.
    Ref<Object> cinema = Object::Create("cinema");
    Ref<VideoPlayer> player = cinema->AddComponent<VideoPlayer>();
};

}

TEST(AspectMode, FitsTheFilmIntoTheTarget) {
    const Vector2 wide(200, 100), square(100, 100);
    // Sizes are shares of the target: 50 by 20 unscaled in 100 by 100 gives 0.5 by 0.2. For the
    // wide film in the square, FitInside makes the width 1 and leaves half the height free, while
    // FitOutside makes the height 1 and lets the width reach 2.
    const struct {
        AspectMode mode;
        Vector2 film, target, size;
    } cases[] = {
        {AspectMode::NoScaling, {50, 20}, square, {0.5f, 0.2f}}, {AspectMode::FitVertically, wide, square, {2, 1}},
        {AspectMode::FitHorizontally, wide, square, {1, 0.5f}},  {AspectMode::FitInside, wide, square, {1, 0.5f}},
        {AspectMode::FitInside, square, wide, {0.5f, 1}},        {AspectMode::FitOutside, wide, square, {2, 1}},
        {AspectMode::FitOutside, square, wide, {1, 2}},          {AspectMode::Stretch, wide, square, {1, 1}},
    };
    for (const auto& example : cases)
        EXPECT_TRUE(AreEqual(ShownSize(example.mode, example.film, example.target), example.size))
            << static_cast<int>(example.mode);
}

TEST_F(FilmTest, PlaysToItsEnd) {
    EXPECT_EQ(player->Frame(), -1);
    player->Play();
    // Play only asks for the film; preparing and starting happen in the next frame.
    EXPECT_FALSE(player->IsPlaying());
    Run(0.04);
    EXPECT_THAT(TakeHeard(), ElementsAre("prepared", "started"));
    EXPECT_TRUE(player->IsPlaying());
    EXPECT_TRUE(player->sound->IsPlaying());
    EXPECT_EQ(player->Frame(), 0);
    EXPECT_EQ(player->FrameCount(), 50);
    Run(1);
    EXPECT_EQ(player->Frame(), 25);
    player->Pause();
    EXPECT_FALSE(player->IsPlaying() || player->sound->IsPlaying());
    Run(5);
    EXPECT_FALSE(player->sound->IsPlaying());
    player->Play();
    EXPECT_TRUE(player->IsPlaying() && player->sound->IsPlaying());
    // The five paused seconds don't count. From picture 25, 24 more steps lead to 49, the last of
    // the 50.
    Run(0.96);
    EXPECT_EQ(player->Frame(), 49);
    EXPECT_THAT(TakeHeard(), IsEmpty());
    Run(0.08);
    EXPECT_THAT(TakeHeard(), ElementsAre("ended"));
    EXPECT_TRUE(player->IsPrepared());
    EXPECT_FALSE(player->IsPlaying() || player->sound->IsPlaying());
    // At the end the number is one past the last picture.
    EXPECT_EQ(player->Frame(), player->FrameCount());

    // Playing after the end prepares the film again and starts from its first picture.
    player->Play();
    Run(0.04);
    EXPECT_THAT(TakeHeard(), ElementsAre("prepared", "started"));
    EXPECT_EQ(player->Frame(), 0);
}

TEST_F(FilmTest, PlayingOnDoesNotDisturbItsSound) {
    player->Play();
    Run(1);
    // Paused by hand, the sound shows whether Play leaves it alone, since a new one would be
    // playing.
    player->sound->Pause();
    player->Play();
    EXPECT_FALSE(player->sound->IsPlaying()) << "a new one began";
    EXPECT_TRUE(player->IsPlaying());
}

TEST_F(FilmTest, PreparesWithoutBeginning) {
    player->Prepare();
    Run(1);
    EXPECT_THAT(TakeHeard(), ElementsAre("prepared"));
    // A second has passed, but a film that is only prepared stays at its first picture.
    EXPECT_EQ(player->Frame(), 0);
    player->Play();
    EXPECT_TRUE(player->IsPlaying());
    // No frame is needed in between: a prepared film starts within Play itself.
    EXPECT_THAT(TakeHeard(), ElementsAre("started"));
    Run(1);
    EXPECT_EQ(player->Frame(), 25);
}

TEST_F(FilmTest, ItsSecondPictureFollowsTheFirstAfterALongFrame) {
    player->Play();
    Run(0.04);
    // This step is three pictures long but moves on by one, so the beginning isn't skipped. The
    // next one counts in full and leads from 1 to 4.
    Frame::Step(0.12);
    EXPECT_EQ(player->Frame(), 1);
    Frame::Step(0.12);
    EXPECT_EQ(player->Frame(), 4);
}

TEST_F(FilmTest, GoesRoundUntilItNoLongerLoops) {
    player->loops = true;
    player->Play();
    Run(5);
    EXPECT_THAT(TakeHeard(), ElementsAre("prepared", "started", "ended", "ended"));
    // Two rounds take four of the five seconds, which leaves the third near its middle. The start
    // is told for the first round alone.
    EXPECT_NEAR(player->Frame(), 24, 1);
    // The round under way still runs to its end and tells it.
    player->loops = false;
    Run(2);
    EXPECT_THAT(TakeHeard(), ElementsAre("ended"));
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(FilmTest, ItsSoundRunsThroughTheSeam) {
    FilmReader reader(Colours);
    reader.Look(0, true);
    const std::unique_ptr<SoundStream> sound = reader.OpenSound(0);
    std::size_t quiet = 0, longestQuiet = 0;
    // Five seconds of a two-second film pass the seam twice.
    for (double time = 0; time < 5; time += 0.04) {
        reader.Look(time, true);
        // A device takes what is there.
        for (const std::int16_t sample : sound->Read(static_cast<std::size_t>(sound->Shape().frequency))) {
            // A tone swings through zero, so short quiet runs are normal. A gap at the seam would
            // show as a long one.
            quiet = std::abs(sample) < 300 ? quiet + 1 : 0;
            longestQuiet = std::max(longestQuiet, quiet);
        }
    }
    EXPECT_LT(longestQuiet, 50u);
}

TEST_F(FilmTest, SwitchingItsObjectOffAndOnBeginsANewPreparation) {
    player->Play();
    Run(1);
    cinema->SetActive(false);
    EXPECT_FALSE(player->IsPrepared());
    // Playing while the object is off must not be remembered and take effect when it is switched
    // on.
    player->Play();
    cinema->SetActive(true);
    Run(1);
    EXPECT_FALSE(player->IsPrepared());
    // Drops the events of the first playing, so that the next check sees the new preparation
    // alone.
    TakeHeard();
    player->Play();
    Run(0.04);
    EXPECT_THAT(TakeHeard(), ElementsAre("prepared", "started"));
    EXPECT_EQ(player->Frame(), 0);
}

TEST_F(FilmTest, SaysWhyThereIsNone) {
    const ScratchFolder folder;
    const std::string film = *ReadFile(Colours);
    const struct {
        const char* name;
        std::optional<std::string> bytes;
        const char* reason;
    } cases[] = {
        {"missing.mp4", {}, "No such file"},
        {"empty.mp4", "", "Invalid data"},
        {"text.mp4", "This is no film.", "Invalid data"},
        {"header.mp4", film.substr(0, 1000), "End of file"},
        {"no pictures.mp4", film.substr(0, film.find("mdat") + 8), ""},
        {"list.m3u8", "#EXTM3U\n#EXT-X-TARGETDURATION:2\n#EXTINF:2,\nhttp://127.0.0.1:9/film.ts\n#EXT-X-ENDLIST\n", ""},
    };
    for (const auto& example : cases) {
        player->source = folder / example.name;
        // A case without bytes writes nothing, so its file stays missing.
        ASSERT_TRUE(!example.bytes || ReplaceFile(player->source, *example.bytes));
        player->Play();
        Run(0.04);
        // Has to stop the test on failure, because front needs an element.
        ASSERT_EQ(heard.size(), 1u) << example.name;
        EXPECT_THAT(TakeHeard().front(), AllOf(HasSubstr(example.name), HasSubstr(example.reason)));
    }
    const LogCapture log;
    // With no listener left, the reason must go to the log.
    player->failed.Clear();
    player->Play();
    Run(0.04);
    EXPECT_EQ(log.Count(LogLevel::Error), 1u) << "nobody listens";

    // The same player has to work again after all these failures.
    player->source = Colours;
    player->Play();
    Run(0.04);
    EXPECT_TRUE(player->IsPlaying());
}

TEST_F(FilmTest, ShowsWhatIsLeftOfADamagedFilm) {
    const ScratchFolder folder;
    std::string film = *ReadFile(Colours);
    // Overwrites every third byte of the second half; the beginning stays readable.
    for (std::size_t i = film.size() / 2; i < film.size(); i += 3)
        film[i] = static_cast<char>(i * 7);
    // The second film is cut to two thirds as well as scrambled. Both must reach their end without
    // a failure being told.
    for (const std::string& bytes : {film, film.substr(0, film.size() * 2 / 3)}) {
        player->source = folder / "film.mp4";
        ASSERT_TRUE(ReplaceFile(player->source, bytes));
        player->Play();
        Run(3);
        EXPECT_THAT(TakeHeard(), ElementsAre("prepared", "started", "ended"));
    }
}

TEST_F(FilmTest, DoesNotBelieveWhatCannotBe) {
    // Half a second of red with a tone of 8000 samples a second.
    const std::string film = *ReadFile(SourceFolder() + "/tests/engine/film/small.avi");
    const ScratchFolder folder;
    player->source = folder / "film.avi";
    player->loops = true;
    const auto playWith = [&](std::size_t at, std::uint32_t number) {
        std::string changed = film;
        std::memcpy(&changed[at], &number, sizeof(number));
        ASSERT_TRUE(ReplaceFile(player->source, changed));
        player->Play();
        // Two rounds of half a second end within this time and a third doesn't, so the false
        // number must not change how long the film takes.
        Run(1.2);
        EXPECT_THAT(TakeHeard(), ElementsAre("prepared", "started", "ended", "ended"));
        player->Stop();
    };
    // In an AVI file the rate stands 24 bytes after the stream type. For the sound, 68 leads past
    // the rest of that 56-byte header, the 8 bytes that open the next chunk and 4 bytes of the
    // wave format to its sample rate.
    const std::size_t picturesASecond = film.find("vids") + 24, samplesASecond = film.find("auds") + 68;
    playWith(picturesASecond, 50000);
    EXPECT_TRUE(player->sound);
    // Cleared so that the last check shows whether the second film made a sound of its own.
    player->sound = nullptr;
    playWith(samplesASecond, 2000000000);
    EXPECT_FALSE(player->sound) << "it would take gigabytes";
}

TEST_F(FilmTest, MayGoAtAnyTime) {
    // The object goes at twenty different moments, from before the first frame up to 0.76 seconds
    // into the film.
    for (int i = 0; i < 20; ++i) {
        const Ref<Object> other = Object::Create("other");
        const Ref<VideoPlayer> film = other->AddComponent<VideoPlayer>();
        film->source = Colours;
        film->Play();
        Run(i * 0.04);
        other->DestroyNow();
    }
    // Here the player is destroyed from inside its own event, and the reference to it must then
    // read as empty.
    player->prepared.Add(Bind(player.Get(), [this](VideoPlayer&) { cinema->DestroyNow(); }));
    player->Play();
    Run(0.2);
    EXPECT_FALSE(player);
}

TEST_F(FilmTest, ComesOverTheNetwork) {
    const std::string film = *ReadFile(Colours);
    HttpServer server([&](const HttpRequest& request) {
        HttpAnswer answer{.body = film};
        if (request.path == "/missing.mp4")
            answer = {.status = 404};
        else if (request.path == "/slow.mp4")
            answer.stallAfter = film.size() * 4 / 5;
        return answer;
    });
    player->source = server.Address() + "/film.mp4";
    player->Play();
    // Three events are expected, so this waits for the third and then checks which they were.
    EXPECT_TRUE(WaitFor([this] { return heard.size() == 3; }));
    EXPECT_THAT(TakeHeard(), ElementsAre("prepared", "started", "ended"));

    player->source = server.Address() + "/missing.mp4";
    player->Play();
    EXPECT_TRUE(WaitFor([this] { return !heard.empty(); }));
    EXPECT_THAT(TakeHeard(), ElementsAre(HasSubstr("404")));

    player->source = server.Address() + "/slow.mp4";
    player->Play();
    // Makes sure that the film is under way before the time jumps ahead.
    EXPECT_TRUE(WaitFor([this] { return player->Frame() > 5; }));
    // Long enough to carry a complete film past its end. With four fifths of the bytes, the player
    // must hold below picture 40 of 50 and still count as playing.
    Run(5);
    EXPECT_TRUE(player->IsPlaying()) << "it waits for more";
    EXPECT_LT(player->Frame(), 40);
}

TEST_F(FilmTest, TheEndOfTheProgramDoesNotWaitForANameServer) {
    player->source = Format("http://{0}/film.mp4", SlowHost);
    player->Play();
    // Waits until the look-up has really begun; otherwise the services could end before it and the
    // test would show nothing.
    s_lookUps.acquire();
    EndServices();
    // Still false, so EndServices came back while the look-up was held up.
    EXPECT_FALSE(s_hasAnswered);
    // Lets the look-up finish now instead of sitting out its ten seconds.
    s_answers.release();
}

TEST_F(FilmTest, DoesNotMoveBehindTheSceneWhenItsTextureGoes) {
    const Ref<Camera> camera = Object::Create("camera")->AddComponent<Camera>();
    camera->GetObject().SetTag("MainCamera");
    player->target = MakeAsset<RenderTexture>(TargetShape{64, 96, 16});
    player->Play();
    Run(0.2);
    // A destroyed target is not the same as no target: the film must not jump behind the scene. It
    // does so only once target is set to null.
    Assets::Destroy(player->target);
    Run(0.2);
    EXPECT_FALSE(camera->backdrop);
    player->target = nullptr;
    Run(0.2);
    EXPECT_TRUE(camera->backdrop);
}

TEST_F(FilmTest, FillsATextureOrWhatLiesBehindTheScene) {
    Graphics::Use(MakeOffscreenOpenGl());
    const auto isNear = [](Colour8 a, Colour8 b) {
        // Film compression is lossy and shifts colours a little, so the channels may differ by
        // less than 40 in sum.
        return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) < 40;
    };
    constexpr Colour8 red{255, 0, 0, 255}, blue{0, 0, 255, 255}, white{255, 255, 255, 255}, black{0, 0, 0, 255};
    const Ref<RenderTexture> texture = MakeAsset<RenderTexture>(TargetShape{64, 96, 16});
    player->target = texture;
    player->Play();
    Run(0.04);
    // Rows count from the bottom. The film's white lower half is found at 30 and its red upper
    // half at 66, and it reaches the right edge, while the bars below and above it, at 10 and 86,
    // are black.
    const auto picture = texture->ReadPixels();
    ASSERT_TRUE(picture);
    EXPECT_TRUE(isNear(picture->At(32, 10), black));
    EXPECT_TRUE(isNear(picture->At(32, 30), white));
    EXPECT_TRUE(isNear(picture->At(32, 66), red));
    EXPECT_TRUE(isNear(picture->At(63, 66), red));
    EXPECT_TRUE(isNear(picture->At(32, 86), black));
    // Leads into the second half of the film, where the upper part is blue.
    Run(1);
    EXPECT_TRUE(isNear(texture->ReadPixels()->At(32, 66), blue));

    player->Stop();
    player->target = nullptr;
    const Ref<Camera> camera = Object::Create("camera")->AddComponent<Camera>();
    camera->GetObject().SetTag("MainCamera");
    // The camera draws into the same texture, so its pixels now show the film by way of the
    // camera.
    camera->target = texture;
    camera->clearMode = ClearMode::Colour;
    camera->layers = LayerMask();
    player->Play();
    Run(0.04);
    EXPECT_TRUE(isNear(texture->ReadPixels()->At(32, 66), red));
    EXPECT_TRUE(isNear(texture->ReadPixels()->At(32, 86), black));
    player->Stop();
    Run(0.04);
    // Once the film has stopped, the camera clears with its own colour, and the black bar must be
    // gone.
    EXPECT_FALSE(isNear(texture->ReadPixels()->At(32, 86), black));
}

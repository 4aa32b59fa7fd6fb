/*
 * These tests play a two-second film through VideoMgr, frame by frame, and check when its end is
 * told and what happens meanwhile to the game's sound and to the world behind it. The fixture
 * reads the film objects from a JSON scene, puts a stub in place of the world services, and has
 * Tell write a word into ended for each callback. Beginning a film ends the one before it, so the
 * order of those words shows which film gave way to which.
 */
#include "client/platform/media/VideoMgr.h"
#include "client/core/neighbours/WorldServices.h"
#include "client/platform/media/MediaTypes.h"
#include "client/platform/media/SoundManager.h"
#include "client/platform/media/UIVideoPanel.h"
#include "engine/audio/AudioTypes.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/film/FilmTypes.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectContent.h"
#include "engine/object/ObjectWorld.h"
#include "engine/opengl/OpenGl.h"
#include "engine/render/RenderTypes.h"
#include "engine/socket/Socket.h"
#include "engine/ui/Interface.h"
#include "tests/support/folders/Folders.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using engine::Object;
using testing::ElementsAre;

namespace {

// Two seconds with sound.
const std::string Colours = SourceFolder() + "/tests/engine/film/colours.mp4";

class VideoMgrTest : public testing::Test {
protected:
    // Remembers who hides the world at present. As it is a set, hiding twice for the same reason
    // is undone by one call, and ShowWorld drops the reasons of everyone.
    struct World : WorldServices {
        std::set<EWorldHider> hiders;
        void HideWorld(EWorldHider hider, bool hide) override {
            if (hide)
                hiders.insert(hider);
            else
                hiders.erase(hider);
        }
        void ShowWorld() override { hiders.clear(); }
    };

    VideoMgrTest() {
        // The types have to be known before the content is read, as the objects are made from
        // them. The manager is fetched last because it comes with the copied scene.
        engine::Graphics::Use(engine::MakeOffscreenOpenGl());
        engine::AddAudioTypes();
        engine::AddRenderTypes();
        engine::AddInterfaceTypes();
        engine::AddFilmTypes();
        AddMediaTypes();
        const auto content =
            engine::Json::Parse(*engine::ReadFile(SourceFolder() + "/tests/client/platform/media/films.json"));
        engine::ObjectContent::Read(*content, nullptr, [](const engine::Json&, std::string_view) {})->Copy();
        films = VideoMgr::instance();
    }
    ~VideoMgrTest() override {
        // The scene goes first, while the services its objects may still call are there.
        engine::ObjectWorld::ClearScene();
        engine::EndServices();
    }

    VideoMgr::EndCallback Tell(const char* what) {
        return VideoMgr::EndCallback([this, what] { ended.emplace_back(what); });
    }
    static void Pass(double seconds) {
        // The small bound absorbs rounding, so that Pass(1) makes 25 frames and not 26.
        for (; seconds > 1e-6; seconds -= 0.04)
            engine::Frame::Step(0.04);
    }
    bool IsSilentAndHidden() {
        // These ask whether sound may be played at the moment, which differs from the player's
        // setting: a film in a picture makes this true and leaves enableMusic on.
        return !sounds.can_play_music() && !sounds.can_play_sound() && world.hiders.contains(EWorldHider::Film);
    }

    World& world = WorldServices::Install(std::make_unique<World>());
    SoundManager& sounds = SoundManager::GetInstance();
    engine::Ref<VideoMgr> films;
    std::vector<std::string> ended;
};

}

TEST_F(VideoMgrTest, AFilmHasTheScreenToItselfUntilItsEnd) {
    ASSERT_TRUE(films);
    EXPECT_FALSE(films->GetVideoPlayStatus());
    films->PlayVideo(Colours, false, Tell("first"));
    Pass(1);
    EXPECT_TRUE(films->GetVideoPlayStatus());
    EXPECT_TRUE(IsSilentAndHidden());
    EXPECT_FALSE(sounds.enableMusic());
    films->UIClickStop();
    EXPECT_THAT(ended, ElementsAre()) << "this one can't be skipped";

    // The first film ignores the tap to stop it but gives way to a new film, and its end is told
    // before PlayVideo returns.
    films->PlayVideo(Colours, false, Tell("second"));
    EXPECT_THAT(ended, ElementsAre("first"));
    // Paused before it has begun, the film stays pending until it is continued, however many
    // frames pass.
    films->PauseVideoPlay();
    Pass(1);
    EXPECT_FALSE(films->GetVideoPlayStatus()) << "it has not begun yet";
    films->ContinueVideoPlay();
    Pass(1);
    films->PauseVideoPlay();
    // Paused time doesn't count. The film has run one second, gets 0.8 more and is still playing
    // at 1.8 of its two seconds; another 0.5 takes it past the end.
    Pass(5);
    EXPECT_FALSE(films->GetVideoPlayStatus());
    films->ContinueVideoPlay();
    Pass(0.8);
    EXPECT_TRUE(films->GetVideoPlayStatus());
    Pass(0.5);
    EXPECT_THAT(ended, ElementsAre("first", "second"));
    EXPECT_FALSE(IsSilentAndHidden() || films->GetObject().IsActive());
    EXPECT_TRUE(sounds.enableMusic() && sounds.enableSound());
    // Closing after the end must not tell the end a second time.
    films->CloseAudio();
    EXPECT_EQ(ended.size(), 2u);
}

TEST_F(VideoMgrTest, AFilmTakesThePlaceOfOneThatTheEndOfAnotherBegan) {
    films->PlayVideo(Colours, false, VideoMgr::EndCallback([this] {
                         films->PlayVideo(SourceFolder() + "/README.md", false, Tell("next"));
                     }));
    // Ending the first film runs its callback, which begins another film in the middle of this
    // call. The film asked for here still wins, and "next" is never told.
    films->PlayVideo(Colours, false, Tell("wanted"));
    Pass(1);
    EXPECT_TRUE(films->GetVideoPlayStatus());
    films->Stop();
    EXPECT_THAT(ended, ElementsAre("wanted"));
    EXPECT_TRUE(sounds.enableMusic() && sounds.enableSound());
}

TEST_F(VideoMgrTest, FilmsOfTheStartComeWithTheApplication) {
    // Use returns the former folders, which are put back at the end so that later tests don't look
    // for their films here.
    const engine::FolderPaths before = engine::Folders::Use({.packaged = SourceFolder() + "/tests/engine/film"});
    films->PlayStreamingVideo("colours.mp4", true, Tell("start"));
    Pass(1);
    EXPECT_TRUE(films->GetVideoPlayStatus());
    EXPECT_THAT(ended, ElementsAre());
    Pass(1.5);
    films->PlayStreamingVideo("missing.mp4", true, Tell("missing"));
    Pass(1);
    EXPECT_THAT(ended, ElementsAre("start", "missing"));
    engine::Folders::Use(before);
}

TEST_F(VideoMgrTest, WithoutAFilmItEndsAtOnceAndChangesNothing) {
    world.hiders.insert(EWorldHider::Panel);
    sounds.set_enableMusic(false);
    films->PlayVideo("", true, Tell("nameless"));
    // Without a film to open, the end is told inside the call itself, so no frame passes before
    // the check. A file that turns out not to be a film is found out later, after some frames.
    films->PlayVideo(VideoMgr::PackagedFilm("nowhere"), true, Tell("not packaged"));
    EXPECT_THAT(ended, ElementsAre("nameless", "not packaged"));
    films->PlayVideo(SourceFolder() + "/README.md", true, Tell("broken"));
    Pass(1);
    EXPECT_THAT(ended, ElementsAre("nameless", "not packaged", "broken"));
    // The panel's reason for hiding the world and the player's choice of no music both outlive the
    // failed films.
    EXPECT_THAT(world.hiders, ElementsAre(EWorldHider::Panel));
    EXPECT_FALSE(sounds.enableMusic());
    films->CloseAudio();
    // CloseAudio goes further than a film's end and clears the reasons of others as well.
    EXPECT_THAT(world.hiders, ElementsAre());
}

TEST_F(VideoMgrTest, TheSecondTapSkips) {
    films->PlayVideo(Colours, true, Tell("skipped"));
    Pass(0.2);
    const auto skip = Object::FindComponent<UIVideoPanel>();
    ASSERT_TRUE(skip);
    engine::PointerEvent tap;
    // The tap lands on the background and climbs to the nearest parent that handles clicks. It
    // shows the tip and doesn't end the film.
    engine::ExecuteUpwards<&engine::PointerClickHandler::OnPointerClick>(Object::Find("bg"), tap);
    EXPECT_TRUE(skip->mTipObj->IsActiveInScene());
    EXPECT_THAT(ended, ElementsAre());
    skip->OnPointerClick(tap);
    EXPECT_THAT(ended, ElementsAre("skipped"));

    films->PlayVideo(Colours, true, Tell("again"));
    // The count of taps starts over with each film. Otherwise this single tap would skip the
    // second film.
    skip->OnPointerClick(tap);
    EXPECT_THAT(ended, ElementsAre("skipped")) << "the next film begins with the first tap";
}

TEST_F(VideoMgrTest, AFilmInAPictureGoesRound) {
    const auto picture = Object::Create("Picture")->AddComponent<engine::RawImage>();
    films->PlayVideo(Colours, false, Tell("full screen"));
    films->PlayBgCG(*picture, Colours, Tell("in a picture"));
    EXPECT_THAT(ended, ElementsAre("full screen"));
    // Five seconds are more than twice the film's length, so it can still be playing only if it
    // repeats.
    Pass(5);
    EXPECT_TRUE(films->GetVideoPlayStatus());
    EXPECT_TRUE(IsSilentAndHidden());
    EXPECT_TRUE(sounds.enableMusic());
    const auto texture = picture->GetTexture().As<engine::RenderTexture>();
    ASSERT_TRUE(texture);
    const auto pixels = texture->ReadPixels();
    ASSERT_TRUE(pixels);
    const auto upper = pixels->At(pixels->width / 2, pixels->height * 5 / 8);
    // Either a strong red or a strong blue will do, as the moment within the film isn't fixed. An
    // empty texture would fail.
    EXPECT_GT(std::max(upper.r, upper.b), 200);
    films->Stop();
    EXPECT_THAT(ended, ElementsAre("full screen", "in a picture"));
}

TEST_F(VideoMgrTest, AFilmThatNeverComesIsTriedTwice) {
    // Port 0 lets the system choose a free port. The listener never answers, so the film neither
    // arrives nor is refused, and its end is told between 5.8 and 6.2 seconds.
    const engine::Listener silent(0);
    films->PlayVideo("http://127.0.0.1:" + std::to_string(silent.Port()) + "/film", false, Tell("late"));
    Pass(5.8);
    EXPECT_THAT(ended, ElementsAre());
    Pass(0.4);
    EXPECT_THAT(ended, ElementsAre("late"));
}

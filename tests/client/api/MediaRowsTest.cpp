/*
 * Plays a real film through the script functions, once in the shared player and once in a panel's
 * own widget, and checks the playing state and how often the end callback ran. The fixture
 * registers the component types, loads the player, prepares the scripts and then shows a panel;
 * the tests act through Lua and let frames pass before they ask.
 */
#include "client/api/ClientApi.h"
#include "client/platform/media/MediaTypes.h"
#include "client/platform/media/VideoMgr.h"
#include "client/ui/framework/widgets/WidgetTypes.h"
#include "client/ui/framework/widgets/media/UIVideoWidget.h"
#include "engine/audio/AudioTypes.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/film/FilmTypes.h"
#include "engine/object/ObjectContent.h"
#include "engine/opengl/OpenGl.h"
#include "engine/render/RenderTypes.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/panels/PanelWorld.h"

#include <gtest/gtest.h>

using namespace Ombrin;

namespace {

// The player of films, and a panel with a picture and a film of its own.
class MediaRowsTest : public testing::Test {
protected:
    MediaRowsTest() {
        engine::Graphics::Use(engine::MakeOffscreenOpenGl());
        // Types are registered before any content is read, because the JSON names its components
        // by type.
        engine::AddAudioTypes();
        engine::AddRenderTypes();
        engine::AddFilmTypes();
        AddMediaTypes();
        AddWidgetTypes();
        const auto player =
            engine::Json::Parse(*engine::ReadFile(SourceFolder() + "/tests/client/platform/media/films.json"));
        engine::ObjectContent::Read(*player, nullptr, [](const engine::Json&, std::string_view) {})->Copy();
        AddClientToScripts(lua);
        lua.Globals().Add({{"film", SourceFolder() + "/tests/engine/film/colours.mp4"}});
        // BagPanel has to exist before the panel is shown: its OnStart keeps the panel's id in P,
        // which the tests pass on. Ended counts the callbacks in ended.
        lua.Run({"Call, PM, ended = Voltis.CallCorvaneFromLua, Voltis.PanelManager, 0 "
                 "function Ended() ended = ended + 1 end BagPanel = {OnStart = function(id) P = id end}"},
                "=test");
        lua.Start();
        world.Add("BagPanel", R"("children": [{"name": "Picture", "components": [{"type": "engine.RawImage"}]},
            {"name": "Film", "components": [{"type": "engine.RawImage"},
                {"type": "engine.VideoPlayer", "fields": {"playsOnCreation": false}},
                {"type": "Ombrin.UIVideoWidget", "fields": {"mRawImage": "Film", "mVideoPlayer": "Film"}}]}])");
        world.Start(R"(panel_list { panel_info { name: "BagPanel" layer: 1 } })");
        world.Show("BagPanel");
    }
    // The body of the destructor runs while both Lua and the world still exist, so the panel's
    // table can be removed here.
    ~MediaRowsTest() override { lua.Run({"BagPanel = nil"}, "=test"); }

    // What is so some frames later.
    template <class R = bool>
    R After(const std::string& script, const std::string& question) {
        lua.Run({script}, "=test");
        // Twenty frames of 0.04 make 0.8 seconds for a command to take effect.
        PanelWorld::Step(20, 0.04);
        return lua.Run<R>({"return " + question}, "=test");
    }

    engine::LogCapture log;
    PanelWorld world;
    LuaState lua;
};

}

TEST_F(MediaRowsTest, ScriptsPlayFilms) {
    const std::string isPlaying = "Call.VideoPlayStatus()";
    EXPECT_TRUE(After("Call.PlayVideoByPathCallBack(film, false, Ended)", isPlaying));
    EXPECT_FALSE(After("Call.PauseVideoPlay()", isPlaying));
    EXPECT_TRUE(After("Call.ContinueVideoPlay()", isPlaying));
    EXPECT_FALSE(After("Call.StopVideoPlay()", isPlaying));
    // The count covers the whole test: one end for the film stopped above, and one for the film
    // that cannot be found, so a script waiting for the end is not left hanging.
    EXPECT_EQ(After<int>("Call.PlayVideoCallBack('nowhere', false, Ended)", "ended"), 2) << "one that is not there";

    const auto picture = engine::Object::Find("Picture")->GetComponent<engine::RawImage>();
    EXPECT_TRUE(After("Call.PlayBgCGByPath(P, PM.GetPanelComponent(P, 4, 'Picture'), film)", isPlaying));
    // The film is drawn into the panel's picture, which had no texture in its description.
    EXPECT_TRUE(picture->GetTexture());
    EXPECT_FALSE(After("Call.CloseAudio()", isPlaying));
}

TEST_F(MediaRowsTest, APanelHasAFilmOfItsOwn) {
    EXPECT_EQ(After<int>("PM.PlayWithUrl(P, PM.GetPanelComponent(P, 31, 'Film'), film, true, Ended)", "ended"), 0);
    EXPECT_TRUE(engine::Object::Find("Film")->GetComponent<engine::VideoPlayer>()->IsPlaying());
    // Another 8 seconds take the film past its end. The count of exactly 1 also shows that the
    // callback is not repeated in the frames after it.
    PanelWorld::Step(200, 0.04);
    EXPECT_EQ(lua.Run<int>({"return ended"}, "=test"), 1);
}

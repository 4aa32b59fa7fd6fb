/*
 * Drives GameSceneManager through whole scene switches and checks the events, the loading panel,
 * the way to the login, cutscenes, the camera and music. The fixture writes small bundles, starts
 * the world, fills the tables, enters the game state and then listens for three events. A test
 * asks for a scene, lets frames go by with Pass and compares what Take returns. Screen and Around
 * stand in for the services and write down what they were asked. Much depends on waits, as some
 * steps take seconds and others give up only after a minute.
 */
#include "client/config/CurrentScene.h"
#include "client/core/base/ClientDataManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/platform/media/SoundPlayer.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/loading/ResourceProcessor.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/resources/typed/SceneSwitchHooks.h"
#include "client/world/base/GameForWorld.h"
#include "client/world/cutscenes/CinemaManager.h"
#include "engine/timeline/TimelineTypes.h"
#include "tests/support/world/CameraRig.h"
#include "tests/support/world/WorldFixture.h"

#include <filesystem>

namespace Ombrin {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
namespace ClientEvent = Common::ClientEvent;

class SceneSwitchTest : public WorldFixture {
protected:
    // A shown id of 0 means that no panel is open. Closing and hiding both lead there, and
    // isGoneAtOnce tells that it was hidden.
    struct Screen : LoadingServices {
        void ShowLoadingPanel(int sceneId, bool) override { shown = sceneId; }
        void CloseLoadingPanel(bool) override { shown = 0; }
        void HideLoadingPanel(bool) override {
            shown = 0;
            isGoneAtOnce = true;
        }
        int shown = 0;
        bool isGoneAtOnce = false;
    };
    struct Around : GameForWorld {
        void ReturnToLogin() override { isAtLogin = true; }
        bool isAtLogin = false;
    };
    // Joins the hooks to the manager under test, so that a cutscene can be seen as playing. Only
    // the tests that depend on this install them.
    struct Hooks : SceneSwitchHooks {
        void ForgetScene() override { GameSceneManager::GetInstance().ForgetScene(); }
        bool IsCutscenePlaying() override { return GameSceneManager::s_CinemaPlaying; }
    };

    SceneSwitchTest() {
        // The types have to be known before an object that names them is loaded from a bundle.
        AddResourceTypes();
        for (const std::string name : {"town", "sea"})
            world.Write("scenes/" + name + ".bundle",
                        {{name + ".scene", R"({"children":[{"name":")" + name + R"("}]})"}});
        engine::AddTimelineTypes();
        // The cutscene lasts 4 seconds and puts on music 12 after the first. The tests for music
        // and for newcomers count on these times.
        world.Write("prefab/cinema/welcome.bundle", {{"welcome.object", R"({"components":[
            {"type":"Ombrin.CutsceneInfo","fields":{"timeline":""}},{"type":"engine.Timeline","fields":{"duration":4}}],
            "children":[{"name":"song","components":[{"type":"Ombrin.PlaySceneBgMusic","fields":{"time":1,"music":12}}]}]})"}});
        // As long as the other one, but after a second it silences the music instead of changing
        // it.
        world.Write("prefab/cinema/hush.bundle", {{"hush.object", R"({"components":[
            {"type":"Ombrin.CutsceneInfo","fields":{"timeline":""}},{"type":"engine.Timeline","fields":{"duration":4}}],
            "children":[{"name":"end","components":[{"type":"Ombrin.StopSceneBgMusic","fields":{"time":1}}]}]})"}});
        world.Start();
        // What matters is which scenes share a resource: 1, 3, 5 and 999 look like the town, while
        // 2, 4, 9, 10 and 11 look like the sea. A switch within a group needs no load. Scene 6
        // names a bundle that was never written, and 8 has no record at all. Scenes 9 and 11 have
        // a cutscene and music of their own, and 10 has a camera.
        Configure({{"CfgSceneSheet", "scene", R"(
            record { id: 1 scene_type: 1 can_auto_fight: false client { scene_res: "town" scene_name: "Town" } }
            record { id: 2 scene_type: 1 client { scene_res: "sea" } }
            record { id: 3 scene_type: 1 client { scene_res: "town" } }
            record { id: 4 scene_type: 3 client { scene_res: "sea" } }
            record { id: 5 scene_type: 3 client { scene_res: "town" } }
            record { id: 6 scene_type: 1 client { scene_res: "nowhere" } }
            record { id: 7 scene_type: 1 }
            record { id: 9 scene_type: 1 client { scene_res: "sea" cinema_id: 1 music_id: 5 } }
            record { id: 10 scene_type: 3 client { scene_res: "sea" camera_name: "High" } }
            record { id: 11 scene_type: 1 client { scene_res: "sea" cinema_id: 2 music_id: 6 } }
            record { id: 999 client { scene_res: "town" } })"},
                   {"ConfAudio", "audio", R"(record { id: 5 audio_type: 1 audio_name: "song" }
            record { id: 6 audio_type: 1 audio_name: "song" } record { id: 12 audio_type: 1 audio_name: "song" })"}},
                  {{"CfgCinemaConfig", "cinema_config",
                    R"(cutscene { id: 1 res: "welcome" } cutscene { id: 2 res: "hush" })"}});
        for (const auto type : {EGameStateType::Login, EGameStateType::Game})
            ClientStateMgr::GetInstance().AddState(std::make_unique<GameState>(type));
        ClientStateMgr::GetInstance().EnterState(EGameStateType::Game);
        for (const int id :
             {ClientEvent::CE_SceneLoadStart, ClientEvent::CE_BeforeLoadSceneRes, ClientEvent::CE_SceneLoadFinished}) {
            const auto note = [this](const ClientEvent::ClientEvent& event) {
                // An event becomes its id and its first parameter, such as "37 1". In the tests
                // below, 35 carries the scene that is left, or 0 for none, and 37 the one that is
                // reached.
                events.push_back(engine::Format("{0} {1}", event.eventID(), event.GetParameter<int>(0)));
            };
            ClientEvent::ClientEventManager::GetInstance().RegisterEvent(id, ClientEvent::EventDelegate(note));
        }
    }
    // Coarser frames make long waits cheap: Pass(59, 0.5) takes 118 frames instead of about 1180.
    void Pass(double seconds, double frame = 0.05) {
        for (double passed = 0; passed < seconds; passed += frame)
            FigureWorld::Frame(frame);
    }
    // What is heard, unless it is fading out.
    static int Music() {
        // Two players may be busy while one piece gives way to another, so those that fade out are
        // passed over. Silence gives 0.
        for (const auto& player : engine::Object::FindComponents<SoundPlayer>())
            if (!player->IsFree() && !player->IsFadingOut())
                return player->confAudio().id();
        return 0;
    }
    // The list is empty afterwards, so each check sees just what happened since the one before.
    std::vector<std::string> Take() { return std::exchange(events, {}); }

    GameSceneManager& scenes = GameSceneManager::GetInstance();
    // The services own these objects after Install, and the fixture keeps mere references. They
    // are in place before the body of the constructor runs.
    Screen& screen = LoadingServices::Install(std::make_unique<Screen>());
    const Around& around = GameForWorld::Install(std::make_unique<Around>());
    std::vector<std::string> events;
};

TEST_F(SceneSwitchTest, ASwitchTellsEachOfItsTurnsInOrder) {
    EXPECT_TRUE(CurrentScene().is_forbid_joystick_move()) << "there is no scene yet";
    EXPECT_TRUE(scenes.LoadScene(1, {}, {}));
    EXPECT_EQ(screen.shown, 1);
    EXPECT_TRUE(scenes.isLoadingState());
    Pass(2);
    EXPECT_THAT(Take(), ElementsAre("35 0", "36 0", "37 1"));
    EXPECT_EQ(screen.shown, 0);
    EXPECT_TRUE(engine::Object::Find("town"));
    EXPECT_EQ(CurrentScene().client().scene_name(), "Town");

    // Where he is already.
    EXPECT_FALSE(scenes.LoadScene(1, {}, {}));
    Pass(1);
    // The call is refused, but 35 is told all the same. Neither 36 nor 37 follows.
    EXPECT_THAT(Take(), ElementsAre("35 1"));

    // Another one that looks the same: the picture would blur for two seconds.
    EXPECT_TRUE(scenes.LoadScene(3, {}, {}));
    // Nothing is loaded, so there is no 36. The arrival falls between 1.9 and 2.2 seconds.
    Pass(1.9);
    EXPECT_THAT(Take(), ElementsAre("35 1"));
    Pass(0.3);
    EXPECT_THAT(Take(), ElementsAre("37 3"));
    EXPECT_EQ(screen.shown, 0);
}

TEST_F(SceneSwitchTest, ANewSwitchMeanwhileIsTheOneThatCounts) {
    scenes.LoadScene(1, {}, {});
    Pass(0.1);
    scenes.LoadScene(2, {}, {});
    Pass(3);
    // Scene 1 counts as the current one from the start of its load, hence "35 1", but its 37 never
    // comes.
    EXPECT_THAT(Take(), ElementsAre("35 0", "36 0", "35 1", "36 0", "37 2"));
    EXPECT_TRUE(engine::Object::Find("sea"));

    // The same resource under another id while it loads.
    scenes.LoadScene(1, {}, {});
    Pass(0.1);
    scenes.LoadScene(3, {}, {});
    Pass(3);
    // Unlike a switch on ground that already stands, this one begins its load anew and tells 36 a
    // second time.
    EXPECT_THAT(Take(), ElementsAre("35 2", "36 0", "35 1", "36 0", "37 3"));
}

TEST_F(SceneSwitchTest, WhoseNextSceneCannotBeFetchedArrivesWhereHeWasSentBefore) {
    const std::string sea = "scenes/sea.bundle";
    // The bundle is deleted and also listed as not yet fetched, so the switch to scene 2 has to
    // wait for a download.
    std::filesystem::remove(ResourcePath::persistentBundlePath() + "/" + sea);
    Common::Resource::ResourceProcessor::s_isPartial = true;
    MiniUpdateController::instance().TakeBack({{.bundleName = "another.bundle"}, {.bundleName = sea}});
    // The one loads; the other one looks like it.
    for (const int id : {1, 3}) {
        scenes.LoadScene(id, {}, {});
        // After so short a time neither scene has been reached, so there is still an arrival to
        // return to when the download fails.
        Pass(0.1);
        EXPECT_TRUE(scenes.LoadScene(2, {}, {}));
        EXPECT_EQ(screen.shown, 2);
        // The false reports that the download failed. The 37 that follows carries the earlier id
        // and not 2.
        MiniUpdateDelegate::GetInstance().OnResDownloaded(sea, false);
        Pass(3);
        EXPECT_THAT(Take(), Contains(engine::Format("37 {0}", id)));
        EXPECT_EQ(screen.shown, 0);
    }
}

TEST_F(SceneSwitchTest, WhateverFailsLeadsBackToTheLogin) {
    SceneSwitchHooks::Install(std::make_unique<Hooks>());
    scenes.LoadScene(1, {}, {});
    Pass(2);
    // Drops the arrival in scene 1, so that the last check finds a 37 only if a failed switch told
    // it.
    Take();
    const struct {
        int scene;
        // Scene 8 has no record: the call returns false at once and the scripts hear a message
        // with the id. Scene 6 has one but no bundle: the call returns true, and the login comes
        // between 59 and 61 seconds later.
        bool isReported, isLeft;
    } cases[] = {{.scene = 8, .isReported = true, .isLeft = false}, {.scene = 6, .isReported = false, .isLeft = true}};
    for (const auto& failure : cases) {
        // Forgets the calls of the round before, so that Heard speaks of this case alone.
        lua.TakeCalls();
        EXPECT_EQ(scenes.LoadScene(failure.scene, {}, {}), !failure.isReported);
        Pass(59, 0.5);
        EXPECT_FALSE(around.isAtLogin);
        Pass(2, 0.5);
        EXPECT_EQ(around.isAtLogin, failure.isLeft) << failure.scene;
        EXPECT_EQ(lua.Heard("CallMethodFromCS.ParseMsgCode(80018, {8})"), failure.isReported);
    }
    EXPECT_THAT(Take(), Not(Contains(testing::StartsWith("37"))));
}

TEST_F(SceneSwitchTest, TheLoginIsNotLeftForTheSakeOfAnEarlierLoad) {
    scenes.LoadScene(2, {}, {});
    Pass(0.1);
    int isReady = 0;
    scenes.LoadLoginScene(999, engine::Delegate<void()>([&] { ++isReady; }), true);
    // Longer than the minute after which a load that hangs leads to the login. The load of scene 2
    // must not run into that limit any more, nor tell its 37.
    Pass(70, 0.5);
    EXPECT_EQ(isReady, 1);
    EXPECT_FALSE(around.isAtLogin);
    EXPECT_TRUE(engine::Object::Find("town"));
    EXPECT_THAT(Take(), ElementsAre("35 0", "36 0"));
}

TEST_F(SceneSwitchTest, ALoginSceneThatComesTooLateIsNotTakenForTheCurrentOne) {
    int isReady = 0;
    scenes.LoadLoginScene(999, engine::Delegate<void()>([&] { ++isReady; }), false);
    scenes.LoadScene(2, {}, {});
    // Waits for the moment when the late town appears, for 100 frames at most.
    for (int i = 0; i < 100 && !engine::Object::Find("town"); ++i)
        Pass(0.05);
    Pass(0.5);
    // Scene 1 looks like the town, too. Were the late one taken for the current scene, there would
    // seem to be nothing to load.
    scenes.LoadScene(1, {}, {});
    Pass(4);
    EXPECT_TRUE(engine::Object::Find("town"));
    EXPECT_EQ(isReady, 0);
}

TEST_F(SceneSwitchTest, ANewcomersCutsceneComesBeforeTheGame) {
    lua.Run("CallMethodFromCS = {GetXinShouCinema = function() return 1 end}");
    Common::CinemaManager& cinema = Common::CinemaManager::GetInstance();
    GameSceneManager::s_firstEnter = true;
    SceneSwitchHooks::Install(std::make_unique<Hooks>());
    scenes.LoadScene(1, {}, {});
    // The cutscene lasts 4 seconds and is still running here. The 37 is held back until it has
    // ended, which the next three seconds cover.
    Pass(3);
    EXPECT_TRUE(cinema.isPlaying());
    EXPECT_TRUE(screen.isGoneAtOnce) << "it is seen from its beginning";
    EXPECT_THAT(Take(), ElementsAre("35 0", "36 0"));
    Pass(3);
    EXPECT_THAT(Take(), ElementsAre("37 1"));
    scenes.LoadScene(2, {}, {});
    Pass(2);
    EXPECT_THAT(Take(), ElementsAre("35 1", "36 0", "37 2")) << "only once";

    // One that never begins.
    GameSceneManager::s_firstEnter = true;
    scenes.LoadScene(1, {}, {});
    // A pause in each frame keeps the cutscene from getting under way. The panel stays for these
    // 2.5 seconds, and the long wait below ends with the arrival all the same.
    for (int frame = 0; frame < 50; ++frame) {
        Pass(0.05);
        cinema.PauseCurCutscene();
    }
    Take();
    EXPECT_NE(screen.shown, 0);
    Pass(62, 0.5);
    EXPECT_THAT(Take(), ElementsAre("37 1"));
    EXPECT_EQ(screen.shown, 0);
}

TEST_F(SceneSwitchTest, WhoWaitsForACutsceneMayBeSentOn) {
    lua.Run("CallMethodFromCS = {GetXinShouCinema = function() return 1 end}");
    SceneSwitchHooks::Install(std::make_unique<Hooks>());
    // Where it looks the same, and to the login.
    const std::function<void()> ways[] = {[&] { scenes.LoadScene(3, {}, {}); },
                                          [&] {
                                              scenes.Clear();
                                              scenes.LoadLoginScene(999, {}, true);
                                          }};
    for (const auto& goOn : ways) {
        // Each round starts by the sea, so that scene 1 really loads and its cutscene is waited
        // for again.
        scenes.LoadScene(2, {}, {});
        Pass(2);
        GameSceneManager::s_firstEnter = true;
        scenes.LoadScene(1, {}, {});
        // Stops in the first frame in which the cutscene counts as playing, while the panel is
        // still shown. That is the short time in which he is sent on.
        for (int i = 0; i < 60 && !GameSceneManager::s_CinemaPlaying; ++i)
            Pass(0.05);
        EXPECT_NE(screen.shown, 0);
        goOn();
        Pass(3);
        EXPECT_EQ(screen.shown, 0);
    }
}

TEST_F(SceneSwitchTest, APlaceOfTheSceneLetsTheCameraGoAgain) {
    CameraControl& camera = MakeCameraRig();
    const auto asked = [&] {
        // This applies the state that was asked for last.
        camera.SetLockSetting(!camera.lockSetting());
        return camera.GetCurCameraStateName();
    };
    scenes.LoadScene(1, {}, {});
    Pass(2);
    camera.EnterPlace("High");
    // The place is still there, and he walks out of it.
    scenes.LoadScene(3, {}, {});
    Pass(3);
    camera.LeavePlace();
    // Each call of asked turns the lock setting over: the first one locks, hence "Normal_L", and
    // the second one unlocks, hence "Normal".
    EXPECT_EQ(asked(), "Normal_L");
    camera.EnterPlace("High");
    // He never leaves the place here. Going to another ground has to end it for him, or "High"
    // would stay.
    scenes.LoadScene(2, {}, {});
    Pass(3);
    EXPECT_EQ(asked(), "Normal");
}

TEST_F(SceneSwitchTest, TheViewOfASceneStaysThere) {
    CameraControl& camera = MakeCameraRig();
    // Whether the player has locked his own view or not.
    for (const bool isLocked : {false, true}) {
        camera.SetLockSetting(isLocked);
        scenes.LoadScene(10, {}, {});
        Pass(2);
        EXPECT_EQ(camera.GetCurCameraStateName(), "High");
        scenes.LoadScene(1, {}, {});
        Pass(2);
        EXPECT_EQ(camera.GetCurCameraStateName(), isLocked ? "Normal_L" : "Normal");
        // The scene's own view must not leave a lock behind, whichever setting the round began
        // with.
        camera.SetLockSetting(false);
        EXPECT_FALSE(camera.isLockCamera());
    }
    scenes.LoadScene(10, {}, {});
    Pass(2);
    // A skill has shown itself by another camera. The next scene is on the same ground.
    camera.GetObject().SetActive(false);
    // Scenes 10 and 2 share the sea. The camera has to be back within the call, as no frame passes
    // before the checks.
    scenes.LoadScene(2, {}, {});
    EXPECT_TRUE(camera.GetObject().IsActive());
    EXPECT_EQ(camera.GetCurCameraStateName(), "Normal");
}

TEST_F(SceneSwitchTest, ASceneShowsItsOwnCutsceneOnce) {
    ClientDataManager& played = ClientDataManager::GetInstance();
    // With empty data from the server no cutscene counts as played.
    played.InitializeServerData({});
    Common::CinemaManager& cinema = Common::CinemaManager::GetInstance();
    // Another one that began before the scene stood: this one's turn comes with the next visit.
    scenes.LoadScene(9, {}, {});
    cinema.PlayCutscene(1);
    Pass(3);
    EXPECT_FALSE(played.IsCinemaPlayed(1));
    // Scene 1 lies between the visits, because a call for the scene where he already is would be
    // refused. The first visit plays the cutscene, and the second one finds it marked as played.
    for (const bool isNew : {true, false}) {
        scenes.LoadScene(1, {}, {});
        Pass(2);
        scenes.LoadScene(9, {}, {});
        Pass(3);
        EXPECT_EQ(cinema.isPlaying(), isNew);
        EXPECT_TRUE(played.IsCinemaPlayed(1));
    }
}

TEST_F(SceneSwitchTest, AfterACutsceneTheSceneHasItsMusicBack) {
    ClientDataManager::GetInstance().InitializeServerData({});
    scenes.LoadScene(9, {}, {});
    // By now the cutscene is more than a second old and has put on its own music. Four more
    // seconds take it past its end, and the scene's music 5 returns.
    Pass(3.5);
    EXPECT_EQ(Music(), 12);
    Pass(4);
    EXPECT_EQ(Music(), 5);
    // After one that is silent, too.
    scenes.LoadScene(11, {}, {});
    Pass(3.5);
    EXPECT_EQ(Music(), 0);
    Pass(4);
    EXPECT_EQ(Music(), 6);
}

}

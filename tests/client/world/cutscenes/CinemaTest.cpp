#include <gmock/gmock.h>

#include "client/core/base/ClientEventManager.h"
#include "client/core/neighbours/PanelServices.h"
#include "client/platform/media/MediaTypes.h"
#include "client/platform/media/VideoMgr.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/loading/ResourceProcessor.h"
#include "client/resources/typed/CinemaResManager.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/cutscenes/CinemaManager.h"
#include "client/world/cutscenes/CutsceneItems.h"
#include "engine/audio/AudioTypes.h"
#include "engine/film/FilmTypes.h"
#include "engine/render/Environment.h"
#include "engine/timeline/TimelineTypes.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/sound/SoundFiles.h"
#include "tests/support/world/CameraRig.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

using Common::CinemaManager;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// A cutscene of four seconds with a wolf, a player who can be replaced, and a bit of everything that they can do.
class CinemaTest : public WorldFixture {
protected:
    // Holds the names of the panels that are open now, not a history. Tests compare the whole set,
    // so a panel that is left open makes them fail.
    struct Panels : PanelServices {
        void ShowUIPanel(const std::string& panel, bool active, const std::string&) override {
            // insert and erase return different types, so both are cast to void to fit into one
            // conditional expression.
            active ? void(open.insert(panel)) : void(open.erase(panel));
        }
        std::set<std::string> open;
    };
    // The flags start with the values of a world in which no cutscene runs: nobody watches, and
    // shadows are shown.
    struct Entities : TestEntities {
        void SetWatchesCutscene(bool watches) override { isWatching = watches; }
        void ShowShadows(bool show) override { hasShadows = show; }
        // Notes each id in the order of the requests. The 2 and 3 it returns are the same numbers
        // as the style and occu in the configuration below, so a copied player finds the clips and
        // voices listed there.
        PlayerCopy CopyOfPlayer(std::int32_t roleId, bool) override {
            copied.push_back(roleId);
            return {Common::ActorManager::GetInstance().GetCharacterInstance(FigureWorld::Dressed("coat")), 2, 3};
        }
        bool isWatching = false, hasShadows = true;
        std::vector<int> copied;
    };

    CinemaTest() {
        // The bundle names its components by type, so the types have to be known before it is
        // loaded.
        engine::AddTimelineTypes();
        engine::AddAudioTypes();
        // Times are seconds on the timeline. The fog runs from 1 to 2 and the mist from 1.1 to
        // 3.1, so the two overlap and the environment must still return to its old state. The
        // voice starts at 0.2, the letter and the film last from 0.5 to 1.5, and the aside at 2.5
        // halts everything until it is continued. The aside named silent has no text and must not
        // halt anything. The player is listed twice as replaceable, which makes two places.
        const std::string cutscene = R"({
            "components": [
                {"type": "Ombrin.CutsceneInfo", "fields": {"timeline": "", "actors": "", "effects": ""}},
                {"type": "engine.Timeline", "fields": {"duration": 4}},
                {"type": "Ombrin.Common.CutsceneActorGroup",
                 "fields": {"players": ["player"], "npcs": ["wolf", "nobody"], "replaceable": ["player", "player"]}},
                {"type": "Ombrin.Common.CutsceneFxGroup", "fields": {"effects": ["spark"]}}],
            "children": [
                {"name": "wolf", "components": [{"type": "Ombrin.Common.CutsceneNpc", "fields": {"model": "wolf"}}]},
                {"name": "nobody", "components": [{"type": "Ombrin.Common.CutsceneNpc", "fields": {"model": "none"}}]},
                {"name": "player",
                 "components": [{"type": "Ombrin.Common.CutscenePlayer", "fields": {"model": "hero", "body": "robe"}}]},
                {"name": "spark", "components": [{"type": "Ombrin.Common.CutsceneFx"}]},
                {"name": "fog", "components": [
                    {"type": "Ombrin.ModifyFogAction", "fields": {"time": 1, "length": 1, "fog": {"isOn": true}}}]},
                {"name": "mist", "components": [
                    {"type": "Ombrin.ModifyFogAction", "fields": {"time": 1.1, "length": 2, "fog": {"isOn": true}}}]},
                {"name": "aside", "components": [{"type": "Ombrin.PlayAsideEvent", "fields": {"time": 2.5, "text": 7}}]},
                {"name": "voice", "components": [{"type": "Ombrin.PlayVoiceAction",
                    "fields": {"time": 0.2, "length": 2, "actor": "player", "voice": "oh"}}]},
                {"name": "letter", "components": [{"type": "Ombrin.ShowPanelAction",
                    "fields": {"time": 0.5, "length": 1, "panel": "LetterPanel", "parameter": 5}}]},
                {"name": "film", "components": [{"type": "Ombrin.PlayVideoAction",
                    "fields": {"time": 0.5, "length": 1, "film": "memory"}}]},
                {"name": "silent", "components": [{"type": "Ombrin.PlayAsideEvent", "fields": {"time": 0.5}}]}
            ]})";
        world.Write("prefab/cinema/arrival.bundle", {{"arrival.object", cutscene}});
        world.WriteObject("prefab/cinema/broken.bundle");
        world.Write("prefab/audio/oh_2.bundle", {{"oh_2.wav", engine::MakeWav(engine::Tone(0.6, 8000), 8000)}});
        world.Start();
        // Ids 1 and 2 share a bundle and differ only in the rules for skipping. Id 3 leads to an
        // object that is no cutscene, and id 4 to a bundle that isn't written. Two entries have
        // occu 3, to show which of them a lookup uses.
        Configure({}, {{"CfgCinemaConfig", "cinema_config", R"(
                          cutscene { id: 1 res: "arrival" } cutscene { id: 2 res: "arrival" skip_time: 3 enable_skip: false }
                          cutscene { id: 3 res: "broken" } cutscene { id: 4 res: "missing" })"},
                       {"CfgRoleAnimConfig", "role_anim_config", R"(role_info { style: 2
                          weapon_info { occu: 3 animation { name: "greet" res_name: "bow" } }
                          weapon_info { occu: 3 animation { name: "walk" res_name: "run" } } })"},
                       {"CfgCinemaVoiceConfig", "cinema_voice_config",
                        R"(voice_info { style: 2 voice { name: "oh" res_name: "oh_2" } })"}});
        MakeCameraRig();
    }

    // Returns whether the manager accepted the cutscene, not whether it began. The two counters
    // tell when it begins and ends.
    bool Play(int id) {
        const engine::Delegate<void()> ended([this] { ++finished; });
        return cinema.PlayCutscene(id, {}, engine::Delegate<void()>([this] { ++begun; }), ended);
    }
    // Runs frames of 0.05 seconds. Sums of 0.05 aren't exact, so a span may take one frame more
    // than expected; times that tests check should keep some distance from the edges of an action.
    static void Pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.05)
            FigureWorld::Frame(0.05);
    }
    // Gives up after 60 frames without failing, so a test has to check for itself that the
    // cutscene runs.
    void AwaitBegin() {
        for (int i = 0; i < 60 && !cinema.isPlaying(); ++i)
            Pass(0.05);
    }
    // A cutscene hides the world by taking all layers from the camera, so a single layer left is
    // enough to count as seen.
    static bool IsWorldSeen() { return engine::Object::FindComponent<engine::Camera>()->layers.bits != 0; }
    // The check for the object by its path also catches a cutscene that has ended but was not
    // destroyed.
    void ExpectAllAsBefore() {
        EXPECT_TRUE(IsWorldSeen());
        EXPECT_TRUE(entities.hasShadows);
        EXPECT_FALSE(entities.isWatching);
        EXPECT_THAT(panels.open, IsEmpty());
        EXPECT_FALSE(engine::Environment::Now().fog.isOn);
        EXPECT_FALSE(engine::Object::Find("Cinema_Root/arrival"));
        EXPECT_FALSE(cinema.isPlaying());
    }

    Panels& panels = PanelServices::Install(std::make_unique<Panels>());
    Entities& entities = EntitiesForWorld::Install(std::make_unique<Entities>());
    CinemaManager& cinema = CinemaManager::GetInstance();
    int begun = 0, finished = 0;
};

TEST_F(CinemaTest, ItTakesTheWorldAndGivesItBack) {
    EXPECT_TRUE(Play(1));
    // The first one is still loading here, and that is enough to refuse a second.
    EXPECT_FALSE(Play(2)) << "one at a time";
    EXPECT_THAT(panels.open, ElementsAre("CinemaLoadingPanel"));
    EXPECT_TRUE(entities.isWatching);
    AwaitBegin();
    EXPECT_EQ(begun, 1);
    EXPECT_THAT(panels.open, ElementsAre("CinemaPanel"));
    EXPECT_FALSE(IsWorldSeen() || entities.hasShadows);
    EXPECT_TRUE(engine::Object::Find("Cinema_Root/arrival/wolf")->GetComponentInChildren<engine::Animator>());
    Pass(1.2);
    EXPECT_TRUE(engine::Environment::Now().fog.isOn);

    // The flag is cleared by hand, as if the new connection knew nothing of the cutscene. The
    // event must make the manager set it again.
    entities.isWatching = false;
    Common::ClientEvent::ClientEventManager::Raise(Common::ClientEvent::CE_User_Build_End);
    EXPECT_TRUE(entities.isWatching) << "he lost the connection, and has it back";

    // The timeline would be at about 2.7 now, but the aside at 2.5 has halted it.
    Pass(1.5);
    EXPECT_FALSE(cinema.isPlaying()) << "somebody speaks";
    EXPECT_TRUE(lua.Heard("CallMethodFromCS.PlayCutsceneAside(7)"));
    EXPECT_FALSE(lua.Heard("CallMethodFromCS.PlayCutsceneAside(0)"));
    EXPECT_TRUE(lua.Heard("CallMethodFromCS.ShowPanel(\"LetterPanel\", 1, 5)"));
    // These two seconds must not count. From 2.5 the next 1.2 lead to 3.7, just short of the end
    // at 4, and another 0.5 go past it.
    Pass(2);
    cinema.ContinueCurCutscene();
    Pass(1.2);
    EXPECT_TRUE(cinema.isPlaying());
    EXPECT_EQ(finished, 0);
    Pass(0.5);
    EXPECT_EQ(finished, 1);
    ExpectAllAsBefore();
}

TEST_F(CinemaTest, WhoeverSkipsItGoesWhereItsAuthorLetsHim) {
    Play(1);
    AwaitBegin();
    Pass(1.2);
    // Id 1 has no skip_time, so a skip ends it at once and reports the end.
    cinema.SkipCutScene();
    EXPECT_EQ(finished, 1);
    ExpectAllAsBefore();

    Play(2);
    // The answer comes from the configuration, so it is already there while the cutscene loads.
    EXPECT_FALSE(cinema.EnableSkipCurCutscene());
    AwaitBegin();
    // SkipCutScene works although skipping isn't enabled for id 2; whoever offers the skip has to
    // ask EnableSkipCurCutscene first. It jumps to 3, and half a second later there is no
    // skip_time ahead, so the second skip ends the cutscene.
    cinema.SkipCutScene();
    EXPECT_TRUE(cinema.isPlaying()) << "past the aside, which would have stopped it";
    Pass(0.5);
    cinema.SkipCutScene();
    EXPECT_EQ(finished, 2) << "this time there is nothing left to skip to";
}

// Clear drops a cutscene without reporting its end, while StopCurCutscene reports it once.
// ReallyPlayCutscene, called while the cutscene still loads, ends it and reports that too.
TEST_F(CinemaTest, WhatEndsItLeavesNothingBehind) {
    const struct {
        const char* what;
        double after;
        void (*end)(CinemaManager&);
        int finished;
    } cases[] = {
        {"another scene while it loads", 0, [](CinemaManager& all) { all.Clear(); }, 0},
        {"another scene while it plays", 1.5, [](CinemaManager& all) { all.Clear(); }, 0},
        {"a script that can't wait for it", 0, [](CinemaManager& all) { all.ReallyPlayCutscene(); }, 1},
        {"a script", 1.5, [](CinemaManager& all) { all.StopCurCutscene(); }, 1},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        finished = 0;
        ASSERT_TRUE(Play(1));
        // Zero means that the end comes while it is still loading, so there is no beginning to
        // wait for.
        if (each.after > 0) {
            AwaitBegin();
            Pass(each.after);
        }
        each.end(cinema);
        // Leaves time for a load that finishes late, which must not bring the cutscene back.
        Pass(2);
        EXPECT_EQ(finished, each.finished);
        EXPECT_TRUE(IsWorldSeen() && entities.hasShadows);
        EXPECT_FALSE(entities.isWatching || cinema.isPlaying());
        EXPECT_THAT(panels.open, IsEmpty());
    }
    EXPECT_TRUE(Play(3)) << "it is no cutscene, but who knows that?";
    Pass(1);
    // The count was 1 after the last case. The cutscene that could not be shown reports its end as
    // well, so whoever waits for it can go on.
    EXPECT_EQ(finished, 2);
    EXPECT_THAT(panels.open, IsEmpty());
    Common::Resource::ResourceProcessor::s_isPartial = true;
    // Id 4 is configured but has no bundle, id 5 isn't configured at all.
    EXPECT_FALSE(Play(4) || Play(5)) << "missing, unknown";
}

TEST_F(CinemaTest, LowMemoryLeavesItAlone) {
    Play(1);
    // Resources are unloaded once during loading and once during play, since the cutscene holds on
    // to them in both phases.
    Common::ResourceManager::UnLoadAllRes(false);
    AwaitBegin();
    ASSERT_TRUE(cinema.isPlaying()) << "it was still loading";
    Common::ResourceManager::UnLoadAllRes(false);
    Pass(1);
    EXPECT_TRUE(cinema.isPlaying());
    cinema.StopCurCutscene();
    EXPECT_EQ(finished, 1);
    ExpectAllAsBefore();
}

TEST_F(CinemaTest, OneThatIsStoppedBeforeItBeginsLeavesNoScreen) {
    // The stop comes from within the manager's own callback, after loading and before the
    // beginning. The manager must notice on return that the cutscene is gone, or it would open its
    // panel with nobody left to close it.
    const engine::Delegate<void(const CutsceneInfo&)> loaded([this](const CutsceneInfo&) { cinema.StopCurCutscene(); });
    cinema.PlayCutscene(1, loaded, {}, engine::Delegate<void()>([this] { ++finished; }));
    Pass(1);
    EXPECT_EQ(finished, 1);
    ExpectAllAsBefore();
}

TEST_F(CinemaTest, APauseBeforeItBeginsHoldsUntilItIsContinued) {
    Play(1);
    // Waits for the root object, so that the pause comes after loading has got that far. The
    // counter ends the loop if the cutscene has begun already.
    for (int i = 0; i < 60 && begun == 0 && !engine::Object::Find("Cinema_Root"); ++i)
        Pass(0.05);
    cinema.PauseCurCutscene();
    cinema.ContinueCurCutscene();
    AwaitBegin();
    EXPECT_TRUE(cinema.isPlaying());
}

TEST_F(CinemaTest, ItCanBeFetchedBefore) {
    // The two that can't be fetched come first, to show that they don't keep the third from being
    // fetched.
    for (const int id : {4, 5, 1})
        cinema.PreloadCutscene(id);
    Pass(1);
    EXPECT_TRUE(PackageWorld::IsOpen("prefab/cinema/arrival.bundle"));
    EXPECT_FALSE(entities.isWatching);
    EXPECT_THAT(panels.open, IsEmpty());
    Play(1);
    AwaitBegin();
    EXPECT_TRUE(cinema.isPlaying());
}

TEST_F(CinemaTest, PlayersTakeThePlacesOfFigures) {
    // The script offers three players for two places, so the third must not be copied. The number
    // of places is passed to the script as well.
    lua.Run("CallMethodFromCS = {GetCinemaReplayRoleIDList = function() return {501, 502, 503} end}");
    cinema.PlayCinemaNotice(1, "friends");
    AwaitBegin();
    EXPECT_THAT(entities.copied, ElementsAre(501, 502)) << "there are two places";
    EXPECT_TRUE(lua.Heard("CallMethodFromCS.GetCinemaReplayRoleIDList(\"friends\", 2)"));
}

TEST_F(CinemaTest, PlayersHaveTheirOwnClipsAndVoices) {
    EXPECT_EQ(cinema.GetPlayerRealAnimRes(2, 3, "greet"), "bow");
    // The clip for walk stands in the second entry with occu 3, which isn't searched, so the name
    // comes back unchanged. An unknown style or voice falls back to the given name in the same
    // way.
    EXPECT_EQ(cinema.GetPlayerRealAnimRes(2, 3, "walk"), "walk") << "only the first entry of a weapon counts";
    EXPECT_EQ(cinema.GetPlayerRealAnimRes(1, 3, "greet"), "greet");
    EXPECT_EQ(cinema.GetPlayerRealVoiceRes(2, "oh"), "oh_2");
    EXPECT_EQ(cinema.GetPlayerRealVoiceRes(2, "ah"), "ah");

    // Whoever has no class has no voice.
    for (const bool isPlayer : {false, true}) {
        // The first round has no list of players, so the figure from the bundle keeps its place
        // and has no voice. The second puts in a copy with style 2, for which oh becomes oh_2.
        lua.Run(isPlayer ? "CallMethodFromCS = {GetCinemaReplayRoleIDList = function() return {501} end}" : "");
        cinema.PlayCinemaNotice(1, "");
        AwaitBegin();
        const auto isHeard = [] {
            const auto source = engine::Object::FindComponent<engine::AudioSource>();
            return source && source->IsPlaying();
        };
        // The voice may start some frames late. In the silent round all 30 frames pass, which is
        // 1.5 seconds and still well before the aside at 2.5.
        for (int i = 0; i < 30 && !isHeard(); ++i)
            Pass(0.05);
        EXPECT_EQ(isHeard(), isPlayer);
        cinema.PauseCurCutscene();
        Pass(0.1);
        EXPECT_FALSE(isHeard());
        cinema.ContinueCurCutscene();
        Pass(0.1);
        EXPECT_EQ(isHeard(), isPlayer);
        // Without this the next round would be refused, as only one cutscene runs at a time.
        cinema.StopCurCutscene();
    }
}

// The layer of the action selects one of the animators on the object, counted from 0. With layer 1
// the second goes to open and the first must stay as it is.
TEST_F(CinemaTest, APlaceWithoutAModelHasALayerForEachOfItsAnimators) {
    using engine::Animator;
    const engine::Ref<engine::Object> gate =
        Make(R"({"components":[{"type":"engine.Animator"},{"type":"engine.Animator"},
        {"type":"Ombrin.Common.CutsceneNpc","fields":{"animator":""}},
        {"type":"Ombrin.PlayActorAnimatorAction","fields":{"actor":"","animation":"open","layer":1}}]})");
    const auto controller = engine::MakeAsset<engine::AnimatorController>();
    controller->states = {{"shut", {}}, {"open", {}}};
    for (const engine::Ref<Animator>& layer : gate->GetComponents<Animator>())
        layer->SetController(controller);
    gate->GetComponent<PlayActorAnimatorAction>()->Begin();
    std::vector<bool> areOpen;
    for (const engine::Ref<Animator>& layer : gate->GetComponents<Animator>())
        areOpen.push_back(layer->CurrentState().nameHash == engine::AnimatorController::Hash("open"));
    EXPECT_THAT(areOpen, ElementsAre(false, true));
}

TEST_F(CinemaTest, AFilmRunsWithinIt) {
    engine::AddFilmTypes();
    AddMediaTypes();
    engine::ReplaceFile(ResourcePath::persistentBundlePath() + "/video/memory.mp4",
                        *engine::ReadFile(SourceFolder() + "/tests/engine/film/colours.mp4"));
    // The object made here carries the VideoMgr that instance returns in the next statement, so it
    // has to come first.
    Make(R"({"components":[{"type":"engine.AudioSource"},{"type":"engine.VideoPlayer"},
        {"type":"Ombrin.VideoMgr","fields":{"mVideoPlayer":"","mVideoAudioSource":""}}]})");
    const VideoMgr& films = *VideoMgr::instance();
    Play(1);
    AwaitBegin();
    EXPECT_FALSE(films.GetVideoPlayStatus());
    // The film belongs to the span from 0.5 to 1.5: at about 1 it runs, at about 1.7 the action
    // has ended it.
    Pass(1);
    EXPECT_TRUE(films.GetVideoPlayStatus());
    Pass(0.7);
    EXPECT_FALSE(films.GetVideoPlayStatus()) << "its time is over, though it lasts two seconds";
    cinema.StopCurCutscene();
}

}

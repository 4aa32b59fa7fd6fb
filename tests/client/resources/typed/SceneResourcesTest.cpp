/*
 * Checks scene changes made by SceneResManager: what is loaded, reported, shown and released, also
 * when a change fails, is interrupted or is overtaken by another request. The fixture writes small
 * scene and effect packages that share dependencies, then starts the world. Tests request scenes
 * through Load and step frames, since a change is spread over many of them. Results are read from
 * the list of finished scenes, the recorded Lua calls, the scene hooks and the packages still
 * open.
 */
#include <gmock/gmock.h>

#include "client/resources/typed/FxResManager.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/resources/typed/SceneResManager.h"
#include "client/resources/typed/SceneSwitchHooks.h"
#include "engine/assets/PackageStore.h"
#include "engine/audio/AudioTypes.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scenes/Scenes.h"
#include "tests/support/lua/LuaCallRecorder.h"
#include "tests/support/resources/PackageWorld.h"

namespace Ombrin::Common::Resource {

using testing::ElementsAre;
using testing::IsEmpty;

// A scene whose stones are there when it has come.
struct Quarry final : SceneNodes {
    // Builds four children that differ in just what decides about batching. Each has its own mesh
    // but all share one material, so the material cannot keep them apart. The wheel stands out by
    // its tag and the hill by its 1025 vertices. The two stones have neither trait.
    void StartDynamicLoadNode() override {
        const auto material = engine::MakeAsset<engine::Material>(engine::Shader::Find("Scene/Lit"));
        const struct {
            const char *name, *tag;
            std::size_t corners;
        } things[] = {{"stone", "", 3}, {"second stone", "", 3}, {"wheel", "Dynamic_Obj", 3}, {"hill", "", 1025}};
        for (const auto& thing : things) {
            const auto mesh = engine::MakeAsset<engine::Mesh>();
            mesh->SetPositions(std::vector<engine::Vector3>(thing.corners));
            // One triangle is enough, even for the hill: its size lies in the number of vertices,
            // not in what is drawn.
            mesh->SetIndices(0, std::vector<std::uint32_t>{0, 1, 2});
            const auto object = engine::Object::Create(thing.name, &GetTransform());
            object->SetTag(thing.tag);
            const auto renderer = object->AddComponent<engine::MeshRenderer>();
            renderer->SetMesh(mesh);
            renderer->SetMainMaterial(material);
        }
    }
};

// Carries no data. It exists to be referenced, so that a test can see whether it is still alive.
struct Stone final : engine::Asset {};

// Refers to a Stone from another package. The yard scene and the dust effect both contain a Wall,
// which makes the stone shared between a scene and an effect.
struct Wall final : engine::Component {
    engine::Ref<Stone> stone;
    static void Fields(engine::FieldList& fields) { fields.Add("stone", &Wall::stone); }
};

class SceneResourcesTest : public testing::Test {
protected:
    // Remembers the last call of ShowScene. It starts as shown, so a test sees false only after a
    // change has hidden the scene.
    struct Hooks : SceneSwitchHooks {
        void ShowScene(bool show) override { isShown = show; }
        bool isShown = true;
    };

    SceneResourcesTest() {
        AddResourceTypes();
        engine::Types::Add<SceneNodes>();
        engine::AddAudioTypes();
        // Three scenes of the same build, all depending on tree.bundle. Each has two roots: one
        // named after the scene, by which tests recognise it, and a NodeLevelInfo with the
        // children "high" and "gate".
        for (const std::string name : {"town", "sea", "hill"}) {
            const std::string root = R"({"name":"NodeLevelInfo","components":[{"type":"Ombrin.SceneNodes",
                "fields":{"high":"NodeLevelInfo/high"}}],"children":[{"name":"high"},{"name":"gate","components":[{"type":"engine.AudioSource"}]}]})";
            m_world.Write("scenes/" + name + ".bundle",
                          {{name + ".scene", R"({"children":[{"name":")" + name + R"("},)" + root + "]}"}},
                          {"tree.bundle"});
        }
        engine::Types::Add<Quarry>();
        m_world.Write(
            "scenes/quarry.bundle",
            {{"quarry.scene",
              R"({"children":[{"name":"NodeLevelInfo","components":[{"type":"Ombrin.Common.Resource.Quarry"}]}]})"}});
        engine::Types::Add<Stone>();
        engine::Types::Add<Wall>();
        // The same text goes into the yard scene and the dust effect, so both point to the one
        // stone in stone.bundle.
        const std::string wall =
            R"("components":[{"type":"Ombrin.Common.Resource.Wall","fields":{"stone":"stone.bundle:stone"}}])";
        m_world.Write("stone.bundle", {{"stone.data", R"({"type":"Ombrin.Common.Resource.Stone"})"}});
        m_world.Write("scenes/yard.bundle", {{"yard.scene", R"({"children":[{"name":"yard",)" + wall + "}]}"}},
                      {"stone.bundle"});
        m_world.Write("prefab/fx/dust.bundle", {{"dust.object", "{" + wall + "}"}}, {"stone.bundle"});
        m_world.WriteObject("tree.bundle");
        m_world.WriteObject("prefab/fx/hit.bundle");
        m_world.Start();
    }
    SceneResManager& Manager() { return SceneResManager::GetInstance(); }
    // The name is recorded when the scene's callback runs, so m_loaded lists finished changes in
    // their order. A request that fails or is replaced leaves no entry.
    void Load(const std::string& name, bool returnLogin = false) {
        Manager().LoadScene(name, SceneResManager::SceneCallback([this, name] { m_loaded.push_back(name); }), false,
                            returnLogin);
    }
    // Tests the condition before each step, so one that already holds costs no frame. It gives up
    // after 100 frames and returns the last state, which lets the caller's assertion fail instead
    // of hanging.
    bool StepUntil(const std::function<bool()>& isTrue) {
        for (int frame = 0; frame < 100 && !isTrue(); ++frame)
            m_world.Step();
        return isTrue();
    }
    // The names keep the order of the store, so comparing two results checks the order as well.
    static std::vector<std::string> OpenPackages() {
        std::vector<std::string> names;
        for (const auto& package : engine::PackageStore::All())
            names.push_back(package->Name());
        return names;
    }

    PackageWorld m_world;
    LuaCallRecorder m_lua;
    // The installed object is owned elsewhere; this reference is just for reading what it
    // recorded.
    Hooks& m_hooks = SceneSwitchHooks::Install(std::make_unique<Hooks>());
    std::vector<std::string> m_loaded;
};

TEST_F(SceneResourcesTest, ASwitchLeavesNoPackageBehind) {
    const std::vector<std::string> before = OpenPackages();
    // An effect is loaded and disposed of so that its package stays open. As the list was taken
    // before this, the switch has to close that package too.
    const LoadingTaskPtr unused = ResourceProcessor::GetInstance().CreateResLoadingTask(
        "prefab/fx/hit.bundle", "hit", {}, EAssetType::EAsset_Particle);
    m_world.Step(5);
    unused->Dispose(Unused::StaysOpen);

    Load("town");
    float progress = 0;
    // Single steps let the progress be compared frame by frame: it may stand still but must not
    // fall, and it has to end at 1.
    for (int i = 0; i < 60; ++i) {
        m_world.Step();
        const float next = Manager().cur_progress();
        EXPECT_GE(next, progress);
        progress = next;
    }
    EXPECT_THAT(m_loaded, ElementsAre("town"));
    EXPECT_EQ(progress, 1);
    EXPECT_TRUE(engine::Object::Find("town"));
    // The scene's objects exist while its own package and tree.bundle are closed again.
    EXPECT_EQ(OpenPackages(), before);

    const auto fire = engine::Object::FindComponent<engine::AudioSource>();
    // The package gives the audio source no fields, so this volume was not read from it. A later
    // change has to reach sources already in the scene.
    EXPECT_EQ(fire->Volume(), 0.3f);
    Manager().OnMusicVolumeChange(0.7f);
    EXPECT_EQ(fire->Volume(), 0.7f);
    // A name without an object is passed over and does not stop the others.
    Manager().DisableObjs({"gate", "nothing"}, true);
    EXPECT_FALSE(engine::Object::Find("NodeLevelInfo")->GetTransform().Find("gate")->GetObject().IsActive());
    Manager().SetSceneQuality(EDeviceLevel::Zhong);
    // The gate was inactive and yet found by the same kind of search, so finding nothing here
    // means that the node is gone, not just switched off.
    EXPECT_FALSE(engine::Object::Find("NodeLevelInfo")->GetTransform().Find("high"));

    Load("sea");
    m_world.Step(60);
    EXPECT_FALSE(engine::Object::Find("town"));
    EXPECT_TRUE(engine::Object::Find("sea"));
    EXPECT_EQ(OpenPackages(), before);
}

TEST_F(SceneResourcesTest, WhatIsSmallAndLiesStillIsDrawnAsOne) {
    const auto drawnWithOthers = [] {
        std::vector<std::string> names;
        for (const auto& renderer : engine::Object::FindComponents<engine::MeshRenderer>()) {
            // A renderer that a batch has taken over no longer draws by itself, and this flag
            // shows it.
            if (renderer->IsLeftOut(engine::LeftOutBy::Batch))
                names.push_back(renderer->GetObject().Name());
        }
        return names;
    };
    Load("quarry");
    m_world.Step(60);
    EXPECT_THAT(drawnWithOthers(), ElementsAre("stone", "second stone"));
}

TEST_F(SceneResourcesTest, KeepsWhatSomebodyElseUsesTooAndLetsGoOf) {
    FxResManager& effects = FxResManager::GetInstance();
    // The stone is shared in three orders. With 0 the effect is there before the yard is
    // requested, with 2 it is requested during the change, and with 80 after the yard has come.
    for (const int framesBefore : {0, 2, 80}) {
        Load("sea");
        m_world.Step(80);
        // Counted in the sea scene before the yard or the effect is loaded. The same count at the
        // end of the pass shows that nothing of either is left.
        const std::size_t before = engine::Assets::Count();
        engine::Ref<engine::Object> dust;
        const FxResManager::FxResComplete take([&dust](const std::string&, const engine::Ref<engine::Object>& object) {
            // Stores the object and reports in the same expression whether there was one.
            return (dust = object) != nullptr;
        });
        if (framesBefore == 0) {
            effects.LoadRes("dust", take);
            m_world.Step(10);
            // Without this the effect would go with the sea scene, and the case of an earlier user
            // would not be tested.
            dust->Persist();
        }
        Load("yard");
        m_world.Step(framesBefore);
        if (framesBefore > 0)
            effects.LoadRes("dust", take);
        m_world.Step(80);
        // The effect is given up while the yard still stands. Clearing must take the effect's
        // share and leave the stone to the wall.
        effects.AddCache("dust", dust);
        effects.ClearAllUselessRes();
        m_world.Step(2, 20);
        const auto yard = engine::Object::FindComponent<Wall>();
        ASSERT_TRUE(yard);
        EXPECT_TRUE(yard->stone) << framesBefore;
        // The stone outlives its package: the asset stays in use though the file is closed.
        EXPECT_FALSE(m_world.IsOpen("stone.bundle"));

        Load("sea");
        m_world.Step(80);
        EXPECT_EQ(engine::Assets::Count(), before);
    }
}

TEST_F(SceneResourcesTest, ASceneWhereNobodyCanWalkIsNotShown) {
    engine::Types::Add<engine::NavigationSurface>();
    // The surface names a mesh that this package does not contain, so the scene loads but has no
    // ground to walk on.
    m_world.Write("scenes/bog.bundle",
                  {{"bog.scene", R"({"children":[{"name":"bog","components":[{"type":"engine.NavigationSurface",
                      "fields":{"mesh":":bog-navigation"}}]}]})"}});
    m_world.Start();
    Load("bog");
    m_world.Step(60);
    EXPECT_FALSE(engine::Object::Find("bog"));
    // The failure is reported to Lua, and the scene's callback does not run.
    EXPECT_THAT(m_lua.TakeCalls(), ElementsAre("CallMethodFromCS.LoadSceneFailed(2)"));
    EXPECT_THAT(m_loaded, IsEmpty());
}

// While town is loading, hill replaces the waiting sea. Town still finishes, and sea is neither
// loaded nor reported.
TEST_F(SceneResourcesTest, TheLastRequestDuringAChangeComesNext) {
    Load("town");
    m_world.Step(2);
    Load("sea");
    Load("hill");
    m_world.Step(100);
    EXPECT_THAT(m_loaded, ElementsAre("town", "hill"));

    Load("hill");
    m_world.Step(2);
    // Asking for the scene that is already there is answered within two frames. ReloadScene, in
    // contrast, starts a real change.
    EXPECT_THAT(m_loaded, ElementsAre("town", "hill", "hill"));
    Manager().ReloadScene({});
    EXPECT_TRUE(Manager().isLoadingScene());
    m_world.Step(2);
    EXPECT_TRUE(Manager().isLoadingScene());
    m_world.Step(60);
    EXPECT_TRUE(engine::Object::Find("hill"));
}

TEST_F(SceneResourcesTest, TheNextSceneComesThoughTheOneBeforeItFails) {
    Load("nowhere");
    m_world.Step(2);
    Load("town");
    m_world.Step(60);
    EXPECT_THAT(m_loaded, ElementsAre("town"));
    // With another scene waiting, the failure of the first is not reported.
    // AFailedOrInterruptedChangeLetsEverythingElseLoadAgain shows the report when nothing waits.
    EXPECT_THAT(m_lua.TakeCalls(), IsEmpty());
}

TEST_F(SceneResourcesTest, ASceneStaysWholeWhenItIsReloadedTwice) {
    Load("town");
    m_world.Step(60);
    Manager().ReloadScene({});
    m_world.Step(2);
    // The second reload comes two frames into the first. Afterwards the manager has to know the
    // nodes of the scene that remains, which disabling the gate proves.
    Manager().ReloadScene({});
    m_world.Step(60);
    Manager().DisableObjs({"gate"}, true);
    EXPECT_FALSE(engine::Object::Find("NodeLevelInfo")->GetTransform().Find("gate")->GetObject().IsActive());
}

TEST_F(SceneResourcesTest, WhoHearsOfTheSceneMayLeaveItAtOnce) {
    // The callback starts the next change from inside the end of this one. It does not record
    // town, so the first entry in m_loaded has to be sea.
    Manager().LoadScene("town", SceneResManager::SceneCallback([this] { Load("sea", true); }));
    ASSERT_TRUE(StepUntil([] { return engine::Object::Find("town") != nullptr; }));
    ASSERT_TRUE(StepUntil([] { return engine::Object::Find("town") == nullptr; }));
    EXPECT_TRUE(Manager().isLoadingScene());
    // Between the two scenes the view has to stay hidden, or the player would see the gap.
    EXPECT_FALSE(m_hooks.isShown);
    ASSERT_TRUE(StepUntil([this] { return !m_loaded.empty(); }));
    EXPECT_TRUE(engine::Object::Find("sea"));
    EXPECT_TRUE(m_hooks.isShown);
}

TEST_F(SceneResourcesTest, AChangeEndsThoughItsPackagesAreGivenBackMeanwhile) {
    Load("town");
    m_world.Step(3);
    Manager().ClearSceneRes();
    m_world.Step(60);
    // Only the end of the change is checked. Whether town appears is left open.
    EXPECT_FALSE(Manager().isLoadingScene());
}

TEST_F(SceneResourcesTest, AFailedOrInterruptedChangeLetsEverythingElseLoadAgain) {
    // A new effect task that finishes within five frames shows that a scene change no longer holds
    // back other loading.
    const auto canLoadEffect = [this] {
        const LoadingTaskPtr task = ResourceProcessor::GetInstance().CreateResLoadingTask(
            "prefab/fx/hit.bundle", "hit", {}, EAssetType::EAsset_Particle);
        m_world.Step(5);
        return task->isDone();
    };
    Load("nowhere");
    m_world.Step(20);
    EXPECT_THAT(m_lua.TakeCalls(), ElementsAre("CallMethodFromCS.LoadSceneFailed(2)"));
    EXPECT_TRUE(canLoadEffect());
    EXPECT_TRUE(m_hooks.isShown);

    Load("town");
    m_world.Step(4);
    EXPECT_FALSE(m_hooks.isShown);
    // This request arrives in the middle of the change to town and ends it. Loading and the view
    // must be free again after two frames.
    Load("", true);
    m_world.Step(2);
    EXPECT_TRUE(canLoadEffect());
    EXPECT_TRUE(m_hooks.isShown);
    Load("town");
    m_world.Step(60);
    EXPECT_TRUE(engine::Object::Find("town"));
}

}

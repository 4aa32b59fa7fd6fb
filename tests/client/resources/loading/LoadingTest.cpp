/*
 * Drives the loading of packages frame by frame. A test writes packages into a PackageWorld, asks
 * for them through ResourceProcessor, steps the world and looks at what its callbacks noted. A
 * task keeps its package in use for as long as somebody holds the pointer, so where a test drops
 * or keeps one is part of what it checks. LoadingTaskManager decides what may load in a frame, and
 * several tests set its limits before they step. The last test covers the start, which has to come
 * before scenes and profiles can be looked up by name.
 */
#include <gmock/gmock.h>

#include "client/resources/loading/LoadingTaskManager.h"
#include "client/resources/loading/ResourceConst.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/Texture.h"
#include "tests/support/resources/PackageWorld.h"

namespace Ombrin::Common::Resource {

using testing::ElementsAre;
using testing::UnorderedElementsAre;
using enum EAssetType;

class LoadingTest : public testing::Test {
protected:
    // Notes the name of the main resource when it is there, with "!" when it failed.
    LoadingTaskPtr Load(const std::string& path, EAssetType type = EAsset_UI) {
        // The same text serves as path and as name, so the noted names are the ones a test asked
        // for.
        return ResourceProcessor::GetInstance().CreateResLoadingTask(
            path, path, ResourceLoadedCallback([this](AssetResource& resource) {
                m_loaded.push_back(resource.ResourceName() + (resource.isInvalid() ? "!" : ""));
            }),
            type);
    }
    // For tests that care only about the callback: a task that nobody holds is given up, and its
    // callback may not come.
    void Keep(const std::string& path) { m_kept.push_back(Load(path)); }
    // Empties the record as it returns it, so a check sees only what came since the one before.
    std::vector<std::string> TakeLoaded() { return std::exchange(m_loaded, {}); }

    // Declared before the tasks and so destroyed after them: kept tasks let go of their packages
    // while the world still exists.
    PackageWorld m_world;
    std::vector<LoadingTaskPtr> m_kept;
    std::vector<std::string> m_loaded;
};

TEST_F(LoadingTest, TasksShareAPackageAndItsNeedsUntilTheLastLetsGo) {
    m_world.WriteObject("lamp.bundle", {}, {"glass.bundle"});
    m_world.WriteObject("glass.bundle");
    m_world.Start();
    LoadingTaskPtr first = Load("lamp.bundle"), second = Load("lamp.bundle");
    m_world.Step(3);
    EXPECT_THAT(TakeLoaded(), ElementsAre("lamp.bundle", "lamp.bundle"));
    // Both tasks have one resource in common, but each Instantiate makes an object of its own.
    EXPECT_EQ(first->GetMainResource(), second->GetMainResource());
    EXPECT_NE(first->GetMainResource()->Instantiate<engine::Object>(),
              first->GetMainResource()->Instantiate<engine::Object>());

    // The package and the one it needs stay open for the second task and close together when that
    // goes.
    first = nullptr;
    EXPECT_TRUE(m_world.IsOpen("lamp.bundle") && m_world.IsOpen("glass.bundle"));
    second = nullptr;
    EXPECT_FALSE(m_world.IsOpen("lamp.bundle") || m_world.IsOpen("glass.bundle"));
}

TEST_F(LoadingTest, WhatNobodyUsesGoesAWhileAfterItsPackage) {
    m_world.WriteObject("lamp.bundle");
    m_world.Start();
    const std::size_t before = engine::Assets::Count();
    LoadingTaskPtr lamp = Load("lamp.bundle");
    m_world.Step(3);
    // Holding the asset itself outlives the task. It is the one asset more that is still counted
    // after the package has closed and time has passed.
    const auto used = lamp->GetMainResource()->mainObject();
    // The new task is made before the assignment releases the old one, so the package is in use
    // all the while.
    lamp = Load("lamp.bundle", EAsset_Icon);
    m_world.Step(3);
    lamp = nullptr;
    m_world.Step(2, 20);
    EXPECT_TRUE(used);
    EXPECT_EQ(engine::Assets::Count(), before + 1);

    // Loading again while the first asset is still held must not leave a second one behind.
    lamp = Load("lamp.bundle");
    m_world.Step(3);
    lamp = nullptr;
    m_world.Step(2, 20);
    EXPECT_EQ(engine::Assets::Count(), before + 1);
}

TEST_F(LoadingTest, SweepClosesWhatNobodyHoldsAlsoWhenItWasLetGoWhileLoading) {
    m_world.WriteObject("lamp.bundle");
    m_world.WriteObject("late.bundle");
    m_world.Start();
    const LoadingTaskPtr lamp = Load("lamp.bundle");
    m_world.Step(3);
    // Unlike dropping the pointer, this leaves the package open until a sweep closes it.
    lamp->Dispose(Unused::StaysOpen);
    EXPECT_TRUE(m_world.IsOpen("lamp.bundle"));

    LoadingTaskPtr late = Load("late.bundle");
    m_world.Step(1);
    // Let go after one frame, in the middle of loading. The first sweep comes before the loading
    // has ended, so a second one follows two frames later. The callback of the dropped task does
    // not come.
    late = nullptr;
    ResourceProcessor::GetInstance().UnloadUnusedAssets();
    m_world.Step(2);
    ResourceProcessor::GetInstance().UnloadUnusedAssets();
    EXPECT_FALSE(m_world.IsOpen("lamp.bundle") || m_world.IsOpen("late.bundle"));
    EXPECT_THAT(TakeLoaded(), ElementsAre("lamp.bundle"));

    // A package closed in this way can be loaded anew.
    Keep("late.bundle");
    m_world.Step(3);
    EXPECT_THAT(TakeLoaded(), ElementsAre("late.bundle"));
}

TEST_F(LoadingTest, AMissingPackageCompletesAsInvalidAndOnlyAPartialClientTriesAgain) {
    m_world.Start();
    const engine::LogCapture log;
    const LoadingTaskPtr missing = Load("lamp.bundle");
    m_world.Step(3);
    EXPECT_THAT(TakeLoaded(), ElementsAre("lamp.bundle!"));
    EXPECT_FALSE(missing->GetMainResource()->Instantiate<engine::Object>());

    // The package exists now, but the failure is remembered and a new task gets the invalid
    // resource again.
    m_world.WriteObject("lamp.bundle");
    Keep("lamp.bundle");
    m_world.Step(3);
    EXPECT_THAT(TakeLoaded(), ElementsAre("lamp.bundle!"));

    // From here on a failure is no longer final: "lamp.bundle" is found at last, while
    // "late.bundle" is still missing.
    ResourceProcessor::s_isPartial = true;
    Keep("lamp.bundle");
    Keep("late.bundle");
    m_world.Step(3);
    EXPECT_THAT(TakeLoaded(), testing::UnorderedElementsAre("lamp.bundle", "late.bundle!"));

    m_world.WriteObject("late.bundle");
    // What failed while the switch was on is tried again even after it is off.
    ResourceProcessor::s_isPartial = false;
    Keep("late.bundle");
    m_world.Step(3);
    EXPECT_THAT(TakeLoaded(), ElementsAre("late.bundle")) << "it came last of all";
    // One warning in all: the repeated request and the failures under s_isPartial add none.
    EXPECT_THAT(log.Lines(engine::LogLevel::Warning),
                ElementsAre("There is no package \"lamp.bundle\": what it holds is left out"));
}

TEST_F(LoadingTest, WhoWaitsIsToldAlsoWhenAnotherGivesUpOnWhatIsTriedAgain) {
    m_world.WriteObject("lamp.bundle", {}, {"late.bundle", "glass.bundle"});
    m_world.WriteObject("glass.bundle");
    m_world.Start();
    ResourceProcessor::s_isPartial = true;
    // With one load at a time the needs finish one after the other, which leaves a moment when one
    // is done and the lamp is not.
    LoadingTaskManager::GetInstance().SetMaxLoadCount(1);
    const LoadingTaskPtr lamp = Load("lamp.bundle");
    for (int i = 0; i < 100 && !lamp->resourceList().at(1)->isLoaded(); ++i)
        m_world.Step();
    ASSERT_THAT(TakeLoaded(), testing::IsEmpty());
    // The returned task is dropped at once, so this request for the missing package is given up
    // straight away. The lamp waits for the same package and must still complete, and as valid.
    Load("late.bundle");
    m_world.Step(5);
    EXPECT_THAT(TakeLoaded(), ElementsAre("lamp.bundle"));
}

TEST_F(LoadingTest, WhatASceneNeedsTooHasItsAssets) {
    m_world.WriteObject("lamp.bundle");
    m_world.Start();
    const LoadingTaskPtr lamp = Load("lamp.bundle", EAsset_Particle);
    // A scene and an ordinary task want the same package. The scene's way of loading must not
    // leave the other without its object.
    const LoadingTaskPtr scene = ResourceProcessor::GetInstance().CreateResLoadingTask({"lamp.bundle"}, EAsset_Scene);
    m_world.Step(3);
    EXPECT_TRUE(lamp->isDone() && scene->isDone());
    EXPECT_TRUE(lamp->GetMainResource()->Instantiate<engine::Object>());
}

TEST_F(LoadingTest, ABuildWithoutPackagesHasItsAssetsInside) {
    // In this mode a key leads to a file in the built-in folder. "glass" exists only as a package
    // and therefore fails.
    ResourceConst::s_LoadType = ELoadType::ELoad_Resources;
    engine::ReplaceFile(engine::Folders::BuiltIn() + "/lamp.object", "{}");
    m_world.WriteObject("glass.bundle");
    m_world.Start();
    const LoadingTaskPtr lamp = Load("lamp");
    m_world.Step(3);
    Keep("glass");
    m_world.Step(3);
    EXPECT_THAT(TakeLoaded(), ElementsAre("lamp", "glass!"));
    EXPECT_TRUE(lamp->GetMainResource()->Instantiate<engine::Object>());
}

TEST_F(LoadingTest, OnlySoManyLoadAtOnceLowKindsFirstAndIconsApart) {
    std::vector<LoadingTaskPtr> tasks;
    const auto add = [&](EAssetType type, int count) {
        for (int i = 0; i < count; ++i) {
            // The names are running numbers over all kinds: particles get 0 to 2, users 3 to 8 and
            // icons 9 to 11.
            const std::string name = std::to_string(tasks.size());
            m_world.WriteObject(name);
            tasks.push_back(Load(name, type));
        }
    };
    const auto countOf = [&](EAssetType type) {
        return std::count_if(tasks.begin(), tasks.end(), [type](const LoadingTaskPtr& task) {
            return task->assetType() == type &&
                   task->GetMainResource()->resStateType() == EResStateType::EResState_Loading;
        });
    };
    LoadingTaskManager& loading = LoadingTaskManager::GetInstance();
    // Particles are asked for first but belong to neither kind, so they wait until the limit is
    // lifted.
    loading.LimitTo({EAsset_User, EAsset_Icon});
    loading.SetMaxLoadCount(5);
    add(EAsset_Particle, 3);
    add(EAsset_User, 6);
    add(EAsset_Icon, 3);
    m_world.Step();
    // Five of the six user packages fill the limit of 5, and the two icons come on top because
    // they are counted apart.
    EXPECT_EQ(countOf(EAsset_User), 5);
    EXPECT_EQ(countOf(EAsset_Icon), 2);
    m_world.Step(5);
    // Six users and three icons are through; the particles are still held back.
    EXPECT_EQ(TakeLoaded().size(), 9u);

    loading.LiftLimit();
    m_world.Step(5);
    EXPECT_THAT(TakeLoaded(), UnorderedElementsAre("0", "1", "2"));
}

TEST_F(LoadingTest, APauseHoldsBackWhatIsAskedFor) {
    m_world.WriteObject("lamp.bundle");
    m_world.Start();
    const LoadingTaskPtr lamp = Load("lamp.bundle");
    LoadingTaskManager::GetInstance().SetPause(true);
    m_world.Step(5);
    // A paused request gets as far as being indexed but does not start to load.
    EXPECT_EQ(lamp->GetMainResource()->resStateType(), EResStateType::EResState_Indexed);
    LoadingTaskManager::GetInstance().SetPause(false);
    m_world.Step(5);
    EXPECT_TRUE(lamp->isDone());
}

TEST_F(LoadingTest, CompletionsAreSpreadOverFrames) {
    m_world.WriteObject("lamp.bundle");
    // Loaded beforehand, so the 25 tasks below wait only for their turn to be completed.
    Keep("lamp.bundle");
    m_world.Step(3);
    TakeLoaded();
    // Notes its call before it throws, so broken callbacks are counted too. One that throws must
    // not keep the next from being called: 10 + 10 + 5 makes all 25.
    const ResourceLoadedCallback broken([this](AssetResource&) {
        m_loaded.emplace_back();
        throw std::runtime_error("a callback broke");
    });
    for (int i = 0; i < 25; ++i)
        m_kept.push_back(ResourceProcessor::GetInstance().CreateResLoadingTask("lamp.bundle", "", broken, EAsset_UI));
    const engine::LogCapture log;
    std::vector<std::size_t> completed;
    for (int i = 0; i < 3; ++i) {
        m_world.Step();
        completed.push_back(TakeLoaded().size());
    }
    EXPECT_THAT(completed, ElementsAre(10, 10, 5));
    EXPECT_TRUE(log.Contains("a callback broke"));
}

TEST_F(LoadingTest, ACutsceneUnpacksOverSeveralFrames) {
    std::vector<std::string> needs;
    for (int i = 0; i < 11; ++i) {
        needs.push_back("need" + std::to_string(i));
        m_world.WriteObject(needs.back());
    }
    m_world.WriteObject("film", {}, needs);
    m_world.Start();
    // An empty list holds back neither of the two kinds used below.
    LoadingTaskManager::GetInstance().LimitTo({});
    const auto framesToUnpack = [&](EAssetType type) {
        const LoadingTaskPtr task = Load("film", type);
        // First waits until the last resource is ready, so that the frames counted afterwards are
        // those of unpacking and not of reading. The count stops at 50 should the callback never
        // come.
        while (task->resourceList().back()->resStateType() < EResStateType::EResState_Related)
            m_world.Step();
        int frames = 0;
        for (; TakeLoaded().empty() && frames < 50; ++frames)
            m_world.Step();
        EXPECT_TRUE(task->GetMainResource()->Instantiate<engine::Object>());
        return frames;
    };
    // With its eleven needs the same package takes at most one frame for the interface but at
    // least three for a cutscene.
    EXPECT_LE(framesToUnpack(EAsset_UI), 1);
    EXPECT_GE(framesToUnpack(EAsset_Cinema), 3);
}

TEST_F(LoadingTest, TexturesAreSharedAndObjectsCopied) {
    m_world.Write("icon", {{"sword.png", EncodePng(engine::Picture(2, 2))}});
    const LoadingTaskPtr task = Load("icon");
    m_world.Step(5);
    const auto texture = task->GetMainResource()->Instantiate<engine::Texture>();
    EXPECT_TRUE(texture);
    // Asking twice gives the same texture, not a copy, and asking for an object where there is
    // only a picture gives nothing.
    EXPECT_EQ(texture, task->GetMainResource()->Instantiate<engine::Texture>());
    EXPECT_FALSE(task->GetMainResource()->Instantiate<engine::Object>());
}

TEST_F(LoadingTest, StartReadsTheManifestTheShadersAndTheProfiles) {
    ResourceProcessor& processor = ResourceProcessor::GetInstance();
    // Before the start has read a manifest, a key comes back unchanged.
    EXPECT_EQ(processor.GetResPath("Bag", EBundleType::EBundle_UIPrefab), "Bag");

    std::vector<bool> answers;
    const engine::Delegate<void(bool)> ready([&answers](bool isFine) { answers.push_back(isFine); });
    const engine::LogCapture log;
    // Nothing has been written yet, so the start answers false. It can be repeated, and the second
    // answer joins the first.
    processor.InitResources(ready);
    m_world.Step(5);
    EXPECT_THAT(answers, ElementsAre(false));

    m_world.Write("shader/allshader.bundle", {{"a.txt", "a"}, {"b.txt", "b"}, {"c.txt", "c"}});
    m_world.Write("prefab/post/allpostprocessing.bundle",
                  {{"night.data", R"({"type":"engine.PostProfile","fields":{"bloom":{"radius":7}}})"}});
    m_world.WriteObject("scenes/town.bundle", {}, {"tree.bundle"});
    m_world.WriteManifest();
    processor.InitResources(ready);
    m_world.Step(10);
    EXPECT_THAT(answers, ElementsAre(false, true));
    EXPECT_EQ(processor.shader_progress(), 1);
    EXPECT_EQ(processor.GetPostProfile("night")->bloom.radius, 7);
    // The scene's own package comes first, then what it needs. A scene the manifest does not know
    // yields just its own path and a line in the log.
    EXPECT_THAT(processor.GetSceneDependencies("Town"), ElementsAre("scenes/town.bundle", "tree.bundle"));
    EXPECT_THAT(processor.GetSceneDependencies("sea"), ElementsAre("scenes/sea.bundle"));
    EXPECT_TRUE(log.Contains("GetSceneDependencies is null : scenes/sea.bundle"));

    // No task of this test holds the shaders, yet the sweep leaves their package open.
    processor.UnloadUnusedAssets();
    EXPECT_TRUE(m_world.IsOpen("shader/allshader.bundle"));
}

}

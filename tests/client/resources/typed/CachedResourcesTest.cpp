/*
 * Checks how long loaded effects, sounds and cutscenes are shared, kept and released. Each test
 * writes small bundles into a PackageWorld, starts it and asks a resource manager for a name.
 * Stepping the world lets frames and time pass until the callbacks have answered. Whether a bundle
 * is still open, and whether a Ref still holds a living object, then shows what the manager kept.
 */
#include <gmock/gmock.h>

#include "client/core/neighbours/CharacterServices.h"
#include "client/resources/typed/AudioResManager.h"
#include "client/resources/typed/CinemaResManager.h"
#include "client/resources/typed/FxResManager.h"
#include "client/resources/typed/FxSetting.h"
#include "client/resources/typed/ResourceTypes.h"
#include "engine/audio/AudioTypes.h"
#include "engine/base/Log.h"
#include "tests/support/resources/PackageWorld.h"
#include "tests/support/sound/SoundFiles.h"

namespace Ombrin {

// Gives the bundles a concrete cutscene type; their JSON names it "Ombrin.TestCutscene", so it has
// to be registered with engine::Types before such a bundle is loaded.
struct TestCutscene : CutsceneRoot {};

}

namespace Ombrin::Common::Resource {

using engine::Object;
using engine::Ref;
using testing::ElementsAre;

class CachedResourcesTest : public testing::Test {
protected:
    CachedResourcesTest() {
        AddResourceTypes();
        engine::Types::Add<TestCutscene>();
    }

    PackageWorld m_world;
};

class EffectTest : public CachedResourcesTest {
protected:
    // Stands in for the game's answers: one effect key can be marked as preloaded during a test,
    // and the template level is fixed at 1.
    struct Characters : CharacterServices {
        bool IsPreloadedFx(const std::string& key) override { return key == preloaded; }
        std::optional<int> FxTemplateLevel() override { return 1; }
        std::string preloaded;
    };

    EffectTest() {
        // The two parts differ in fxlevel, so that at template level 1 "smoke" (1) is switched off
        // and "spark" (2) stays on.
        m_world.Write("prefab/fx/hit.bundle", {{"hit.object", R"({"components":[{"type":"Ombrin.Common.FxSetting",
            "fields":{"parts":[{"fxlevel":1,"gameobject":"smoke"},{"fxlevel":2,"gameobject":"spark"}]}}],
            "children":[{"name":"smoke"},{"name":"spark"}]})"}});
        m_world.Start();
    }
    FxResManager& Manager() { return FxResManager::GetInstance(); }
    Ref<Object> Load(const std::string& key) {
        Ref<Object> found;
        Manager().LoadRes(key, FxResManager::FxResComplete([&found](const std::string&, const Ref<Object>& effect) {
                              found = effect;
                              return true;
                          }));
        // Stops at the first frame with a result. A missing effect uses up all ten steps and
        // returns an empty Ref.
        for (int i = 0; i < 10 && !found; ++i)
            m_world.Step();
        return found;
    }

    // Initialised before the constructor body, so the fake is in place when the world starts.
    Characters& m_characters = CharacterServices::Install(std::make_unique<Characters>());
};

TEST_F(EffectTest, InstancesAreCopiesOfOneTemplateAtItsLevel) {
    const Ref<Object> first = Load("hit"), second = Load("hit");
    ASSERT_TRUE(first && second);
    // Both come from one bundle, but each request gets an instance of its own.
    EXPECT_NE(first, second);
    EXPECT_TRUE(first->IsActive());
    EXPECT_FALSE(first->GetTransform().Find("smoke")->GetObject().IsActive());
    EXPECT_TRUE(first->GetTransform().Find("spark")->GetObject().IsActive());
    EXPECT_FALSE(Load("missing"));
}

TEST_F(EffectTest, WhatComesBackIsUsedAgainUpToTheLimit) {
    const Ref<Object> first = Load("hit"), second = Load("hit");
    Manager().set_cacheFxMaxCnt(0);
    Manager().set_cacheFxMaxCnt(1);
    Manager().AddCache("hit", first);
    // The limit is 1 and "first" already fills the cache, so this instance is destroyed. A Ref to
    // a destroyed object tests as false, even though the variable still exists.
    Manager().AddCache("hit", second);
    m_world.Step();
    EXPECT_FALSE(second);
    EXPECT_EQ(Load("hit"), first);

    // Load() has just taken "first" out of the cache again. With an empty key there is no place to
    // keep it, so it is destroyed at once.
    Manager().AddCache("", first);
    EXPECT_FALSE(first);
}

TEST_F(EffectTest, OnlyUnusedEffectsThatWereNotPreloadedAreCleared) {
    const Ref<Object> effect = Load("hit");
    // The instance is still in use, so the sweep must leave its bundle open.
    Manager().ClearAllUselessRes();
    EXPECT_TRUE(m_world.IsOpen("prefab/fx/hit.bundle"));
    Manager().AddCache("hit", effect);
    m_characters.preloaded = "hit";
    // Now the effect lies unused in the cache, and only its mark as preloaded protects it.
    Manager().ClearAllUselessRes();
    EXPECT_TRUE(effect);
    m_characters.preloaded = "";
    Manager().ClearAllUselessRes();
    // Both must be gone, the cached instance and its bundle; the next load has to open the bundle
    // again.
    EXPECT_FALSE(effect || m_world.IsOpen("prefab/fx/hit.bundle"));
    EXPECT_TRUE(Load("hit"));
}

TEST_F(EffectTest, ASweepTakesNothingFromWhoWaits) {
    Ref<Object> effect;
    Manager().LoadRes("hit", FxResManager::FxResComplete([&effect](const std::string&, const Ref<Object>& loaded) {
                          effect = loaded;
                          return true;
                      }));
    // Sweeping after every frame hits the request at different stages of loading, when no instance
    // is in use yet and the bundle could pass for unused.
    for (int frame = 0; frame < 6; ++frame) {
        m_world.Step();
        Manager().ClearAllUselessRes();
    }
    m_world.Step(6);
    EXPECT_TRUE(effect);
}

TEST_F(EffectTest, ABrokenCallbackLosesNoInstance) {
    const Ref<Object> effect = Load("hit");
    Manager().AddCache("hit", effect);
    const engine::LogCapture log;
    // The cached instance is handed over within this call, so the exception is raised and logged
    // without a step. The instance must return to the cache, or the next load would give a
    // different one.
    Manager().LoadRes("hit", FxResManager::FxResComplete([](const std::string&, const Ref<Object>&) -> bool {
                          throw std::runtime_error("no place for it");
                      }));
    EXPECT_TRUE(log.Contains("no place for it"));
    EXPECT_EQ(Load("hit"), effect);
}

class SoundTest : public CachedResourcesTest {
protected:
    SoundTest() {
        engine::AddAudioTypes();
        m_world.Write(Package, {{"bell.wav", engine::MakeWav(engine::Tone(1, 8000), 8000)}});
        m_world.Start();
    }
    AudioResManager& Manager() { return AudioResManager::GetInstance(); }
    void Load(const char* name) {
        // Notes only whether a clip arrived, so m_answers grows by one entry per answer over the
        // whole test.
        Manager().LoadRes(
            name, AudioResManager::AudioComplete([this](const std::string&, const Ref<engine::AudioClip>& clip) {
                m_answers.push_back(static_cast<bool>(clip));
            }));
    }

    static constexpr const char* Package = "prefab/audio/bell.bundle";
    std::vector<bool> m_answers;
};

TEST_F(SoundTest, AClipIsSharedAndStaysTenSecondsAfterItsLastUser) {
    Load("bell");
    Load("bell");
    m_world.Step(5);
    EXPECT_THAT(m_answers, ElementsAre(true, true));
    // Two loads made two users. One remains after this call, so neither twenty seconds nor a sweep
    // may close the package.
    Manager().RemoveAudioResRef("bell");
    m_world.Step(1, 20);
    Manager().ClearAllUselessRes();
    EXPECT_TRUE(m_world.IsOpen(Package));
    Manager().RemoveAudioResRef("bell");
    // Nine seconds after the last user left is still within the ten, so even an explicit sweep
    // keeps the package.
    m_world.Step(1, 9);
    Manager().ClearAllUselessRes();
    EXPECT_TRUE(m_world.IsOpen(Package));
    // No sweep is asked for here; the package closes by itself once its time is over.
    m_world.Step(1, 600);
    EXPECT_FALSE(m_world.IsOpen(Package));
    Load("bell");
    m_world.Step(5);
    EXPECT_THAT(m_answers, ElementsAre(true, true, true));
}

TEST_F(SoundTest, KeptNamesStayAndMissingPackagesAreToldAtOnce) {
    // The name is kept from now on: with no user left, twenty seconds gone and a sweep done, the
    // package is still open.
    Manager().AddCacheAudio("bell");
    Load("bell");
    m_world.Step(5);
    Manager().RemoveAudioResRef("bell");
    m_world.Step(1, 20);
    Manager().ClearAllUselessRes();
    EXPECT_TRUE(m_world.IsOpen(Package));

    // With this flag set, "drum", which has no package, and the empty name are answered with no
    // clip inside the call itself, without a step.
    ResourceProcessor::s_isPartial = true;
    Load("drum");
    Load("");
    EXPECT_THAT(m_answers, ElementsAre(true, false, false));
}

TEST_F(CachedResourcesTest, ACutsceneIsMadeOnceForAllAndGoesWithClear) {
    m_world.WriteObject("prefab/cinema/intro.bundle", R"({"type":"Ombrin.TestCutscene"})");
    // Written without a cutscene component, so its request is answered with an empty Ref and an
    // error in the log.
    m_world.WriteObject("prefab/cinema/broken.bundle");
    m_world.Start();
    std::vector<Ref<CutsceneRoot>> found;
    const auto load = [&](const char* name) {
        CinemaResManager::GetInstance().LoadCutsceneRes(
            name, CinemaResManager::CinemaResComplete(
                      [&found](const std::string&, const Ref<CutsceneRoot>& info) { found.push_back(info); }));
    };
    const engine::LogCapture log;
    load("intro");
    load("intro");
    load("broken");
    m_world.Step(20);
    ASSERT_EQ(found.size(), 3u);
    EXPECT_TRUE(log.Contains("剧情资源错误，没有挂接CutsceneInfo：broken"));
    // The answers may come in any order, but only one of the three is empty. At least one of the
    // first two is therefore the intro, and max picks it over an empty one.
    const Ref<CutsceneRoot> intro = std::max(found[0], found[1]);
    EXPECT_EQ(std::count(found.begin(), found.end(), intro), 2);
    EXPECT_EQ(intro->GetObject().Path(), "Cinema_Root/intro");
    EXPECT_FALSE(intro->GetObject().IsActive());

    // Clear() destroys the shared instance and closes its bundle, even though this test still
    // holds Refs to it.
    CinemaResManager::GetInstance().Clear();
    EXPECT_FALSE(intro || m_world.IsOpen("prefab/cinema/intro.bundle"));
    load("intro");
    m_world.Step(20);
    EXPECT_TRUE(found.back());
}

TEST_F(CachedResourcesTest, NoFrameIsTooEarlyToAskForACutscene) {
    m_world.WriteObject("prefab/cinema/intro.bundle", R"({"type":"Ombrin.TestCutscene"})");
    m_world.Start();
    std::vector<bool> answers;
    // One request per frame covers the time before, during and after loading. All twenty must be
    // answered with a cutscene, the last one after a single step.
    for (int frame = 0; frame < 20; ++frame) {
        CinemaResManager::GetInstance().LoadCutsceneRes(
            "intro", CinemaResManager::CinemaResComplete([&answers](const std::string&, const Ref<CutsceneRoot>& info) {
                answers.push_back(static_cast<bool>(info));
            }));
        m_world.Step();
    }
    EXPECT_THAT(answers, testing::AllOf(testing::SizeIs(20), testing::Each(true)));
}

}

/*
 * Checks the parts of a scene that answer to the player's choices or his device: backgrounds,
 * placed effects, fog, talks, levels of detail and mirroring water. Several of them are steered
 * through static calls, which may come before the scene exists or change settings shared by all
 * scenes. The tests therefore call them in a fixed order and look at the objects after each step.
 * The last test draws for real, on an offscreen OpenGL device.
 */
#include <gmock/gmock.h>

#include "client/characters/effects/FxManager.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/world/nature/Reflections.h"
#include "client/world/scene/NodeLevelInfo.h"
#include "client/world/scene/RoleBackgrounds.h"
#include "client/world/scene/SceneFog.h"
#include "client/world/scene/SceneTalk.h"
#include "engine/graphics/Graphics.h"
#include "engine/opengl/OpenGl.h"
#include "engine/particles/ParticleTypes.h"
#include "engine/render/MeshRenderer.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using testing::ElementsAre;

class SceneryTest : public WorldFixture {
protected:
    // Only direct children are looked at, in the order in which they stand, so the results can be
    // compared as lists.
    static std::vector<std::string> ActiveBelow(const Object& object) {
        std::vector<std::string> active;
        for (const Ref<engine::Transform>& child : object.GetTransform().Children()) {
            if (child->GetObject().IsActive())
                active.push_back(child->GetObject().Name());
        }
        return active;
    }
};

TEST_F(SceneryTest, BackgroundsFollowTheClassOfARole) {
    // Before its scene is there.
    CreateBgObj::SwitchBgType(2);
    const Ref<Object> creation = Make(R"({"components":[{"type":"Ombrin.CreateBgObj",
        "fields":{"default":"any","occupations":[1,2,9],"backgrounds":["one","two"]}}],
        "children":[{"name":"any"},{"name":"one"},{"name":"two"}]})");
    FigureWorld::Frame();
    EXPECT_THAT(ActiveBelow(*creation), ElementsAre("two"));
    // Occupation 3 is not listed, and 9 is listed third though there are only two backgrounds.
    // Both fall back to the default.
    for (const auto& [occupation, shown] : {std::pair(1, "one"), {3, "any"}, {9, "any"}}) {
        CreateBgObj::SwitchBgType(occupation);
        EXPECT_THAT(ActiveBelow(*creation), ElementsAre(shown));
    }

    // Here the number is the index of the background, counted from 0, and so 1 means "two".
    SelectBgObj::SelectBg(1);
    const Ref<Object> selection = Make(R"({"components":[{"type":"Ombrin.SelectBgObj",
        "fields":{"backgrounds":["one","two"]}}],"children":[{"name":"one"},{"name":"two"}]})");
    EXPECT_THAT(ActiveBelow(*selection), ElementsAre("two"));
    // An index beyond the list changes nothing, and the background shown before stays.
    SelectBgObj::SelectBg(5);
    EXPECT_THAT(ActiveBelow(*selection), ElementsAre("two"));
    SelectBgObj::SelectBg(0);
    EXPECT_THAT(ActiveBelow(*selection), ElementsAre("one"));
}

TEST_F(SceneryTest, ItsEffectsRestWhileNobodySeesThem) {
    // The types named in the bundle's template must be known before an object is made from it.
    AddResourceTypes();
    engine::AddParticleTypes();
    world.Write("prefab/fx/fire.bundle", {{"fire.object", R"({"components":[{"type":"engine.ParticleSystem"},
        {"type":"engine.ParticleRenderer"},{"type":"Ombrin.Common.FxSetting"}],
        "children":[{"name":"flames","components":[{"type":"engine.ParticleSystem"}]}]})"}});
    world.Start();
    const Ref<Object> scene = Make(R"({"components":[{"type":"Ombrin.NodeLevelInfo","fields":{
        "fx":[{"object":"hearth","fx":"fire"},{"object":"hearth","fx":""},{"fx":"fire"},
              {"object":"hearth","fx":"smoke"}]}}],
        "children":[{"name":"hearth","position":[3,0,0]}]})");
    const Ref<NodeLevelInfo> level = scene->GetComponent<NodeLevelInfo>();
    level->StartDynamicLoadNode();
    const auto placed = Common::FxManager::GetInstance().GetFxInstanceList(Common::EFxType::EFx_Scene);
    // Of the four entries one has no effect name and one no object, so two are left. "smoke"
    // counts although no bundle was written for it.
    ASSERT_EQ(placed.size(), 2u);
    EXPECT_EQ(placed.front()->Key(), "smoke") << "the last one comes first";
    FigureWorld::Load();
    const Ref<Object> flames = Object::Find("flames");
    ASSERT_TRUE(flames);
    // The effect stands where its object "hearth" stands.
    EXPECT_EQ(flames->GetTransform().Position(), engine::Vector3(3, 0, 0));
    const Ref<engine::ParticleSystem> fire = flames->GetComponent<engine::ParticleSystem>();
    // The renderer sits on the root of the effect and the observed particles on its child, so the
    // whole effect has to follow what the one renderer reports.
    const Ref<engine::ParticleRenderer> seen = scene->GetComponentInChildren<engine::ParticleRenderer>();
    EXPECT_TRUE(fire->IsPlaying());
    seen->becameInvisible.Raise();
    // The particles must be gone altogether, not merely cease to be given out.
    EXPECT_FALSE(fire->IsAlive());
    seen->becameVisible.Raise();
    EXPECT_TRUE(fire->IsPlaying());
    level->ClearAllResRef();
    EXPECT_FALSE(scene->GetComponentInChildren<engine::ParticleRenderer>());
}

TEST_F(SceneryTest, ItsFogComesBack) {
    engine::Fog& fog = engine::Environment::Now().fog;
    // The scene's fog is set and a copy of it kept in one step, for the comparison at the end.
    const engine::Fog own = fog = {.isOn = true, .mode = engine::FogMode::Exponential, .density = 0.02f};
    // The fog to return to is noted here, so this must come after the scene has set its own and
    // before the first change.
    SceneFog::InitFogSettingInfo();
    SceneFog::ChangeFogSetting({5, 40});
    // A range alone makes the fog linear and leaves the density as it was.
    EXPECT_EQ(fog,
              (engine::Fog{.isOn = true, .mode = engine::FogMode::Linear, .density = 0.02f, .start = 5, .end = 40}));
    SceneFog::ChangeFogSetting(engine::FogMode::ExponentialSquared, 1, 2);
    EXPECT_EQ(fog.mode, engine::FogMode::ExponentialSquared);
    // After two changes the noted fog comes back, not the one before the last change.
    SceneFog::RecoverFogSetting();
    EXPECT_EQ(fog, own);
}

TEST_F(SceneryTest, ItsTalksComeRound) {
    SceneTalkNode slow(1), restless(0);
    std::string rounds;
    for (int i = 0; i < 11; ++i) {
        EXPECT_TRUE(restless.OnUpdate(0.3f));
        rounds += slow.OnUpdate(0.3f) ? "!" : ".";
    }
    // Four updates bring 1.2 seconds, more than the interval of 1, and the fifth one answers. The
    // next answer takes five updates again. With an interval of 0 each update answers.
    EXPECT_EQ(rounds, "....!....!.");
}

TEST_F(SceneryTest, WeakDevicesHaveNoFineForms) {
    const auto things = [] {
        return Make(R"({"components":[{"type":"Ombrin.NodeLevelInfo"}],"children":[
            {"name":"tree","components":[{"type":"engine.LodGroup","fields":{"levels":[
                {"height":0.5,"renderers":["tree/fine"]},{"height":0.2,"renderers":["tree/plain"]},
                {"height":0.1,"renderers":["tree/rough"]}]}}],
             "children":[{"name":"fine","components":[{"type":"engine.MeshRenderer"}],"children":[{"name":"bird"}]},
                {"name":"plain","components":[{"type":"engine.MeshRenderer"}]},
                {"name":"rough","components":[{"type":"engine.MeshRenderer"}]}]},
            {"name":"stone","components":[{"type":"engine.LodGroup","fields":{"levels":[
                {"height":0.5,"renderers":["stone/fine"]},{"height":0.2,"renderers":["stone/rough"]}]}}],
             "children":[{"name":"fine","components":[{"type":"engine.MeshRenderer"}]},
                {"name":"rough","components":[{"type":"engine.MeshRenderer"}]}]}]})");
    };
    const struct {
        EDeviceLevel level;
        std::vector<std::string> tree, stone;
        // A middling device loses the finest form of each thing and a weak one keeps only the
        // roughest. A group with a single form left has nothing to choose from and is removed: in
        // the middle case the tree keeps its group and the stone does not.
        std::size_t groups;
    } cases[] = {{EDeviceLevel::Gao, {"fine", "plain", "rough"}, {"fine", "rough"}, 2},
                 {EDeviceLevel::Zhong, {"plain", "rough"}, {"rough"}, 1},
                 {EDeviceLevel::Di, {"rough"}, {"rough"}, 0}};
    for (const auto& each : cases) {
        const Ref<Object> scene = things();
        scene->GetComponent<NodeLevelInfo>()->DisposeAllLODGroup(each.level);
        EXPECT_EQ(ActiveBelow(scene->GetTransform().Find("tree")->GetObject()), each.tree);
        EXPECT_EQ(ActiveBelow(scene->GetTransform().Find("stone")->GetObject()), each.stone);
        EXPECT_EQ(scene->GetComponentsInChildren<engine::LodGroup>().size(), each.groups);
        // The scene goes at once, so that the next case does not meet its objects.
        scene->DestroyNow();
    }
}

TEST_F(SceneryTest, WaterShowsWhatStandsAboveIt) {
    engine::Graphics::Use(engine::MakeOffscreenOpenGl());
    const Ref<Object> scene = Make(R"({"children":[
        {"name":"eye","position":[0,2,-6],"rotation":[20,0,0],"components":[{"type":"engine.Camera",
            "fields":{"clearMode":"colour","clearColour":[0,0,0,1]}}]},
        {"name":"water","layer":"Water","components":[{"type":"engine.MeshRenderer"},
            {"type":"Ombrin.SimpleWaterReflection","fields":{"textureSize":64,"interval":3}}]}]})");
    const Ref<engine::MeshRenderer> water = scene->GetComponentInChildren<engine::MeshRenderer>();
    water->SetMainMaterial(engine::MakeAsset<engine::Material>(engine::Shader::Find("Scene/Mirror")));
    const Ref<engine::Mesh> surface = engine::MakeAsset<engine::Mesh>();
    // A flat square reaches 9 units each way at height 0. The eye, 2 above it and turned 20
    // degrees down, meets it near z -0.5, so the water is in view.
    surface->SetPositions(std::vector<engine::Vector3>{{-9, 0, -9}, {-9, 0, 9}, {9, 0, 9}, {9, 0, -9}});
    surface->SetIndices(0, std::vector<std::uint32_t>{0, 1, 2, 0, 2, 3});
    surface->ComputeNormals();
    water->SetMesh(surface);
    const auto eyes = [] {
        int count = 0;
        // The cameras that draw the reflection are told from the scene's own by the beginning of
        // their names.
        for (const Ref<engine::Camera>& camera : Object::FindComponents<engine::Camera>())
            count += camera->GetObject().Name().starts_with("Mirror Refl Camera id") ? 1 : 0;
        return count;
    };
    const auto picture = [&] { return water->MainMaterial()->Get<Ref<engine::Texture>>("_ReflectionTex"); };
    // This is what the material holds before anything has been drawn, and the pictures below are
    // compared with it.
    const Ref<engine::Texture> none = picture();
    FigureWorld::Frame();
    FigureWorld::Frame();
    EXPECT_EQ(picture(), none) << "every third one is new";
    FigureWorld::Frame();
    EXPECT_NE(picture(), none);
    EXPECT_EQ(eyes(), 1);

    const Ref<Object> other = scene->GetTransform().Find("eye")->GetObject().Copy();
    FigureWorld::Frame();
    EXPECT_EQ(eyes(), 2) << "one for each viewer";
    // The camera that mirrored for this viewer has to go too. It gets two frames for that.
    other->DestroyNow();
    FigureWorld::Frame();
    FigureWorld::Frame();
    EXPECT_EQ(eyes(), 1);

    SimpleWaterReflection::SetAllEnabled(false);
    FigureWorld::Frame();
    // Switching off removes the mirror cameras instead of leaving them idle, and switching on
    // makes them anew.
    EXPECT_EQ(eyes(), 0);
    SimpleWaterReflection::SetAllEnabled(true);
    FigureWorld::Frame();
    EXPECT_EQ(eyes(), 1);
}

}

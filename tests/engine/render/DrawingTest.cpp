/*
 * Checks what reaches the graphics device for a single draw: its place in the order, the values of
 * its shader, the lights and the fog. Each test sets up a scene, steps a frame and reads the
 * recorded draws. The cubes differ in x, which serves as their label when the order is compared.
 * The tests of values read the draws by index and so build on the sorting that the first test pins
 * down.
 */
#include "RenderFixture.h"

#include "engine/render/Drawing.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"

using namespace engine;
using testing::ElementsAre;

TEST_F(RenderTest, ThingsAreDrawnInTheOrderThatShowsThemRight) {
    const Ref<Shader> solid = Plain("Test/Solid"), glass = Plain("Test/Glass", "queue transparent");
    AddCamera("camera");
    // A queue of 0 leaves the one that the shader names.
    const auto add = [&](float x, float z, const Ref<Shader>& shader, int order, int queue = 0) {
        const Ref<MeshRenderer> renderer = AddCube("cube", {x, 0, z}, shader->Name());
        renderer->SetSortingOrder(order);
        if (queue)
            renderer->MainMaterial()->SetQueue(queue);
    };
    add(1, 40, solid, 0);        // solid things from the front
    add(2, 0, solid, 0);         //
    add(3, 0, glass, 0);         // glass from the back
    add(4, 40, glass, 0);        //
    add(-1, 30, glass, 5);       // a canvas above it, and an effect between two canvases
    add(-2, 30, glass, 7);       //
    add(-3, 0, glass, 6);        //
    add(-4, 50, glass, 0, 3100); // a later queue
    add(5, 0, solid, 0, Queue::Background);
    Frame::Step(0.02);
    // The background queue comes first, then solid from near to far and glass from far to near.
    // The sorting order outranks the queue here: -4 has the later queue 3100 but order 0, so it
    // precedes -1 with order 5. Within order 0 that queue puts it after 3, although it is farther
    // away. The last three follow their orders 5, 6 and 7, whatever their depth.
    EXPECT_THAT(DrawnAt(), ElementsAre(5, 2, 1, 4, 3, -4, -1, -3, -2));
}

TEST_F(RenderTest, OverridesComeBeforeTheMaterialAndThatBeforeTheWorld) {
    // The numbers are the defaults of the shader, used where nothing else sets a value.
    Plain("Test/Hero", "number _Alpha 1\nnumber _Gray 0\nnumber _Wind 0\nnumber _Own 4");
    AddCamera("camera");
    const Ref<MeshRenderer> hero = AddCube("hero", {1, 0, 0}, "Test/Hero");
    const Ref<Material> shared = hero->MainMaterial();
    const Ref<MeshRenderer> twin = AddCube("twin", {2, 0, 0});
    twin->SetMainMaterial(shared);
    shared->Set("_Alpha", 0.5f);
    shared->Set("_Gray", 0.5f);
    hero->Overrides().Set("_Alpha", 0.1f);
    Graphics::Globals().Set("_Gray", 9);
    Graphics::Globals().Set("_Wind", 3);
    Frame::Step(0.02);
    ASSERT_EQ(record.Draws().size(), 2u);
    const auto& drawn = record.Draws()[0];
    // Each value shows one step of the ladder: _Alpha comes from the overrides, _Gray from the
    // material despite the 9 in the globals, _Wind from the globals, and _Own from the shader.
    EXPECT_EQ(drawn.Get<float>("_Alpha"), 0.1f);
    EXPECT_EQ(drawn.Get<float>("_Gray"), 0.5f);
    EXPECT_EQ(drawn.Get<float>("_Wind"), 3);
    EXPECT_EQ(drawn.Get<float>("_Own"), 4);
    // The twin shares the material but not the overrides of the hero.
    EXPECT_EQ(record.Draws()[1].Get<float>("_Alpha"), 0.5f);

    // The first call makes a copy for this renderer and later calls return the same one. The other
    // renderer keeps the shared material. Setting a main material gives the copy up, so the next
    // call makes a new one.
    const Ref<Material> own = twin->OwnMaterial();
    EXPECT_NE(own, shared);
    EXPECT_EQ(twin->OwnMaterial(), own);
    EXPECT_EQ(own->Get<float>("_Alpha"), 0.5f);
    twin->SetMainMaterial(shared);
    EXPECT_EQ(hero->MainMaterial(), shared);
    EXPECT_NE(twin->OwnMaterial(), own);
}

TEST_F(RenderTest, ARendererHearsWhenItIsSeenAndNoLonger) {
    const Ref<Camera> camera = AddCamera("camera");
    const Ref<MeshRenderer> cubeRenderer = AddCube("cube", {0, 0, 0});
    std::vector<std::string> heard;
    cubeRenderer->becameVisible.Add(Bind(camera.Get(), [&] { heard.push_back("seen"); }));
    cubeRenderer->becameInvisible.Add(Bind(camera.Get(), [&] { heard.push_back("gone"); }));
    Frame::Step(0.02);
    Frame::Step(0.02);
    // Two frames in sight give one event: only a change is reported.
    EXPECT_THAT(heard, ElementsAre("seen"));
    cubeRenderer->GetTransform().SetPosition({0, 0, -50});
    Frame::Step(0.02);
    cubeRenderer->GetTransform().SetPosition({0, 0, 0});
    Frame::Step(0.02);
    // Being switched off counts as going out of sight at once, without waiting for a frame.
    cubeRenderer->GetObject().SetActive(false);
    EXPECT_THAT(heard, ElementsAre("seen", "gone", "seen", "gone"));
}

TEST_F(RenderTest, LightsReachTheirLayersAndTheirRange) {
    AddCamera("camera");
    // The intensity of 2 doubles the colour, so the reds 1 to 4 reach the shader as 2, 4, 6 and 8
    // and name the light they came from.
    const auto addLight = [](LightKind kind, Vector3 position, LayerMask layers, float red) {
        const Ref<Object> object = Object::Create("light");
        object->GetTransform().SetPosition(position);
        const Ref<Light> light = object->AddComponent<Light>();
        light->kind = kind;
        light->range = 5;
        light->layers = layers;
        light->colour = {red, 0, 0, 1};
        light->intensity = 2;
    };
    addLight(LightKind::Directional, {0, 0, 0}, LayerMask::Of(0), 1);
    addLight(LightKind::Directional, {0, 0, 0}, LayerMask::Of(4), 2);
    addLight(LightKind::Point, {3, 0, 5}, LayerMask::All(), 3);
    addLight(LightKind::Point, {0, 0, 50}, LayerMask::All(), 4);
    AddCube("near", {0, 0, 5});
    AddCube("far", {1, 0, 20});
    AddCube("water", {2, 0, 30})->GetObject().SetLayer(4);
    Frame::Step(0.02);
    // Sorted, because the order in which lights are handed over is not what is tested.
    const auto reds = [this](std::size_t draw) {
        std::vector<float> values;
        for (const Vector4& colour : record.Draws()[draw].Get<std::vector<Vector4>>("_LightColours"))
            values.push_back(colour.r);
        std::sort(values.begin(), values.end());
        return values;
    };
    ASSERT_EQ(record.Draws().size(), 3u);
    // The solid cubes are drawn from the front, so draw 0 is the one at z = 5. It gets the
    // directional light of its layer and the point light 3 away. The next is about 15 from that
    // light, beyond its range of 5. The last is on layer 4 and sees only the other directional
    // light. The point light at z = 50 reaches none of them.
    EXPECT_THAT(reds(0), ElementsAre(2, 6));
    EXPECT_THAT(reds(1), ElementsAre(2));
    EXPECT_THAT(reds(2), ElementsAre(4));
}

TEST_F(RenderTest, OneDrawingShowsManyInstances) {
    AddCamera("camera");
    const std::vector<Matrix4> places(600, Matrix4(1));
    PropertyBlock values;
    values.Set("_Flash", std::vector<float>(500, 1.0f));
    const Ref<Material> material = MakeAsset<Material>(Shader::Find("Test/Plain"));
    Drawing::DrawInstances(cube, 0, material, places, values);
    // Without a mesh the call does nothing, so the count of draws stays at one.
    Drawing::DrawInstances(nullptr, 0, material, places, values);
    Frame::Step(0.02);
    ASSERT_EQ(record.Draws().size(), 1u);
    // One call draws at most 499 places; the other 101 are left out and not moved to a second
    // draw. The values are not cut to match and arrive with all 500.
    EXPECT_EQ(record.Draws()[0].places.size(), 499u);
    EXPECT_EQ(record.Draws()[0].Get<std::vector<float>>("_Flash").size(), 500u);
    // For one frame only.
    Frame::Step(0.02);
    EXPECT_TRUE(record.Draws().empty());
    // Behind the camera nobody sees them.
    Drawing::DrawInstances(cube, 0, material, std::array{Compose({0, 0, -20}, NoRotation, Vector3(1))});
    Frame::Step(0.02);
    EXPECT_TRUE(record.Draws().empty());
}

TEST_F(RenderTest, TheFogOfASceneHoldsWhenItIsEnabled) {
    const Ref<SceneEnvironment> scene = Object::Create("scene")->AddComponent<SceneEnvironment>();
    scene->environment.fog = {.isOn = true, .mode = FogMode::Linear, .start = 10, .end = 30};
    // The component was already enabled when it was added, before the fog was filled in. Its
    // settings are taken over on being enabled, so it has to go off and on again.
    scene->SetEnabled(false);
    scene->SetEnabled(true);
    EXPECT_TRUE(Environment::Now().fog.isOn);
    AddCamera("camera");
    AddCube("cube", {0, 0, 0});
    Frame::Step(0.02);
    // Holds the factor and the offset of a straight line over the depth: -1 / (30 - 10) = -0.05
    // and 30 / (30 - 10) = 1.5. That gives 1 at the start, 10, and 0 at the end, 30.
    EXPECT_EQ(record.Draws()[0].Get<Vector4>("_FogRange"), Vector4(-0.05f, 1.5f, 0, 0));
}

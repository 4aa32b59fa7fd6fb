/*
 * Checks what cameras do, from the arithmetic of screen points to whole frames. Tests set up cubes
 * and cameras, step a frame or ask a camera to render, and then read the draws and clears that the
 * fixture recorded, in the order they were made. The record tells targets apart by name, which is
 * why the textures here are given one. Two helper components take part in the rendering itself:
 * one renders a second camera from within a draw, the other is an effect on the finished picture.
 */
#include "RenderFixture.h"

#include "engine/graphics/Quality.h"
#include "engine/render/CommandList.h"
#include "engine/render/ImageEffect.h"

using namespace engine;
using testing::ElementsAre;

namespace {

void ExpectNear(Vector3 actual, Vector3 expected) {
    EXPECT_LT(Distance(actual, expected), 1e-3f) << actual.x << " " << actual.y << " " << actual.z << " instead of "
                                                 << expected.x << " " << expected.y << " " << expected.z;
}

}

TEST_F(RenderTest, PointsGoToTheScreenAndBack) {
    Screen::SetSize(800, 400);
    const Ref<Camera> camera = AddCamera("camera", {1, 2, 3});
    camera->GetTransform().SetEulerAngles({0, 90, 0}); // looks along +x
    camera->fieldOfView = 90;

    // With a vertical view of 90 degrees, 10 ahead the picture reaches 10 up and down, and 20 to
    // each side as the screen is twice as wide as high. A point 10 to the right is thus halfway to
    // the edge: 400 + 200 = 600. The third number is the depth in units of the world.
    ExpectNear(camera->WorldToScreen({11, 2, 3}), {400, 200, 10});
    // 10 to its right, which is -z, and 10 up.
    ExpectNear(camera->WorldToScreen({11, 12, -7}), {600, 400, 10});
    // Behind it the place is mirrored.
    ExpectNear(camera->WorldToScreen({-9, 12, -7}), {200, 0, -10});
    ExpectNear(camera->ScreenToWorld({600, 400, 10}), {11, 12, -7});
    // At depth 0 a perspective picture shrinks to a point, so any place on the screen leads to the
    // camera itself.
    ExpectNear(camera->ScreenToWorld({600, 400, 0}), {1, 2, 3});
    const Ray ray = camera->ScreenRay({400, 200});
    ExpectNear(ray.direction, Right);

    camera->isOrthographic = true;
    camera->orthographicSize = 5;
    // Half the height is now 5 and half the width 10, at any depth. 600 is halfway to the right
    // edge, 5 towards -z, and 400 is the top, 5 up; depth 0 is the plane of the camera.
    ExpectNear(camera->ScreenToWorld({600, 400, 0}), {1, 7, -2});
    // Without perspective nothing is divided by the depth, so a point behind is not mirrored and
    // only its depth is negative.
    ExpectNear(camera->WorldToScreen({-9, 7, -2}), {600, 400, -10});
    // The right half of the screen starts at 400 and is 400 wide, which puts its middle at 600.
    // Results are in pixels of the whole screen, not of the viewport.
    camera->viewport = {0.5f, 0, 0.5f, 1};
    ExpectNear(camera->WorldToScreen({5, 2, 3}), {600, 200, 4});
}

TEST_F(RenderTest, OwnMatricesHoldUntilTheyAreReset) {
    const Ref<Camera> camera = AddCamera("camera");
    const Matrix4 usual = camera->View();
    camera->SetView(ViewMatrix({5, 0, 0}, NoRotation));
    camera->SetProjection(Orthographic(-1, 1, -1, 1, 0, 10));
    // The view of its own stands at x = 5 and the projection covers -1 to 1, so 5.5 lies at 0.5
    // and maps to (0.5 + 1) / 2 = 0.75.
    ExpectNear(camera->WorldToViewport({5.5f, 0, 3}), {0.75f, 0.5f, 3});
    camera->ResetView();
    EXPECT_EQ(camera->View(), usual);
}

TEST_F(RenderTest, CamerasDrawTheirLayersInTheirOrder) {
    AddCube("seen by both", {0, 0, 0});
    AddCube("water", {1, 0, 0})->GetObject().SetLayer(4);
    // Made before the other camera but with a higher order, so the draws show that the order
    // decides and not the time of creation.
    const Ref<Camera> second = AddCamera("second");
    second->order = 1;
    second->layers = LayerMask::Of(4);
    second->clearMode = ClearMode::DepthOnly;
    const Ref<Camera> first = AddCamera("first");
    first->clearMode = ClearMode::Colour;
    first->clearColour = {1, 0, 0, 1};
    Frame::Step(0.02);
    // The first camera draws both cubes, the second only the one on layer 4, at x = 1.
    EXPECT_THAT(DrawnAt(), ElementsAre(0, 1, 1));
    ASSERT_EQ(record.Clears().size(), 2u);
    EXPECT_EQ(record.Clears()[0].colour, (Colour{1, 0, 0, 1}));
    // Clearing depth alone carries no colour, so the picture of the first camera stays underneath.
    EXPECT_FALSE(record.Clears()[1].colour);

    first->SetEnabled(false);
    Frame::Step(0.02);
    EXPECT_THAT(DrawnAt(), ElementsAre(1));
    // Being the only enabled camera does not make it the main one; the tag does.
    EXPECT_FALSE(Camera::Main());
    second->GetObject().SetTag("MainCamera");
    EXPECT_EQ(Camera::Main(), second);
}

TEST_F(RenderTest, WhatIsOutOfSightOrTooFarIsNotDrawn) {
    const Ref<Camera> camera = AddCamera("camera");
    // One entry for each layer. The 0 for layer 0 sets no limit of its own, while layer 1 ends at
    // 20: of the two cubes at z = 50 only the one on layer 0 is seen.
    camera->cullDistances = {0, 20};
    const struct {
        Vector3 position;
        int layer;
        bool isSeen;
    } cases[] = {{{0, 0, 0}, 0, true}, {{0, 0, -15}, 0, false}, {{50, 0, 0}, 0, false}, {{0, 0, 2000}, 0, false},
                 {{0, 0, 5}, 1, true}, {{0, 0, 50}, 1, false},  {{0, 0, 50}, 0, true},  {{6.2f, 0, 0}, 0, true}};
    for (const auto& [position, layer, isSeen] : cases) {
        const Ref<MeshRenderer> renderer = AddCube("cube", position);
        renderer->GetObject().SetLayer(layer);
        Frame::Step(0.02);
        EXPECT_EQ(record.Draws().size(), isSeen ? 1u : 0u) << position.x << " " << position.z << " " << layer;
        EXPECT_EQ(renderer->IsVisible(), isSeen);
        // Each case needs a scene without the cube of the one before, as the number of draws is
        // counted.
        renderer->GetObject().DestroyNow();
    }
}

TEST_F(RenderTest, ADisabledCameraRendersOnceOnRequest) {
    AddCube("cube", {0, 0, 0});
    const Ref<Camera> camera = AddCamera("camera");
    camera->SetEnabled(false);
    const Ref<RenderTexture> photo = MakeAsset<RenderTexture>(TargetShape{64, 64, 16});
    photo->SetName("photo");
    camera->Render(photo);
    ASSERT_EQ(record.Draws().size(), 1u);
    EXPECT_EQ(record.Draws()[0].target, "photo");
    // The texture given to the call serves for that one picture and does not stay behind as the
    // target.
    EXPECT_FALSE(camera->target);
    // Leaves out what the request drew, so that what follows speaks for the frame alone.
    record.Forget();
    Frame::Step(0.02);
    EXPECT_TRUE(record.Draws().empty());
}

TEST_F(RenderTest, NothingIsDrawnForAScreenThatNobodySees) {
    const Ref<MeshRenderer> cubeRenderer = AddCube("cube", {0, 0, 0});
    AddCamera("camera");
    const Ref<Camera> mapCamera = AddCamera("map");
    mapCamera->target = MakeAsset<RenderTexture>(TargetShape{64, 64, 16});
    mapCamera->target->SetName("map");
    Screen::SetSeen(false);
    Frame::Step(0.02);
    // The camera for the screen is skipped, but a picture in a texture may be used elsewhere and
    // is still made.
    ASSERT_EQ(record.Draws().size(), 1u);
    EXPECT_EQ(record.Draws()[0].target, "map");
    mapCamera->DestroyNow();
    Frame::Step(0.02);
    EXPECT_TRUE(record.Draws().empty());
    // What waits for being seen goes on.
    EXPECT_TRUE(cubeRenderer->IsVisible());
}

namespace {

// Renders a second camera while a first one is about to draw the mirror.
class Mirror : public Component {
public:
    Ref<Camera> reflection;
    std::vector<std::string> seenBy;
    bool isInside = false;

    void Enabled() override {
        // Looks for the renderer on its own object, so that has to be there before this component
        // is added.
        m_drawn = GetComponent<Renderer>()->aboutToBeDrawn.Subscribe(Bind<&Mirror::Reflect>(this));
    }
    // Runs once for each camera about to draw the object. Rendering the reflection calls it again
    // from within, because the mirror is in that picture too. The name is noted before the check,
    // so both calls leave a trace.
    void Reflect(Camera& camera) {
        seenBy.push_back(camera.GetObject().Name());
        // Sets the flag and tells whether it was already set. Without this the reflection would
        // render itself without end.
        if (std::exchange(isInside, true))
            return;
        EXPECT_EQ(Camera::Current(), Ref<Camera>(camera));
        // Flips y before the usual view, which shows the world mirrored in the plane y = 0.
        reflection->SetView(camera.View() * Compose(Vector3(0), NoRotation, {1, -1, 1}));
        reflection->Render();
        // The inner picture must hand the current camera back, since the outer one is still at
        // work.
        EXPECT_EQ(Camera::Current(), Ref<Camera>(camera));
        isInside = false;
    }

private:
    Subscription m_drawn;
};

}

TEST_F(RenderTest, ACameraCanRenderFromWithinAnothersHook) {
    const Ref<MeshRenderer> cubeRenderer = AddCube("mirror", {0, 0, 0});
    const Ref<Mirror> mirror = cubeRenderer->GetObject().AddComponent<Mirror>();
    mirror->reflection = AddCamera("reflection");
    // It should render only when the mirror asks. Enabled, it would also take its own turn in the
    // frame and add to the draws.
    mirror->reflection->SetEnabled(false);
    mirror->reflection->target = MakeAsset<RenderTexture>(TargetShape{32, 32, 16});
    mirror->reflection->target->SetName("reflected");
    AddCamera("viewer");
    Frame::Step(0.02);
    EXPECT_THAT(mirror->seenBy, ElementsAre("viewer", "reflection"));
    ASSERT_EQ(record.Draws().size(), 2u);
    // The reflection comes first, as the hook runs before the viewer draws the cube.
    EXPECT_EQ(record.Draws()[0].target, "reflected");
    EXPECT_TRUE(record.Draws()[0].isMirrored);
    EXPECT_EQ(record.Draws()[1].target, "screen");
    EXPECT_FALSE(record.Draws()[1].isMirrored);
}

TEST_F(RenderTest, AReplacementShaderTakesWhatHasItsTag) {
    Plain("Test/Solid", "tag RenderType Opaque");
    Plain("Test/Glass", "tag RenderType Transparent");
    const Ref<MeshRenderer> solid = AddCube("solid", {1, 0, 0}, "Test/Solid");
    solid->MainMaterial()->Set("_Cutoff", 0.5f);
    AddCube("glass", {2, 0, 0}, "Test/Glass");
    const Ref<Camera> camera = AddCamera("camera");
    // Objects are matched by the value of the named tag: the solid shader has Opaque like the
    // replacement and is drawn with it, the glass has another value and is left out. The material
    // stays the same, so its _Cutoff still reaches the new shader.
    camera->SetReplacement(Plain("Test/Depth", "tag RenderType Opaque"), "RenderType");
    Frame::Step(0.02);
    ASSERT_EQ(record.Draws().size(), 1u);
    EXPECT_EQ(record.Draws()[0].shader, "Test/Depth");
    EXPECT_EQ(record.Draws()[0].Get<float>("_Cutoff"), 0.5f);
    camera->SetReplacement(nullptr);
    Frame::Step(0.02);
    EXPECT_EQ(record.Draws().size(), 2u);
    // A camera that draws a shadow map passes over what casts no shadow, so only the glass at x =
    // 2 remains.
    solid->SetCastsShadows(false);
    camera->drawsShadowMap = true;
    Frame::Step(0.02);
    EXPECT_THAT(DrawnAt(), ElementsAre(2));
}

TEST_F(RenderTest, AShaderThatWantsTooMuchDetailIsDrawnAsItsSimplerOne) {
    Plain("Test/Fine", "detail 300 Test/Rough");
    Plain("Test/Rough", "detail 200 Test/Plain");
    AddCube("cube", {0, 0, 0}, "Test/Fine");
    AddCamera("camera");
    // A shader is used if its detail is at most the setting, otherwise the one it names is tried.
    // At 250 Fine needs 300 and gives way to Rough with 200; at 0 both are too much and the chain
    // ends at Plain.
    const std::pair<int, std::string> cases[] = {{300, "Test/Fine"}, {250, "Test/Rough"}, {0, "Test/Plain"}};
    for (const auto& [most, drawn] : cases) {
        Quality::SetShaderDetail(most);
        Frame::Step(0.02);
        EXPECT_EQ(record.Draws()[0].shader, drawn) << most;
    }
}

TEST_F(RenderTest, ACommandListIsPlayedBeforeTheScene) {
    const Ref<MeshRenderer> hero = AddCube("hero", {1, 0, 0});
    const Ref<Camera> camera = AddCamera("camera");
    const Ref<RenderTexture> map = MakeAsset<RenderTexture>(TargetShape{256, 256});
    map->SetName("map");
    const Ref<Material> depth = MakeAsset<Material>(Plain("Test/ShadowDepth"));
    CommandList commands;
    // The order matters: the viewport, the clear and the draw all apply to the target set before
    // them.
    commands.SetTarget(map);
    commands.SetViewport({2, 2, 252, 252});
    commands.ClearTarget(Colour{1, 1, 1, 1}, true);
    commands.Draw(hero, depth);
    camera->commands = {commands};
    Frame::Step(0.02);
    ASSERT_EQ(record.Draws().size(), 2u);
    EXPECT_EQ(record.Draws()[0].target, "map");
    EXPECT_EQ(record.Draws()[0].viewport, (Rect{2, 2, 252, 252}));
    EXPECT_EQ(record.Draws()[0].shader, "Test/ShadowDepth");
    EXPECT_EQ(record.Draws()[1].target, "screen");

    // The list keeps what it holds; what is gone is left out.
    hero->GetObject().DestroyNow();
    Frame::Step(0.02);
    EXPECT_TRUE(record.Draws().empty());
    // The draw of the destroyed object is dropped, but the list still clears its map, and the
    // camera clears the screen.
    EXPECT_EQ(record.Clears().size(), 2u);
    // Nor does the picture get what was meant for a target that is gone.
    Assets::Destroy(map);
    Frame::Step(0.02);
    // Only the clear of the camera is left. The one of the list is dropped with its target instead
    // of falling on the screen.
    EXPECT_EQ(record.Clears().size(), 1u);
}

namespace {

// Passes the picture on unchanged and notes the size it was given, so a test can tell that it ran
// and on what.
class Tint : public ImageEffect {
public:
    bool hasEffect = true;
    std::string seen;
    void Apply(const RenderTexture& source, RenderTexture& destination) override {
        seen = std::to_string(source.Width()) + "x" + std::to_string(source.Height());
        Graphics::Copy(source, destination);
    }
    bool HasEffect() const override { return hasEffect; }
};

}

TEST_F(RenderTest, EffectsChangeThePictureOnItsWayToTheTarget) {
    Screen::SetSize(320, 180);
    AddCube("cube", {0, 0, 0});
    const Ref<Camera> camera = AddCamera("camera");
    const Ref<Tint> first = camera->AddComponent<Tint>(), second = camera->AddComponent<Tint>();
    camera->viewport = {0, 0, 0.5f, 1};
    Frame::Step(0.02);
    // Effects work on a picture as large as the viewport, half of 320, not on the whole screen.
    EXPECT_EQ(first->seen, "160x180");
    // The cube, two effects, and the copy into the half of the screen.
    ASSERT_EQ(record.Draws().size(), 4u);
    EXPECT_EQ(record.Draws()[3].target, "screen");
    EXPECT_EQ(record.Draws()[3].viewport, (Rect{0, 0, 160, 180}));
    // Two ways to be out of work: an effect that says it has none, and a disabled component. With
    // neither left the cube is drawn straight to the target, without the extra copy.
    first->hasEffect = false;
    second->SetEnabled(false);
    Frame::Step(0.02);
    EXPECT_EQ(record.Draws().size(), 1u);
}

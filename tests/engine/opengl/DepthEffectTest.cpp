/*
 * Draws a small scene in whole frames and checks single pixels of effects that depend on depth.
 * The fixture builds floor, wall and camera and gives the post processing an empty profile, so
 * each test switches on just the part it is about. Draw then steps one frame and reads the screen
 * back, with row 0 at the bottom.
 */
#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/effects/PostProcessing.h"
#include "engine/frame/Frame.h"
#include "engine/opengl/OpenGl.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"

using namespace engine;

namespace {

constexpr int Side = 64, Middle = Side / 2;

// A grey floor that runs up to a red wall, with black sky above.
class DepthEffectTest : public testing::Test {
protected:
    DepthEffectTest() {
        Graphics::Use(MakeOffscreenOpenGl());
        Screen::SetSize(Side, Side);
        camera->clearMode = ClearMode::Colour;
        camera->clearColour = {0, 0, 0, 1};
        camera->GetTransform().SetPosition({0, 1, -4});
        // A quad starts at its position and is not centred on it, so the floor covers x from -10
        // to 10 and z from -10 to 0, where it meets the wall.
        AddQuad({-10, 0, -10}, {90, 0, 0}, {0.5f, 0.5f, 0.5f, 1}, {20, 10, 1});
        AddQuad({-10, 0, 0}, {0, 0, 0}, {1, 0, 0, 1}, {20, 2, 1});
        post->profile = MakeAsset<PostProfile>();
    }
    ~DepthEffectTest() override { EndServices(); }

    static void AddQuad(Vector3 position, Vector3 angles, Colour colour, Vector3 scale) {
        const Ref<MeshRenderer> quad = Object::Create("quad")->AddComponent<MeshRenderer>();
        quad->SetMesh(const_cast<Mesh&>(Graphics::UnitQuad()));
        quad->SetMainMaterial(MakeAsset<Material>(Shader::Find("Scene/Unlit")));
        quad->MainMaterial()->SetMainColour(colour);
        quad->GetTransform().SetPosition(position);
        quad->GetTransform().SetRotation(Euler(angles));
        quad->GetTransform().SetLocalScale(scale);
    }
    static Picture Draw() {
        Frame::Step(0.02);
        return Screen::Frame().ReadPixels().value();
    }

    const Ref<Camera> camera = Object::Create("camera")->AddComponent<Camera>();
    // Made from camera, so it has to be declared after it.
    const Ref<PostProcessing> post = camera->GetObject().AddComponent<PostProcessing>();
    // Rows of the picture.
    static constexpr int Sky = 60, Wall = 40, Foot = 19, Floor = 3;
};

}

TEST_F(DepthEffectTest, FogThickensWithTheDistance) {
    post->profile->fog = {.isEnabled = true, .colour = {0, 0, 1, 1}, .density = 0.2f, .start = 1};
    Picture seen = Draw();
    // What is left of the colours that are half and full without it.
    EXPECT_GT(seen.At(Middle, Floor).r * 2, seen.At(Middle, Wall).r + 20);
    // Without fog the floor would read 128, half of 255, so even the near rows get some.
    EXPECT_LT(seen.At(Middle, Floor).r, 120);
    EXPECT_EQ(seen.At(Middle, Sky).b, 0);
    // Until now the sky kept its black; with this it takes the full fog colour.
    post->profile->fog.hidesSky = true;
    EXPECT_EQ(Draw().At(Middle, Sky).b, 255);
}

TEST_F(DepthEffectTest, CornersGetLessLight) {
    post->profile->ambientOcclusion.isEnabled = true;
    const Picture seen = Draw();
    EXPECT_LT(seen.At(Middle, Foot).g, 118);
    // Far from the corner nothing takes light away: 0.5 of 255 stays 128, and the wall stays 255.
    EXPECT_NEAR(seen.At(Middle, Floor).g, 128, 3);
    EXPECT_NEAR(seen.At(Middle, Wall).r, 255, 3);
}

TEST_F(DepthEffectTest, TheGroundMirrorsWhatStandsOnIt) {
    post->profile->groundReflection = {.isEnabled = true, .intensity = 1};
    const Picture seen = Draw();
    // Just before the wall the grey of 128 takes on its red, which has no green: red rises and
    // green falls.
    EXPECT_GT(seen.At(Middle, Foot - 2).r, 140);
    EXPECT_LT(seen.At(Middle, Foot - 2).g, 110);
    // The wall is no ground.
    EXPECT_EQ(seen.At(Middle, Wall), (Colour8{255, 0, 0, 255}));
}

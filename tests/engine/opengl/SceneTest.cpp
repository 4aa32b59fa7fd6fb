#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Quality.h"
#include "engine/opengl/OpenGl.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/Frustum.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"

using namespace engine;

namespace {

// A wall that fills the picture, lit from the front.
class LitSceneTest : public testing::Test {
protected:
    LitSceneTest() {
        Graphics::Use(MakeOffscreenOpenGl());
        Screen::SetSize(8, 8);
        Environment::Now().ambient = {0.2f, 0.2f, 0.2f, 1};
        sun->bounceIntensity = 0;
        sun->colour = {0.4f, 0.4f, 0.4f, 1};
        camera->GetTransform().SetPosition({0, 0, -5});
        camera->clearMode = ClearMode::Colour;
        const Ref<Material> material = MakeAsset<Material>(Shader::Find("Scene/Lit"));
        wall->SetMesh(const_cast<Mesh&>(Graphics::UnitQuad()));
        wall->SetMainMaterial(material);
        wall->GetTransform().SetPosition({-10, -10, 0});
        wall->GetTransform().SetLocalScale(Vector3(20));
    }
    ~LitSceneTest() override { EndServices(); }

    int Brightness(int x = 4, int y = 4) {
        Frame::Step(0.02);
        return Screen::Frame().ReadPixels()->At(x, y).r;
    }

    const Ref<Light> sun = Object::Create("sun")->AddComponent<Light>();
    const Ref<Camera> camera = Object::Create("camera")->AddComponent<Camera>();
    const Ref<MeshRenderer> wall = Object::Create("wall")->AddComponent<MeshRenderer>();
};

}

TEST_F(LitSceneTest, AShadowTakesTheSunAndLeavesTheRest) {
    const int ambient = 41, lit = ambient + 102;
    EXPECT_NEAR(Brightness(), lit, 1);
    // At the corners the same light arrives.
    Quality::SetPixelLights(0);
    EXPECT_NEAR(Brightness(), lit, 1);
    Quality::SetPixelLights(1);

    Graphics::SetKeyword("USE_SHADOW_EFFECT", true);
    Graphics::Globals().Set("_ShadowMapTex", Ref<Texture>(Texture2D::Black()));
    Graphics::Globals().Set("_ShadowAltitude", 100);
    Graphics::Globals().Set("_shadowAlpha", 0.5f);
    // The map covers what lies left of the middle.
    Graphics::Globals().Set("_LightViewProj", Compose({1, 0.5f, 0.5f}, NoRotation, Vector3(0.05f)));
    EXPECT_NEAR(Brightness(1, 4), ambient + 51, 1);
    EXPECT_NEAR(Brightness(6, 4), lit, 1);
    wall->SetReceivesShadows(false);
    EXPECT_NEAR(Brightness(1, 4), lit, 1);
}

TEST_F(LitSceneTest, AProjectionThatIsCutShowsOnlyWhatLiesAbove) {
    camera->clearColour = {0, 0, 0, 1};
    camera->SetProjection(CutAt(camera->Projection(), camera->View(), {0, 1, 0, 0}));
    EXPECT_GT(Brightness(4, 6), 100);
    EXPECT_EQ(Brightness(4, 1), 0);
}

#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Quality.h"
#include "engine/opengl/OpenGl.h"
#include "engine/render/Camera.h"
#include "engine/render/CommandList.h"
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

namespace {

// A triangle that one bone holds low on the left, and another carries to the right.
class BentTriangle : public Renderer {
public:
    BentTriangle() {
        m_mesh.SetPositions(std::array{Vector3(0, 0, 0), Vector3(0, 2, 0), Vector3(1, 0, 0)});
        m_mesh.SetUvs(2, std::array{Vector4(0), Vector4(0), Vector4(0, 1, 0, 0)});
        m_mesh.SetUvs(3, std::array{Vector4(1, 0, 0, 0), Vector4(1, 0, 0, 0), Vector4(0, 1, 0, 0)});
        m_mesh.SetIndices(0, std::array{0u, 1u, 2u});
        m_bones.Set("_Bones", std::vector<Vector4>{{1, 0, 0, -1},
                                                   {0, 1, 0, -1},
                                                   {0, 0, 1, 0}, //
                                                   {1, 0, 0, 2},
                                                   {0, 1, 0, -1},
                                                   {0, 0, 1, 0}});
    }
    std::optional<Property> Keyword() const override { return "SKINNED"; }
    std::optional<Bounds> WorldBounds() const override { return {}; }
    void Draw(DrawList& list, const Camera*) override { list.Add(m_mesh, 0, *MainMaterial(), Matrix4(1), &m_bones); }

private:
    Mesh m_mesh;
    PropertyBlock m_bones;
};

}

TEST_F(LitSceneTest, BonesCarryAMeshWithAnyMaterial) {
    wall->SetEnabled(false);
    camera->clearColour = {0, 0, 0, 1};
    camera->isOrthographic = true;
    camera->orthographicSize = 4;
    const Ref<BentTriangle> triangle = Object::Create("triangle")->AddComponent<BentTriangle>();
    triangle->SetMainMaterial(MakeAsset<Material>(Shader::Find("Scene/Character")));
    // At rest it would end one unit right of the middle.
    EXPECT_GT(Brightness(5, 3), 100);
    EXPECT_EQ(Brightness(5, 4), 0);

    const Ref<RenderTexture> map = MakeAsset<RenderTexture>(TargetShape{8, 8});
    CommandList commands;
    commands.SetTarget(map);
    commands.ClearTarget(Colour{1, 1, 1, 1}, true);
    commands.Draw(triangle, MakeAsset<Material>(Shader::Find("Xj/System/CommandShadowDepth")));
    camera->commands = {commands};
    Frame::Step(0.02);
    EXPECT_EQ(map->ReadPixels()->At(5, 3).r, 0);
    EXPECT_EQ(map->ReadPixels()->At(5, 4).r, 255);
}

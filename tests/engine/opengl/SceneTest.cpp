/*
 * Draws whole frames of eight by eight pixels through camera, light and renderers and checks how
 * bright single pixels come out. The fixture sets up an evenly lit wall; a test changes the scene
 * or the global shader values, and Brightness steps a frame and reads the screen. What a test sets
 * stays for its later checks, so their order matters.
 */
#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Quality.h"
#include "engine/opengl/OpenGl.h"
#include "engine/render/Camera.h"
#include "engine/render/CommandList.h"
#include "engine/render/Drawing.h"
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
        // The quad grows from its corner, so this puts the middle of the wall at the origin.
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
    // The sun adds 0.4 of 255, which is 102, to make 143.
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
    // The matrix turns x into 0.05x + 1, so points left of the middle land below 1, on the map,
    // and the others beyond its rim. On the map _shadowAlpha takes half of the sun, 102 to 51, and
    // none of the ambient light.
    EXPECT_NEAR(Brightness(1, 4), ambient + 51, 1);
    EXPECT_NEAR(Brightness(6, 4), lit, 1);
    wall->SetReceivesShadows(false);
    EXPECT_NEAR(Brightness(1, 4), lit, 1);
}

TEST_F(LitSceneTest, AProjectionThatIsCutShowsOnlyWhatLiesAbove) {
    camera->clearColour = {0, 0, 0, 1};
    // The plane keeps what lies above y = 0, so the upper rows show the wall and the lower ones
    // the black clear colour.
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
        // Channel 2 holds bone numbers and channel 3 their weights. The first two corners follow
        // bone 0; the third has all its weight in the second slot, which names bone 1.
        m_mesh.SetUvs(2, std::array{Vector4(0), Vector4(0), Vector4(0, 1, 0, 0)});
        m_mesh.SetUvs(3, std::array{Vector4(1, 0, 0, 0), Vector4(1, 0, 0, 0), Vector4(0, 1, 0, 0)});
        m_mesh.SetIndices(0, std::array{0u, 1u, 2u});
        // Three rows make up a bone, with the shift in the last column: bone 0 moves by (-1, -1,
        // 0) and bone 1 by (2, -1, 0). The triangle ends up at (-1, -1), (-1, 1) and (3, -1).
        m_bones.Set("_Bones", std::vector<Vector4>{{1, 0, 0, -1},
                                                   {0, 1, 0, -1},
                                                   {0, 0, 1, 0}, //
                                                   {1, 0, 0, 2},
                                                   {0, 1, 0, -1},
                                                   {0, 0, 1, 0}});
    }
    std::optional<Property> Keyword() const override { return "SKINNED"; }
    std::optional<Bounds> WorldBounds() const override { return {}; }
    // The place is the identity since the bones already carry the corners to the world. The list
    // gets a pointer to m_bones, which is why that is a member and not a local.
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
    // This shows eight units over eight pixels, so pixel (5, 3) has its centre at (1.5, -0.5).
    camera->orthographicSize = 4;
    const Ref<BentTriangle> triangle = Object::Create("triangle")->AddComponent<BentTriangle>();
    triangle->SetMainMaterial(MakeAsset<Material>(Shader::Find("Scene/Character")));
    // At rest it would end one unit right of the middle.
    EXPECT_GT(Brightness(5, 3), 100);
    // At x = 1.5 the slanting side runs at y = -0.25, below this pixel's centre at 0.5.
    EXPECT_EQ(Brightness(5, 4), 0);

    const Ref<RenderTexture> map = MakeAsset<RenderTexture>(TargetShape{8, 8});
    CommandList commands;
    commands.SetTarget(map);
    commands.ClearTarget(Colour{1, 1, 1, 1}, true);
    // Another material takes the place of the renderer's own; the same two pixels then show that
    // the bones still apply.
    commands.Draw(triangle, MakeAsset<Material>(Shader::Find("Xj/System/CommandShadowDepth")));
    camera->commands = {commands};
    Frame::Step(0.02);
    EXPECT_EQ(map->ReadPixels()->At(5, 3).r, 0);
    EXPECT_EQ(map->ReadPixels()->At(5, 4).r, 255);
}

TEST_F(LitSceneTest, ACrowdPlaysWhatIsBaked) {
    wall->SetEnabled(false);
    camera->clearColour = {0, 0, 0, 1};
    camera->isOrthographic = true;
    camera->orthographicSize = 4;
    // The corner that moves stands at x = 0.5 in the first frame and at 3.5 in the second.
    Mesh triangle;
    // All corners are at the origin, as their places come from the bake; the bounds therefore have
    // to be set by hand.
    triangle.SetPositions(std::array{Vector3(0), Vector3(0), Vector3(0)});
    triangle.SetBounds({Vector3(0), Vector3(4)});
    triangle.SetIndices(0, std::array{0u, 1u, 2u});
    // Two frames of three corners with three pixels each make 18, filled in one run across the
    // rows.
    Picture bake(6, 3);
    std::size_t next = 0;
    for (const float moved : {0.5f, 3.5f}) {
        for (const Vector3 corner : {Vector3(0, 0, 0), Vector3(0, 2, 0), Vector3(moved, 0, 0)}) {
            // Maps -4 to 4 onto 16 bits, to be split into a high and a low byte: 3.5 becomes
            // 0.9375 of 65535, which is 61439, or 239 and 255.
            const glm::ivec3 parts = glm::round((corner / 4.0f * 0.5f + 0.5f) * 65535.0f);
            const auto bytes = [](glm::ivec3 all) {
                return Colour8{static_cast<std::uint8_t>(all.x), static_cast<std::uint8_t>(all.y),
                               static_cast<std::uint8_t>(all.z), 255};
            };
            bake.pixels[next++] = bytes(parts >> 8);
            bake.pixels[next++] = bytes(parts & 255);
            bake.pixels[next++] = {128, 128, 0, 255};
        }
    }
    const Ref<Material> material = MakeAsset<Material>(Shader::Find("Scene/Crowd"));
    const Ref<Texture2D> baked = MakeAsset<Texture2D>(bake);
    material->Set("_Bake", Ref<Texture>(baked));
    // Has to match the 4 by which the corners were divided above.
    material->Set("_BakeSize", 4);
    material->Set("_BakeCorners", 3);
    const auto draw = [&](float part, float flash) {
        // One above the other.
        const Matrix4 places[] = {Matrix4(1), Compose({0, -4, 0}, NoRotation, Vector3(1))};
        PropertyBlock values;
        values.Set("_AnimFrameBegin", std::vector<float>{0, 0});
        values.Set("_AnimFrameEnd", std::vector<float>{1, 1});
        // The upper one stays at the first frame. Only the lower one follows part, and its moving
        // corner passes pixel (5, 0), centred at x = 1.5, in the second frame.
        values.Set("_AnimTime", std::vector<float>{0, part});
        values.Set("_Flash", std::vector<float>{0, flash});
        Drawing::DrawInstances(triangle, 0, material, places, values);
        return Brightness(5, 0);
    };
    EXPECT_EQ(draw(0, 0), 0);
    const int lit = draw(1, 0);
    EXPECT_NEAR(lit, 143, 3);
    EXPECT_GT(draw(1, 1), lit + 40);
    // Its shadow is that of the same frame.
    material->SetKeyword("BAKED", true);
    camera->SetReplacement(Shader::Find("Xj/System/CommandShadowDepth"), "RenderType");
    camera->clearColour = {1, 1, 1, 1};
    EXPECT_EQ(draw(0, 0), 255);
    EXPECT_EQ(draw(1, 0), 0);
    // No frame is stepped before the next check, so it still reads the picture made with the
    // replacement.
    camera->SetReplacement(nullptr);
    // The upper one stays as it was.
    EXPECT_EQ(Screen::Frame().ReadPixels()->At(5, 4).r, 255);
}

TEST_F(LitSceneTest, GrassGivesWayAndStandsFast) {
    // A blade in the middle of the picture, 2 high.
    wall->SetMainMaterial(MakeAsset<Material>(Shader::Find("Scene/Grass")));
    wall->MainMaterial()->Set("_Sway", 0);
    wall->GetTransform().SetPosition({-0.5f, -1, 0});
    wall->GetTransform().SetLocalScale({1, 2, 1});
    camera->GetTransform().SetPosition({0, 0, -1.9f});
    const auto isThere = [&](int y) { return Brightness(4, y) > 50; };
    Graphics::Globals().Set("_PlayerPosition", Vector4(100, 0, 0, 0));
    EXPECT_TRUE(isThere(1) && isThere(6));

    // The player now stands just left of the blade's foot: the top gives way while the foot holds.
    Graphics::Globals().Set("_PlayerPosition", Vector4(-0.6f, -1, 0, 0));
    EXPECT_TRUE(isThere(1));
    EXPECT_FALSE(isThere(6));

    Graphics::Globals().Set("_PlayerPosition", Vector4(100, 0, 0, 0));
    // With the player far away again, this value alone bends the top away.
    wall->MainMaterial()->Set("_Wight", 60);
    EXPECT_TRUE(isThere(1));
    EXPECT_FALSE(isThere(6));
}

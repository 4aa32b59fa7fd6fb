/*
 * Checks shaders, materials, render targets, assets and meshes without a graphics card: a
 * recording backend takes the draws and keeps them for the test to read. The fixture parses one
 * small shader and publishes it under its name, so that it can be found like any other. Materials
 * made from it show which values come from the shader and which are their own. Later tests follow
 * the lifetime of targets and assets, some of them by stepping frames.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/RecordingBackend.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// The order of the keywords matters: the first has bit 1 and the second bit 2 in the number that
// picks a variant.
constexpr std::string_view Glow = R"(
name Test/Glow
queue transparent
blend add
tag RenderType Glow
keywords WARM COLD
vector _Color 1 0 0 1
number _Power 2

vertex:
void main() {}
fragment:
void main() {}
)";

class GraphicsTest : public testing::Test {
protected:
    GraphicsTest() : glow(Shader::Parse(Glow)) { glow->Publish(); }
    // Ends the services while the shader still exists, as members are destroyed only after this
    // body.
    ~GraphicsTest() override { EndServices(); }

    // Declared before glow, so the recording backend is in use by the time the shader is parsed.
    RecordingBackend& record = RecordingBackend::Use();
    std::unique_ptr<Shader> glow;
};

}

TEST_F(GraphicsTest, AShaderIsReadFromItsText) {
    EXPECT_EQ(Shader::Find("Test/Glow"), Ref<Shader>(*glow));
    EXPECT_FALSE(Shader::Find("Test/Nothing"));
    EXPECT_EQ(glow->DefaultQueue(), Queue::Transparent);
    EXPECT_EQ(glow->State().blend, Blend::Add);
    EXPECT_EQ(glow->Tag("RenderType"), "Glow");
    // 2 has only the second bit set, so COLD is defined and WARM is not.
    EXPECT_NE(glow->VertexText(2).find("#define COLD"), std::string::npos);
    EXPECT_EQ(glow->VertexText(2).find("#define WARM"), std::string::npos);
    // A published shader is withdrawn by its destruction, and its name finds nothing afterwards.
    glow.reset();
    EXPECT_FALSE(Shader::Find("Test/Glow"));

    // In turn: no text, no fragment part, an unknown blend and a number that is none. Each must
    // give no shader and a reason.
    for (const std::string_view wrong : {"", "name A\nvertex:\nx\n", "name A\nblend maybe\nvertex:\nx\nfragment:\nx\n",
                                         "name A\nnumber _X one\nvertex:\nx\nfragment:\nx\n"}) {
        std::string error;
        EXPECT_FALSE(Shader::Parse(wrong, &error));
        EXPECT_FALSE(error.empty());
    }
}

TEST_F(GraphicsTest, AMaterialFallsBackToItsShader) {
    Material material(*glow);
    EXPECT_TRUE(material.Has("_Power"));
    EXPECT_FALSE(material.Has("_Alpha"));
    EXPECT_EQ(material.Get<float>("_Power"), 2);
    material.Set("_Power", 5);
    EXPECT_EQ(material.Get<float>("_Power"), 5);
    EXPECT_EQ(material.MainColour(), (Colour{1, 0, 0, 1}));
    material.SetTextureOffset({0.5f, 0});
    // Setting the offset alone must leave the scale at one.
    EXPECT_EQ(material.TextureScale(), Vector2(1, 1));

    material.SetQueue(2100);
    // The change of shader drops the material's own queue, 2100, but keeps the values set on it,
    // such as the 5.
    material.SetShader(Shader::Find("UI/Default"));
    EXPECT_EQ(material.GetQueue(), Queue::Transparent);
    EXPECT_EQ(material.Get<float>("_Power"), 5);
}

TEST_F(GraphicsTest, BlocksOfEqualVersionHoldEqualValues) {
    PropertyBlock block;
    block.Set("_A", 1);
    const PropertyBlock copy = block;
    const auto version = block.Version();
    // Writing the value that is already there must not count as a change, or equal blocks would
    // differ in version.
    block.Set("_A", 1);
    EXPECT_EQ(block.Version(), version);
    block.Set("_A", 2);
    EXPECT_NE(block.Version(), version);
    EXPECT_EQ(copy.Get<float>("_A"), 1);
    EXPECT_EQ(copy.Get("_B", 7.0f), 7);
    // _A holds a number, so asking for a vector gives the fallback, just as for a missing name.
    EXPECT_EQ(copy.Get("_A", Vector4(3)), Vector4(3));
}

TEST_F(GraphicsTest, CopyingDrawsTheSourceThroughTheMaterial) {
    Texture2D source(Picture(2, 2));
    RenderTexture target({64, 32});
    target.SetName("icons");
    Material material(*glow);
    material.SetKeyword("WARM", true);
    Graphics::SetKeyword("COLD", true);
    Graphics::Copy(source, target, &material);
    ASSERT_EQ(record.Draws().size(), 1u);
    const auto& drawn = record.Draws().front();
    EXPECT_EQ(drawn.target, "icons");
    EXPECT_EQ(drawn.shader, "Test/Glow");
    // WARM is set on the material and COLD for everything; the draw must have both.
    EXPECT_THAT(drawn.keywords, ElementsAre("WARM", "COLD"));
    EXPECT_EQ(drawn.Get<Ref<Texture>>("_MainTex"), Ref<Texture>(source));
    EXPECT_EQ(drawn.Get<float>("_Power"), 2);
}

TEST_F(GraphicsTest, ARenderTextureLivesOnWithoutItsMemory) {
    RenderTexture texture({8, 4});
    EXPECT_FALSE(texture.Exists());
    EXPECT_FALSE(texture.ReadPixels());
    EXPECT_TRUE(texture.Create());
    EXPECT_TRUE(texture.Exists());
    texture.Release();
    EXPECT_FALSE(texture.Exists());
    record.RefuseTargets(true);
    EXPECT_FALSE(texture.Create());

    record.RefuseTargets(false);
    // Setting it as the target brings its memory back, though it was released and the last Create
    // was refused.
    record.SetTarget(texture, {0, 0, 8, 4});
    record.Clear(Colour{0, 1, 0, 1}, true);
    // Cut to the 8 by 4 texture, this leaves columns 6 and 7 and rows 2 and 3: two by two pixels.
    const auto part = texture.ReadPixels(Rect{6, 2, 10, 10});
    ASSERT_TRUE(part);
    EXPECT_EQ(*part, Picture(2, 2, {0, 255, 0, 255}));
    // Starts just past the last column, so nothing is left to read.
    EXPECT_FALSE(texture.ReadPixels(Rect{8, 0, 4, 4}));
}

TEST_F(GraphicsTest, TemporaryTargetsAreUsedAgainWhileSomebodyNeedsThem) {
    // The temporary ends with this statement and gives its target back; once goes on referring to
    // it.
    Ref<RenderTexture> wanted, once = *TemporaryTarget({4, 4});
    for (int frame = 0; frame < 20; ++frame) {
        const TemporaryTarget target({8, 8});
        // Each target is given back at the end of its round, so the next request of that size must
        // get the same one.
        EXPECT_TRUE(frame == 0 || wanted == *target);
        wanted = *target;
        Frame::Step(0.02);
    }
    // Nobody asked for the 4 by 4 target during the twenty frames, so it has been let go.
    EXPECT_FALSE(once);
}

TEST_F(GraphicsTest, KeptAssetsGoWhenNobodyRefersToThem) {
    Ref<Material> held = MakeAsset<Material>(*glow);
    const Ref<Texture2D> inside = MakeAsset<Texture2D>(Picture(1, 1));
    held->SetMainTexture(inside);
    const Ref<Mortal> weak = MakeAsset<Texture2D>(Picture(1, 1));
    EXPECT_EQ(Assets::SweepNow(), 0u);
    // Destroys the texture although weak still refers to it; the reference then reads as absent.
    Assets::Destroy(weak.As<Asset>());
    EXPECT_FALSE(weak);
    held = nullptr;
    // Only the material goes. Its texture was held by it as well, but the local reference still
    // keeps that one.
    EXPECT_EQ(Assets::SweepNow(), 1u);
    EXPECT_TRUE(inside);
}

TEST(Mesh, NormalsFollowTheTriangles) {
    Mesh mesh;
    const Vector3 corners[] = {{-1, 0, 0}, {0, 0, 1}, {1, 0, 0}};
    // The second triangle names a vertex 9 that does not exist and must not disturb the normals.
    const std::uint32_t indices[] = {0, 1, 2, 0, 1, 9};
    mesh.SetPositions(corners);
    mesh.SetIndices(0, indices);
    mesh.ComputeNormals();
    // The edges (1, 0, 1) and (2, 0, 0) have the cross product (0, 2, 0), which points up.
    EXPECT_EQ(mesh.Normals()[1], Up);
    EXPECT_EQ(mesh.GetBounds().Min(), Vector3(-1, 0, 0));
    mesh.SetBounds({{0, 0, 0}, {9, 9, 9}});
    mesh.Clear();
    // Bounds set by hand outlast Clear, while the submeshes are gone.
    EXPECT_EQ(mesh.GetBounds().extents.x, 9);
    EXPECT_EQ(mesh.SubMeshCount(), 0);
}

/*
 * Checks the meshes of mirrored, round and coloured shapes by counting corners and triangles and
 * by comparing places with texture coordinates. The first tests call AddMirrored and AddCircle on
 * a bare VertexList; those on a canvas set up widgets and take a step before they read a mesh.
 * Area adds up the triangles, so a gap or an overlap changes the sum.
 */
#include "client/ui/framework/widgets/shapes/Mirrors.h"
#include "client/ui/framework/widgets/shapes/RivexCircleImage.h"
#include "client/ui/framework/widgets/shapes/RivexGradient.h"
#include "engine/ui/Text.h"
#include "tests/support/interface/InterfaceFixture.h"

using namespace engine;
using namespace Ombrin;

namespace {

// Twice what the triangles cover, without what they cover twice.
float Area(const VertexList& mesh) {
    float area = 0;
    const std::vector<UiVertex> corners = mesh.Triangles();
    for (std::size_t i = 0; i < corners.size(); i += 3) {
        const Vector3 a = corners[i + 1].position - corners[i].position,
                      b = corners[i + 2].position - corners[i].position;
        // Half the cross product; its absolute value makes the winding of a triangle irrelevant,
        // so overlapping ones add up and do not cancel.
        area += std::abs(a.x * b.y - a.y * b.x) / 2;
    }
    return area;
}

}

TEST(ShapesTest, MirroredHalvesFillTheRectangle) {
    // One mirrored axis makes three by two corners with a shared middle line, two make three by
    // three; each of the two or four quads has two triangles.
    constexpr struct {
        MirrorDir direction;
        int vertices, triangles;
    } cases[] = {{MirrorDir::Horizontal, 6, 4}, {MirrorDir::Vertical, 6, 4}, {MirrorDir::Quater, 9, 8}};
    for (const auto& [direction, vertices, triangles] : cases) {
        const Rect place{-10, 5, 100, 40};
        VertexList mesh;
        mesh.AddQuad(place, {0, 0, 1, 1}, {});
        AddMirrored(mesh, place, direction);
        EXPECT_EQ(mesh.VertexCount(), vertices);
        EXPECT_EQ(mesh.Indices().size(), static_cast<std::size_t>(triangles) * 3);
        EXPECT_FLOAT_EQ(Area(mesh), 4000);
        // What is equally far from the middle shows the same.
        for (int i = 0; i < mesh.VertexCount(); ++i) {
            const UiVertex corner = mesh.Get(i);
            // Distance from the middle, 0 there and 1 at the edge. Half the rectangle takes the
            // whole picture, so on a mirrored axis the middle shows 1 and both edges 0.
            const Vector2 off = glm::abs(Vector2(corner.position) - place.Centre()) / (place.Size() / 2.0f);
            if (direction != MirrorDir::Vertical) {
                EXPECT_FLOAT_EQ(corner.uv[0].x, 1 - off.x);
            }
            if (direction != MirrorDir::Horizontal) {
                EXPECT_FLOAT_EQ(corner.uv[0].y, 1 - off.y);
            }
        }
    }
}

TEST(ShapesTest, CirclesAreClosedOnlyWhenTheyAreWhole) {
    // A whole disc has 20 corners and the centre. Half of it has 10 corners with 9 triangles
    // between them, as the last does not join the first. A ring has an inner and an outer corner
    // at each place and two triangles per step: 40 when closed, 18 when half.
    constexpr struct {
        float thickness;
        int segments;
        float share;
        int vertices, triangles;
    } cases[] = {
        {0, 20, 1, 21, 20},    {0, 20, 0.5f, 11, 9}, {5, 20, 1, 40, 40},
        {5, 20, 0.5f, 20, 18}, {0, 0, 1, 0, 0},      {5, 20, 0, 0, 0},
    };
    for (const auto& [thickness, segments, share, vertices, triangles] : cases) {
        VertexList mesh;
        AddCircle(mesh, {{50, 50}, 50, thickness, segments, share}, {0, 0, 100, 100}, {0, 0, 1, 1}, {});
        EXPECT_EQ(mesh.VertexCount(), vertices);
        EXPECT_EQ(mesh.Indices().size(), static_cast<std::size_t>(triangles) * 3);
        for (int i = 0; i < mesh.VertexCount(); ++i)
            EXPECT_NEAR(mesh.Get(i).uv[0].x, mesh.Get(i).position.x / 100, 1e-5);
    }
}

using ShapesOnCanvasTest = InterfaceTest;

TEST_F(ShapesOnCanvasTest, AGradientColoursEachLineOrTheWhole) {
    const Ref<Text> text = Add<Text>("text", {0, 0, 200, 100});
    text->SetText("a\nb");
    const Ref<RivexGradient> gradient = text->AddComponent<RivexGradient>();
    gradient->m_TopColor = {1, 0, 0, 1};
    Step();
    // A letter has four corners, the upper two first. Both letters go from 255 to 0, so the
    // colours start over in the second line.
    for (int i = 0; i < text->GetMesh().VertexCount(); ++i)
        EXPECT_EQ(text->GetMesh().Colours()[static_cast<std::size_t>(i)].r, i % 4 < 2 ? 255 : 0);
}

TEST_F(ShapesOnCanvasTest, AMirrorKeepsTheSizeOfItsPicture) {
    const Ref<Image> image = Add<Image>("image", {0, 0, 10, 10});
    const Ref<ImageMirror> mirror = image->AddComponent<ImageMirror>();
    mirror->SetNativeSize();
    EXPECT_EQ(image->GetRectTransform().SizeDelta(), Vector2(10));
    image->SetSprite(MakeAsset<Sprite>(MakeAsset<Texture2D>(Picture(100, 50)), Rect{0, 0, 100, 50}));
    mirror->SetNativeSize();
    EXPECT_EQ(image->GetRectTransform().SizeDelta(), Vector2(200, 50));
    Step();
    EXPECT_EQ(image->GetMesh().VertexCount(), 6);
    image->SetType(ImageType::Sliced);
    Step();
    EXPECT_EQ(image->GetMesh().VertexCount() % 4, 0);
}

TEST_F(ShapesOnCanvasTest, PicturesAreRoundOrMirrored) {
    const auto photo = Add<RawImage>("photo", {0, 0, 10, 10});
    photo->SetTexture(MakeAsset<Texture2D>(Picture(40, 20)));
    const auto mirror = photo->AddComponent<RawImageMirror>();
    mirror->SetNativeSize();
    EXPECT_EQ(photo->GetRectTransform().SizeDelta(), Vector2(80, 20));
    const auto disc = Add<RivexCircleRawImage>("disc", {0, 0, 100, 100});
    disc->SetSegments(12);
    const auto ring = Add<RivexCircleImage>("ring", {0, 0, 100, 60});
    // Not full, so it is a ring: the radius is half the shorter side, 30, and the inner one 30 -
    // 10 = 20.
    ring->IsFull = false;
    ring->Thickness = 10;
    Step();
    EXPECT_EQ(photo->GetMesh().VertexCount(), 6);
    EXPECT_EQ(disc->GetMesh().Indices().size(), 12u * 3);
    const VertexList& mesh = ring->GetMesh();
    ASSERT_GT(mesh.VertexCount(), 0);
    for (int i = 0; i < mesh.VertexCount(); ++i) {
        const float radius = glm::length(Vector2(mesh.Get(i).position) - ring->GetRectTransform().GetRect().Centre());
        EXPECT_TRUE(std::abs(radius - 30) < 0.01f || std::abs(radius - 20) < 0.01f) << radius;
    }
    ring->Thickness = 0;
    // The field is set directly, so the mesh is marked for the next step to build it again; a ring
    // without thickness has no corners.
    ring->MarkVerticesDirty();
    Step();
    EXPECT_EQ(ring->GetMesh().VertexCount(), 0);
}

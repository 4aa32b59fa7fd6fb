/*
 * Draws straight into small targets and checks what arrives in single pixels. The fixture's tests
 * build shaders with Painted, empty the target with Clear, add quads with Draw and read pixels
 * with At. Draw does not clear, so several calls lay their quads over each other. When a fixture
 * test ends, an error in the log makes it fail.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/graphics/EmbeddedShaders.h"
#include "engine/graphics/Graphics.h"
#include "engine/opengl/OpenGl.h"

using namespace engine;

namespace {

constexpr Colour8 Red{255, 0, 0, 255}, Green{0, 255, 0, 255}, Blue{0, 0, 255, 255}, Nothing{0, 0, 0, 0};

// What only real drawing can show, looked at in a few pixels.
class OpenGlTest : public testing::Test {
protected:
    OpenGlTest() { Graphics::Use(MakeOffscreenOpenGl()); }
    ~OpenGlTest() override {
        EXPECT_EQ(log.Lines(LogLevel::Error), std::vector<std::string>());
        EndServices();
    }

    // Corners and colours as the shader gets them; the shader shows the colour.
    static std::unique_ptr<Shader> Painted(std::string lines, std::string_view colour) {
        // The lines go into the head of the shader, and the colour is an expression worked out at
        // each corner. No camera takes part: places are in the space of the target, from -1 to 1,
        // so a quad from 0 to 1 covers pixels 2 and 3.
        std::string text = "name Test/Painted\n" + lines +
                           "\nvertex:\nout vec4 shown;\nvoid main() { shown = " + std::string(colour) +
                           "; gl_Position = ObjectToWorld * vec4(Position, 1.0); }\n"
                           "fragment:\nin vec4 shown;\nout vec4 pixel;\nvoid main() { pixel = shown; }\n";
        return Shader::Parse(text);
    }
    // The unit quad at each place; a place of one unit fills the upper right quarter.
    void Draw(const Shader& shader, std::span<const Matrix4> places, const PropertyBlock& values = {},
              bool isMirrored = false) {
        const PropertyBlock* const blocks[] = {&values};
        Graphics::Now().SetTarget(target, {0, 0, 4, 4});
        Graphics::Now().Draw({.mesh = Graphics::UnitQuad(),
                              .shader = shader,
                              .values = blocks,
                              .places = places,
                              .isMirrored = isMirrored});
    }
    void Clear() {
        Graphics::Now().SetTarget(target, {0, 0, 4, 4});
        Graphics::Now().Clear(Colour{0, 0, 0, 0}, true);
    }
    Colour8 At(int x, int y) const { return target.ReadPixels()->At(x, y); }

    // Made before the constructor's body runs, so errors from setting up the back end are caught
    // too.
    const LogCapture log;
    RenderTexture target{{4, 4, 16}};
};

Matrix4 At(float x, float y, float z = 0) {
    return Compose({x, y, z}, NoRotation, Vector3(1));
}

}

// One keyword at a time, and all at once.
TEST_F(OpenGlTest, EveryShaderCompilesWithItsKeywords) {
    for (const auto& [fileName, text] : EmbeddedShaders()) {
        if (!fileName.ends_with(".shader"))
            continue;
        const std::unique_ptr<Shader> shader = Shader::Parse(text);
        ASSERT_TRUE(shader) << fileName;
        // With three keywords these are 0, 7, 1, 2 and 4. The set drops repeats, as with a single
        // keyword, where 1 is also all of them. The shift needs fewer than 32 keywords.
        std::set<std::uint32_t> variants{0, (1u << shader->Keywords().size()) - 1};
        for (std::size_t i = 0; i < shader->Keywords().size(); ++i)
            variants.insert(1u << i);
        for (const std::uint32_t keywords : variants) {
            const Matrix4 place(1);
            Graphics::Now().SetTarget(target, {0, 0, 4, 4});
            // No pixel is checked here; a variant that fails has to show up in the log, which the
            // destructor looks at.
            Graphics::Now().Draw(
                {.mesh = Graphics::UnitQuad(), .shader = *shader, .keywords = keywords, .places = {&place, 1}});
        }
    }
}

TEST_F(OpenGlTest, PicturesStandUprightAndFillTheirPart) {
    Picture corners(2, 2, Nothing);
    corners.At(0, 0) = Red;
    corners.At(1, 1) = Green;
    Texture2D texture(corners);
    texture.SetFilter(TextureFilter::Point);
    Clear();
    Graphics::Copy(texture, target, nullptr, Rect{2, 0, 2, 2});
    EXPECT_EQ(At(2, 0), Red);
    EXPECT_EQ(At(3, 1), Green);
    EXPECT_EQ(At(0, 0), Nothing);

    // The texture has been drawn before, so this checks that a later change still shows.
    texture.SetPart(0, 0, Picture(1, 1, Blue));
    Graphics::Copy(texture, target);
    EXPECT_EQ(At(0, 0), Blue);
    EXPECT_EQ(At(3, 3), Green);
}

TEST_F(OpenGlTest, OnlyWhatIsSeenClockwiseIsInFront) {
    const auto shader = Painted("", "Colour");
    const Matrix4 place = ::At(0, 0);
    Clear();
    // Mirroring swaps front and back, so the quad is left out.
    Draw(*shader, {&place, 1}, {}, true);
    EXPECT_EQ(At(3, 3), Nothing);
    Draw(*shader, {&place, 1});
    // A mesh without colours is white.
    EXPECT_EQ(At(3, 3), (Colour8{255, 255, 255, 255}));
    EXPECT_EQ(At(1, 1), Nothing);
}

TEST_F(OpenGlTest, WhatIsNearerHidesWhatIsBehind) {
    const auto shader = Painted("vector _Color 0 0 0 0", "_Color");
    const auto glass = Painted("vector _Color 0 0 0 0\nblend alpha\ndepthWrite off", "_Color");
    const auto draw = [this](const Shader& with, float depth, Vector4 colour) {
        PropertyBlock values;
        values.Set("_Color", colour);
        const Matrix4 place = ::At(0, 0, depth);
        Draw(with, {&place, 1}, values);
    };
    Clear();
    draw(*shader, 0, {1, 0, 0, 1});
    // Drawn later but further back, so the red stays.
    draw(*shader, 0.5f, {0, 1, 0, 1});
    EXPECT_EQ(At(3, 3), Red);
    draw(*glass, -0.5f, {0, 0, 1, 0.5f});
    EXPECT_NEAR(At(3, 3).r, 128, 1);
    EXPECT_NEAR(At(3, 3).b, 128, 1);
    // Glass hides nothing.
    draw(*shader, -0.2f, {0, 1, 0, 1});
    // Green lies behind the glass at -0.5 and before the red at 0; it shows since the glass wrote
    // no depth.
    EXPECT_EQ(At(3, 3), Green);
}

TEST_F(OpenGlTest, EveryInstanceHasItsPlaceAndItsNumber) {
    const auto shader = Painted("instanced _Flash", "vec4(_Flash, 0.0, 0.0, 1.0)");
    const Matrix4 places[] = {::At(0, 0), ::At(-1, -1), ::At(-1, 0)};
    PropertyBlock values;
    // Two numbers for three places: the third is drawn with 0.
    values.Set("_Flash", std::vector<float>{1, 0});
    Clear();
    Draw(*shader, places, values);
    EXPECT_EQ(At(3, 3), Red);
    EXPECT_EQ(At(0, 0), (Colour8{0, 0, 0, 255}));
    EXPECT_EQ(At(0, 3), (Colour8{0, 0, 0, 255}));
    EXPECT_EQ(At(3, 0), Nothing);
}

TEST_F(OpenGlTest, TargetsKeepTheirFormat) {
    for (const TargetShape& shape :
         {TargetShape{8, 8, 24, TargetFormat::Rgba8, 4}, TargetShape{8, 8, 0, TargetFormat::Rgb565},
          TargetShape{8, 8, 16, TargetFormat::Half}, TargetShape{8, 8, 0, TargetFormat::Rgba8, 1, MipMaps::All}}) {
        RenderTexture drawn(shape);
        ASSERT_TRUE(drawn.Create());
        Graphics::Now().SetTarget(drawn, {0, 0, 8, 8});
        Graphics::Now().Clear(Colour{0, 1, 0, 1}, false);
        EXPECT_EQ(drawn.ReadPixels({3, 3, 1, 1})->At(0, 0), Green);
        // And shown through a material, also when that comes straight after the drawing.
        Graphics::Now().SetTarget(drawn, {0, 0, 8, 8});
        // Another colour, since a copy that missed this drawing would still show green.
        Graphics::Now().Clear(Colour{0, 0, 1, 1}, false);
        Graphics::Copy(drawn, target);
        EXPECT_EQ(At(1, 1), Blue);
    }
    // A size that cannot be had makes Create return false and, as the destructor checks, log no
    // error.
    EXPECT_FALSE(RenderTexture({1 << 20, 4}).Create());
}

TEST_F(OpenGlTest, MoreCornersThan16BitsCount) {
    const auto shader = Painted("", "Colour");
    std::vector<Vector3> corners(70000, Vector3(0));
    std::vector<Colour8> colours(corners.size(), Red);
    // last is 69997. Cut to 16 bits the indices would be 4461 to 4463, corners that all lie at the
    // origin, and nothing would show.
    const auto last = static_cast<std::uint32_t>(corners.size() - 3);
    corners[last + 1] = {0, 4, 0};
    corners[last + 2] = {4, 0, 0};
    Mesh mesh;
    mesh.SetPositions(corners);
    mesh.SetColours(colours);
    mesh.SetIndices(0, std::array{last, last + 1, last + 2});
    const Matrix4 place = ::At(0, 0);
    // This also sets the target, which the direct draw below does not do.
    Clear();
    Graphics::Now().Draw({.mesh = mesh, .shader = *shader, .places = {&place, 1}});
    EXPECT_EQ(At(3, 3), Red);
}

TEST(OpenGl, AssetsMoveFromOneBackEndToTheNext) {
    Texture2D red(Picture(1, 1, Red));
    for (int i = 0; i < 2; ++i) {
        // The second round replaces the back end while the texture lives on, so its picture has to
        // reach the new one as well.
        Graphics::Use(MakeOffscreenOpenGl());
        RenderTexture target({2, 2});
        Graphics::Copy(red, target);
        EXPECT_EQ(target.ReadPixels()->At(1, 1), Red);
    }
    EndServices();
}

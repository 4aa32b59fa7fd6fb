/*
 * Runs image effects straight from one texture to another, with no camera drawing a scene, and
 * checks the pixels that come out. Apply copies a picture into a source, lets the effect fill a
 * destination of the same size and reads that back. Eye adaptation and motion blur carry something
 * over from one call to the next, so their tests keep one component and depend on the order of the
 * calls.
 */
#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/effects/PencilDrawing.h"
#include "engine/effects/PostProcessing.h"
#include "engine/frame/Frame.h"
#include "engine/opengl/OpenGl.h"

using namespace engine;

namespace {

constexpr int Side = 64, Middle = Side / 2;
constexpr Colour8 Dark{51, 51, 51, 255}, Bright{255, 255, 255, 255};

class EffectTest : public testing::Test {
protected:
    EffectTest() { Graphics::Use(MakeOffscreenOpenGl()); }
    ~EffectTest() override { EndServices(); }

    // Dark on the left, bright on the right of an edge that leans by one pixel in four.
    static Picture Edge() {
        Picture picture(Side, Side, Dark);
        for (int y = 0; y < Side; ++y) {
            // The edge stands at x = 24 in row 0, at 32 in the middle row and at 39 in row 63,
            // which gives anti-aliasing steps to smooth.
            for (int x = Middle + (y - Middle) / 4; x < Side; ++x)
                picture.At(x, y) = Bright;
        }
        return picture;
    }
    Picture Apply(ImageEffect& effect, const Picture& picture = Edge()) {
        RenderTexture source({Side, Side}), destination({Side, Side});
        Graphics::Copy(Texture2D(picture), source);
        effect.Apply(source, destination);
        return destination.ReadPixels().value();
    }
    // Pixels that were neither dark nor bright before.
    static auto CountBetween(const Picture& picture) {
        return std::count_if(picture.pixels.begin(), picture.pixels.end(),
                             [](Colour8 pixel) { return pixel.r > Dark.r + 10 && pixel.r < Bright.r - 10; });
    }
    template <class T>
    static T& Add() {
        return *Object::Create("camera")->AddComponent<T>();
    }
};

}

TEST_F(EffectTest, EachPartOfAProfileChangesWhatItIsFor) {
    PostProcessing& post = Add<PostProcessing>();
    EXPECT_FALSE(post.HasEffect());
    // Each part gets a fresh profile, so nothing switched on for an earlier check mixes in.
    const auto with = [&](auto part, auto settings) {
        post.profile = MakeAsset<PostProfile>();
        (*post.profile).*part = settings;
        EXPECT_TRUE(post.HasEffect());
        return Apply(post);
    };
    post.profile = MakeAsset<PostProfile>();
    // A profile with no part switched on counts as no effect, and Apply then passes the picture on
    // unchanged.
    EXPECT_FALSE(post.HasEffect());
    EXPECT_EQ(Apply(post), Edge());

    const Picture glowing = with(&PostProfile::bloom, Bloom{.isEnabled = true});
    // The edge is at 32 in this row: light spills over to pixel 30 but does not reach pixel 2.
    EXPECT_GT(glowing.At(Middle - 2, Middle).r, Dark.r + 3);
    EXPECT_EQ(glowing.At(2, Middle), Dark);

    const Picture dimmed = with(&PostProfile::colourGrading, ColourGrading{.isEnabled = true, .exposure = -1});
    EXPECT_NEAR(dimmed.At(Side - 4, Middle).r, 128, 1);

    // All that is seen is as far as it can be.
    Graphics::Globals().Set("_CameraDepth", Ref<Texture>(Texture2D::White()));
    const Picture soft = with(&PostProfile::depthOfField, DepthOfField{.isEnabled = true, .range = 0.1f});
    EXPECT_GT(soft.At(Middle - 2, Middle).r, Dark.r + 10);

    const Picture smooth = with(&PostProfile::antiAliasing, AntiAliasing{true});
    EXPECT_GT(CountBetween(smooth), Side / 4);
    EXPECT_EQ(smooth.At(8, Middle), Dark);

    const Picture framed = with(&PostProfile::vignette, Vignette{.isEnabled = true, .intensity = 1});
    EXPECT_LT(framed.At(Side - 1, 0).r, 20);
    EXPECT_GT(framed.At(Middle + 4, Middle).r, 240);

    const Picture grainy = with(&PostProfile::filmGrain, FilmGrain{true, 1});
    // Both pixels lie in the dark part and would be equal without grain.
    EXPECT_NE(grainy.At(4, 4), grainy.At(9, 7));

    // The picture is grey throughout, so red differs from blue only where the channels were
    // shifted apart.
    const Picture fringed = with(&PostProfile::colourFringes, ColourFringes{true, 40});
    EXPECT_TRUE(
        std::any_of(fringed.pixels.begin(), fringed.pixels.end(), [](Colour8 pixel) { return pixel.r != pixel.b; }));
}

TEST_F(EffectTest, ColoursAreLookedUp) {
    // Two squares of two by two, in which every colour has its opposite.
    Picture opposites(4, 2);
    for (int x = 0; x < 4; ++x) {
        // Red goes by the column in a square, green by the row and blue by the square: (0, 0)
        // holds white and (3, 1) black.
        for (int y = 0; y < 2; ++y)
            opposites.At(x, y) = Colour{x % 2 == 0 ? 1.0f : 0.0f, y == 0 ? 1.0f : 0.0f, x < 2 ? 1.0f : 0.0f, 1}.To8();
    }
    PostProcessing& post = Add<PostProcessing>();
    post.profile = MakeAsset<PostProfile>();
    const Ref<Texture2D> table = MakeAsset<Texture2D>(opposites);
    table->SetWrap(TextureWrap::Clamp);
    post.profile->colourLookup = {true, table, 1};
    const Picture seen = Apply(post, Picture(Side, Side, {255, 0, 64, 255}));
    EXPECT_NEAR(seen.At(5, 5).r, 0, 2);
    EXPECT_NEAR(seen.At(5, 5).g, 255, 2);
    // The opposite of 64 is 255 - 64 = 191, which takes a mix of both squares.
    EXPECT_NEAR(seen.At(5, 5).b, 191, 2);
}

TEST_F(EffectTest, DitheringShowsWhatLiesBetweenTwoSteps) {
    PostProcessing& post = Add<PostProcessing>();
    post.profile = MakeAsset<PostProfile>();
    for (const bool isOn : {false, true}) {
        post.profile->dithering.isEnabled = isOn;
        // The source holds half floats, as eight bits would round 60.5 away before the effect sees
        // it.
        RenderTexture source({8, 8, 0, TargetFormat::Half}), destination({8, 8});
        Graphics::Now().SetTarget(source, {0, 0, 8, 8});
        Graphics::Now().Clear(Colour{60.5f / 255, 0, 0, 1}, false);
        post.Apply(source, destination);
        const Picture seen = destination.ReadPixels().value();
        const auto [low, high] =
            std::minmax_element(seen.pixels.begin(), seen.pixels.end(), [](Colour8 a, Colour8 b) { return a.r < b.r; });
        // Without dithering the whole picture rounds to one step; with it the pixels are split
        // between two neighbouring ones.
        EXPECT_EQ(high->r - low->r, isOn ? 1 : 0);
    }
}

TEST_F(EffectTest, EyesGetUsedToTheDark) {
    PostProcessing& post = Add<PostProcessing>();
    post.profile = MakeAsset<PostProfile>();
    post.profile->eyeAdaptation = {.isEnabled = true, .least = 0.5f, .most = 4, .speed = 1};
    const Picture day(Side, Side, {230, 230, 230, 255}), night(Side, Side, {40, 40, 40, 255});
    // The first picture is adapted to at once: 230 becomes 115, a factor of 0.5.
    EXPECT_NEAR(Apply(post, day).At(5, 5).r, 115, 3);
    Frame::Step(0.5);
    // The factor of the day would give 20 and full adaptation 115, so after half a second the
    // value lies in between.
    const int soon = Apply(post, night).At(5, 5).r;
    EXPECT_GT(soon, 30);
    EXPECT_LT(soon, 80);
    for (int second = 0; second < 10; ++second) {
        Frame::Step(1);
        Apply(post, night);
    }
    EXPECT_NEAR(Apply(post, night).At(5, 5).r, 115, 4);
}

TEST_F(EffectTest, TheLastPictureFadesAway) {
    MotionBlur& blur = Add<MotionBlur>();
    blur.amount = 0.5f;
    // This black picture is the one that has to linger in the next.
    Apply(blur, Picture(Side, Side, {0, 0, 0, 255}));
    const int first = Apply(blur, Picture(Side, Side, Bright)).At(5, 5).r;
    EXPECT_NEAR(first, 134, 3);
    EXPECT_GT(Apply(blur, Picture(Side, Side, Bright)).At(5, 5).r, first + 40);
}

TEST_F(EffectTest, BlurredPicturesLoseTheirEdges) {
    EXPECT_GT(CountBetween(Apply(Add<Blur>())), Side);
    EXPECT_GT(CountBetween(Apply(Add<RadialBlur>())), Side);
    // Lines stay where the edge was.
    const Picture drawn = Apply(Add<PencilDrawing>());
    // The middle pixel is the first bright one of its row, so it takes a drawn line to make it
    // darker than the one 16 further right.
    EXPECT_LT(drawn.At(Middle, Middle).r, drawn.At(Middle + 16, Middle).r);
}

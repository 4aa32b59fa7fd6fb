/*
 * Renders the interface into an offscreen OpenGL target and checks the pixels that come back. The
 * fixture's constructor chooses the backend and adds a camera that clears to black; Draw() then
 * runs one frame and reads it. Changes to widgets therefore show only in the next Draw().
 */
#include "tests/support/interface/InterfaceFixture.h"

#include "engine/opengl/OpenGl.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

// Draws for real, off the screen.
class PictureTest : public InterfaceTest {
protected:
    PictureTest() {
        Graphics::Use(MakeOffscreenOpenGl());
        const Ref<Camera> camera = Object::Create("camera")->AddComponent<Camera>();
        camera->clearMode = ClearMode::Colour;
        camera->clearColour = {0, 0, 0, 1};
    }

    // If nothing can be read, the test goes on with a Picture made for 800 by 600 instead of
    // stopping here.
    static Picture Draw() {
        Frame::Step(0.02);
        return Screen::Frame().ReadPixels().value_or(Picture(800, 600));
    }
};

constexpr Colour8 Black{0, 0, 0}, Red{255, 0, 0}, Green{0, 255, 0};

}

TEST_F(PictureTest, WidgetsLieOnOneAnotherAndMasksCutThem) {
    Add<Image>("below", {0, 0, 200, 100})->SetColour({1, 0, 0, 1});
    RectTransform& view = AddRect("view", {50, 0, 50, 50});
    view.AddComponent<RectMask>();
    const Ref<Image> above = Add<Image>("above", {0, 0, 500, 500}, &view);
    above->SetColour({0, 1, 0, 1});
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(10, 10), Red);
    EXPECT_EQ(picture.At(51, 1), Green);
    EXPECT_EQ(picture.At(98, 48), Green);
    EXPECT_EQ(picture.At(101, 10), Red);
    EXPECT_EQ(picture.At(60, 51), Red);
    EXPECT_EQ(picture.At(300, 10), Black);

    // The group fades the green image inside the view, so half green over red gives about 127.5 in
    // both channels.
    view.AddComponent<CanvasGroup>()->SetAlpha(0.5f);
    const Colour8 mixed = Draw().At(60, 10);
    EXPECT_NEAR(mixed.r, 128, 2);
    EXPECT_NEAR(mixed.g, 128, 2);
}

TEST_F(PictureTest, ATintAboveOneLightensEvenWhatIsDark) {
    const Ref<Image> image = Add<Image>("dark", {0, 0, 100, 100});
    image->SetColour({0, 0.2f, 1, 1});
    image->SetTint({1.2f, 1.2f, 1.2f, 1});
    // The figures fit colour * tint + (tint - 1): red is 0 + 0.2, or 51 of 255, green is 0.24 +
    // 0.2 = 0.44, or 112, and blue is cut off at 1.
    const Colour8 lit = Draw().At(50, 50);
    EXPECT_NEAR(lit.r, 51, 2);
    EXPECT_NEAR(lit.g, 51 * 2.2f, 2);
    EXPECT_EQ(lit.b, 255);
}

// The same letter at places that differ by parts of a pixel has to look the same, and not washed out.
TEST_F(PictureTest, LettersAreSharpWhereverTheyStand) {
    const Ref<Text> text = Add<Text>("text", {100, 100, 100, 50});
    text->SetText("I");
    text->SetFontSize(24);
    // The background is black, so the sum holds only the letter's light, wherever it stands. Blur
    // would lower the peak.
    const auto brightest = [] {
        const Picture picture = Draw();
        int sum = 0;
        std::uint8_t most = 0;
        for (const Colour8& pixel : picture.pixels) {
            sum += pixel.r;
            most = std::max(most, pixel.r);
        }
        return std::pair(most, sum);
    };
    const auto first = brightest();
    EXPECT_GT(first.first, 240);
    text->GetRectTransform().SetAnchoredPosition({150.37f, 125.61f});
    EXPECT_EQ(brightest(), first);
    // Somebody who only measures makes the letters of all others move.
    auto fillAtlas = [letter = U'一']() mutable {
        // Asks for new letters until the atlas changes its version. The lambda keeps its letter
        // between calls, so the second call goes on with letters not yet asked for.
        for (const std::uint32_t version = GlyphAtlas::Version(); GlyphAtlas::Version() == version; ++letter)
            GlyphAtlas::Find(*Font::BuiltIn(), letter, 100, FontStyle::Plain);
    };
    fillAtlas();
    EXPECT_EQ(brightest(), first);
    // A canvas that was away has missed it.
    canvas->SetEnabled(false);
    fillAtlas();
    // Draws a frame while the canvas is off, so that it misses the change; the result is not
    // needed.
    brightest();
    canvas->SetEnabled(true);
    EXPECT_EQ(brightest(), first);
}

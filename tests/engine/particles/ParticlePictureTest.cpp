/*
 * Renders a 64 by 64 picture off screen and reads two of its pixels to see how particles mix with
 * canvas panels. The fixture sets up a black background, a canvas of sorting order 10 with a red
 * panel, and a particle system below that panel. A test changes the renderer or the plan and then
 * calls Seen, which steps one frame and turns the left and the right pixel into letters.
 */
#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/opengl/OpenGl.h"
#include "engine/particles/ParticleRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {

constexpr int Side = 64;

// One green particle, 40 pixels across, on a canvas whose left half is masked and filled with red.
class ParticlePictureTest : public testing::Test {
protected:
    ParticlePictureTest() {
        Graphics::Use(MakeOffscreenOpenGl());
        Screen::SetSize(Side, Side);
        const Ref<Camera> background = Object::Create("background")->AddComponent<Camera>();
        background->clearMode = ClearMode::Colour;
        background->clearColour = {0, 0, 0, 1};
        canvas->SetSortingOrder(10);
        const Ref<Object> half = Object::CreateWith<RectTransform>("half", &canvas->GetTransform());
        auto& rect = static_cast<RectTransform&>(half->GetTransform());
        rect.SetAnchors({0, 0}, {0.5f, 1});
        rect.SetSizeDelta({0, 0});
        rect.SetAnchoredPosition({0, 0});
        half->AddComponent<Image>()->SetColour({1, 0, 0, 1});
        half->AddComponent<RectMask>();
        // The canvas takes its place on the screen.
        Frame::Step(0.02);
        const Ref<Object> effect = Object::Create("effect", &half->GetTransform());
        effect->GetTransform().SetPosition({Side / 2, Side / 2, 0});
        system = effect->AddComponent<ParticleSystem>();
        // One burst of one particle, without speed or radius, gives a single particle that stays
        // at x 32. Its 40 pixels span 12 to 52, and a lifetime of 99 outlasts the frames stepped
        // here.
        system->plan = {.loops = false,
                        .lifetime = 99,
                        .speed = 0,
                        .size = 40,
                        .colour = {0, 1, 0, 1},
                        .rate = 0,
                        .bursts = {{0, 1}},
                        .shape = {.radius = 0}};
        renderer = effect->AddComponent<ParticleRenderer>();
        renderer->SetMainMaterial(MakeAsset<Material>(Shader::Find("Effect/Alpha")));
    }
    ~ParticlePictureTest() override { EndServices(); }

    // On the masked half, and beside it: r, g or nothing.
    static std::string Seen() {
        Frame::Step(0.02);
        const Picture picture = Screen::Frame().ReadPixels().value();
        std::string seen;
        // Columns 16 and 48 lie inside the particle, one on the red half and one beside it, so a
        // missing letter is due to order or mask.
        for (const int x : {Side / 4, 3 * Side / 4}) {
            const Colour8 pixel = picture.At(x, Side / 2);
            seen += pixel.g > 200 ? 'g' : pixel.r > 200 ? 'r' : '-';
        }
        return seen;
    }

    const Ref<Canvas> canvas = Object::CreateWith<RectTransform>("canvas")->AddComponent<Canvas>();
    Ref<ParticleSystem> system;
    Ref<ParticleRenderer> renderer;
};

}

TEST_F(ParticlePictureTest, PanelsOrderAndMaskTheirParticles) {
    const struct {
        int order;
        MaskInteraction mask;
        // Order 9 is below the canvas at 10, so red covers the particle on the left; order 11 puts
        // green above it.
        std::string seen;
    } cases[] = {
        {9, MaskInteraction::None, "rg"},           {11, MaskInteraction::None, "gg"},
        {11, MaskInteraction::VisibleInside, "g-"}, {11, MaskInteraction::VisibleOutside, "rg"},
        {9, MaskInteraction::VisibleInside, "r-"},
    };
    for (const auto& example : cases) {
        renderer->SetSortingOrder(example.order);
        renderer->mask = example.mask;
        EXPECT_EQ(Seen(), example.seen) << example.order << static_cast<int>(example.mask);
    }
    const Ref<Object> right = Object::CreateWith<RectTransform>("right", &canvas->GetTransform());
    static_cast<RectTransform&>(right->GetTransform()).SetAnchors({0.5f, 0}, {1, 1});
    static_cast<RectTransform&>(right->GetTransform()).SetSizeDelta({0, 0});
    // The mask mode is still VisibleInside from the last case. Without maskFrom this would give
    // "g-"; with the right panel as the mask it gives "rg".
    renderer->maskFrom = right->AddComponent<RectMask>();
    renderer->SetSortingOrder(11);
    EXPECT_EQ(Seen(), "rg");
}

TEST_F(ParticlePictureTest, ASheetShowsOnePictureAfterTheOther) {
    Picture sheet(2, 1);
    sheet.At(0, 0) = {255, 0, 0, 255};
    sheet.At(1, 0) = {0, 255, 0, 255};
    const Ref<Texture> texture = MakeAsset<Texture2D>(std::move(sheet));
    texture->SetFilter(TextureFilter::Point);
    renderer->MainMaterial()->SetMainTexture(texture);
    renderer->SetSortingOrder(11);
    system->plan.lifetime = 1;
    // Replaces the green tint, which would hide the red of the sheet.
    system->plan.colour = {};
    system->plan.sheet = {.columns = 2};
    // Two pictures share a life of 1 second, half each. The first look comes at about 0.02, the
    // second at 0.02 + 0.6 + 0.02 = 0.64.
    EXPECT_EQ(Seen(), "rr");
    Frame::Step(0.6);
    EXPECT_EQ(Seen(), "gg");
}

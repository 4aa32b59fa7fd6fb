/*
 * Checks how icons share one texture. AtlasSlots hands out places and counts their users,
 * RenderTextureAtlas draws pictures into them, and an IconUse keeps its place taken for as long as
 * it lives. One test counts draws on a recording backend, another reads real pixels. RivexSprite,
 * which picks a sprite by name, comes last.
 */
#include "client/ui/framework/widgets/icons/AtlasManager.h"
#include "client/ui/framework/widgets/icons/RivexSprite.h"
#include "engine/graphics/RecordingBackend.h"
#include "engine/opengl/OpenGl.h"
#include "tests/support/interface/InterfaceFixture.h"
#include "tests/support/resources/PackageWorld.h"

using namespace engine;
using namespace Ombrin;
using Common::IconAtlas::AtlasSlots;
using Common::IconAtlas::IconUse;
using Common::IconAtlas::RenderTextureAtlas;

TEST(AtlasSlotsTest, PicturesKeepTheirPlacesUntilThoseAreNeeded) {
    // Places lie 65 apart, 64 and a gap of 1. Fifteen of them end at 976 and a sixteenth would
    // pass 1024, so there are 15 x 15 = 225, the last starting at 1 + 14 * 65 = 911.
    AtlasSlots slots(1024, 1024, 64, 64, 1);
    ASSERT_EQ(slots.All().size(), 225u);
    EXPECT_EQ(slots[0].place, Rect(1, 1, 64, 64));
    EXPECT_EQ(slots[1].place, Rect(66, 1, 64, 64));
    EXPECT_EQ(slots[224].place, Rect(911, 911, 64, 64));
    for (int i = 0; i < 225; ++i)
        EXPECT_EQ(slots.Take("icon" + std::to_string(i)), static_cast<std::size_t>(i));
    EXPECT_FALSE(slots.Take("new"));
    // Taken a second time, so place 7 now has two users, and one release below does not free it.
    EXPECT_EQ(slots.Take("icon7"), 7u);
    slots[7].isImageSet = slots[8].isImageSet = true;
    slots.Release(7);
    EXPECT_FALSE(slots.Take("new"));
    slots.Release(8);
    // Without users the place could go to another, but its picture is still there, so the old name
    // gets it back with nothing to draw.
    EXPECT_EQ(slots.Take("icon8"), 8u);
    EXPECT_TRUE(slots[8].isImageSet);
    slots.Release(7);
    EXPECT_EQ(slots.Take("new"), 7u);
    // A new name took the place, so the old picture no longer counts.
    EXPECT_FALSE(slots[7].isImageSet);
    EXPECT_TRUE(AtlasSlots(10, 10, 0, 0, 1).All().empty());
}

namespace {

class IconsTest : public InterfaceTest {
protected:
    IconsTest() {
        for (const char* const name : {"sword", "bow"})
            world.Write(Format("prefab/ui/texture/icon/{0}.bundle", name),
                        {{Format("{0}.png", name), EncodePng(Picture(4, 4, {255, 0, 0, 255}))}});
        world.Start();
    }
    // How often something was drawn into the atlas since the last time.
    std::size_t Draws() {
        const auto& all = backend.Draws();
        // Counted before Forget empties the record, and by shader, so that other draws do not
        // matter.
        const auto count = static_cast<std::size_t>(std::count_if(
            all.begin(), all.end(), [](const auto& drawn) { return drawn.shader == "RenderTexture/IconRender"; }));
        backend.Forget();
        return count;
    }

    RecordingBackend& backend = RecordingBackend::Use();
    PackageWorld world;
};

}

TEST_F(IconsTest, AnIconIsDrawnOnceForAllWhoShowIt) {
    // Room for two places: two of 65 and the border make 131 of the 140 across, and just one row
    // fits into 70.
    const auto atlas = std::make_unique<RenderTextureAtlas>(140, 70, 64, 64);
    IconUse first = atlas->GetIconRes("sword"), second = atlas->GetIconRes("sword");
    EXPECT_EQ(first.Uv(), second.Uv());
    EXPECT_FLOAT_EQ(first.Uv().x, 1 / 140.0f);
    world.Step(5);
    EXPECT_TRUE(atlas->Slots().All()[0].isImageSet);
    first = {};
    EXPECT_EQ(atlas->Slots().All()[0].users, 1);
    second = {};
    // Throws away the count so far, so that the next one shows whether taking the icon again draws
    // it again.
    Draws();
    first = atlas->GetIconRes("sword");
    world.Step(5);
    EXPECT_EQ(Draws(), 0u);
    // The second and last place; then there is none.
    second = atlas->GetIconRes("bow");
    EXPECT_FALSE(atlas->GetIconRes("sword2"));
    EXPECT_FALSE(atlas->GetIconRes(""));
    EXPECT_EQ(atlas->GetIconRes("").Uv(), Rect(0, 0, 0, 0));
}

TEST_F(IconsTest, AnIconStandsUprightInItsPlace) {
    // The fixture's backend just records, and this test needs pixels it can read back.
    Graphics::Use(MakeOffscreenOpenGl());
    Picture icon(4, 4, {0, 0, 255, 255});
    for (int x = 0; x < 4; ++x)
        icon.At(x, 3) = icon.At(x, 2) = {255, 0, 0, 255};
    world.Write("prefab/ui/texture/icon/flag.bundle", {{"flag.png", EncodePng(icon)}});
    world.Start();
    const auto atlas = std::make_unique<RenderTextureAtlas>(32, 16, 8, 8);
    const IconUse flag = atlas->GetIconRes("flag");
    world.Step(5);
    const auto& texture = dynamic_cast<const RenderTexture&>(*atlas->GetDefaultMaterial()->MainTexture());
    const std::optional<Picture> pixels = texture.ReadPixels();
    ASSERT_TRUE(pixels);
    EXPECT_EQ(pixels->At(4, 8), Colour8(255, 0, 0, 255));
    EXPECT_EQ(pixels->At(4, 1), Colour8(0, 0, 255, 255));
    // The first three points lie just outside the place, which covers 1 to 8 both ways; the last
    // is inside the third place, which is unused.
    for (const auto& [x, y] : {std::pair(0, 0), {9, 4}, {4, 9}, {20, 4}})
        EXPECT_EQ(pixels->At(x, y), Colour8(0, 0, 0, 0)) << x << ' ' << y;
}

TEST_F(IconsTest, ASpriteIsShownByItsName) {
    const Ref<RivexSprite> sprite = Add<Image>("image", {0, 0, 10, 10})->AddComponent<RivexSprite>();
    sprite->m_SpriteAtlas = MakeAsset<SpriteAsset>();
    const Ref<Sprite> star = MakeAsset<Sprite>(Texture2D::White());
    star->SetName("star");
    sprite->m_SpriteAtlas->sprites = {star};
    sprite->SetSprite("star");
    EXPECT_EQ(sprite->GetImage()->GetSprite(), star);
    sprite->SetGray(true);
    const Ref<Material> gray = sprite->GetImage()->GetMaterial();
    EXPECT_EQ(gray->Get<float>("PixelSnap"), 1);
    sprite->SetGray(false);
    // Turning gray off keeps the same material and sets its value back.
    EXPECT_EQ(sprite->GetImage()->GetMaterial(), gray);
    EXPECT_EQ(gray->Get<float>("PixelSnap"), 0);
    sprite->SetSprite("moon");
    // An unknown name clears the image, so the old star does not stay.
    EXPECT_FALSE(sprite->GetImage()->GetSprite());
}

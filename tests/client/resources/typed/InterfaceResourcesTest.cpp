/*
 * Checks how UIResManager answers requests for panels, atlases, fonts, icons and textures, and
 * when it closes the packages they came from. The tests write packages into a PackageWorld, start
 * it, send requests and step frames until the answers have come. The callbacks record what they
 * were given, and the expectations read those records afterwards. Whether a package is still open
 * shows if the manager has let go of it.
 */
#include <gmock/gmock.h>

#include "client/resources/loading/ResourceManager.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/resources/typed/UIResManager.h"
#include "engine/files/File.h"
#include "engine/graphics/Picture.h"
#include "engine/ui/Interface.h"
#include "tests/support/resources/PackageWorld.h"

namespace Ombrin::Common::Resource {

using engine::Bind;
using engine::Object;
using engine::Ref;
using engine::Texture;
using testing::ElementsAre;

constexpr const char* LatinFont = "/usr/share/fonts/truetype/liberation2/LiberationSans-Regular.ttf";

// Asks for panels with callbacks that can be told apart.
struct PanelCaller : engine::Mortal {
    // One entry per answer, null ones included, so the size counts answers and not panels that
    // loaded.
    std::vector<Ref<Object>> panels;
    void OnLoaded(const std::string&, const Ref<Object>& panel) { panels.push_back(panel); }
    // Binding the object and its method gives repeated requests of one caller the same target,
    // which two separate lambdas would not have.
    void Ask(const char* name) { UIResManager::GetInstance().LoadUIPanel(name, Bind<&PanelCaller::OnLoaded>(this)); }
};

class InterfaceResourcesTest : public testing::Test {
protected:
    InterfaceResourcesTest() {
        AddResourceTypes();
        engine::AddInterfaceTypes();
        engine::AddTextTypes();
    }
    UIResManager& Manager() { return UIResManager::GetInstance(); }

    PackageWorld m_world;
};

// The first caller asks twice before anything has loaded and still gets one answer, while the
// second gets a copy of its own.
TEST_F(InterfaceResourcesTest, EachCallerOfAPanelGetsOneCopyHoweverOftenItAsks) {
    m_world.WriteObject("prefab/ui/panel/bag.bundle");
    m_world.Start();
    PanelCaller first, second;
    Manager().PreloadUIPrefab("Bag");
    first.Ask("Bag");
    first.Ask("Bag");
    second.Ask("Bag");
    first.Ask("");
    m_world.Step(5);
    ASSERT_EQ(first.panels.size(), 1u);
    ASSERT_EQ(second.panels.size(), 1u);
    EXPECT_NE(first.panels[0], second.panels[0]);
    EXPECT_EQ(first.panels[0]->Name(), "Bag");
    EXPECT_FALSE(first.panels[0]->IsActive());

    // No step follows this request, so the answer has to come from within the call once the prefab
    // is loaded.
    second.Ask("Bag");
    EXPECT_EQ(second.panels.size(), 2u);
    // The package has to close although both callers still hold their copies.
    Manager().DestroyPrefab("Bag");
    EXPECT_FALSE(m_world.IsOpen("prefab/ui/panel/bag.bundle"));
}

TEST_F(InterfaceResourcesTest, AtlasesAndFontsArriveAndWhatIsMissingIsAbsent) {
    m_world.Write("prefab/ui/atlas/common.bundle",
                  {{"common.data", R"({"type":"Ombrin.Common.Resource.SpriteAtlas","fields":{"sprites":[":star"]}})"},
                   {"star.data", R"({"type":"engine.Sprite"})"}});
    m_world.Write("assets/arts/font/title.bundle", {{"title.ttf", *engine::ReadFile(LatinFont)}});
    m_world.Start();
    std::vector<std::string> found;
    Manager().LoadSpriteAtlas(
        "common", UIResManager::AtlasCallback([&](const std::string&, const Ref<SpriteAtlas>& atlas) {
            // "atlas" needs all three: an atlas came, it knows the sprite it lists, and it returns
            // null for one it lacks.
            found.push_back(atlas && atlas->GetSprite("star") && !atlas->GetSprite("moon") ? "atlas" : "none");
        }));
    const UIResManager::FontCallback take(
        [&](const std::string&, const Ref<engine::Font>& font) { found.push_back(font ? "font" : "none"); });
    const auto text = Object::Create("text")->AddComponent<engine::Text>();
    // This request has two effects to check: the callback gets the font, and the text component is
    // given it as well.
    Manager().LoadChangeFont("title", take, text);
    Manager().LoadFont("missing", take);
    m_world.Step(5);
    // A missing font is answered with null and not with silence, hence "none". The order in which
    // the three answers come is left open.
    EXPECT_THAT(found, testing::UnorderedElementsAre("atlas", "font", "none"));
    EXPECT_EQ(text->GetFont()->Name(), "title");
}

TEST_F(InterfaceResourcesTest, APanelOfAPartialClientComesOnceItIsDownloaded) {
    ResourceProcessor::s_isPartial = true;
    m_world.Start();
    PanelCaller caller;
    caller.Ask("bag");
    m_world.Step(5);
    // The path comes from the processor itself, so the file lands where the next request looks for
    // it.
    m_world.WriteObject(ResourceProcessor::GetInstance().GetResPath("bag", EBundleType::EBundle_UIPrefab));
    caller.Ask("bag");
    m_world.Step(5);
    // The first answer is null and the second a panel, so a failed load must not be remembered as
    // final.
    ASSERT_EQ(caller.panels.size(), 2u);
    EXPECT_FALSE(caller.panels.front());
    EXPECT_TRUE(caller.panels.back());
}

TEST_F(InterfaceResourcesTest, AnIconStaysJustLongEnoughToBeCopied) {
    const std::string package = "prefab/ui/texture/icon/sword.bundle";
    m_world.Write(package, {{"sword.png", EncodePng(engine::Picture(4, 4))}});
    m_world.Start();
    std::vector<int> widths;
    // A width of 0 stands for a null icon, which keeps the failed request visible among the
    // results.
    const UIResManager::IconCallback take(
        [&](const Ref<Texture>& icon, bool) { widths.push_back(icon ? icon->Width() : 0); });
    Manager().LoadIcon("sword", take);
    Manager().LoadIcon("missing", take);
    m_world.Step(5);
    EXPECT_THAT(widths, testing::UnorderedElementsAre(4, 0));
    Manager().LoadIcon("sword", take);
    // The third answer comes without a step, because the icon of the first request is still held.
    EXPECT_EQ(widths.size(), 3u);
    EXPECT_TRUE(m_world.IsOpen(package));
    // Nobody gives the icon back. Passing time alone has to close the package.
    m_world.Step(2, 0.2);
    EXPECT_FALSE(m_world.IsOpen(package));
}

// Uses are counted: two loads make 2, and one removal leaves 1, so unloading keeps the package.
// The second removal makes 0, but the load after it makes 1 again before the next unloading. Only
// the third removal leaves 0 when UnloadRes runs, and the package closes.
TEST_F(InterfaceResourcesTest, ATextureGoesWhenItsLastUserHasLeft) {
    const std::string package = "prefab/ui/texture/map.bundle";
    m_world.Write(package, {{"map.png", EncodePng(engine::Picture(4, 4))}});
    m_world.Start();
    int loaded = 0;
    const auto load = [&] {
        Manager().LoadTexture("map", UIResManager::TextureCallback(
                                         [&](const std::string&, const Ref<Texture>& map) { loaded += map ? 1 : 0; }));
    };
    load();
    load();
    m_world.Step(5);
    EXPECT_EQ(loaded, 2);
    // Removing a use of something that was never loaded must not disturb the count of "map".
    Manager().RemoveRawImageResRef("never loaded");
    Manager().RemoveRawImageResRef("map");
    ResourceManager::UnloadRes(EUnloadResType::EUnloadRes_UI);
    EXPECT_TRUE(m_world.IsOpen(package));

    Manager().RemoveRawImageResRef("map");
    load();
    ResourceManager::UnloadRes(EUnloadResType::EUnloadRes_UI);
    EXPECT_TRUE(m_world.IsOpen(package));
    Manager().RemoveRawImageResRef("map");
    ResourceManager::UnloadRes(EUnloadResType::EUnloadRes_UI);
    EXPECT_FALSE(m_world.IsOpen(package));
}

}

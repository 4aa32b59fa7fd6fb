/*
 * Drives the components that put pictures on a RawImage through loads that finish late, fail or
 * are overtaken by newer ones. The fixture writes bundles with one square picture whose width is
 * its name, so the width on screen tells which request won. Bring and Miss switch a bundle between
 * present and still to come, and Seen lets pending loads run before it looks. The portrait test
 * answers requests by hand instead, and the atlas tests compare UV widths and the words that
 * callbacks leave.
 */
#include "client/config/XmlCfgManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/neighbours/PortraitServices.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/loading/ResourceProcessor.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/ui/framework/widgets/RawImageController.h"
#include "client/ui/framework/widgets/icons/CustomRawImageController.h"
#include "client/ui/framework/widgets/icons/SpriteAtlasManager.h"
#include "client/ui/framework/widgets/icons/UIRenderTextureAtlasIcon.h"
#include "engine/files/Folders.h"
#include "engine/graphics/RecordingBackend.h"
#include "schema/codec/Codec.h"
#include "schema/config/ui_style.pb.h"
#include "tests/support/interface/InterfaceFixture.h"
#include "tests/support/resources/PackageWorld.h"
#include "tools/config/PackWriter.h"

#include <filesystem>
#include <fstream>

using namespace engine;
using namespace Ombrin;

namespace {

std::string PackageOf(int size) {
    return Format("prefab/ui/texture/icon/{0}.bundle", size);
}

// Squares out of packages, each called like its size.
class PicturesTest : public InterfaceTest {
protected:
    PicturesTest() {
        RecordingBackend::Use();
        Common::Resource::ResourceProcessor::s_isPartial = true;
        Bring(2);
        Bring(4);
        packages.Start();
    }
    ~PicturesTest() override { OmbrinGame::is_playing = false; }
    // Hands over a list that leaves this package out, where Miss names it, so a component that
    // waits for it can go on.
    void Bring(int size) {
        packages.Write(PackageOf(size), {{"picture.png", EncodePng(Picture(size, size, {255, 0, 0, 255}))}});
        MiniUpdateController::instance().TakeBack({{.bundleName = "another.bundle"}});
    }
    // It is still to come, as other parts of the installation always are here.
    static void Miss(int size) {
        // Both halves belong together: the file goes, and the list names it as outstanding, so
        // that a request for it can wait.
        std::filesystem::remove(ResourcePath::persistentBundlePath() + "/" + PackageOf(size));
        MiniUpdateController::instance().TakeBack({{.bundleName = "another.bundle"}, {.bundleName = PackageOf(size)}});
    }
    // The size of what is seen; 0 for nothing.
    int Seen() const {
        // Steps first, so a check on it also moves the world on. Whoever wants the state right
        // after a call must read the image directly.
        packages.Step(5);
        return image->IsEnabled() && image->GetTexture() ? image->GetTexture()->Width() : 0;
    }

    PackageWorld packages;
    const Ref<RawImage> image = Add<RawImage>("picture", {0, 0, 10, 10});
};

}

TEST_F(PicturesTest, OnlyWhatWasAskedForLastIsSeen) {
    const auto loader = image->AddComponent<RawImageController>();
    EXPECT_FALSE(image->IsEnabled());
    loader->SetRawImage("icon", "2");
    // No step lies between the two requests, so 2 is still loading when 4 is asked for, and its
    // picture must not win.
    loader->SetRawImage("icon/4", false, false);
    EXPECT_EQ(Seen(), 4);
    // The old one stays until the new one is there.
    loader->SetRawImage("icon/2", false, false);
    EXPECT_TRUE(image->GetTexture());
    EXPECT_EQ(Seen(), 2);
    loader->SetGray(true);
    EXPECT_EQ(image->GetMaterial()->Get<float>("_ImageGray"), 1);
    MiniClientManager::GetInstance().SetMiniClientState(false);
    loader->SetRawImage("icon", "nothing");
    EXPECT_EQ(Seen(), 0);
    loader->SetImageBlack();
    EXPECT_TRUE(image->IsEnabled());
    EXPECT_EQ(image->GetColour(), (Colour{0, 0, 0, 1}));
}

TEST_F(PicturesTest, APictureThatIsStillToComeIsShownWhenItIsThere) {
    const auto loader = image->AddComponent<RawImageController>();
    loader->SetRawImage("icon/2", false, false);
    Miss(4);
    loader->SetRawImage("icon/4", false, false);
    EXPECT_EQ(Seen(), 2);
    Bring(4);
    EXPECT_EQ(Seen(), 4);
    // Who wants another one by then does not get it.
    Miss(2);
    // With true as the second argument the old picture does not stay during the wait, as it did
    // with false above.
    loader->SetRawImage("icon/2", true, false);
    EXPECT_EQ(Seen(), 0);
    loader->SetRawImage("icon/4", false, false);
    Bring(2);
    EXPECT_EQ(Seen(), 4);
}

TEST_F(PicturesTest, AnIconMovesToAnotherGroup) {
    Common::Config::CfgAtlasGroupConfig config;
    // Cells of 8 in atlases of 20, 40 and 10 give UV widths of 0.4, 0.2 and 0.8, so the width
    // tells the group.
    for (const auto& [group, size] : {std::pair("common", 20), {"skill", 40}, {"single", 10}}) {
        auto& row = *config.add_atlas_group();
        row.set_key(group);
        auto& level = *row.add_level();
        level.set_atlas_width(size);
        level.set_atlas_height(size);
        level.set_icon_width(8);
        level.set_icon_height(8);
    }
    const std::string folder = Folders::Persistent();
    // The stream is a temporary and closes at the end of this statement, so the pack is complete
    // on disk when OnInit reads it.
    std::ofstream(folder + "/xml_config.dat", std::ios::binary) << Tools::WriteXmlPack(
        "xml_config.dat", {{"atlas_group_config", config.GetDescriptor()->full_name(), Encode(config)}});
    Common::XmlCfgManager::GetInstance().OnInit(folder);
    const auto icon = image->AddComponent<UIRenderTextureAtlasIcon>();
    const auto seen = [this] { return image->UvRect().width; };

    icon->ClearIcon();
    EXPECT_TRUE(image->GetMaterial()) << "a picture that has nothing at all is white";
    icon->SetIcon("2");
    EXPECT_FLOAT_EQ(seen(), 8 / 20.0f);
    icon->SetAtlasGroup("skill");
    EXPECT_FLOAT_EQ(seen(), 8 / 40.0f);
    // An atlas of 10 has room for one cell of 8, so icon 4 can only get in by taking the place of
    // 2.
    icon->SetAtlasGroup("single");
    icon->SetIcon("4");
    EXPECT_FLOAT_EQ(seen(), 8 / 10.0f) << "in the place of the first one";
    icon->SetAtlasGroup("none");
    EXPECT_EQ(seen(), 0);
    icon->SetAtlasGroup("common");
    icon->ClearIcon();
    EXPECT_EQ(seen(), 0);
    Miss(4);
    icon->SetIcon("4");
    EXPECT_EQ(seen(), 0);
    Bring(4);
    EXPECT_FLOAT_EQ(seen(), 8 / 20.0f);
    icon->SetGray(true);
    EXPECT_EQ(image->GetColour().r, 0);
}

TEST_F(PicturesTest, AnAtlasIsLoadedOnceForAllWhoAsk) {
    AddResourceTypes();
    packages.Write("prefab/ui/atlas/common.bundle",
                   {{"common.data", R"({"type": "Ombrin.Common.Resource.SpriteAtlas"})"}});
    packages.Start();
    SpriteAtlasManager& atlases = SpriteAtlasManager::GetInstance();
    std::string heard;
    const auto ask = [&](const std::string& name) {
        atlases.LoadSpriteAtlas(name, SpriteAtlasManager::Callback([&heard](const auto& atlas, bool isNew) {
                                    heard += atlas ? isNew ? "new " : "known " : "none ";
                                }));
    };
    for (const char* const name : {"ui-common-button", "common-window", "common", "ui-lost-button"})
        ask(name);
    packages.Step(10);
    ask("common-button");
    // Five questions have left four words by now. Only common has a bundle, so both "new" are
    // about the same atlas.
    EXPECT_EQ(heard, "none new new known ");
    atlases.RemoveSpriteAtlas("common");
    EXPECT_TRUE(atlases.GetSpriteAtlasDic().empty());
    EXPECT_FALSE(packages.IsOpen("prefab/ui/atlas/common.bundle"));
}

TEST_F(PicturesTest, PortraitsAreFetchedAgainWhenTheyAreSeenAgain) {
    // Answers nothing by itself: it keeps the callback under the portrait's name, a repeated name
    // replacing the earlier one, until the test calls it. The balance in users runs over all
    // players and portraits.
    struct Portraits : PortraitServices {
        void LoadCustomHead(std::int32_t, const std::string& portrait, const Loaded& loaded) override {
            wishes[portrait] = loaded;
        }
        void AddRefCount(std::int32_t, const std::string&) override { ++users; }
        void CutRefCount(std::int32_t, const std::string&) override { --users; }

        std::map<std::string, Loaded> wishes;
        int users = 0;
    };
    auto& portraits = PortraitServices::Install(std::make_unique<Portraits>());
    // at() throws for a portrait that nobody asked for, so a missing request fails the test.
    const auto bring = [&portraits](const std::string& name, int size) {
        portraits.wishes.at(name)(MakeAsset<Texture2D>(Picture(size, size)));
    };
    const auto portrait = image->AddComponent<CustomRawImageController>();
    portrait->SetCustomHead(7, "old");
    portrait->SetCustomHead(7, "new");
    // The answers come in the wrong order. The late 5 must not cover the 3, and the count of 1
    // shows that no reference to the old one is left.
    bring("new", 3);
    bring("old", 5);
    EXPECT_EQ(Seen(), 3);
    EXPECT_EQ(portraits.users, 1);
    image->GetObject().SetActive(false);
    portraits.wishes.clear();
    // A hidden image asks for nothing and holds no reference; the wish waits until it is active.
    portrait->SetCustomHead(7, "newest");
    EXPECT_TRUE(portraits.wishes.empty());
    EXPECT_EQ(portraits.users, 0);
    image->GetObject().SetActive(true);
    EXPECT_EQ(Seen(), 0);
    bring("newest", 3);
    EXPECT_EQ(Seen(), 3);
    // The next player whom it stands for has none.
    portrait->ClearRawImage();
    portraits.wishes.clear();
    // Hiding and showing led to a request before; after ClearRawImage there is no portrait left to
    // ask for.
    for (const bool isShown : {false, true})
        image->GetObject().SetActive(isShown);
    EXPECT_TRUE(portraits.wishes.empty());
    EXPECT_EQ(Seen(), 0);
    EXPECT_EQ(portraits.users, 0);
}

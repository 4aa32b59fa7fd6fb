/*
 * Pins down how a key and a kind become the path of a package, and where that path is then looked
 * for. BundleNames makes names by rule; ResourcePath looks in the download folder first and in the
 * application's folder second. The tests of ResourcePath write real files into a scratch folder,
 * since its answer depends on what exists.
 */
#include <gtest/gtest.h>

#include "client/config/LangManager.h"
#include "client/resources/loading/BundleNames.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "tests/support/ScratchFolder.h"

namespace Ombrin {

using enum EBundleType;

class NamesTest : public testing::Test {
protected:
    ~NamesTest() override { engine::EndServices(); }

    ScratchFolder m_folder;
};

TEST_F(NamesTest, PackagePathFollowsFromTheKindAndTheKey) {
    // Keys are put in lower case, and folders inside a key are kept. For mini games the key
    // chooses the folder: "Zarn_Boss1" goes to scene, "Floor_3" to floor, and "Rock" to neither.
    // Kinds outside the range return the key as it is, and an empty key stays empty.
    const struct {
        const char* key;
        EBundleType type;
        const char* path;
    } cases[] = {
        {"Bag", EBundle_UIPrefab, "prefab/ui/panel/bag.bundle"},
        {"icon/Sword", EBundle_UIIcon, "prefab/ui/texture/icon/sword.bundle"},
        {"Town", EBundle_Scene, "scenes/town.bundle"},
        {"allshader", EBundle_AllShader, "shader/allshader.bundle"},
        {"intro", EBundle_Video, "videointro.bundle"},
        {"CameraStateInfoList", EBundle_CamerState, "assets/resources/camera/camerastateinfolist.bundle"},
        {"caustics", EBundle_Caustics, "assets/resources/common/caustics.bundle"},
        {"Zarn_Boss1", EBundle_MiniGame, "prefab/zarn/scene/zarn_boss1.bundle"},
        {"Floor_3", EBundle_MiniGame, "prefab/zarn/floor/floor_3.bundle"},
        {"Rock", EBundle_MiniGame, "prefab/zarn/rock.bundle"},
        {"Rock", EBundle_Invalid, "Rock"},
        {"Rock", EBundle_Count, "Rock"},
        {"", EBundle_Fx, ""},
    };
    for (const auto& item : cases)
        EXPECT_EQ(BundleNames::GetBundleResPath(item.key, item.type), item.path);
}

TEST_F(NamesTest, BuiltInPathKeepsTheKey) {
    // Unlike the name of a package, this one keeps its capitals and has no ending. Mini games have
    // no subfolder here, and a scene is just its key.
    EXPECT_EQ(BundleNames::GetResourcePath("Hit", EBundle_Fx), "prefab/fx/Hit");
    EXPECT_EQ(BundleNames::GetResourcePath("Zarn_Boss1", EBundle_MiniGame), "prefab/zarn/Zarn_Boss1");
    EXPECT_EQ(BundleNames::GetResourcePath("Town", EBundle_Scene), "Town");
}

TEST_F(NamesTest, PanelsOfAnotherLanguageHaveAFolderOfTheirOwn) {
    // Written before the first name is asked for, so the language is known by then.
    engine::ReplaceFile(engine::Folders::BuiltIn() + "/i18n.xml", "<LangConfig><Lang>en</Lang></LangConfig>");
    EXPECT_EQ(BundleNames::GetBundleResPath("Bag", EBundle_UIPrefab), "prefab/ui/panel_en/bag.bundle");
}

TEST_F(NamesTest, DownloadedPackageWinsOverThePackagedOne) {
    const std::string name = "prefab/fx/hit.bundle";
    // With no file in either folder the plain path is empty, but the web form still points into
    // the application.
    EXPECT_EQ(ResourcePath::GetBundleResPath(name), "");
    EXPECT_EQ(ResourcePath::GetWWWBundleResPath(name), ResourcePath::wwwStreamingBundlePath() + name);

    const std::string packaged = ResourcePath::streamingBundlePath() + "/" + name;
    engine::ReplaceFile(packaged, "old");
    EXPECT_EQ(ResourcePath::GetBundleResPath(name), packaged);

    // Both files exist now, so the answer shows which folder goes first.
    const std::string downloaded = ResourcePath::persistentBundlePath() + "/" + name;
    engine::ReplaceFile(downloaded, "new");
    EXPECT_EQ(ResourcePath::GetBundleResPath(name), downloaded);
    EXPECT_EQ(ResourcePath::GetWWWBundleResPath(name), "file://" + downloaded);
}

TEST_F(NamesTest, NoNameLeadsOutOfThePackageFolders) {
    // The file really exists, so the empty answer comes from the ".." in the name and not from a
    // missing file.
    engine::ReplaceFile(engine::Folders::Persistent() + "/secret", "x");
    EXPECT_EQ(ResourcePath::GetBundleResPath("../secret"), "");
}

}

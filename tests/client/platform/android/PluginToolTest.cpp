#include "client/platform/android/PluginTool.h"
#include "client/platform/android/DesktopAndroid.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/frame/Frame.h"
#include "engine/object/Object.h"
#include "tests/support/ScratchFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Ombrin;
using engine::ValueList;
using testing::ElementsAre;

namespace {

// The plugin that is asked first; the one below is the second source for some values.
constexpr const char* Main = PluginTool::PluginName;
constexpr const char* Xj = PluginTool::XjPluginName;

// Serves as the answer of any method that shall fail. Its text is what the log lines are searched
// for.
[[noreturn]] void Break() {
    throw AndroidError("broken");
}

class PluginToolTest : public testing::Test {
protected:
    PluginToolTest() {
        engine::Folders::Use({m_folder / "packaged", m_folder / "resources", m_folder / "data", {}});
        // Each file contains its own path, so a copy shows which file it was made from.
        for (const char* name : {"DataAndroid/list", "DataAndroid/config_dat/a.zip", "DataAndroid/config_dat/b.zip"})
            engine::ReplaceFile(m_folder / "packaged/" + name, name);
    }
    ~PluginToolTest() override {
        // Runs while m_folder still exists. Afterwards the folders are reset, because their paths
        // would otherwise outlast the scratch folder.
        engine::EndServices();
        engine::Folders::Use({});
    }

    ScratchFolder m_folder;
    // Android takes ownership; the fixture keeps a reference for changing answers during a test.
    DesktopAndroid& android = Android::Install(std::make_unique<DesktopAndroid>());
    PluginTool& plugin = PluginTool::instance();
};

}

TEST_F(PluginToolTest, FindsAndCopiesTheFilesOfThePackage) {
    EXPECT_TRUE(plugin.AssetFileExist("DataAndroid/list"));
    EXPECT_FALSE(plugin.AssetFileExist("DataAndroid/other"));
    // A folder is not a file here, while HasDataFile below accepts one.
    EXPECT_FALSE(plugin.AssetFileExist("DataAndroid"));
    // The path leads back to a file that does exist, but it leaves the package's root and is
    // refused.
    EXPECT_FALSE(plugin.AssetFileExist("../packaged/DataAndroid/list"));
    EXPECT_TRUE(plugin.HasDataFile("DataAndroid/config_dat"));

    std::vector<std::string> names;
    // GetAssetFileName takes no folder, so it depends on this call having listed one before. The
    // order of the names is not fixed.
    const int count = plugin.GetAssetFilesNumber("DataAndroid/config_dat");
    for (int index = 0; index < count; ++index)
        names.push_back(plugin.GetAssetFileName(index));
    EXPECT_THAT(names, testing::UnorderedElementsAre("DataAndroid/config_dat/a.zip", "DataAndroid/config_dat/b.zip"));
    EXPECT_EQ(plugin.GetAssetFilesNumber("DataAndroid/none"), 0);

    // The target folder does not exist yet and is created along the way.
    plugin.CopyAFile("DataAndroid/list", m_folder / "data/new/list");
    EXPECT_EQ(engine::ReadFile(m_folder / "data/new/list"), "DataAndroid/list");
    EXPECT_THROW(plugin.CopyAFile("DataAndroid/other", m_folder / "data/other"), AndroidError);
    plugin.CopyAssets("DataAndroid", m_folder / "data/all");
    // Subfolders are copied too, with their structure kept.
    EXPECT_EQ(engine::ReadFile(m_folder / "data/all/config_dat/b.zip"), "DataAndroid/config_dat/b.zip");
    EXPECT_GT(plugin.GetInstallAssetsSDCardSize(), 0);
    EXPECT_GT(plugin.GetSDFreeSize(), 0);
}

TEST_F(PluginToolTest, ListsAFoldersOwnFilesFirst) {
    std::vector<std::string> files{"before"};
    // An empty path adds nothing, and results are appended to what the list already holds.
    PluginTool::GetAllFilesByRecursion(files, "");
    PluginTool::GetAllFilesByRecursion(files, m_folder / "packaged/DataAndroid");
    ASSERT_EQ(files.size(), 4u);
    EXPECT_EQ(files[0], "before");
    // The folder's own file comes before the two in its subfolder, whose order is left open.
    EXPECT_EQ(files[1], m_folder / "packaged/DataAndroid/list");
}

TEST_F(PluginToolTest, TheStorageIsNeverSmallerThanTheMemory) {
    engine::Device::Set("memoryMegabytes", 4096);
    // 3,221,225,472 bytes are 3072 MB, less than the memory of 4096 MB, so the memory's size is
    // given. 68,719,476,736 bytes are 65,536 MB and stand as they are.
    const std::pair<std::int64_t, int> cases[] = {{3'221'225'472, 4096}, {68'719'476'736, 65'536}};
    for (const auto& [bytes, megabytes] : cases) {
        android.Set(Xj, "GetRomSpace", [bytes = bytes] { return bytes; });
        EXPECT_EQ(plugin.GetRomSpace(), megabytes);
    }
}

TEST_F(PluginToolTest, AsksTheSecondPluginOnlyWhenTheFirstDoesNotKnow) {
    int asked = 0;
    android.Set(Xj, "GetCpuInfo", [&asked] { return ++asked, "second"; });
    android.Set(Main, "GetCpuInfo", [] { return "first"; });
    EXPECT_EQ(plugin.GetMobileCPUInfo(), "first");
    EXPECT_EQ(asked, 0);
    // An empty answer counts as not knowing, and only then is the second plugin called.
    android.Set(Main, "GetCpuInfo", [] { return ""; });
    EXPECT_EQ(plugin.GetMobileCPUInfo(), "second");
}

TEST_F(PluginToolTest, MakesDoWithWhatFails) {
    for (const char* method : {"Init", "GetFreeSize", "GetSDFreeSize", "GetNetState", "GetBundleVersionCode",
                               "CopyTextToClipboard", "GetTextFromClipboard", "setBrightness", "GetSysPath"})
        android.Set(Main, method, Break);
    android.Set(Android::Activity, "scanFile", Break);
    const engine::LogCapture log;
    EXPECT_FALSE(plugin.Init());
    EXPECT_EQ(plugin.GetBundleVersionCode(), 0);
    plugin.SetScreenBrightness(5);
    // The three calls above fail without an error in the log; the six below each leave one line.
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0u);

    EXPECT_EQ(plugin.GetFreeSize(), 0);
    EXPECT_EQ(plugin.GetSDFreeSize(), 0);
    // Here -1 stands for failure, whereas the sizes fall back to 0.
    EXPECT_EQ(plugin.GetNetState(), -1);
    plugin.CopyToClipboard("text");
    EXPECT_EQ(plugin.GetFromClipboard(), "");
    EXPECT_FALSE(plugin.SavePhoto2Album("a.png", "b.png"));
    EXPECT_THAT(log.Lines(engine::LogLevel::Error),
                ElementsAre("exception===broken", "exception===broken", "broken", "clipboard: broken", "broken",
                            "PluginTool:SavePhoto2Album Ex is broken"));
    // The exception to the rule: this failure goes through to the caller and is not logged.
    EXPECT_THROW(plugin.GetSysPath(), AndroidError);

    // Asking for free space needs the card's path first, so a failure there gives 0 as well and
    // logs the seventh error.
    android.Set(Main, "GetSDCardPath", Break);
    EXPECT_EQ(plugin.GetSDFreeSize(), 0);

    // No call at all, so nothing can fail.
    plugin.CopyToClipboard("");
    android.Set(Main, "GetSDCardPath", [] { return ""; });
    EXPECT_EQ(plugin.GetSDFreeSize(), 0);
    // Still the six lines compared above and the one for the path. The empty text and the empty
    // path added none.
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 7u);
}

TEST_F(PluginToolTest, ReadsTheTemperature) {
    // The player's file goes before the one that came with the application.
    engine::ReplaceFile(m_folder / "resources/phone.json", "{\"" + std::string(Xj) + "\": {\"GetCpuTemp\": \"1\"}}");
    // Downloads lie here.
    engine::ReplaceFile(m_folder / "data/phone.json", "{\"" + std::string(Xj) + "\": {\"GetCpuTemp\": \"2\"}}");
    // The file directly in the data folder says 2 and is not used; the one that came with the
    // application says 1.
    EXPECT_EQ(plugin.GetMobileCPUTempNum(), 1);
    const std::pair<const char*, float> cases[] = {{"41.5", 41.5f}, {"warm", 0.f}, {"", 0.f}};
    for (const auto& [text, degrees] : cases) {
        // Replaces the file between calls, so each call must read it anew. Text that is no number
        // gives 0, as an empty one does.
        engine::ReplaceFile(m_folder / "data/client/phone.json",
                            "{\"" + std::string(Xj) + "\": {\"GetCpuTemp\": \"" + text + "\"}}");
        EXPECT_EQ(plugin.GetMobileCPUTempNum(), degrees) << text;
    }
}

TEST_F(PluginToolTest, RestoresTheSystemsBrightness) {
    const int own = plugin.GetScreenBrightness();
    plugin.EntryPowerSaving(10);
    EXPECT_EQ(plugin.GetScreenBrightness(), 10);
    // The 80 must not win: on leaving, the value found on entering comes back.
    plugin.OutPowerSaving(80);
    EXPECT_EQ(plugin.GetScreenBrightness(), own);
}

/*
 * Packs a small manifest with its text sources in a scratch folder, then either opens the result
 * with the client's own managers or compares the complaint that comes back. The fixture's Pack
 * writes the sources, runs the packer and turns an exception into text, so an empty answer means
 * success. Tests vary the constant manifest by replacing pieces of it, and the line numbers they
 * expect follow from where those pieces stand. What the managers load lasts until the fixture ends
 * the services.
 */
#include "tools/config/ConfigPacker.h"
#include "client/config/GameConfigManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "engine/base/Service.h"
#include "schema/config/scene.pb.h"
#include "schema/config/static_string.pb.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/folders/Folders.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

using namespace Ombrin::Common;

namespace {

constexpr const char* Manifest = R"(<ConfigGroups>
  <XmlConfigGroup group="config_dat/xml_config.dat">
    <XmlConfig xml_type="Ombrin.Common.Config.CfgStaticString" path="static_string.txt"/>
  </XmlConfigGroup>
  <SheetConfigGroup group="config_dat/sheet_config.dat">
    <Sheet sheet_name="sheet_name_default_key_int">
      <SheetConfig sheet_type_id="4" sheet_type="Ombrin.Common.Config.CfgSceneSheet" path="scene.txt"/>
    </Sheet>
  </SheetConfigGroup>
</ConfigGroups>)";
constexpr const char* Texts = "info { key: 'a' value: 'b' }";
constexpr const char* Scenes = "record { id: 20 width: 2 }\nrecord { id: 10 }\n";

class ConfigPackerTest : public testing::Test {
protected:
    // This also runs after a failed ASSERT, and before m_folder goes, since members are destroyed
    // after the body of the destructor.
    ~ConfigPackerTest() override { engine::EndServices(); }

    // What the packer has to say against these sources, without the folder.
    std::string Pack(const std::string& manifest, const std::string& texts, const std::string& scenes) {
        // Each stream is a temporary that closes at its semicolon, so the files are complete
        // before the packer reads them. A second call in the same test overwrites all three.
        std::ofstream(m_folder / "manifest.xml") << manifest;
        std::ofstream(m_folder / "static_string.txt") << texts;
        std::ofstream(m_folder / "scene.txt") << scenes;
        try {
            Ombrin::Tools::PackConfiguration(m_folder / "manifest.xml", m_folder / "out");
            return "";
        } catch (const std::exception& error) {
            // Cuts off the folder and the slash behind it: "/tmp/x/scene.txt:3: ..." becomes
            // "scene.txt:3: ...". The message has to begin with the folder's path; for a shorter
            // one substr throws, and the test fails with that instead.
            return std::string(error.what()).substr(m_folder.Path().size() + 1);
        }
    }

    ScratchFolder m_folder;
};

}

TEST_F(ConfigPackerTest, WritesPacksAndArchivesThatTheClientOpens) {
    ASSERT_EQ(Pack(Manifest, Texts, Scenes), "");
    // The client makes the packs from their archives.
    std::filesystem::remove(m_folder / "out/xml_config.dat");
    std::filesystem::remove(m_folder / "out/sheet_config.dat");
    ASSERT_TRUE(XmlCfgManager::GetInstance().OnInit(m_folder / "out"));
    ASSERT_TRUE(SheetCfgManager::GetInstance().OnInit(m_folder / "out"));
    const auto* texts = XmlCfgManager::GetInstance().GetXmlConfigByName<Config::CfgStaticString>("static_string");
    ASSERT_TRUE(texts);
    EXPECT_EQ(texts->info(0).value(), "b");
    const auto* scene = SheetCfgManager::GetInstance().GetSheetConfigByID<Config::CfgSceneSheet>(20);
    ASSERT_TRUE(scene);
    EXPECT_EQ(scene->width(), 2);
}

TEST_F(ConfigPackerTest, TakesWhatTheSceneEditorWrites) {
    std::string manifest = Manifest;
    const std::string client = "Ombrin.Common.Config.CfgSceneSheet";
    // The sheet is packed under the editor's type name, yet below it is read back as the client's
    // CfgSceneSheet, so the two must agree about the bytes of a record.
    manifest.replace(manifest.find(client), client.size(), "EditorConf.CfgSceneSheet");
    ASSERT_EQ(Pack(manifest, Texts, "record { id: 20 client { map_type: EMap_Dungeon } next_scene_id: 30 }"), "");
    ASSERT_TRUE(SheetCfgManager::GetInstance().OnInit(m_folder / "out"));
    const auto* scene = SheetCfgManager::GetInstance().GetSheetConfigByID<Config::CfgSceneSheet>(20);
    ASSERT_TRUE(scene);
    EXPECT_EQ(scene->client().map_type(), Config::EMap_Dungeon);
}

TEST_F(ConfigPackerTest, KeepsTheMessagesOfServerCodesInASheetOfTheirOwn) {
    const std::string sheet = R"(<Sheet sheet_name="sheet_name_message_code">
      <SheetConfig sheet_type_id="4" sheet_type="Ombrin.Common.Config.CfgSceneSheet" path="codes.txt"/></Sheet>)";
    std::string manifest = Manifest;
    manifest.insert(manifest.find("  </SheetConfigGroup>"), sheet);
    // Pack does not write this file, so it has to be here first. It also stays for the second Pack
    // below.
    std::ofstream(m_folder / "codes.txt") << "record { id: 20 width: 7 }";
    ASSERT_EQ(Pack(manifest, Texts, Scenes), "") << "20 is in both";
    ASSERT_TRUE(SheetCfgManager::GetInstance().OnInit(m_folder / "out"));
    Config::CfgSceneSheet message;
    // Sheet type 4 and id 20 fit a record in both sheets. Width 7 comes from codes.txt and width 2
    // from scene.txt, so the number tells which sheet answered.
    ASSERT_TRUE(message.ParseFromString(GameConfigManager::GetMessageCodeData(4, 20)));
    EXPECT_EQ(message.width(), 7);

    manifest.insert(manifest.find("  </SheetConfigGroup>"), sheet);
    EXPECT_EQ(Pack(manifest, Texts, Scenes), "manifest.xml:10: there is another sheet sheet_name_message_code");
}

TEST_F(ConfigPackerTest, NamesTheFileAndLineOfAMistake) {
    // Replaces only the first place where the text occurs. It must occur, as replace throws for a
    // position that find did not find.
    const auto changed = [](std::string text, const std::string& from, const std::string& to) {
        return text.replace(text.find(from), from.size(), to);
    };
    EXPECT_EQ(Pack(changed(Manifest, "CfgStaticString", "CfgNobody"), Texts, Scenes),
              "manifest.xml:3: there is no record type Ombrin.Common.Config.CfgNobody");
    EXPECT_EQ(Pack(changed(Manifest, "</Sheet>", ""), Texts, Scenes).substr(0, 15), "manifest.xml:9:");
    EXPECT_EQ(Pack(changed(Manifest, "\"4\"", "\"70000\""), Texts, Scenes),
              "manifest.xml:7: sheet_type_id is a number from 0 to 65535");
    EXPECT_EQ(Pack(Manifest, "info {\n  kee: 'a' }", Scenes).substr(0, 20), "static_string.txt:2:");
    EXPECT_EQ(Pack(Manifest, Texts, "record { id: 1 }\n\nrecord { id: 1 }"), "scene.txt:3: there is another record 1");
    EXPECT_EQ(Pack(Manifest, Texts, "\nrecord { width: 1 }"), "scene.txt:2: a record needs an id other than 0");
    EXPECT_EQ(Pack(Manifest, Texts, "record { id: 1\n width: 010 }"), "scene.txt:2: 010 begins with a 0");
    EXPECT_EQ(Pack(Manifest, "info {\n value: 'a\xFF' }", Scenes), "static_string.txt:2: this text is not UTF-8");

    const std::string file =
        R"(<SheetConfig sheet_type_id="4" sheet_type="Ombrin.Common.Config.CfgSceneSheet" path="scene.txt"/>)";
    // The second reading of the same file meets 20 again on its first line. Within one sheet an id
    // may occur once, even across files.
    EXPECT_EQ(Pack(changed(Manifest, file, file + file), Texts, Scenes), "scene.txt:1: there is another record 20");
    EXPECT_EQ(Pack(changed(Manifest, "<XmlConfig ", "<XmlConfg "), Texts, Scenes),
              "manifest.xml:3: XmlConfg is nothing that a XmlConfigGroup has");
    // The first group is config_dat/xml_config.dat and this one has no folder, so the clash is one
    // of file names alone.
    EXPECT_EQ(Pack(changed(Manifest, "</ConfigGroups>", "<XmlConfigGroup group='xml_config.dat'/></ConfigGroups>"),
                   Texts, Scenes),
              "manifest.xml:10: there is another group xml_config.dat");
    EXPECT_EQ(Pack(changed(Manifest, "/sheet_config.dat", "/scenes.dat"), Texts, Scenes),
              "manifest.xml:5: the client looks for these in a group sheet_config.dat");
    EXPECT_EQ(Pack(changed(Manifest, "default_key_int", "default"), Texts, Scenes),
              "manifest.xml:6: the client looks into no sheet sheet_name_default");
    // Every Pack of this test used the same folder, so one look at the end covers them all.
    EXPECT_FALSE(std::filesystem::exists(m_folder / "out")) << "nothing is written then";
}

TEST_F(ConfigPackerTest, PacksTheSampleWorld) {
    // Calls the packer directly, because the fixture's Pack would bring its own manifest and
    // sources.
    ASSERT_NO_THROW(
        Ombrin::Tools::PackConfiguration(SourceFolder() + "/content/config/manifest.xml", m_folder / "out"));
    ASSERT_TRUE(XmlCfgManager::GetInstance().OnInit(m_folder / "out"));
    ASSERT_TRUE(SheetCfgManager::GetInstance().OnInit(m_folder / "out"));
    for (const std::string& name : XmlCfgManager::GetInstance().GetAllXmlList())
        EXPECT_TRUE(XmlCfgManager::GetInstance().GetXmlConfigByName(name)) << name;
}

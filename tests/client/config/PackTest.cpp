/*
 * Tests how packs of configuration are written, unpacked, opened and read. Most tests build a pack
 * from Sheets(), put it into a temporary folder and let SheetCfgManager or XmlCfgManager open it
 * from there; CfgSaveMgr brings zipped or packaged files into place. Records are found by sheet
 * name, id and type and are parsed when first asked for. The managers are singletons, so OnInit()
 * replaces what they had open.
 */
#include "TestPacks.h"
#include "client/config/CfgSaveMgr.h"
#include "client/config/GameConfigManager.h"
#include "engine/base/Log.h"
#include "engine/files/Zip.h"
#include "schema/config/buff.pb.h"
#include "schema/config/model.pb.h"
#include "schema/config/scene.pb.h"

#include <filesystem>
#include <random>

using namespace Ombrin;
using namespace Ombrin::Common;
using namespace Ombrin::Common::Config;

namespace {

// These keys have a meaning only through the list of type names at the end of the pack's content.
// UnknownKey stands for a type that this program does not have.
constexpr std::uint16_t SceneKey = 7, ModelKey = 300, UnknownKey = 9;

// Two sheets and what a reader has to get along with: an id with records of three types, one of them unknown here, a
// sheet without ids and, listed last, a sheet whose name is taken.
Tools::SheetPackContent Sheets() {
    // All scene messages carry id 5, even those stored under -3, 6 or 7, so a lookup that succeeds
    // there has used the pack's id and not the message's.
    CfgSceneSheet scene;
    scene.set_id(5);
    scene.set_width(512);
    CfgModelSheet model;
    model.set_mesh("tree");
    const std::string sceneBytes = Encode(scene), modelBytes = Encode(model);
    // The bytes with width 512 are already encoded, so the same object can serve for the smaller
    // scene.
    scene.set_width(64);
    const std::string smallSceneBytes = Encode(scene);
    // The record under 90000 has an empty message, which is valid protobuf and means that every
    // field has its default.
    return {
        "config_dat/sheet_config.dat",
        {
            {std::string(GameConfigConst::IntSheetNameStr),
             {{-3, SceneKey, sceneBytes},
              {5, UnknownKey, "\x08\x01"},
              {5, ModelKey, modelBytes},
              {5, SceneKey, sceneBytes},
              {90000, ModelKey, ""}}},
            {"other", {{5, SceneKey, smallSceneBytes}}},
            {"no ids", {{5, SceneKey, sceneBytes}}, false},
            {"empty", {}},
            {"other", {{6, SceneKey, sceneBytes}, {7, SceneKey, sceneBytes}}},
        },
        {{SceneKey, CfgSceneSheet::descriptor()->full_name()},
         {ModelKey, CfgModelSheet::descriptor()->full_name()},
         {UnknownKey, "Ombrin.Common.Config.CfgOfALaterClient"}},
    };
}

}

using PackTest = TestPacks;

TEST_F(PackTest, FindsSheetRecordsBySheetIdAndType) {
    // Has to exist before the pack is opened, as the message about the repeated name appears
    // during opening.
    engine::LogCapture log;
    OpenSheets(Sheets());
    EXPECT_TRUE(log.Contains("Sheet :other is already existed !"));

    SheetCfgManager& sheets = SheetCfgManager::GetInstance();
    const auto* scene = sheets.GetSheetConfigByID<CfgSceneSheet>(5);
    ASSERT_TRUE(scene);
    EXPECT_EQ(scene->width(), 512);
    EXPECT_EQ(sheets.GetSheetConfigByID<CfgModelSheet>(5)->mesh(), "tree");
    EXPECT_EQ(sheets.GetSheetConfigByID<CfgSceneSheet>(5, "other")->width(), 64);
    // Comparing the addresses shows that the second lookup returns the object parsed by the first.
    EXPECT_EQ(sheets.GetSheetConfigByID<CfgSceneSheet>(5), scene) << "a record is read once";
    EXPECT_TRUE(sheets.GetSheetConfigByID<CfgSceneSheet>(-3));
    EXPECT_TRUE(sheets.GetSheetConfigByID<CfgModelSheet>(90000));

    EXPECT_FALSE(sheets.GetSheetConfigByID<CfgBuffSheet>(5));
    EXPECT_FALSE(sheets.GetSheetConfigByID<CfgSceneSheet>(0));
    // Id 6 exists only in the second sheet called "other", which was dropped.
    EXPECT_FALSE(sheets.GetSheetConfigByID<CfgSceneSheet>(6, "other")) << "the first sheet of a name answers";
    EXPECT_FALSE(sheets.GetSheetConfigByID<CfgSceneSheet>(5, "no ids"));
    EXPECT_FALSE(sheets.GetSheetConfigByID<CfgSceneSheet>(5, "nowhere"));
    EXPECT_EQ(sheets.GetSheetObjIDs("other"), std::vector{5});
    EXPECT_TRUE(sheets.GetSheetObjIDs("empty").empty());
    // Five sheets are listed, but the second "other" does not count.
    EXPECT_EQ(sheets.GetAllSheets().size(), 4u);
}

TEST_F(PackTest, HandsScriptsTheMessagesThemselves) {
    OpenSheets(Sheets());
    // The bytes are passed on unparsed, which is why even a type unknown here can be handed out.
    EXPECT_EQ(GameConfigManager::GetISheetData(UnknownKey, 5), "\x08\x01");
    EXPECT_EQ(GameConfigManager::GetISheetDataByGroup("other", SceneKey, 5), Sheets().sheets[1].records[0].message);
    // Key 8 is not among the pack's types, and the answer is an empty string rather than a
    // failure.
    EXPECT_EQ(GameConfigManager::GetISheetData(8, 5), "");
    EXPECT_EQ(GameConfigManager::GetMessageCodeData(SceneKey, 5), "");

    OpenConfig<CfgSceneAI>("ai", "scene_talk { talk_id: 3 }");
    EXPECT_EQ(GameConfigManager::GetXMLData("ai").xmlType, "Ombrin.Common.Config.CfgSceneAI");
    EXPECT_EQ(GameConfigManager::GetXMLData("ai").bytes, "\x0a\x02\x08\x03");
    EXPECT_EQ(GameConfigManager::GetXMLData("nothing").xmlType, "");
}

TEST_F(PackTest, FindsNamedConfigurationsOfTheirTypeOnly) {
    OpenConfig<CfgSceneAI>("ai", "scene_talk { talk_id: 3 }");
    XmlCfgManager& configs = XmlCfgManager::GetInstance();
    // The name is right but the type is not, so nothing is found; a message is not parsed as
    // something else.
    EXPECT_FALSE(configs.GetXmlConfigByName<CfgSceneSheet>("ai"));
    ASSERT_TRUE(configs.GetXmlConfigByName<CfgSceneAI>("ai"));
    EXPECT_EQ(configs.GetXmlConfigByName<CfgSceneAI>("ai")->scene_talk(0).talk_id(), 3);
    EXPECT_FALSE(configs.GetXmlConfigByName<CfgSceneAI>("AI"));
    EXPECT_EQ(configs.GetAllXmlList(), std::vector<std::string>{"ai"});
}

TEST_F(PackTest, GoesOnWithTheOpenFileWhenItIsReplaced) {
    OpenSheet<CfgSceneSheet>({"id: 1 width: 10", "id: 2 width: 20"});
    SheetCfgManager& sheets = SheetCfgManager::GetInstance();
    // Reads record 1 and leaves record 2 unread on purpose, so that record 2 has to come from the
    // pack after its file has been replaced.
    const auto* kept = sheets.GetSheetConfigByID<CfgSceneSheet>(1);

    // The name inside the archive does not matter; the content is unpacked as the sheet pack.
    const auto newer = engine::MakeZip({{"any name", Tools::WriteSheetPack(Sheets())}});
    Write("sheet_config_dat.zip", *newer);
    CfgSaveMgr::DecompressFiles(m_folder.Path());
    EXPECT_EQ(sheets.GetSheetConfigByID<CfgSceneSheet>(2)->width(), 20);

    // Opening again is what switches to the new pack: id 2 disappears and id 5 appears.
    ASSERT_TRUE(sheets.OnInit(m_folder.Path()));
    EXPECT_FALSE(sheets.GetSheetConfigByID<CfgSceneSheet>(2));
    EXPECT_EQ(sheets.GetSheetConfigByID<CfgSceneSheet>(5)->width(), 512);
    EXPECT_EQ(kept->width(), 10) << "records outlive their pack";
}

TEST_F(PackTest, UnpacksAPackThatIsMissingOrCutOff) {
    const std::string pack = Tools::WriteSheetPack(Sheets());
    Write("sheet_config_dat.zip", *engine::MakeZip({{"pack", pack}}));
    SheetCfgManager& sheets = SheetCfgManager::GetInstance();
    // The folder holds just the archive, so OnInit() has to unpack it first.
    EXPECT_TRUE(sheets.OnInit(m_folder.Path()));
    EXPECT_TRUE(sheets.GetSheetConfigByID<CfgSceneSheet>(5));

    // Eighty bytes are not a whole pack. The archive still lies beside it, and OnInit() takes the
    // content from there again.
    Write("sheet_config.dat", pack.substr(0, 80));
    EXPECT_TRUE(sheets.OnInit(m_folder.Path()));
    EXPECT_TRUE(sheets.GetSheetConfigByID<CfgSceneSheet>(5));
}

TEST_F(PackTest, CopiesOutWhatCameWithTheApplication) {
    for (const char* folder : {"config_dat", "jit_new", "jit_64_new"})
        std::filesystem::create_directories(m_folder / "packaged/DataAndroid/" + folder);
    const std::string pack = Tools::WriteSheetPack(Sheets());
    Write("packaged/DataAndroid/config_dat/sheet_config_dat.zip", *engine::MakeZip({{"pack", pack}}));
    Write("packaged/DataAndroid/jit_new/a.bytes", "32");
    Write("packaged/DataAndroid/jit_64_new/a.bytes", "64");

    // The pack is unpacked on the way, whereas the scripts are copied as they are, both the 32 and
    // the 64 bit ones.
    CfgSaveMgr::CfgC2Local(m_folder / "data/config_dat", false);
    CfgSaveMgr::LuaC2Local(m_folder / "data", false);
    EXPECT_EQ(engine::ReadFile(m_folder / "data/config_dat/sheet_config.dat"), pack);
    EXPECT_EQ(engine::ReadFile(m_folder / "data/jit_new/a.bytes"), "32");
    EXPECT_EQ(engine::ReadFile(m_folder / "data/jit_64_new/a.bytes"), "64");
}

TEST_F(PackTest, OpensNoPackWhoseTablesAreNotWhole) {
    engine::LogCapture log;
    SheetCfgManager& sheets = SheetCfgManager::GetInstance();
    EXPECT_FALSE(sheets.OnInit(m_folder.Path()));
    EXPECT_TRUE(log.Contains("sheet_config.dat")) << "the log names the pack";

    const std::string pack = Tools::WriteSheetPack(Sheets());
    // Half a pack, and this time no archive to restore it from: OnInit() reports failure and no
    // record can be found.
    Write("sheet_config.dat", pack.substr(0, pack.size() / 2));
    EXPECT_FALSE(sheets.OnInit(m_folder.Path()));
    EXPECT_FALSE(sheets.GetSheetConfigByID<CfgSceneSheet>(5));
}

TEST_F(PackTest, ReadsABrokenRecordOnce) {
    engine::LogCapture log;
    // The message breaks off after the tag of a field, before its value, so parsing it fails.
    const std::string type = CfgSceneSheet::descriptor()->full_name(), broken = "\x08";
    OpenSheets({"sheet_config.dat",
                {{std::string(GameConfigConst::IntSheetNameStr), {{5, SceneKey, broken}}}},
                {{SceneKey, type}}});
    Write("xml_config.dat", Tools::WriteXmlPack("xml_config.dat", {{"scene", type, broken}}));
    ASSERT_TRUE(XmlCfgManager::GetInstance().OnInit(m_folder.Path()));
    for (int frame = 0; frame < 3; ++frame) {
        EXPECT_FALSE(SheetCfgManager::GetInstance().GetSheetConfigByID<CfgSceneSheet>(5));
        EXPECT_FALSE(XmlCfgManager::GetInstance().GetXmlConfigByName<CfgSceneSheet>("scene"));
    }
    // Six lookups in three rounds leave one error and one info entry. A failed parse is
    // remembered, so asking in every frame does not fill the log.
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);
    EXPECT_EQ(log.Count(engine::LogLevel::Info), 1u);
}

TEST_F(PackTest, BrokenPacksNeverDoHarm) {
    engine::LogCapture log;
    // The fixed seed gives the same damage in every run, so a failure can be repeated.
    std::mt19937 random(3);
    // Takes its own copy, so each round damages a whole pack. About every third one is first cut
    // to a random length, which may be 0; the loop then stops at once, as there is no byte to
    // overwrite and the remainder by a size of 0 is undefined.
    const auto broken = [&](std::string pack) {
        if (random() % 3 == 0)
            pack.resize(random() % pack.size());
        for (int i = 0; i < 3 && !pack.empty(); ++i)
            pack[random() % pack.size()] = static_cast<char>(random());
        return pack;
    };
    const std::string sheetPack = Tools::WriteSheetPack(Sheets());
    const std::string type = CfgSceneAI::descriptor()->full_name();
    const std::string xmlPack = Tools::WriteXmlPack(
        "xml_config.dat", {{"ai", type, Encode(Parsed<CfgSceneAI>("scene_talk { talk_id: 3 }"))}, {"none", type, ""}});
    SheetCfgManager& sheets = SheetCfgManager::GetInstance();
    XmlCfgManager& configs = XmlCfgManager::GetInstance();
    // Whether a damaged pack opens is left open, and nothing is expected of the result. What
    // matters is that opening it and reading every id and name it claims to have ends without a
    // crash.
    for (int round = 0; round < 300; ++round) {
        Write("sheet_config.dat", broken(sheetPack));
        sheets.OnInit(m_folder.Path());
        for (const std::string& sheet : sheets.GetAllSheets()) {
            for (const std::int32_t id : sheets.GetSheetObjIDs(sheet))
                sheets.GetSheetConfigByID<CfgSceneSheet>(id, sheet);
        }
        Write("xml_config.dat", broken(xmlPack));
        configs.OnInit(m_folder.Path());
        for (const std::string& name : configs.GetAllXmlList())
            configs.GetXmlConfigByName<CfgSceneAI>(name);
    }
}

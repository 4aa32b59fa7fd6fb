/*
 * Checks how stored values become usable ones: vectors and colours kept in other forms, records
 * shown as text, translated strings, the language setting and XML read from text or file. The
 * record tests need no packs, while those on TextsTest open configurations or write files into the
 * scratch folder. Many cases pin down the fallback for values that are missing or malformed.
 */
#include "TestPacks.h"
#include "client/config/CfgPlayerExtensions.h"
#include "client/config/LangManager.h"
#include "client/config/RecordText.h"
#include "client/config/RecordViews.h"
#include "client/config/StaticStringManager.h"
#include "client/config/XmlText.h"
#include "client/core/utilities/TypeParser.h"
#include "engine/base/Log.h"
#include "schema/config/creature.pb.h"
#include "schema/config/preload.pb.h"
#include "schema/config/skill_express.pb.h"
#include "schema/config/static_string.pb.h"
#include "schema/config/ui_scene.pb.h"
#include "schema/startup/lang.pb.h"

#include <filesystem>

using namespace Ombrin;
using namespace Ombrin::Common;
using namespace Ombrin::Common::Config;
using engine::Colour8;
using engine::Vector3;

TEST(RecordViews, ReadValuesThatRecordsKeepInAnotherForm) {
    CfgControlInfo control;
    // An unset centre and a malformed one differ: the first gives (0, 1, 0), while two numbers
    // instead of three give zero.
    EXPECT_EQ(center_pos(control), Vector3(0, 1, 0));
    control.set_center("[1,2]");
    EXPECT_EQ(center_pos(control), Vector3(0, 0, 0));

    CfgSkillExpressSheet expression;
    // The colour for a field that was never set is not the one used once the field has been set
    // without a readable colour.
    EXPECT_EQ(real_hurt_hit_color(expression), (Colour8{160, 160, 160, 1}));
    expression.set_hurt_hit_color("");
    EXPECT_EQ(real_hurt_hit_color(expression), (Colour8{255, 255, 255, 255}));

    CfgAvatarInfo avatar;
    // Red is the highest byte and alpha the lowest, so the four numbers come back in written
    // order. ToRgba has to undo this exactly.
    avatar.set__lightcolor(17 << 24 | 34 << 16 | 51 << 8 | 68);
    EXPECT_EQ(lightColor(avatar), (Colour8{17, 34, 51, 68}));
    EXPECT_EQ(TypeParser::ToRgba(lightColor(avatar)), avatar._lightcolor());
    // One component is too few for a direction and reads as zero. Store then replaces the list
    // instead of appending, otherwise the leading 1 would shift the result.
    avatar.add__lightdir(1);
    EXPECT_EQ(lightDir(avatar), Vector3(0, 0, 0));
    Store({1, 2, 3}, *avatar.mutable__lightdir());
    EXPECT_EQ(lightDir(avatar), Vector3(1, 2, 3));

    CfgCreatureArtColorInfo colour;
    // Channels are clamped to 0..255 and then divided by 255: 300 gives 1, -4 gives 0 and 51 gives
    // 0.2. The fourth channel is not set and stays 0.
    colour.set_color_r(300);
    colour.set_color_g(-4);
    colour.set_color_b(51);
    EXPECT_EQ(CfgPlayerExtensions::GetInfo(colour).color, (engine::Colour{1, 0, 0.2f, 0}));
}

TEST(RecordText, ShowsARecordOnOneLine) {
    CfgPreloadSheetConfig config;
    EXPECT_EQ(RecordText(config), "[CfgPreloadSheetConfig]{sheet_info:[]}");
    CfgSheetInfo& sheet = *config.add_sheet_info();
    sheet.set_sheet_id(3);
    sheet.set_sheet_type("T");
    // sheet_name was never set but is listed all the same, unlike in protobuf's own debug text,
    // which leaves out unset fields.
    EXPECT_EQ(RecordText(config),
              "[CfgPreloadSheetConfig]{sheet_info:[[CfgSheetInfo]{sheet_id:3, sheet_type:T, sheet_name:}]}");
}

using TextsTest = TestPacks;

TEST_F(TextsTest, ShowsTheKeyOfAMissingText) {
    // Without the configuration the answer is empty; the key itself is shown only when the
    // configuration is open but lacks it, as with "b" below.
    EXPECT_EQ(StaticStringManager::GetStaticString(static_string, "a"), "");
    OpenConfig<CfgStaticString>("static_string_skill", R"(info { key: "a" value: "1" } info { key: "a" value: "2" })");
    // The key occurs twice and the first entry counts.
    EXPECT_EQ(StaticStringManager::GetStaticString(static_string_skill, "a"), "1");
    EXPECT_EQ(StaticStringManager::GetStaticString(static_string_skill, "b"), "b");
    EXPECT_EQ(StaticStringManager::GetStaticString(static_string_skill, ""), "");
    // A kind given as a plain number is looked up under that number as its configuration name.
    OpenConfig<CfgStaticString>("7", R"(info { key: "a" value: "seven" })");
    EXPECT_EQ(StaticStringManager::GetStaticString(7, "a"), "seven");
}

TEST_F(TextsTest, ReadsTheLanguageThatCameWithTheApplication) {
    EXPECT_EQ(LangManager::curLang(), "cn");
    const struct {
        const char *document, *language;
        std::size_t errors;
    } cases[] = {{"\xEF\xBB\xBF<?xml version=\"1.0\"?>\n<LangConfig><Lang>en</Lang></LangConfig>", "en", 0},
                 {"<LangConfig><Lang/></LangConfig>", "cn", 0},
                 {"<LangConfig><Lang>en</LangConfig>", "cn", 1},
                 {"", "cn", 0}};
    for (const auto& [document, language, errors] : cases) {
        // A fresh capture for each document, so that errors of an earlier one are not counted.
        engine::LogCapture log;
        Write("resources/i18n.xml", document);
        // The language is remembered after the first read; without Clear each later document would
        // be ignored.
        LangManager::Clear();
        EXPECT_EQ(LangManager::curLang(), language) << document;
        // Asked twice on purpose: the broken document still logs one error in total, so a failed
        // read is not repeated. An empty file or an empty element falls back to "cn" without an
        // error.
        EXPECT_EQ(LangManager::curLang(), language);
        EXPECT_EQ(log.Count(engine::LogLevel::Error), errors) << document;
    }
}

TEST_F(TextsTest, ReadsRecordsFromXmlTextsAndFiles) {
    engine::LogCapture log;
    EXPECT_EQ(XmlCfgManager::GetXmlConfigByText<LangConfig>("<LangConfig><Lang>en</Lang></LangConfig>")->lang(), "en");
    // Empty text gives null silently, whereas a document with the wrong root element gives null
    // and a warning.
    EXPECT_FALSE(XmlCfgManager::GetXmlConfigByText<LangConfig>(""));
    EXPECT_EQ(log.Count(engine::LogLevel::Warning), 0u);
    EXPECT_FALSE(XmlCfgManager::GetXmlConfigByText<LangConfig>("<Other/>"));
    EXPECT_EQ(log.Count(engine::LogLevel::Warning), 1u);

    LangConfig config;
    // Asked before the file is written, to show that a missing file is refused.
    EXPECT_FALSE(ReadXmlFromFile(m_folder / "lang.xml", config));
    Write("lang.xml", "<LangConfig><Lang>de</Lang></LangConfig>");
    EXPECT_TRUE(ReadXmlFromFile(m_folder / "lang.xml", config));
    EXPECT_EQ(config.lang(), "de");
}

/*
 * Turns written settings into what the interface shows: colours, text styles, the look of a hit
 * and the words of a number. Styles and hits are read from settings that an EntityWorld holds, so
 * those tests set them first and then ask the managers; colours and numbers come from static
 * functions that need no world.
 */
#include "client/ui/game/heads/HeadInfoManager.h"
#include "schema/config/head_info.pb.h"
#include "schema/config/ui_style.pb.h"
#include "schema/protocol/fight.pb.h"
#include "tests/support/entities/EntityWorld.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using engine::Colour;

TEST(StyleTest, ColoursAreWrittenAsPairsOfDigits) {
    constexpr Colour Fallback{0, 0.5f, 0, 1};
    // Each pair of hex digits is divided by 255, so 80 gives 128 / 255. A pair that is missing or
    // unreadable counts as 1: "#12" has red 18 / 255 and the rest full. The fallback is used for
    // the empty text, but not for "#".
    const std::pair<const char*, Colour> cases[] = {
        {"#FF000080", {1, 0, 0, 128 / 255.0f}},
        {"#00ff00", {0, 1, 0, 1}},
        {"#12", {18 / 255.0f, 1, 1, 1}},
        {"#GG0000", {1, 0, 0, 1}},
        {"#", {1, 1, 1, 1}},
        {"", Fallback},
    };
    for (const auto& [text, colour] : cases)
        EXPECT_TRUE(engine::AreEqual(StyleConfigManager::GetColorByFFFormat(text, Fallback), colour)) << text;
}

TEST(StyleTest, WhatAStyleLeavesOutHasItsDefault) {
    EntityWorld world;
    // A failed search must not be remembered, as the same name is found once the settings are
    // there.
    EXPECT_EQ(StyleConfigManager::GetInstance().GetStyleInfo("half"), nullptr);
    world.SetConfig<Common::Config::CfgStyleConfig>("style_cfg", R"(
        styleInfo { name: "bare" } styleInfo { name: "half" font { name: "Ink" size: 30 upColor: "#FF0000" } })");
    StyleConfigManager& styles = StyleConfigManager::GetInstance();
    const StyleInfo& half = *styles.GetStyleInfo("half");
    EXPECT_EQ(half.fontName(), "Ink");
    // Naming upColor alone opens the gradient, and downColor keeps its default.
    EXPECT_TRUE(half.isOpenGradient());
    EXPECT_EQ(half.downColor(), Colour());
    EXPECT_FALSE(half.isOutLine());
    // Asking again gives the same object, so the reference above stays good.
    EXPECT_EQ(&half, styles.GetStyleInfo("half"));
    EXPECT_EQ(styles.GetStyleInfo("bare")->size(), 24);
    EXPECT_EQ(styles.GetStyleInfo(""), nullptr);
}

TEST(StyleTest, TheFirstEntryThatFitsSaysHowAHitIsShown) {
    EntityWorld world;
    HeadInfoManager& heads = HeadInfoManager::GetInstance();
    // Without settings there is an empty info and not null. With settings, a damage type that no
    // entry has gives null.
    EXPECT_EQ(heads.GetHeadInfo(1, 1, 3)->m_AnimClipName, "");
    // Entries are tried in their order. A target of type 1 stops at "wound"; other targets pass on
    // to "hit", which shadows "never".
    world.SetConfig<Common::Config::ConfHeadInfoConfig>("head_info", R"(
        headInfo { damage_type: 1 target_type: 1 anim: "wound" icon: "words:block:77:x:1:-2" }
        headInfo { damage_type: 1 anim: "hit" icon: "words:block:77:26:1" } headInfo { damage_type: 1 anim: "never" })");
    const HeadBarInfo& wound = *heads.GetHeadInfo(1, 3, 1);
    EXPECT_EQ(wound.m_AnimClipName, "wound");
    // The icon is split at the colons. "x" is no number and gives height 0, and the second entry's
    // five parts are too few, so its sprite stays empty.
    EXPECT_EQ(wound.m_SpriteName, "block");
    EXPECT_EQ(wound.m_IconWidth, 77);
    EXPECT_EQ(wound.m_IconHeight, 0);
    EXPECT_EQ(wound.m_IconOffsetY, -2);
    EXPECT_EQ(heads.GetHeadInfo(1, 1, 3)->m_AnimClipName, "hit");
    EXPECT_EQ(heads.GetHeadInfo(1, 1, 3)->m_SpriteName, "");
    EXPECT_EQ(heads.GetHeadInfo(2, 1, 3), nullptr);
}

TEST(StyleTest, NumbersAreWrittenByWhatTheyTell) {
    using namespace PBProto;
    // The first number does not fit into 32 bits.
    const std::tuple<int, std::int64_t, const char*> cases[] = {{EFightDamage_Crit, 1234567890123, "1234567890123"},
                                                                {EFightDamage_Heal, 250, "+250"},
                                                                {EFightDamage_Absorb, 0, ""},
                                                                {EFightDamage_Absorb, 7, "7"},
                                                                {EFightDamage_Miss, 0, ""}};
    for (const auto& [type, number, text] : cases)
        EXPECT_EQ(HeadInfoManager::GetShowText(type, number), text);
}

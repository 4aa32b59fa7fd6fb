/*
 * Tries the PM functions for the client's own widgets on one large panel. A test runs Lua through
 * Run or Expect, lets world.Step pass frames where a result comes late, and then reads the
 * components through Find. Scripts address a widget by the number that find gave for a kind and a
 * path. Tabs, sliders, lists and buttons report back through Lua functions, and those reports
 * mostly gather in the table heard, which note fills and took empties. What one row leaves unread
 * therefore turns up in the next took.
 */
#include "PanelScripts.h"

#include "client/core/neighbours/PortraitServices.h"
#include "client/ui/framework/widgets/bars/RivexDoubleDeckSlider.h"
#include "client/ui/framework/widgets/bars/RivexProgressbar.h"
#include "client/ui/framework/widgets/bars/RivexSlider.h"
#include "client/ui/framework/widgets/buttons/PressWidgets.h"
#include "client/ui/framework/widgets/buttons/RivexTab.h"
#include "client/ui/framework/widgets/drag/UIDragComponent.h"
#include "client/ui/framework/widgets/icons/RivexSprite.h"
#include "client/ui/framework/widgets/lists/UIWarpContent.h"
#include "client/ui/framework/widgets/shapes/RivexGradient.h"
#include "client/ui/framework/widgets/text/Outline.h"
#include "client/ui/framework/widgets/text/Typewriter.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/ui/EventSystem.h"
#include "engine/web/Web.h"
#include "tests/support/Patience.h"

using namespace engine;
using namespace Ombrin;

namespace {

// Paths in the fields, such as Items/Content, start at the panel and not at the object that holds
// them. Items and Rows are 100 high with cells of 20, so five rows fill the view and a viewCount
// of 6 leaves one to spare. Row and Later start hidden: the first is the template copied into
// List, the second holds widgets that are spoken to before they are shown.
const std::string Widgets = R"("children": [
    {"name": "Text", "components": [
        {"type": "engine.RectTransform", "fields": {"size": [300, 99.9]}},
        {"type": "Ombrin.RivexRichText", "fields": {"text": "<a href=x>y</a>"}},
        {"type": "Ombrin.RivexGradient"}, {"type": "Xj.UI.Outline"}]},
    {"name": "Plain", "components": [{"type": "engine.Text", "fields": {"text": "plain"}}]},
    {"name": "Hold", "components": [{"type": "Ombrin.RivexRepeatButton"}, {"type": "Ombrin.UIDragItem"},
        {"type": "Ombrin.UIDragScrollRect"}]},
    {"name": "Slider", "components": [{"type": "engine.Slider", "fields": {"max": 10}}, {"type": "Ombrin.RivexSlider"}]},
    {"name": "Gain", "components": [{"type": "engine.Text"}, {"type": "Ombrin.RivexDoubleDeckSlider",
        "fields": {"m_text": "Gain"}}]},
    {"name": "Life", "components": [{"type": "Ombrin.RivexProgressbar"}]},
    {"name": "Tabs", "components": [
        {"type": "Ombrin.RivexTabGroup", "fields": {"tabs": ["Tabs/A", "Tabs/B"]}}], "children": [
        {"name": "A", "components": [{"type": "engine.Button"}, {"type": "Ombrin.RivexTab", "fields": {
            "m_RedPointObj": "Tabs/A/Dot", "m_TagObjList": ["Tabs/A/New", "Tabs/A/Hot"]}}],
         "children": [{"name": "Dot"}, {"name": "New"}, {"name": "Hot"}]},
        {"name": "B", "components": [{"type": "engine.Button"}, {"type": "Ombrin.RivexTab"}]}]},
    {"name": "Items", "components": [
        {"type": "engine.RectTransform", "fields": {"size": [100, 100]}},
        {"type": "engine.ScrollView", "fields": {"content": "Items/Content"}},
        {"type": "Ombrin.UIWarpContent", "fields": {"arrangement": "vertical", "cellHeight": 20, "viewCount": 6,
            "createImmediately": true, "scrollRect": "Items", "content": "Items/Content", "goItemPrefab": "Items/Item"}}],
        "children": [{"name": "Content", "components": [{"type": "engine.RectTransform",
            "fields": {"anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0, 1]}}]},
            {"name": "Item", "components": [{"type": "engine.Text"},
                {"type": "Ombrin.UIWarpContentItem", "fields": {"m_SelectObj": "Items/Item/Mark"}},
                {"type": "Ombrin.UIWarpContentItemOffset", "fields": {"mStandardTran": "Items/Content",
                    "mRootTran": "Items/Item/Mark", "mRange": 100}}],
             "children": [{"name": "Mark", "active": false, "components": [{"type": "engine.RectTransform"}]}]}]},
    {"name": "Rows", "components": [
        {"type": "engine.RectTransform", "fields": {"size": [100, 100]}},
        {"type": "engine.ScrollView", "fields": {"content": "Rows/Content"}},
        {"type": "Ombrin.UIDynamicWarpContent", "fields": {"arrangement": "vertical", "cellHeight": 20, "viewCount": 6,
            "scrollRect": "Rows", "content": "Rows/Content", "goItemPrefab": "Rows/Item"}}],
        "children": [{"name": "Content", "components": [{"type": "engine.RectTransform",
            "fields": {"anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0, 1]}}]},
            {"name": "Item", "components": [{"type": "engine.Text"}]}]},
    {"name": "Sprite", "components": [{"type": "engine.Image"}, {"type": "Ombrin.RivexSprite"}]},
    {"name": "Picture", "components": [{"type": "engine.RawImage"}, {"type": "Ombrin.RawImageController"}]},
    {"name": "Portrait", "components": [{"type": "engine.RawImage"}, {"type": "Ombrin.CustomRawImageController"}]},
    {"name": "Money", "components": [{"type": "Ombrin.AddMoneyPanel"}]},
    {"name": "Charge", "components": [{"type": "Ombrin.ChargeSliderPanel"}]},
    {"name": "Row", "active": false, "children": [
        {"name": "Text", "components": [{"type": "engine.Text", "fields": {"text": "word"}}]}]},
    {"name": "List"},
    {"name": "Later", "active": false, "children": [
        {"name": "Picture", "components": [{"type": "engine.RectTransform"}, {"type": "Ombrin.RawImageController"}]},
        {"name": "Portrait", "components": [{"type": "engine.RawImage"}, {"type": "Ombrin.CustomRawImageController"}]},
        {"name": "Icon", "components": [{"type": "engine.RectTransform"}, {"type": "engine.RawImage"},
            {"type": "Ombrin.UIRenderTextureAtlasIcon"}]},
        {"name": "Slider", "components": [{"type": "engine.Slider"}, {"type": "Ombrin.RivexSlider"}]},
        {"name": "Spark", "components": [{"type": "Ombrin.UIFxController"}]}]}
])";

class OwnWidgetsTest : public PanelScripts {
protected:
    OwnWidgetsTest() : PanelScripts(Widgets) {
        // note keeps all its arguments as one entry, so note(0, 0.5) is read back as "0 0.5". took
        // joins the entries with commas and starts a fresh table, so #heard counts from the last
        // took.
        Run("heard = {} function note(...) heard[#heard + 1] = show(...) end "
            "function took() local all = table.concat(heard, ', ') heard = {} return all end");
    }
};

}

TEST_F(OwnWidgetsTest, Texts) {
    // A row holds Lua expressions and the text of their results. Lua turns a call without a result
    // into one nil when another expression follows and into nothing at the end, so two setters
    // show as a single nil, and a setter before a getter as nil and the value. The height 99.9
    // comes back as 99. Plain is no rich text: its height is 0, and SetRichTextValue leaves its
    // words alone.
    Expect({
        {"PM.GetRichTextHeight(P, find(19, 'Text')), PM.GetRichTextHeight(P, find(2, 'Plain'))", "99 0"},
        {"PM.SetRichTextValue(P, 1, 'x'), PM.GetTextValue(P, 1)", "nil plain"},
        {"PM.SetRichTextValue(P, 0, 'x'), PM.GetTextValue(P, 0)", "nil x"},
        {"PM.SetTextGradient(P, find(27, 'Text'), 'no colour', '#ff0000'), PM.SetOutlineWidth(P, find(30, 'Text'), 3)",
         "nil"},
        {"PM.SetOutlineColor(P, 0, '#0000ff80'), PM.SetTypewriterCount(P, row, PM.GetPanelComponent(P, row, 2, "
         "'Text'), 2)",
         "nil"},
    });
    const auto gradient = Find("Text")->GetComponent<RivexGradient>();
    // A text that is no colour ends as transparent black, while one of six digits gets full
    // opacity.
    EXPECT_EQ(gradient->m_TopColor, (Colour{0, 0, 0, 0}));
    EXPECT_EQ(gradient->m_BottomColor, (Colour{1, 0, 0, 1}));
    EXPECT_EQ(Find("Text")->GetComponent<Xj::UI::Outline>()->OutlineWidth, 3);
    // Widgets gives the row's text no LimitVisibleCharacters, yet the copy in List has one by now,
    // and it lets two of the four letters of "word" be seen.
    EXPECT_EQ(Find("List/Row(Clone)/Text")->GetComponent<LimitVisibleCharacters>()->VisibleCharacterCount(), 2);
    Run("small = PM.GetTextPreferredWidth(P, 1) PM.SetTextSize(P, 1, 60)");
    // The widths are only compared with each other, since their exact numbers depend on the font.
    EXPECT_EQ(Show("PM.GetTextPreferredWidth(P, 1) > small, small > 0"), "true true");
}

TEST_F(OwnWidgetsTest, BarsAndSliders) {
    // The rows build on one another. QuickSetSliderValue takes effect at once, so note hears 4 and
    // the getter reads 4. NotFirstSetSliderValue asks for 8, but the value still reads 4 in the
    // same row.
    Expect({
        {"PM.OnSliderValueChanged(P, find(25, 'Slider'), note), PM.QuickSetSliderValue(P, 0, 4)", "nil"},
        {"took(), PM.GetSliderValue(P, 0), PM.GetSliderMinValue(P, 0), PM.GetSliderMaxValue(P, 0)", "4 4 0 10"},
        {"PM.SetIsNewSlider(P, 0, true), PM.SetSliderSubTime(P, 0, 1), PM.SetSliderDelayTime(P, 0, 0)", "nil nil"},
        {"PM.SetSliderMinValue(P, 0, 2), PM.SetSliderMaxValue(P, 0, 8), PM.GetSliderMaxValue(P, 0)", "nil nil 8"},
        {"PM.NotFirstSetSliderValue(P, 0, 8), PM.GetSliderValue(P, 0)", "nil 4"},
        {"PM.SetDoubleDeckSliderValue(P, find(26, 'Gain'), 20, 0, 80), PM.GetTextValue(P, find(2, 'Gain'))",
         "nil 20/80"},
        // Nothing below 0 is taken, and then nothing at all.
        {"PM.SetDoubleDeckSliderValue(P, find(26, 'Gain'), 30, 20, 100), PM.SetDoubleDeckSliderValue(P, 0, 5, -1, 9)",
         "nil"},
        {"PM.SetTaskSlider(P, 0, 8, false), PM.SetSliderValue(P, 0, 8)", "nil"},
        {"PM.SetProgressbarValue(P, find(24, 'Life'), 0.5), PM.SetProgressbarValue(P, 0, -0.1)", "nil"},
        {"PM.SetProgressbarCount(P, 0, 4), PM.SetProgressbarCount(P, 0, 0)", "nil"},
    });
    // The slider read 4 straight after it was asked for 8, so frames have to pass before the end
    // value can be checked.
    world.Step(60);
    EXPECT_EQ(Show("PM.GetSliderValue(P, 0)"), "8");
    const auto gain = Find("Gain")->GetComponent<RivexDoubleDeckSlider>();
    // 30 and 100 come from the call before the refused one: 5 and 9 left no trace, although only
    // the number between them was below 0.
    EXPECT_EQ(gain->CurNum(), 30);
    EXPECT_EQ(gain->PertubeNum(), 100);
    const auto life = Find("Life")->GetComponent<RivexProgressbar>();
    // Here too the later calls, with -0.1 and with a count of 0, changed nothing.
    EXPECT_EQ(life->Value(), 0.5f);
    EXPECT_EQ(life->Count(), 4);
}

TEST_F(OwnWidgetsTest, Tabs) {
    // The listener hears the index counted from 0. SelectIndex reads which tab is chosen and gives
    // -1 for a group that does not exist. Passing nil to SetUITabClick leaves note in place, which
    // is why choosing tab 0 is heard as well.
    Expect({
        {"PM.SetUITabClick(P, find(16, 'Tabs'), note), PM.SetActiveTab(P, 0, 1), took()", "nil nil 1"},
        {"PM.SelectIndex(P, 0), PM.SelectIndex(P, 5)", "1 -1"},
        {"PM.SetUITabClick(P, 0, nil), PM.SetActiveTab(P, 0, 0), took()", "nil nil 0"},
        {"PM.InstantiateTab(P, find(13, 'Tabs/A'), 0) > row, PM.InstantiateTab(P, 99, 0)", "true -1"},
    });
    // Two tabs come from Widgets and one is the copy; the failed call for 99 adds none.
    EXPECT_EQ(Find("Tabs")->GetComponent<RivexTabGroup>()->Count(), 3);
    // The last number differs in meaning. For the red point 1 shows it and 2 hides it; for the
    // tags it is a place in m_TagObjList, so 1 shows Hot, 0 shows New, and the other one is
    // hidden. Find passes over hidden objects, which is how the checks below tell the two states
    // apart.
    Run("PM.SetTabRedPointActive(P, 0, 0, 1) PM.SetTabTagActive(P, 0, 0, 1)");
    EXPECT_TRUE(Find("Tabs/A/Dot") && Find("Tabs/A/Hot") && !Find("Tabs/A/New"));
    Run("PM.SetTabRedPointActive(P, 0, 0, 2) PM.SetTabTagActive(P, 0, 0, 0)");
    EXPECT_TRUE(!Find("Tabs/A/Dot") && !Find("Tabs/A/Hot") && Find("Tabs/A/New"));
}

TEST_F(OwnWidgetsTest, SharedBarsComeToTheirPlaces) {
    // charge is left as a global because the second script below names the same holder again.
    Run("PM.AddUIMoneyBar(P, find(29, 'Money'), function() note 'money' end) charge = find(35, 'Charge') "
        "PM.AddUIChargeSlider(P, charge, false, function() note 'charge' end)");
    world.Step(10);
    // The false given to AddUIChargeSlider keeps its slider away, even after ten frames.
    EXPECT_TRUE(Find("Money/MoneyBarItem") && !Find("Charge/ChargeSliderItem"));
    Run("PM.AddUIChargeSlider(P, charge, true, function() note 'charge' end)");
    world.Step(10);
    EXPECT_TRUE(Find("Charge/ChargeSliderItem"));
    // The call with false did not run its function either, or charge would be heard twice.
    EXPECT_EQ(Show("took()"), "money, charge");
}

TEST_F(OwnWidgetsTest, PicturesHaveNames) {
    struct Portraits : PortraitServices {
        // Writes the request down and never calls Loaded, so no portrait arrives and wish is all
        // there is to check.
        void LoadCustomHead(std::int32_t role, const std::string& portrait, const Loaded&) override {
            wish = std::to_string(role) + " " + portrait;
        }
        std::string wish;
    };
    // Install takes the object over and hands back a reference, through which the test reads wish
    // later.
    const auto& portraits = PortraitServices::Install(std::make_unique<Portraits>());
    const std::string image = EncodePng(Picture(2, 2, {255, 0, 0, 255}));
    // The slash in map/hall becomes a folder in the bundle's path. SetRawImageRes below names the
    // two halves separately, while SetRawImage takes "flower" as one name.
    for (const char* const name : {"map/hall", "flower"})
        world.packages.Write(Format("prefab/ui/texture/{0}.bundle", name), {{"picture.png", image}});
    world.packages.Start();
    ReplaceFile(Folders::Persistent() + "/mine.png", image);
    const auto sprite = Find("Sprite")->GetComponent<RivexSprite>();
    // Widgets gives this sprite no atlas, so one is made with a single picture. Its 7 by 5 pixels
    // are the size that SetSpriteNativeSize must give the rectangle.
    sprite->m_SpriteAtlas = MakeAsset<SpriteAsset>();
    const Ref<Sprite> star = MakeAsset<Sprite>(MakeAsset<Texture2D>(Picture(7, 5)));
    star->SetName("star");
    sprite->m_SpriteAtlas->sprites = {star};

    Run("PM.SetSprite(P, find(18, 'Sprite'), 'star') PM.SetSprite(P, 0, '') PM.SetSpriteNativeSize(P, 0) "
        "PM.SetSpriteGray(P, 0, true) PM.SetCustomHead(P, find(32, 'Portrait'), 7, 'smile')");
    EXPECT_EQ(sprite->GetImage()->GetSprite(), star);
    EXPECT_EQ(sprite->GetImage()->GetRectTransform().Size(), Vector2(7, 5));
    EXPECT_EQ(sprite->GetImage()->GetMaterial()->Get<float>("PixelSnap"), 1);
    EXPECT_EQ(portraits.wish, "7 smile");

    const auto picture = Find("Picture")->GetComponent<RawImage>();
    for (const std::string call : {"SetRawImageRes(P, find(22, 'Picture'), 'map', 'hall')",
                                   "SetRawImage(P, 0, 'flower', 1)", "SetLocalRawImage(P, 0, 'mine.png', false)"}) {
        // Emptied before each call, because the wait below ends on any texture and would take the
        // last round's for this one's.
        picture->SetTexture({});
        Run("find(4, 'Picture') PM." + call);
        // The picture arrives after an unknown number of frames, so the loop ends with the texture
        // or when patience runs out. In the second case the expectation after it names the call
        // that brought nothing.
        for (Patience patience; !picture->GetTexture() && patience.Lasts();) {
            Web::Update();
            world.Step();
        }
        EXPECT_TRUE(picture->GetTexture()) << call;
    }
    Run("PM.SetRawImageGray(P, 0, true) PM.SetRawImageGrayProportion(P, 0, 0.5)");
    // The proportion given in Lua arrives unchanged as _Percent in the material.
    EXPECT_EQ(picture->GetMaterial()->Get<float>("_Percent"), 0.5f);
    Run("PM.SetRawImage(P, 0, '', 0)");
    EXPECT_FALSE(picture->GetTexture());
    picture->GetObject().Destroy();
}

// A panel's script starts before its panel is seen for the first time.
TEST_F(OwnWidgetsTest, WhatIsSaidBeforeTheyAreSeenCounts) {
    struct Portraits : PortraitServices {
        void LoadCustomHead(std::int32_t, const std::string& portrait, const Loaded&) override { wish = portrait; }
        std::string wish;
    };
    const auto& portraits = PortraitServices::Install(std::make_unique<Portraits>());
    world.packages.Write("prefab/ui/texture/flower.bundle", {{"picture.png", EncodePng(Picture(2, 2))}});
    world.packages.Start();
    // A visible picture fetches flower first and is waited for. The hidden one then asks for
    // something that has been loaded once, and two frames are enough for it at the end.
    Run("PM.SetRawImage(P, find(22, 'Picture'), 'flower', 0)");
    for (Patience patience; !Find("Picture")->GetComponent<RawImage>()->GetTexture() && patience.Lasts();)
        world.Step();

    // Each widget here lies under Later, which is still hidden, so what these calls set has to
    // last until it is shown. Icon is found twice because the function takes a number of kind 15
    // and one of kind 17.
    Run("PM.SetRawImage(P, find(22, 'Later/Picture'), 'flower', 0) "
        "PM.SetCustomHead(P, find(32, 'Later/Portrait'), 7, 'smile') "
        "PM.SetPivotAndAlignmentIcon2(P, find(15, 'Later/Icon'), find(17, 'Later/Icon'), 'sword', 0, 1, 64, 32, 5, -6) "
        "PM.SetSliderMaxValue(P, find(25, 'Later/Slider'), 50) PM.SetSliderValue(P, 0, 20) "
        "PM.ChangeUIParticleDepth(P, find(23, 'Later/Spark'), 7)");
    EXPECT_EQ(Show("PM.GetSliderMaxValue(P, 0)"), "50");
    // SetActive takes the kind beside the number, as a number alone does not tell which kind it
    // counts; hence 13 stands here twice.
    Run("PM.SetActive(P, find(13, 'Later'), 13, 1)");
    world.Step(2);
    EXPECT_TRUE(Find("Later/Picture")->GetComponent<RawImage>()->GetTexture());
    EXPECT_EQ(portraits.wish, "smile");
    EXPECT_FALSE(Find("Later/Icon")->GetComponent<RawImage>()->TakesHits());
    EXPECT_EQ(Show("PM.GetSliderValue(P, 0)"), "20");
    for (const char* const shown : {"Picture", "Later"})
        Find(shown)->Destroy();
}

TEST_F(OwnWidgetsTest, ListsFillTheirObjectsAgainAndAgain) {
    // fill remembers the part and writes the row's text before it fails for index 3, so even that
    // row has its text. count gives how many different parts were filled since it was last asked,
    // however often each was used, and then forgets them.
    Run("items, rows, parts = find(12, 'Items'), find(21, 'Rows'), {} "
        "function fill(panel, list, part, index) parts[part] = true "
        "PM.SetTextValue(panel, part, PM.GetPanelComponent(panel, part, 2, ''), 'row ' .. index) "
        "if index == 3 then error 'no such thing' end end "
        "function count() local n = 0 for _ in pairs(parts) do n = n + 1 end parts = {} return n end");
    Expect({{"PM.IsMoveEnd(99, 0), PM.IsDynamicMoveEnd(P, 99)", "true true"}});
    // Each text holds the Lua global, the middle of the function names and a prefix for moving.
    // The space that ends the first one is needed: it makes an empty third word, so the names
    // become InitWarpContent and MoveToEnd, against InitDynamicWarpContent and DynamicMoveToEnd.
    for (const std::string kind : {"items Warp ", "rows DynamicWarp Dynamic"}) {
        const auto words = engine::Split(kind, ' ');
        const std::string id(words[0]), name(words[1]), move(words[2]);
        Run("PM.Init" + name + "Content(P, " + id + ", 100, fill)");
        world.Step(3);
        // The error from row 3 goes to the log and does not stop the list, which still fills its
        // last row below.
        EXPECT_TRUE(log.Contains("no such thing"));
        Run("PM." + move + "MoveToEnd(P, " + id + ")");
        world.Step(3);
        // The rows at the start and those at the end are both in this count, so at most seven
        // parts have served a list of 100.
        EXPECT_LE(lua.Run<int>({"return count()"}, "=test"), 7) << name;
        EXPECT_EQ(Show("PM.Is" + move + "MoveEnd(P, " + id + ")"), "true") << name;
        // Rows are named after their index, with a zero in front below ten, so the last of 100 is
        // 99. It is held in a Ref because Find would not return it once it is switched off.
        const Ref<Object> last = Find((id == "items" ? "Items" : "Rows") + std::string("/Content/99"));
        ASSERT_TRUE(last) << name;
        EXPECT_EQ(last->GetComponent<Text>()->GetText(), "row 99");
        Run("PM.Clear" + name + "Content(P, " + id + ")");
        EXPECT_FALSE(last->IsActive());
    }
}

TEST_F(OwnWidgetsTest, ListsTellWhatHappens) {
    // Neither list gets a fill function, so heard collects the clear events alone. The size
    // function answers 50 for any index and so replaces the cellHeight of 20 from Widgets.
    Run("items, rows = find(12, 'Items'), find(21, 'Rows') "
        "PM.SetWarpClearEvent(P, items, function(panel, list, part, index) note(index) end) "
        "PM.SetDynamicWarpClearEvent(P, rows, note) "
        "PM.SetDynamicWarpGetItemSize(P, rows, function(index) return 50 end) "
        "PM.InitWarpContent(P, items, 2) PM.InitDynamicWarpContent(P, rows, 2)");
    world.Step(2);
    // Positions grow upwards, so a row that lies one height of 50 further down has a y that is 50
    // less.
    EXPECT_EQ(Find("Rows/Content/01")->GetTransform().LocalPosition().y -
                  Find("Rows/Content/00")->GetTransform().LocalPosition().y,
              -50);
    // The expressions of a row run from left to right, so #heard already includes the clearing
    // before it: two rows from the first list, then two more from the second.
    Expect({
        {"PM.ClearWarpContent(P, items), #heard", "nil 2"},
        {"PM.ClearDynamicWarpContent(P, rows), #heard", "nil 4"},
    });
}

TEST_F(OwnWidgetsTest, ListsAreShapedAndMoved) {
    // Cells are 50 by 30 with gaps of 0 and 10. Two in a line and three lines in view make six
    // cells, and InitWarpContent fills them at once: took reads 0 to 5 without a frame between.
    Run("items, rows = find(12, 'Items'), find(21, 'Rows') function fill(panel, list, part, index) note(index) end "
        "PM.SetWarpContentCellInfo(P, items, 50, 30, 0, 10) PM.SetWarpContentMaxPerLine(P, items, 2) "
        "PM.SetWarpContentViewCount(P, items, 3) PM.InitWarpContent(P, items, 40, fill) "
        "PM.InitDynamicWarpContent(P, rows, 20)");
    EXPECT_EQ(Show("took()"), "0, 1, 2, 3, 4, 5");
    EXPECT_EQ(Find("Items/Content/03")->GetTransform().LocalPosition(), Vector3(50, -40, 0));
    Expect({
        {"PM.MoveTo(P, items, 10), took()", "nil 8, 9, 10, 11, 12, 13"},
        {"PM.AddWarpItem(P, items, 2), PM.MoveToEnd(P, items), took()", "nil nil 36, 37, 38, 39, 40, 41"},
        {"PM.ChangeAllWarpContent(P, items), took()", "nil 36, 37, 38, 39, 40, 41"},
        {"PM.WarpContentDelItem(P, items, 41), PM.MoveToStart(P, items), took()", "nil nil 0, 1, 2, 3, 4, 5"},
    });
    // The new size is for row 0 of the dynamic list. It grows from 20 to 50, so row 1 starts at
    // -50 instead of -20 once two frames have passed.
    Run("PM.SetSelectByIndex(P, items, 1) PM.SetWarpContentItemSize(P, rows, 0, 50)");
    EXPECT_TRUE(Find("Items/Content/01/Mark") && !Find("Items/Content/02/Mark"));
    EXPECT_NEAR(Find("Items/Content/01/Mark")->GetTransform().LocalPosition().x, 0, 0.1);
    world.Step(2);
    EXPECT_EQ(Find("Rows/Content/01")->GetTransform().LocalPosition().y, -50);

    // The first function belongs to the start of the list and the second to its end. DynamicMoveTo
    // works at once: row 10 is there before any frame has passed.
    Run("PM.SetDynamicWarpDragToEndEvent(P, rows, function() note 'top' end, function() note 'end' end) "
        "PM.DynamicMoveTo(P, rows, 10)");
    EXPECT_TRUE(Find("Rows/Content/10"));
    Expect({{"PM.DynamicMoveToEnd(P, rows), PM.DynamicMoveTo(P, rows, 9), PM.DynamicMoveToStart(P, rows, false)",
             "nil nil"}});
    // The three moves were asked for in one go, and the list needs frames to come to rest at row
    // 0. Only the two ends report, each once and in the order of the moves; the stop at 9 is
    // silent.
    world.Step(100);
    EXPECT_EQ(Show("took()"), "end, top");
    EXPECT_TRUE(Find("Rows/Content/00"));

    Run("PM.AddMoveStopListener(P, items, note) PM.AddMoveStopListener(P, items, nil)");
    // Raised by hand with two values. They are heard as one entry, so the nil passed after note
    // neither took it away nor added anything.
    Find("Items")->GetComponent<UIWarpContent>()->onMoveStop(0, 0.5f);
    EXPECT_EQ(Show("took()"), "0 0.5");
}

TEST_F(OwnWidgetsTest, HoldingAndDragging) {
    // hold is a number of the panel itself, so -1 fills the place where a part would be named, and
    // the final 0 switches the widget off. The drag functions are only handed over here; pressing
    // and releasing must not run them, or "begin" would be heard too.
    Run("hold = find(13, 'Hold') PM.SetOnPressEventListener(P, hold, function() note 'press' end) "
        "PM.SetOnReleaseEventListener(P, hold, function() note 'release' end) "
        "PM.InitUIDragItem(P, find(33, 'Hold'), function() note 'begin' end, note, note) "
        "PM.SetUIDragScrollRectEnabled(P, -1, hold, 0)");
    const Ref<Object> object = Find("Hold");
    EXPECT_FALSE(object->GetComponent<UIDragScrollRect>()->IsEnabled());
    const auto button = object->GetComponent<RivexRepeatButton>();
    button->onPress.Raise();
    button->onRelease.Raise();
    EXPECT_EQ(Show("took()"), "press, release");
}

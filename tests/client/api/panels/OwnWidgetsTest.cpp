#include "PanelScripts.h"

#include "client/ui/framework/widgets/bars/RivexDoubleDeckSlider.h"
#include "client/ui/framework/widgets/bars/RivexProgressbar.h"
#include "client/ui/framework/widgets/bars/RivexSlider.h"
#include "client/ui/framework/widgets/buttons/PressWidgets.h"
#include "client/ui/framework/widgets/buttons/RivexTab.h"
#include "client/ui/framework/widgets/drag/UIDragComponent.h"
#include "client/ui/framework/widgets/lists/UIWarpContent.h"
#include "client/ui/framework/widgets/shapes/RivexGradient.h"
#include "client/ui/framework/widgets/text/Outline.h"
#include "client/ui/framework/widgets/text/Typewriter.h"
#include "engine/ui/EventSystem.h"

using namespace engine;
using namespace Ombrin;

namespace {

const std::string Widgets = R"("children": [
    {"name": "Text", "components": [
        {"type": "engine.RectTransform", "fields": {"size": [300, 99.9]}},
        {"type": "Ombrin.RivexRichText", "fields": {"text": "<a href=x>y</a>"}},
        {"type": "Ombrin.RivexGradient"}, {"type": "Xj.UI.Outline"}]},
    {"name": "Plain", "components": [{"type": "engine.Text", "fields": {"text": "plain"}}]},
    {"name": "Hold", "components": [{"type": "Ombrin.RivexRepeatButton"}, {"type": "Ombrin.UIDragItem"},
        {"type": "Ombrin.UIDragScrollRect"}]},
    {"name": "Slider", "components": [{"type": "engine.Slider", "fields": {"max": 10}}, {"type": "Ombrin.RivexSlider"}]},
    {"name": "Gain", "components": [{"type": "Ombrin.RivexDoubleDeckSlider"}]},
    {"name": "Life", "components": [{"type": "Ombrin.RivexProgressbar"}]},
    {"name": "Tabs", "components": [
        {"type": "Ombrin.RivexTabGroup", "fields": {"tabs": ["Tabs/A", "Tabs/B"]}}], "children": [
        {"name": "A", "components": [{"type": "engine.Button"}, {"type": "Ombrin.RivexTab"}]},
        {"name": "B", "components": [{"type": "engine.Button"}, {"type": "Ombrin.RivexTab"}]}]},
    {"name": "Items", "components": [
        {"type": "engine.RectTransform", "fields": {"size": [100, 100]}},
        {"type": "engine.ScrollView", "fields": {"content": "Items/Content"}},
        {"type": "Ombrin.UIWarpContent", "fields": {"arrangement": "vertical", "cellHeight": 20, "viewCount": 6,
            "createImmediately": true, "scrollRect": "Items", "content": "Items/Content", "goItemPrefab": "Items/Item"}}],
        "children": [{"name": "Content", "components": [{"type": "engine.RectTransform",
            "fields": {"anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0, 1]}}]},
            {"name": "Item", "components": [{"type": "engine.Text"}]}]},
    {"name": "Rows", "components": [
        {"type": "engine.RectTransform", "fields": {"size": [100, 100]}},
        {"type": "engine.ScrollView", "fields": {"content": "Rows/Content"}},
        {"type": "Ombrin.UIDynamicWarpContent", "fields": {"arrangement": "vertical", "cellHeight": 20, "viewCount": 6,
            "scrollRect": "Rows", "content": "Rows/Content", "goItemPrefab": "Rows/Item"}}],
        "children": [{"name": "Content", "components": [{"type": "engine.RectTransform",
            "fields": {"anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0, 1]}}]},
            {"name": "Item", "components": [{"type": "engine.Text"}]}]},
    {"name": "Row", "active": false, "children": [
        {"name": "Text", "components": [{"type": "engine.Text", "fields": {"text": "word"}}]}]},
    {"name": "List"}
])";

class OwnWidgetsTest : public PanelScripts {
protected:
    OwnWidgetsTest() : PanelScripts(Widgets) {
        Run("heard = {} function note(...) heard[#heard + 1] = show(...) end "
            "function took() local all = table.concat(heard, ', ') heard = {} return all end");
    }
};

}

TEST_F(OwnWidgetsTest, Texts) {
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
    EXPECT_EQ(gradient->m_TopColor, (Colour{0, 0, 0, 0}));
    EXPECT_EQ(gradient->m_BottomColor, (Colour{1, 0, 0, 1}));
    EXPECT_EQ(Find("Text")->GetComponent<Xj::UI::Outline>()->OutlineWidth, 3);
    EXPECT_EQ(Find("List/Row(Clone)/Text")->GetComponent<LimitVisibleCharacters>()->VisibleCharacterCount(), 2);
}

TEST_F(OwnWidgetsTest, BarsAndSliders) {
    Expect({
        {"PM.OnSliderValueChanged(P, find(25, 'Slider'), note), PM.QuickSetSliderValue(P, 0, 4)", "nil"},
        {"took(), PM.GetSliderValue(P, 0), PM.GetSliderMinValue(P, 0), PM.GetSliderMaxValue(P, 0)", "4 4 0 10"},
        {"PM.SetIsNewSlider(P, 0, true), PM.SetSliderSubTime(P, 0, 1), PM.SetSliderDelayTime(P, 0, 0)", "nil nil"},
        {"PM.SetSliderMinValue(P, 0, 2), PM.SetSliderMaxValue(P, 0, 8), PM.GetSliderMaxValue(P, 0)", "nil nil 8"},
        {"PM.NotFirstSetSliderValue(P, 0, 8), PM.GetSliderValue(P, 0)", "nil 4"},
        // Nothing below 0 is taken, and then nothing at all.
        {"PM.SetDoubleDeckSliderValue(P, find(26, 'Gain'), 30, 20, 100), PM.SetDoubleDeckSliderValue(P, 0, 5, -1, 9)",
         "nil"},
        {"PM.SetProgressbarValue(P, find(24, 'Life'), 0.5), PM.SetProgressbarValue(P, 0, -0.1)", "nil"},
        {"PM.SetProgressbarCount(P, 0, 4), PM.SetProgressbarCount(P, 0, 0)", "nil"},
    });
    world.Step(60);
    EXPECT_EQ(Show("PM.GetSliderValue(P, 0)"), "8");
    const auto gain = Find("Gain")->GetComponent<RivexDoubleDeckSlider>();
    EXPECT_EQ(gain->CurNum(), 30);
    EXPECT_EQ(gain->PertubeNum(), 100);
    const auto life = Find("Life")->GetComponent<RivexProgressbar>();
    EXPECT_EQ(life->Value(), 0.5f);
    EXPECT_EQ(life->Count(), 4);
}

TEST_F(OwnWidgetsTest, Tabs) {
    Expect({
        {"PM.SetUITabClick(P, find(16, 'Tabs'), note), PM.SetActiveTab(P, 0, 1), took()", "nil nil 1"},
        {"PM.SelectIndex(P, 0), PM.SelectIndex(P, 5)", "1 -1"},
        {"PM.SetUITabClick(P, 0, nil), PM.SetActiveTab(P, 0, 0), took()", "nil nil 0"},
        {"PM.InstantiateTab(P, find(13, 'Tabs/A'), 0) > row, PM.InstantiateTab(P, 99, 0)", "true -1"},
    });
    EXPECT_EQ(Find("Tabs")->GetComponent<RivexTabGroup>()->Count(), 3);
}

TEST_F(OwnWidgetsTest, ListsFillTheirObjectsAgainAndAgain) {
    Run("items, rows, parts = find(12, 'Items'), find(21, 'Rows'), {} "
        "function fill(panel, list, part, index) parts[part] = true "
        "PM.SetTextValue(panel, part, PM.GetPanelComponent(panel, part, 2, ''), 'row ' .. index) "
        "if index == 3 then error 'no such thing' end end "
        "function count() local n = 0 for _ in pairs(parts) do n = n + 1 end parts = {} return n end");
    Expect({{"PM.IsMoveEnd(99, 0), PM.IsDynamicMoveEnd(P, 99)", "true true"}});
    for (const std::string kind : {"items Warp ", "rows DynamicWarp Dynamic"}) {
        const auto words = engine::Split(kind, ' ');
        const std::string id(words[0]), name(words[1]), move(words[2]);
        Run("PM.Init" + name + "Content(P, " + id + ", 100, fill)");
        world.Step(3);
        EXPECT_TRUE(log.Contains("no such thing"));
        Run("PM." + move + "MoveToEnd(P, " + id + ")");
        world.Step(3);
        EXPECT_LE(lua.Run<int>({"return count()"}, "=test"), 7) << name;
        EXPECT_EQ(Show("PM.Is" + move + "MoveEnd(P, " + id + ")"), "true") << name;
        const Ref<Object> last = Find((id == "items" ? "Items" : "Rows") + std::string("/Content/99"));
        ASSERT_TRUE(last) << name;
        EXPECT_EQ(last->GetComponent<Text>()->GetText(), "row 99");
        Run("PM.Clear" + name + "Content(P, " + id + ")");
        EXPECT_FALSE(last->IsActive());
    }
}

TEST_F(OwnWidgetsTest, ListsTellWhatHappens) {
    Run("items, rows = find(12, 'Items'), find(21, 'Rows') "
        "PM.SetWarpClearEvent(P, items, function(panel, list, part, index) note(index) end) "
        "PM.SetDynamicWarpClearEvent(P, rows, note) "
        "PM.SetDynamicWarpGetItemSize(P, rows, function(index) return 50 end) "
        "PM.InitWarpContent(P, items, 2) PM.InitDynamicWarpContent(P, rows, 2)");
    world.Step(2);
    EXPECT_EQ(Find("Rows/Content/01")->GetTransform().LocalPosition().y -
                  Find("Rows/Content/00")->GetTransform().LocalPosition().y,
              -50);
    Expect({
        {"PM.ClearWarpContent(P, items), #heard", "nil 2"},
        {"PM.ClearDynamicWarpContent(P, rows), #heard", "nil 4"},
    });
}

TEST_F(OwnWidgetsTest, HoldingAndDragging) {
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

/*
 * Checks the general PM functions, which find widgets, read and set them, copy templates and open
 * panels, by running short Lua expressions and comparing their printed results. A widget is
 * addressed by its panel, its number and, inside a copy, the part it belongs to. The finding
 * functions give the numbers that the other calls take. Rows of one Expect share a panel, so a row
 * may rely on what an earlier one found or changed. C++ then inspects the objects, clicks buttons
 * itself or searches the log.
 */
#include "PanelScripts.h"

#include "client/ui/framework/widgets/PanelTemplates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/InputField.h"

using namespace engine;
using namespace Ombrin;

namespace {

// A panel with a widget of each kind, and a part with some more.
const std::string Widgets = R"("children": [
    {"name": "Title", "components": [{"type": "engine.Text", "fields": {"text": "Bag"}}, {"type": "engine.TweenAnimation"}]},
    {"name": "Sell", "components": [{"type": "engine.Image"}, {"type": "engine.Button"}], "children": [
        {"name": "Text", "components": [{"type": "engine.Text", "fields": {"text": "Sell"}}]}]},
    {"name": "Name", "components": [{"type": "engine.InputField"}]},
    {"name": "Sort", "components": [{"type": "engine.Dropdown", "fields": {"caption": "Sort/Caption", "template": "Sort/List"}}],
        "children": [{"name": "Caption", "components": [{"type": "engine.Text"}]}, 
            {"name": "List", "active": false, "components": [{"type": "engine.RectTransform"}]}]},
    {"name": "Web", "components": [{"type": "Ombrin.UIBrowser"}]},
    {"name": "Music", "components": [{"type": "engine.Toggle"}]},
    {"name": "Volume", "components": [{"type": "engine.Slider"}]},
    {"name": "Row", "active": false, "scale": [3, 3, 3], "children": [
        {"name": "Title", "components": [{"type": "engine.Text", "fields": {"text": "Sword"}}]},
        {"name": "Buy", "components": [{"type": "engine.Button"}]}]},
    {"name": "View", "components": [{"type": "engine.ScrollView"}]},
    {"name": "List"}
])";

class PanelFunctionsTest : public PanelScripts {
protected:
    PanelFunctionsTest() : PanelScripts(Widgets) {}
};

}

TEST_F(PanelFunctionsTest, WidgetsAreFoundByKindAndPlace) {
    // Numbers are given at the first find and start at 0 for a kind: Title is text 0, Sell/Text is
    // text 1, Title asked for again is still 0, and kind 1 begins with its own 0. An unknown name,
    // an unknown panel or a kind that the object lacks gives -1.
    Expect({
        {"find(2, 'Title'), find(2, 'Sell/Text'), find(2, 'Title'), find(1, 'Sell')", "0 1 0 0"},
        // A name is looked for everywhere, but an object only among the children.
        {"find(3, 'Buy'), find(13, 'Buy'), find(13, '') >= 0", "0 -1 true"},
        {"find(2, 'Nobody'), find(11, 'Title'), find(36, 'Title'), find(1, 'Title')", "-1 -1 -1 -1"},
        {"PM.GetPanelComponent(-1, 2, 'Title'), PM.GetPanelComponent(99, 2, 'Title')", "-1 -1"},
        {"PM.GetChildComponent(P, find(13, 'Sell'), 2, 'Text')", "1"},
        // Parts have ids of their own.
        {"row, PM.GetPanelComponent(P, row, 2, 'Title'), PM.GetTextValue(P, row, 0)", "0 0 Sword"},
    });
}

TEST_F(PanelFunctionsTest, EachFunctionHasItsFormsAndNoMissingWidgetMatters) {
    // With a number that does not exist a setter does nothing and a getter gives an empty text or
    // 0, so "nil   0" is nil, two empty texts and 0. Wrong arguments do raise errors: a colour of
    // three numbers fails when the fourth, index 3, is read. That message is worded by libstdc++,
    // so another standard library would break the comparison.
    Expect({
        {"PM.GetTextValue(P, find(2, 'Title'))", "Bag"},
        {"PM.SetTextValue(P, 0, 'Purse'), PM.GetTextValue(P, 0)", "nil Purse"},
        {"PM.SetTextValue(P, 99, 'x'), PM.GetTextValue(P, 99), PM.GetTextValue(99, 0), PM.GetTextPreferredWidth(P, 99)",
         "nil   0"},
        {"PM.SetTextColor(P, 0, {255, 0, 0})",
         "test:1: vector::_M_range_check: __n (which is 3) >= this->size() (which is 3)"},
        {"PM.ActiveSelf(P, 0, 2), PM.SetActive(P, 0, 2, 0), PM.ActiveSelf(P, 0, 2)", "1 nil 0"},
        {"PM.SetActive(P, 0, 2, 1), PM.ActiveSelf(P, 0, 2), PM.ActiveSelf(P, 99, 2)", "nil 1 0"},
        {"PM.GetButtonValue(P, find(3, 'Sell')), PM.SetButtonValue(P, 0, 'Gift'), PM.GetButtonValue(P, 0)",
         "Sell nil Gift"},
        {"PM.GetTextValue(P)", "test:1: invalid arguments to method: PM.GetTextValue: no form of it takes (a number)"},
    });
}

TEST_F(PanelFunctionsTest, FormsAreFilledInAndRead) {
    // Dropdown entries count from 0, so 1 picks Old. In a list of one entry 1 lies outside, and
    // the caption stays at Old.
    Expect({
        {"PM.SetInputFieldValue(P, find(9, 'Name'), 'Li'), PM.AddInputFieldValue(P, 0, ' Bai')", "nil"},
        {"PM.GetInputFieldValue(P, 0), PM.GetInputFieldValue(P, 5)", "Li Bai "},
        {"PM.InitDropdownValue(P, find(8, 'Sort'), {'New', 'Old'}, 1), PM.GetCurDropdowmValue(P, 0)", "nil Old"},
        {"PM.InitDropdownValue(P, 0, {'One'}, 1), PM.GetCurDropdowmValue(P, 0)", "nil Old"},
    });
    // The dropdown is filled again before the listeners are added, so this change is not among
    // those heard.
    Run("heard = {} function note(...) heard[#heard + 1] = show(...) end PM.InitDropdownValue(P, 0, {'New', 'Old'}, 0) "
        "PM.OnInputValueChanged(P, 0, note) PM.OnChangeValue(P, 0, 8, note)");
    // The limit of 4 cuts "Li Bai" to "Li B", which is heard as a change. The limit of -1 does not
    // lift it: "Wang Wei" still ends as "Wang". The last entry, 1, is the index of the dropdown.
    Expect({
        {"PM.SetInputLimit(P, 0, 4), PM.SetInputLimit(P, 0, -1), PM.SetInputFieldValue(P, 0, 'Wang Wei')", "nil nil"},
        {"PM.GetInputFieldValue(P, 0), PM.SetDropdownValue(P, 0, 1), PM.GetCurDropdowmValue(P, 0)", "Wang nil Old"},
        {"table.concat(heard, ' ')", "Li B Wang 1"},
        {"PM.SetInputType(P, 0, 2), PM.SetInputType(P, 0, 3), PM.SetDropdownEnable(P, 0, false), PM.DropdownShow(P, 0)",
         "nil nil nil"},
    });
    const auto sort = Find("Sort")->GetComponent<Dropdown>();
    EXPECT_EQ(Find("Name")->GetComponent<InputField>()->Kind(), InputKind::Password);
    // DropdownShow was called while the dropdown was disabled and did not open it; the same call
    // does once it is enabled.
    EXPECT_FALSE(sort->IsOpen());
    Run("PM.SetDropdownEnable(P, 0, true) PM.DropdownShow(P, 0)");
    EXPECT_TRUE(sort->IsOpen());
}

TEST_F(PanelFunctionsTest, NoPageOfTheWebIsShown) {
    Run("web = find(34, 'Web') PM.RegisterFunc(P, web, 'buy', 'Shop', 'Buy') PM.EvalJS(P, web, 'buy()') "
        "PM.SetNewWindowMode(P, web, 1) PM.RegisterFunc(99, web, 'buy', 'Shop', 'Buy')");
    // This must be checked before Navigate, since the log keeps its lines. The calls so far, even
    // the one for panel 99, have to be silent.
    EXPECT_FALSE(log.Contains("UIBrowser"));
    Run("PM.Navigate(P, web, 'http://localhost/')");
    EXPECT_TRUE(log.Contains("no UIBrowser"));
    Run("PM.RegisterFunc(P, 99, 'buy', 'Shop', 'Buy')");
    EXPECT_TRUE(log.Contains("RegisterFunc: not a UIBrowser"));
}

TEST_F(PanelFunctionsTest, WidgetsCallTheirFunctions) {
    // The form for a copy takes the part, here row, before the button's number. Each function
    // notes a word of its own, so the order in heard tells who was called.
    Run("heard = {} function note(...) heard[#heard + 1] = show(...) end "
        "PM.ButtonAddClick(P, find(3, 'Sell'), function() note 'sell' end) "
        "PM.ButtonAddClick(P, row, PM.GetPanelComponent(P, row, 3, 'Buy'), function() note 'buy' end) "
        "PM.OnChangeValue(P, find(5, 'Music'), 5, note) PM.OnChangeValue(P, find(6, 'Volume'), 6, note)");
    const auto click = [](const char* place) { Find(place)->GetComponent<Button>()->Click(); };
    click("Sell");
    click("List/Row(Clone)/Buy");
    Find("Music")->GetComponent<Toggle>()->SetOn(true);
    // A button holds one function at a time, and adding a second is an error that leaves the first
    // in place. It has to be removed before another can be added.
    Expect({
        {"PM.ButtonAddClick(P, 0, note)",
         "test:1: Button of \"Sell\" has a function already: take that one away first"},
        {"PM.ButtonRemoveClick(P, 0), PM.OnChangeRemove(P, 0, 5)", "nil"},
    });
    // Both widgets are used once more after the removal, and neither use may appear in the list.
    click("Sell");
    Find("Music")->GetComponent<Toggle>()->SetOn(false);
    Expect({{"table.concat(heard, ', ')", "sell, buy, true"}});
}

TEST_F(PanelFunctionsTest, CopiesOfATemplateBecomeParts) {
    // The copy becomes part 1, after row, which is part 0. An unknown template or parent gives -1
    // and adds no child, so List holds two.
    Expect({
        {"PM.GetPanelCloneGameObjectSetName(P, find(13, 'Row'), find(13, 'List'), 'Second')", "1"},
        {"PM.GetPanelCloneGameObject(P, 99, 0), PM.GetPanelCloneGameObject(P, 0, 99)", "-1 -1"},
        {"PM.GetChildCount(P, find(13, 'List'))", "2"},
    });
    const Ref<Object> second = Find("List/Second");
    ASSERT_TRUE(second);
    // The template is scaled by 3, but a copy starts at 1.
    EXPECT_EQ(second->GetTransform().LocalScale(), Vector3(1));
    // The children are gone from the count at once, yet the next copy is part 2: the numbers of
    // destroyed parts are not used again.
    Expect({
        {"PM.DestroyChildren(P, 'List'), PM.GetChildCount(P, find(13, 'List'))", "nil 0"},
        {"PM.GetPanelCloneGameObject(P, find(13, 'Row'), find(13, 'List'))", "2"},
    });
}

TEST_F(PanelFunctionsTest, ObjectsAreRenamedAndCopiedInsideParts) {
    // The title is copied under the button first and renamed afterwards, so the copy and the
    // original end with names of their own.
    Run("title, buy = PM.GetPanelComponent(P, row, 13, 'Title'), PM.GetPanelComponent(P, row, 13, 'Buy') "
        "PM.CloneSubGameObject(P, row, title, buy, 'Price') "
        "PM.ReNameGameObject(P, find(13, 'Sell'), '') PM.ReNameGameObject(P, find(13, 'Web'), 'Help') "
        "PM.ReNameSubGameObject(P, row, title, 'Caption')");
    EXPECT_EQ(Find("List/Row(Clone)/Buy/Price")->GetComponent<Text>()->GetText(), "Sword");
    EXPECT_TRUE(Find("List/Row(Clone)/Caption") && Find("Sell") && Find("Help"));
}

TEST_F(PanelFunctionsTest, TemplatesServeOneFilling) {
    // The templates are looked up on the panel's own object, the parent of List, which Widgets
    // leaves without this component.
    const auto templates = Find("List")->GetTransform().Parent()->GetObject().AddComponent<PanelTemplates>();
    templates->templates = {Find("Sell")};
    Run("heard = 0 view = find(10, 'View') function create(names) return PM.CreateItems(P, 2, view, 0, names, "
        "{2, 2, 1}, {5, 6, 0}, function(item) heard = heard + 1 end) end");
    // Two items are asked for, so a single name fails when index 1 is read. That failure does not
    // use up the template: the next call still makes both items, and only the one after it gives
    // an empty list.
    Expect({
        {"create({'One'})", "test:1: vector::_M_range_check: __n (which is 1) >= this->size() (which is 1)"},
        {"create({'One', 'Two'}), create({'One', 'Two'})", "{1 2} {}"},
    });
    const Ref<Object> two = Find("View/Two");
    EXPECT_EQ(two->GetTransform().LocalScale(), Vector3(2, 2, 1));
    EXPECT_EQ(two->GetTransform().LocalPosition(), Vector3(5, 6, 0));
    two->GetComponent<Button>()->Click();
    // CreateItems has already given the button its function, so adding one fails. After the
    // removal the second click counts nothing, and heard stays at 1.
    Run("two = find(3, 'View/Two') heardTwice = pcall(PM.ButtonAddClick, P, two, create) PM.ButtonRemoveClick(P, two)");
    two->GetComponent<Button>()->Click();
    EXPECT_EQ(Show("heard, heardTwice"), "1 false");
}

TEST_F(PanelFunctionsTest, PanelsAreOpenedByName) {
    // ShowPanel takes the name without "Panel", IsPanelVisible the whole one. Straight after the
    // call the panel counts as visible in the short form but not yet in the form with 1, which
    // turns true after the frames below.
    Expect({
        {"PM.IsPanelVisible('BagPanel'), PM.IsPanelVisible('ShopPanel'), PM.IsPanelVisible('ShopPanel', 1)",
         "true false false"},
        {"PM.ShowPanel('Shop', 1), PM.IsPanelVisible('ShopPanel'), PM.IsPanelVisible('ShopPanel', 1)",
         "nil true false"},
    });
    world.Step(10);
    Expect({
        {"PM.IsPanelVisible('ShopPanel', 1), PM.IsPanelVisible('BagPanel')", "true false"},
        {"PM.GetUIObjForPath('ShopPanel'), PM.GetUIObjForPath('ShopPanel/x'), PM.IsPanelLayerVisible(1)", "0 0 true"},
        {"PM.CloseAllUI(), PM.IsPanelVisible('ShopPanel')", "1 false"},
    });
}

// Each script hears of its panel's turns in their order, also when they come from within another's.
TEST_F(PanelFunctionsTest, AScriptMayOpenAndCloseAtAnyMoment) {
    // The recording modules replace the scripts while BagPanel is already open, so its start is
    // not heard. An event is noted before its action runs, which puts it ahead of whatever that
    // action sets off.
    Run("heard = {} local function noting(name, acts) local module = {} "
        "for _, event in ipairs {'OnStart', 'OnShow', 'OnClose', 'OnRemove'} do module[event] = function() "
        "heard[#heard + 1] = name .. event if acts[event] then acts[event]() end end end return module end "
        "BagPanel = noting('Bag', {OnClose = function() PM.ShowPanel('Shop', 0) end}) "
        "ShopPanel = noting('Shop', {OnShow = function() PM.ShowPanel('Shop', 0) end})");
    world.Show("ShopPanel");
    EXPECT_FALSE(world.panels.IsPanelActive("ShopPanel") || world.panels.IsPanelActive("BagPanel"));
    world.Show("ShopPanel");
    // These four events are all that both calls to Show bring about. Bag's closing asks for Shop,
    // and Shop's OnShow asks for Shop once more, upon which it closes.
    EXPECT_EQ(Show("table.concat(heard, ' ')"), "BagOnClose ShopOnStart ShopOnShow ShopOnClose");
}

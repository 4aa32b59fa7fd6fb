/*
 * Clicks, holds and swipes over buttons and tabs, and checks which handlers ran and in what order.
 * Handlers write their names into a shared list, and a test reads it after each action. Where a
 * widget talks to scripts instead, a LuaCallRecorder collects the calls as text. The tab tests
 * start from a row that is already in use, with its first tab selected.
 */
#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/ui/framework/widgets/buttons/PressWidgets.h"
#include "client/ui/framework/widgets/buttons/RivexTab.h"
#include "tests/support/interface/InterfaceFixture.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace Ombrin;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ButtonsTest : public InterfaceTest {
protected:
    // Hands the list over and leaves an empty one behind, so a check sees just what came since the
    // last call.
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }

    std::vector<std::string> heard;
};

class TabsTest : public ButtonsTest {
protected:
    // The group is a member with its own initializer, so it exists before this body adds tabs to
    // it. Tabs are 90 wide and start at 0, 100 and 200, so x = 110 hits the second. The click at
    // the end selects the first, and its entries are thrown away so that tests begin with an empty
    // list.
    TabsTest() {
        group->onClick.Add(
            Event<int>::Handler([this](int index) { heard.push_back("group " + std::to_string(index)); }));
        for (const char* name : {"a", "b", "c"}) {
            const float left = 100 * static_cast<float>(tabs.size());
            const Ref<RivexTab> tab = Add<RivexTab>(name, {left, 0, 90, 40}, &group->GetTransform());
            tab->AddComponent<Image>();
            tab->onClick.Add(Event<>::Handler([this, name] { heard.push_back(name); }));
            tabs.push_back(tab);
        }
        Step();
        ClickAt({10, 10});
        Heard();
    }

    const Ref<RivexTabGroup> group = Add<RivexTabGroup>("row", {0, 0, 300, 40});
    std::vector<Ref<RivexTab>> tabs;
};

}

TEST_F(TabsTest, OneTabOfARowIsSelected) {
    EXPECT_EQ(group->Count(), 3);
    EXPECT_EQ(group->SelectIndex(), 0);
    ClickAt({110, 10});
    EXPECT_THAT(Heard(), ElementsAre("group 1", "b"));
    EXPECT_FALSE(tabs[0]->IsSelected());
    ClickAt({110, 10});
    EXPECT_THAT(Heard(), IsEmpty());
    tabs[1]->m_Repeatable = true;
    ClickAt({110, 10});
    // Being repeatable, the selected tab answers another click: the row tells it once, the tab's
    // own handler runs twice.
    EXPECT_THAT(Heard(), ElementsAre("group 1", "b", "b"));
}

TEST_F(TabsTest, LabelsAreFoundInTheTab) {
    // The label joins after the row was built, so the search has to see children that came later.
    const Ref<Text> label = Add<Text>("label", {0, 0, 90, 40}, &tabs[1]->GetTransform());
    EXPECT_EQ(tabs[1]->GetUILabelByIndex(0), label);
    EXPECT_FALSE(tabs[1]->GetUILabelByIndex(1));
}

TEST_F(TabsTest, ScriptsSelectTabs) {
    group->SetActiveTab(2);
    EXPECT_THAT(Heard(), ElementsAre("group 2", "c"));
    group->SetActiveTab(0);
    EXPECT_THAT(Heard(), ElementsAre("group 0", "a"));
    group->SetActiveTab(-1);
    group->SetTabRedPointActive(5, true);
    EXPECT_THAT(Heard(), IsEmpty());
    // This tab is selected already. A script's call is told nevertheless, while a click on it
    // would be silent.
    group->SetActiveTab(tabs[0]);
    EXPECT_THAT(Heard(), ElementsAre("group 0", "a"));
    tabs[1]->OnGetFuncOpenHandler = Delegate<bool()>([] { return false; });
    ClickAt({110, 10});
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_EQ(group->SelectIndex(), 0);
}

TEST_F(TabsTest, ARowThatIsFilledAnewCountsAnew) {
    tabs[0]->GetObject().Destroy();
    group->AddTab(Add<RivexTab>("d", {300, 0, 90, 40}, &group->GetTransform()));
    // The destroyed tab still holds number 0, so the new one becomes number 3 and the count 4.
    // Numbers start again at 0 once the whole row is gone, which the second half shows.
    EXPECT_EQ(group->Count(), 4) << "the others keep their numbers";
    for (const Ref<Transform>& tab : group->GetTransform().Children())
        tab->GetObject().Destroy();
    const Ref<RivexTab> first = Add<RivexTab>("e", {0, 0, 90, 40}, &group->GetTransform());
    group->AddTab(first);
    group->SetActiveTab(0);
    EXPECT_TRUE(first->IsSelected());
}

TEST_F(TabsTest, ATabMaySendThePlayerToAnother) {
    tabs[0]->onClick.Add(Event<>::Handler([this] { group->SetActiveTab(1); }));
    // Tab 0 is selected from the start, so going to tab 2 first makes the next call a real change.
    // Its handler then selects tab 1 from inside that call, and the outer call must not put 0
    // back.
    group->SetActiveTab(2);
    group->SetActiveTab(0);
    EXPECT_EQ(group->SelectIndex(), 1);
}

TEST_F(ButtonsTest, AHeldButtonIsPressedOnceAndAlwaysReleased) {
    LuaCallRecorder lua;
    const Ref<RivexRepeatButton> button = Add<RivexRepeatButton>("talk", {0, 0, 100, 100});
    button->AddComponent<Image>();
    button->onPress.Add(Event<>::Handler([this] { heard.push_back("press"); }));
    button->onRelease.Add(Event<>::Handler([this] { heard.push_back("release"); }));
    Step({MouseMove{{50, 50}}, MouseButton{0, true}});
    // Too short a hold gives a release without a press. The next one lasts through five steps, 0.3
    // seconds, and is a press told once.
    Step({MouseButton{0, false}}, 0.05);
    EXPECT_THAT(Heard(), ElementsAre("release"));
    Step({MouseButton{0, true}});
    for (int i = 0; i < 5; ++i)
        Step({}, 0.06);
    EXPECT_THAT(Heard(), ElementsAre("press"));
    // Up takes the recording back, and down takes that back.
    for (const float y : {65, 80, 85, 60})
        Step({MouseMove{{50, y}}});
    // Four moves lead to two calls, so a change is reported and not each move.
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("CallMethodFromCS.PushClientEvent(2017, true, 0, {false})",
                                             "CallMethodFromCS.PushClientEvent(2017, true, 0, {true})"));
    // The mouse button is still down here; hiding the object has to bring the release by itself.
    button->GetObject().SetActive(false);
    EXPECT_THAT(Heard(), ElementsAre("release"));
}

TEST_F(ButtonsTest, AGlowIsSeenUnderTheFinger) {
    const Ref<RivexButtonEx> button = Add<RivexButtonEx>("fire", {0, 0, 100, 100});
    button->AddComponent<Image>();
    const Ref<Object> glow = button->m_PressShowObj = AddRect("glow", {}).GetObject();
    Step({MouseMove{{50, 50}}, MouseButton{0, true}});
    EXPECT_TRUE(glow->IsActive());
    Step({MouseButton{0, false}});
    EXPECT_FALSE(glow->IsActive());
}

TEST_F(ButtonsTest, AForbiddenButtonCountsDown) {
    const Ref<Button> button = Add<Button>("send", {0, 0, 100, 100});
    button->AddComponent<Image>();
    const Ref<Text> caption = Add<Text>("caption", {0, 0, 100, 100}, &button->GetTransform());
    caption->SetText("Send");
    // The caption covers the button and would otherwise catch the clicks meant for it.
    caption->SetTakesHits(false);
    button->AddComponent<RivexButtonFobid>();
    button->clicked.Add(Event<>::Handler([this] { heard.push_back("sent"); }));
    ClickAt({50, 50});
    EXPECT_FALSE(button->IsInteractive());
    Step({}, 1.6);
    EXPECT_EQ(caption->GetText(), "3");
    ClickAt({50, 50});
    EXPECT_THAT(Heard(), ElementsAre("sent"));
    Step({}, 4);
    EXPECT_EQ(caption->GetText(), "Send");
    ClickAt({50, 50});
    EXPECT_THAT(Heard(), ElementsAre("sent"));
}

TEST_F(ButtonsTest, OnlyAQuickSwipeChangesTheWeapon) {
    LuaCallRecorder lua;
    Add<SkillDragEvent>("skills", {0, 0, 800, 600})->AddComponent<Image>();
    // A swipe has the same twelve moves each time, so distance and speed grow together: 9 a move
    // is 108 in all and does nothing, 12 a move is 144 and counts. To the right sends 1, downwards
    // 0.
    const auto swipe = [&](Vector2 step) {
        Vector2 at(300, 300);
        Step({MouseMove{at}, MouseButton{0, true}});
        for (int i = 0; i < 12; ++i)
            Step({MouseMove{at += step}});
        Step({MouseButton{0, false}});
        return lua.TakeCalls();
    };
    EXPECT_THAT(swipe({9, 0}), IsEmpty());
    EXPECT_THAT(swipe({12, 0}), ElementsAre("CallMethodFromCS.QuitChangeGodWeapon(1)"));
    EXPECT_THAT(swipe({0, -12}), ElementsAre("CallMethodFromCS.QuitChangeGodWeapon(0)"));
}

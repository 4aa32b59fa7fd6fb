/*
 * Checks how widgets and panels are tied to Lua scripts: the ids under which a script finds its
 * widgets, the calls a panel makes to its script, the tweens that start when it is shown, and the
 * functions hung on a button. LuaCallRecorder keeps the script calls as text in their order, and
 * TakeCalls hands them over, so a second look sees just what came after the first. Objects come
 * from the interface fixture and are often created hidden, because activation is what starts a
 * panel.
 */
#include "client/ui/framework/binding/LuaPanels.h"
#include "engine/motion/TweenAnimation.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "tests/support/interface/InterfaceFixture.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace Ombrin;
using testing::ElementsAre;
using Voltis::ControlLuaBehaviour;
using Voltis::LuaBehaviour;

using BindingTest = InterfaceTest;

TEST_F(BindingTest, AWidgetKeepsItsId) {
    WidgetRegistry widgets;
    const Ref<Text> first = Add<Text>("first", {0, 0, 10, 10}), second = Add<Text>("second", {0, 0, 10, 10});
    EXPECT_EQ(widgets.Add(first), 0);
    EXPECT_EQ(widgets.Add(second), 1);
    EXPECT_EQ(widgets.Add(first), 0);
    // Each kind counts for itself.
    EXPECT_EQ(widgets.Add(Ref<Object>(first->GetObject())), 0);
    EXPECT_EQ(widgets.Get<Text>(1), second);
    // Ids 0 and 1 are taken, so these are the nearest values outside the range on either side.
    for (const int wrong : {-1, 2})
        EXPECT_FALSE(widgets.Get<Text>(wrong));
    second->GetObject().DestroyNow();
    // The id outlives its widget and then yields an empty reference.
    EXPECT_FALSE(widgets.Get<Text>(1));
    EXPECT_EQ(widgets.Add(Ref<Object>()), -1);
    // An empty object is refused with -1, but an empty image gets an ordinary id, the first of its
    // kind.
    EXPECT_EQ(widgets.Add(Ref<Image>()), 0);
    widgets.PanelClear();
    // The first text still exists, so it is the clearing that makes id 0 unknown.
    EXPECT_FALSE(widgets.Get<Text>(0));
}

TEST_F(BindingTest, AScriptHearsOfItsPanelsLifeInOrder) {
    LuaCallRecorder lua;
    const Ref<Object> object = Object::CreateWith<RectTransform>("BagPanel", &canvas->GetTransform());
    object->SetActive(false);
    const Ref<LuaBehaviour> panel = object->AddComponent<LuaBehaviour>();
    panel->OnInit();
    // Repeating the call is harmless: the list below has one OnStart.
    panel->OnInit();
    object->SetActive(true);
    // Hiding a parent counts as closing the panel, though its own switch stays on. Such a close
    // and the showing after it carry false.
    canvas->GetObject().SetActive(false);
    canvas->GetObject().SetActive(true);
    // The panel is visible at this moment, so it is closed before it is removed.
    object->DestroyNow();
    EXPECT_THAT(lua.TakeCalls(),
                ElementsAre("BagPanel.OnStart(0)", "BagPanel.OnShow(true)", "BagPanel.OnClose(false)",
                            "BagPanel.OnShow(false)", "BagPanel.OnClose(false)", "BagPanel.OnRemove()"));

    // One that starts by itself does so in its first frame, and one that was never seen has nothing to say.
    const Ref<LuaBehaviour> late = Object::Create("LatePanel")->AddComponent<LuaBehaviour>();
    const Ref<LuaBehaviour> never = Object::Create("NeverPanel")->AddComponent<LuaBehaviour>();
    never->GetObject().SetActive(false);
    never->GetObject().DestroyNow();
    Step();
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("LatePanel.OnStart(0)", "LatePanel.OnShow(true)"));
    EXPECT_EQ(LuaPanels::GetLuaBehaviourByName("LatePanel"), late);
    // The number given to OnStart is the id for this lookup. BagPanel had 0 as well, and its
    // removal made the number free again.
    EXPECT_EQ(LuaPanels::GetLuaBehaviourByID(0), late);
}

TEST_F(BindingTest, ShowingAPanelOpensWhatIsNotOnAHiddenPage) {
    const Ref<Object> object = Object::CreateWith<RectTransform>("BagPanel", &canvas->GetTransform());
    object->SetActive(false);
    const Ref<Object> page = Object::Create("page", &object->GetTransform());
    page->SetActive(false);
    std::string opened;
    for (const Ref<Object>& place : {object, page}) {
        const Ref<TweenAnimation> tween = place->AddComponent<TweenAnimation>();
        tween->kind = TweenKind::Scale;
        tween->id = "open";
        // Otherwise the tween could start without the panel asking for it.
        tween->playsOnCreation = false;
        tween->started.Add(Event<>::Handler([&opened, place] { opened += place->Name() + " "; }));
    }
    const Ref<LuaBehaviour> panel = object->AddComponent<LuaBehaviour>();
    panel->OnInit();
    // The page appears only after OnInit, and its tween stays out even though it is active when
    // the panel is shown.
    page->SetActive(true);
    object->SetActive(true);
    Step();
    EXPECT_EQ(opened, "BagPanel ");
}

TEST_F(BindingTest, AWidgetCallsOneFunctionUntilItIsForgotten) {
    LuaCallRecorder lua;
    const Ref<ControlLuaBehaviour> part = Object::Create("part")->AddComponent<ControlLuaBehaviour>();
    const Ref<Button> button = Add<Image>("button", {0, 0, 10, 10})->AddComponent<Button>();
    // Without an id nobody could take the function away again.
    part->Listen(*button, button->clicked, lua.Function("lost"));
    part->Init(0, 3);
    part->Listen(*button, button->clicked, lua.Function("first"));
    // The refused function leaves the earlier one in place, so the next click still calls "first".
    EXPECT_THROW(part->Listen(*button, button->clicked, lua.Function("second")), std::runtime_error);
    button->Click();
    // Forgetting silences the second click and makes room for "third".
    part->Forget(*button);
    button->Click();
    part->Listen(*button, button->clicked, lua.Function("third"));
    button->Click();
    // The button lives on, so the part has to take its function off the event as it goes.
    part->GetObject().DestroyNow();
    button->Click();
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("first()", "third()"));
    EXPECT_TRUE(button->clicked.IsEmpty());
}

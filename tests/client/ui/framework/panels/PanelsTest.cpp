/*
 * Runs the panel manager on small worlds, each described by a configuration text, and checks which
 * panels are seen and what their scripts were told. Configure starts the world, Show passes a
 * request to it, and Seen puts the names of the visible panels into one string. Script calls
 * collect in the recorder until TakeCalls, so the tests empty it before the step they care about.
 * Loading may need several frames, which is why a preload or a return from the backspace cache is
 * followed by a few steps. Content and types that a test adds have to be in place before
 * Configure.
 */
#include "client/ui/framework/binding/CountDownPanelToAdd.h"
#include "client/ui/framework/binding/LuaPanels.h"
#include "client/ui/framework/panels/ScreenAdapterManager.h"
#include "client/ui/framework/panels/UIPanelBase.h"
#include "client/ui/framework/widgets/WidgetTypes.h"
#include "client/ui/framework/widgets/buttons/PressFeedback.h"
#include "engine/assets/PackageStore.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "tests/support/lua/LuaCallRecorder.h"
#include "tests/support/panels/PanelWorld.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace Ombrin;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace Ombrin {

// Panels that the client drives itself.
struct UIA : Common::UIPanelBase {
    // The page is the one value kept for a panel that gives way, and the test reads it back
    // through BackspaceParams.
    void GetBackspaceData(ValueList& values) override { values = {page}; }
    void OnStart() override {}
    void OnRegisterUIEvent() override {}
    void OnShow() override {}
    void OnClose() override {}
    void OnRemove() override {}
    int page = 1;
};
// A second type with the same behaviour, so that panel B has a class of its own to register.
struct UIB : UIA {};

}

namespace {

class PanelsTest : public testing::Test {
protected:
    void Configure(const std::string& config) {
        world.Start(config);
        // Drops the calls made while starting, so a test sees just its own.
        lua.TakeCalls();
    }
    void Show(const std::string& panel, bool active = true, const std::string& opener = {}) {
        world.Show(panel, active, opener);
    }
    // Which of the panels with short names are seen.
    std::string Seen() {
        // The names come in the order of the list, not in the order of opening: showing C before B
        // still gives "BC".
        std::string names;
        for (const char* const name : {"A", "B", "C", "D"}) {
            if (panels.IsActiveAndEnabled(name))
                names += name;
        }
        return names;
    }

    PanelWorld world;
    // Refers into world, which therefore has to be declared first.
    PanelCoreManager& panels = world.panels;
    LogCapture log;
    LuaCallRecorder lua;
};

}

TEST_F(PanelsTest, WhatIsInAPanelWakesWhenItIsShown) {
    // The content below names a component by its type, which has to be known before the content is
    // loaded.
    AddWidgetTypes();
    world.Add("A", R"("children": [{"name": "Opening", "components": [
        {"type": "Ombrin.UIPlaySound", "fields": {"trigger": "onEnable"}}]}])");
    int sounds = 0;
    UIPlaySound::onPlayUISound = Delegate<void(UIAudioType)>([&](UIAudioType) { ++sounds; });
    Configure(R"(panel_list { panel_info { name: "A" layer: 1 } })");
    panels.PreloadPanel("A");
    world.Step(10);
    // A preloaded panel is there but inactive, so what waits for onEnable stays silent.
    EXPECT_EQ(sounds, 0);
    Show("A");
    EXPECT_EQ(sounds, 1);
}

TEST_F(PanelsTest, APanelOpensClosesAndIsUsedAgain) {
    Configure(
        R"(panel_list { panel_info { name: "A" layer: 1 } } layer_list { layer_info { layer: 1 sortingOrder: 20 } })");
    Show("A");
    const Ref<Object> object = Object::Find("Canvas/Pop/Canvas1/A");
    ASSERT_TRUE(object);
    // The order comes from the entry for layer 1 in layer_list, the layer that Canvas1 stands for.
    EXPECT_EQ(Object::Find("Canvas/Pop/Canvas1")->GetComponent<Canvas>()->SortingOrder(), 20);
    EXPECT_FALSE(panels.isShowMainRoot());
    Show("A", false);
    EXPECT_TRUE(panels.isShowMainRoot());
    EXPECT_FALSE(object->IsActiveInScene());
    Show("A");
    EXPECT_TRUE(object->IsActiveInScene());
    // The second showing has no OnStart, because the closed object was kept and is used again.
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("A.OnStart(0)", "A.OnShow(true)", "A.OnClose(true)",
                                             "CallMethodFromCS.CloseUICheckTaskAutoTrack()", "A.OnShow(true)"));
}

TEST_F(PanelsTest, WhatCannotBeOpenedIsLoggedAndStaysClosed) {
    Configure(R"(panel_list { panel_info { name: "LostPanel" layer: 1 } })");
    Show("OtherPanel");
    EXPECT_TRUE(log.Contains("ShowPanel : OtherPanel conf is null! check conf/xml_config/panel_config.xml"));
    // The panel has an entry, so it gets past the check that stopped OtherPanel. The second round
    // shows that a failed opening leaves nothing behind that changes the next one.
    for (int i = 0; i < 2; ++i) {
        Show("LostPanel");
        EXPECT_FALSE(panels.IsPanelActive("LostPanel"));
        EXPECT_TRUE(panels.isShowMainRoot());
    }
}

TEST_F(PanelsTest, WindowsGiveWayAndComeBack) {
    Configure(R"(panel_list {
        panel_info { name: "A" layer: 1 canBackspace: true }
        panel_info { name: "B" layer: 1 canBackspace: true }
        panel_info { name: "C" layer: 2 }
        panel_info { name: "D" layer: 1 dont_close_by_other: true enable_exclusion: false }
    })");
    Show("A");
    Show("C");
    // C lies on another layer than A, so opening it closes nothing.
    EXPECT_EQ(Seen(), "AC");
    Show("D");
    // With enable_exclusion off, D closes nobody, and dont_close_by_other keeps it open when B
    // arrives.
    EXPECT_EQ(Seen(), "ACD");
    lua.TakeCalls();
    Show("B");
    EXPECT_EQ(Seen(), "BD");
    // A is asked for its backspace parameters before it is closed, while its script still has its
    // state. C cannot go back and is not asked. B gets id 3 because A, C and D took 0 to 2.
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("A.AddBackspaceParams()", "A.OnClose(true)", "C.OnClose(true)",
                                             "CallMethodFromCS.AddUIPanelToBackspace(\"B\", {\"A\"})", "B.OnStart(3)",
                                             "B.OnShow(true)"));
    EXPECT_TRUE(panels.CloseWindowToBackspaceCache());
    // The first call has used up the window to go back from, so the second reports false and sends
    // nothing to the script.
    EXPECT_FALSE(panels.CloseWindowToBackspaceCache());
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("CallMethodFromCS.CloseWindowToBackspace(\"B\")"));

    Show("A", true, "B");
    EXPECT_EQ(Seen(), "AD");
    Show("A", false);
    // A was opened out of B, so closing A brings B back.
    EXPECT_EQ(Seen(), "BD");
}

TEST_F(PanelsTest, PanelsOfTheClientItselfComeBackToo) {
    // The classes have to be registered before the panels that are driven by them are opened.
    Types::Add<UIA, UIB>();
    Configure(R"(panel_list {
        panel_info { name: "A" layer: 1 canBackspace: true staticUI: true }
        panel_info { name: "B" layer: 1 canBackspace: true staticUI: true }
        panel_info { name: "C" layer: 10 }
    })");
    EXPECT_FALSE(panels.IsInited("A"));
    Show("A");
    EXPECT_TRUE(panels.IsInited("A"));
    // Differs from the initial 1, so the 7 found later must come from this object.
    panels.GetPanelInfo("A").uiPanelBase().As<UIA>()->page = 7;
    Show("B");
    EXPECT_EQ(Seen(), "B");
    EXPECT_EQ(panels.BackspaceParams("A").at(0).To<int>(), 7);
    // B is still open and has saved nothing.
    EXPECT_TRUE(panels.BackspaceParams("B").empty());
    panels.CloseWindowToBackspace("B");
    // The return of A is not finished within the call and gets some frames.
    PackageWorld::Step(10);
    EXPECT_EQ(Seen(), "A");
}

// Each of the two groups names the panel that drives the other one.
TEST_F(PanelsTest, GroupsGoWhileTheirPanelIsOpen) {
    Configure(R"(panel_list {
        panel_info { name: "A" layer: 10 exclusion_id: 1 }
        panel_info { name: "B" layer: 10 exclusion_id: 2 }
        panel_info { name: "C" layer: 10 }
    }
    exclusion_info { id: 1 panel_name: "A" panel_name: "B" panel_name: "C" }
    exclusion_info { id: 2 panel_name: "A" })");
    Show("C");
    Show("A");
    // A drives group 1, which holds A, B and C; it closes C but spares itself.
    EXPECT_EQ(Seen(), "A");
    Show("A", false);
    // Closing the driver shows the rest of its group. B comes too, although nobody opened it, and
    // its own group 2 concerns just A.
    EXPECT_EQ(Seen(), "BC");
}

TEST_F(PanelsTest, ACutsceneStandsAlone) {
    Configure(R"(panel_list {
        panel_info { name: "A" layer: 0 } panel_info { name: "B" layer: 99 } panel_info { name: "C" layer: 1 }
    })");
    Show("A");
    EXPECT_EQ(Seen(), "A");
    Show("B");
    EXPECT_EQ(Seen(), "B");
    // Asked for during the cutscene, C is the one seen when B closes. A stays hidden, since C
    // covers the main interface.
    Show("C");
    Show("B", false);
    EXPECT_EQ(Seen(), "C");
    // Nobody may hide this one for good.
    Show("A", false);
    Show("C", false);
    // A lies on layer 0 and returns with the main interface, even though it was told to close.
    EXPECT_EQ(Seen(), "A");
}

TEST_F(PanelsTest, ClosedPanelsGoAsTheDeviceWantsIt) {
    Configure(R"(panel_list {
        panel_info { name: "A" layer: 10 }
        panel_info { name: "B" layer: 10 destroy_type: 100 }
        panel_info { name: "C" layer: 10 remove_type: 4 }
    })");
    for (const char* const name : {"A", "B", "C"}) {
        Show(name);
        Show(name, false);
    }
    lua.TakeCalls();
    const auto pass = [&](double seconds) {
        for (int frame = 0; frame < 40; ++frame) {
            // Moves the clock: 9 s in 40 frames are 0.225 s each. DoUpdate gets 0 each time, so
            // the age of a closed panel does not come from its argument.
            Frame::Step(seconds / 40);
            panels.DoUpdate(0);
        }
        return lua.TakeCalls();
    };
    EXPECT_THAT(pass(9), IsEmpty());
    // Nine seconds were not enough and eleven are, so the limit for A lies between them. B and C
    // are kept by their own settings.
    EXPECT_THAT(pass(2), ElementsAre("A.OnRemove()"));
    // Id 0 belonged to A, the first panel opened, and no longer leads anywhere.
    EXPECT_FALSE(LuaPanels::GetLuaBehaviourByID(0));
    panels.ClearAllUselessRes(true);
    // The forced clearing takes C, but B with destroy_type 100 survives even that.
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("C.OnRemove()"));
    Show("A");
    // Nothing is left of the removed panel, so it starts from the beginning, with the free id 0.
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("A.OnStart(0)", "A.OnShow(true)"));
}

TEST_F(PanelsTest, AScriptMayDestroyItsPanel) {
    Configure(R"(panel_list { panel_info { name: "A" layer: 1 } })");
    Show("A");
    panels.GetPanelInfo("A").panelObject()->Destroy();
    PackageWorld::Step();
    // The object is already gone, and closing the panel has to cope with that.
    Show("A", false);
    lua.TakeCalls();
    Show("A");
    EXPECT_EQ(Seen(), "A");
    // OnStart shows that a new object was made instead of the lost one being shown.
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("A.OnStart(0)", "A.OnShow(true)"));
}

TEST_F(PanelsTest, SomeMomentsWantFewPanels) {
    Configure(R"(panel_list {
        panel_info { name: "A" layer: 0 xp_use: true }
        panel_info { name: "B" layer: 10 xp_use: true }
        panel_info { name: "C" layer: 10 }
        panel_info { name: "D" layer: 1 is_fullScreen: true ui_scene_bg: "hall" change_scene_close: false }
    })");
    const auto showAll = [this] {
        for (const char* const name : {"A", "B", "C", "D"})
            Show(name);
    };
    showAll();
    EXPECT_TRUE(panels.IsOnShowFullScreen() && panels.CheckUISceneState("hall"));
    EXPECT_FALSE(panels.CheckUISceneState("garden"));
    panels.CloseAllXPUseless();
    // The panels marked xp_use stay. With D gone the main interface is free, so A on layer 0 is
    // seen.
    EXPECT_EQ(Seen(), "AB") << "a great skill is seen whole";
    EXPECT_FALSE(panels.IsOnShowFullScreen());
    panels.RestoreAllXPUseless();
    PackageWorld::Step(10);
    // D is back and covers the main interface again, which is why A is missing now.
    EXPECT_EQ(Seen(), "BCD");
    panels.CloseAllUIByGuide("C");
    EXPECT_EQ(Seen(), "CD") << "the guide shows something in one of them";
    panels.CloseAllUIByGuide("C", true);
    // With the second argument D has to go as well, and A reappears because nothing hides it any
    // more.
    EXPECT_EQ(Seen(), "AC");
    showAll();
    panels.CloseHudPanel();
    // Of the four only D is closed, and A is visible again as a result.
    EXPECT_EQ(Seen(), "ABC");
}

TEST_F(PanelsTest, APanelIsReadyBeforeItIsWanted) {
    Configure(R"(panel_list { panel_info { name: "A" layer: 10 adapter_liuhaiping: true } })");
    panels.PreloadPanel("A");
    panels.PreloadPanel("B");
    // Preloading a panel without an entry is logged and does not stop the rest.
    EXPECT_TRUE(log.Contains("PreLoadPanel : B conf is null!"));
    PackageWorld::Step(10);
    EXPECT_EQ(Seen(), "");
    ASSERT_TRUE(panels.GetPanelInfo("A").isLoaded());
    // Somebody asks for it, in one frame.
    using namespace Common::ClientEvent;
    // The text holds the panel's name and a 1 to open it. No step follows, so A can be seen at
    // once only because it was loaded before.
    ClientEventManager::Raise(CE_CommonOpen_UI, {ValueList{std::string("A,1")}});
    EXPECT_EQ(Seen(), "A");

    // What the device has in the middle of its edge covers nothing.
    ScreenAdapterManager::GetInstance().SetLiuHaiPingInfo(40);
    // The panel is already open, so it has to be told to measure the edge again.
    ClientEventManager::Raise(CE_ScreenOrientation_Change);
    const auto& rect = static_cast<const RectTransform&>(panels.GetPanelInfo("A").panelObject()->GetTransform());
    EXPECT_EQ(rect.OffsetMin(), Vector2(40, 0));
    // Both sides move inwards by 40, so the panel becomes 80 narrower and stays centred.
    EXPECT_EQ(rect.OffsetMax(), Vector2(-40, 0));
}

TEST_F(PanelsTest, TheCountdownComesToItsPlaceWithItsScript) {
    Configure(R"(panel_list { panel_info { name: "UICountDownPanel" } })");
    const Ref<Object> place = Object::Create("place");
    place->AddComponent<CountDownPanelToAdd>();
    // The component asks for the panel by itself; these frames give the loading time to finish.
    PackageWorld::Step(10);
    EXPECT_TRUE(place->GetTransform().Find("UICountDownPanel"));
    EXPECT_THAT(lua.TakeCalls(), Contains("UICountDownPanel.OnStart(0)"));
}

TEST_F(PanelsTest, ContentBindsButtonsToTheScript) {
    world.Add("A", R"("children": [{"name": "Button", "components": [{"type": "engine.Button", "fields": {"calls": [
        {"target": "", "operation": "OnClick"}, {"target": "", "operation": "OnClickEvent", "value": "Button"}]}}]}])");
    Configure(R"(panel_list { panel_info { name: "A" layer: 1 } })");
    Show("A");
    lua.TakeCalls();
    Object::Find("Canvas/Pop/Canvas1/A/Button")->GetComponent<Button>()->Click();
    // Both operations end in the script's OnClick; OnClickEvent also hands over its value.
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("A.OnClick()", "A.OnClick(\"Button\")"));
}

TEST_F(PanelsTest, TouchesAreSeenOnWindows) {
    using namespace Ombrin::Common::ClientEvent;
    std::vector<Vector2> seen;
    ClientEventManager::GetInstance().RegisterEvent(
        CE_ShowClickEffect, EventDelegate([&seen](const ClientEvent& event) {
            // The event carries the point as two separate numbers, x and then y.
            seen.emplace_back(event.GetParameter<float>(0), event.GetParameter<float>(1));
        }));
    const std::string button = R"("children": [{"name": "Button", "components": [{"type": "engine.RectTransform"},
        {"type": "engine.Image"}, {"type": "engine.Button"}]}])";
    world.Add("A", button);
    world.Add("B", button);
    Configure(R"(panel_list { panel_info { name: "A" layer: 0 } panel_info { name: "B" layer: 1 showMain: true }
        panel_info { name: "C" layer: 1 } })");
    const auto touch = [&seen](Vector2 point) {
        // Press and release get a frame each, and the lists below show that one touch makes at
        // most one effect.
        for (const bool isDown : {true, false}) {
            Input::Feed(MouseMove{point});
            Input::Feed(MouseButton{0, isDown});
            PanelWorld::Step();
        }
        return std::exchange(seen, {});
    };
    Show("A");
    EXPECT_THAT(touch({640, 360}), IsEmpty()) << "a button of the main interface";
    Show("B");
    // B keeps the main interface visible through showMain, so a touch counts on its button but not
    // beside it.
    EXPECT_THAT(touch({640, 360}), ElementsAre(Vector2(640, 360)));
    EXPECT_THAT(touch({10, 10}), IsEmpty()) << "the world";
    Show("C");
    EXPECT_THAT(touch({10, 10}), ElementsAre(Vector2(10, 10))) << "while the main interface is hidden";
}

TEST_F(PanelsTest, TheTopLayerTakesItsFontsOutOfThePackages) {
    AddTextTypes();
    // Needs this font on the machine; without the file there is nothing to unpack here.
    const std::string letters = *ReadFile("/usr/share/fonts/truetype/liberation2/LiberationSans-Regular.ttf");
    // Written before Configure, so that the package is there when the world starts.
    world.packages.Write("assets/arts/font/title.bundle", {{"title.ttf", letters}});
    Configure("");
    const Ref<Text> text =
        Object::CreateWith<RectTransform>("tip", &Object::Find("Canvas/Top")->GetTransform())->AddComponent<Text>();
    // Has the same name and the same letters as the packaged font, so comparing names cannot tell
    // them apart; the last check compares the fonts themselves.
    const Ref<Font> former =
        PackageStore::OpenBytes(MakePackage("former", {{"title.ttf", letters}}))->Load<Font>("title");
    text->SetFont(former);
    panels.ChangeCanvasTopAllFont();
    // The font is loaded from its package over some frames before the text gets it.
    PackageWorld::Step(10);
    EXPECT_EQ(text->GetFont()->Name(), "title");
    EXPECT_NE(text->GetFont(), former);
}

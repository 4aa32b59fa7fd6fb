#include "PanelScripts.h"

#include "client/ui/framework/widgets/RivexCamera.h"
#include "engine/ui/EventSystem.h"

using namespace engine;
using namespace Ombrin;

namespace {

// Two buttons of 100 by 100, the left one from (540, 310) on and the other one beside it.
const std::string Widgets = R"("children": [
    {"name": "Left", "components": [{"type": "engine.RectTransform", "fields": {"anchoredPosition": [-50, 0]}},
        {"type": "engine.Image"}, {"type": "Ombrin.UIDragItem", "fields": {"m_DragObj": "Left"}}]},
    {"name": "Right", "components": [{"type": "engine.RectTransform", "fields": {"anchoredPosition": [50, 0]}},
        {"type": "engine.Image"}]},
    {"name": "Row", "active": false},
    {"name": "List"}
])";

class PointerFunctionsTest : public PanelScripts {
protected:
    PointerFunctionsTest() : PanelScripts(Widgets) {
        Run("left, right = find(13, 'Left'), find(13, 'Right') heard = {} "
            "function note(...) heard[#heard + 1] = show(...) end "
            "function noting(name) return function(...) note(name, ...) end end "
            "function took() local all = table.concat(heard, ', ') heard = {} return all end");
    }

    static void Move(Vector2 point) {
        Input::Feed(MouseMove{point});
        PanelWorld::Step();
    }
    static void Press(bool isDown, double seconds = 0.02) {
        Input::Feed(MouseButton{0, isDown});
        PanelWorld::Step(1, seconds);
    }
    static void Click(Vector2 point) {
        Move(point);
        Press(true);
        Press(false);
    }
    std::string Took() { return Show("took()"); }
};

constexpr Vector2 OnLeft{590, 360}, OnRight{690, 360};

}

TEST_F(PointerFunctionsTest, EachEventHasItsNumber) {
    Run("for event = 0, 16 do PM.OnRegisterEvent(P, left, event, function(object, way) "
        "note(event .. (object and ' on it' or '') .. (way and ' by ' .. way.x or '')) end) end "
        "PM.OnRegisterEvent(P, right, 10, function() note 'dropped' end)");
    Click(OnLeft);
    EXPECT_EQ(Took(), "4, 3, 6, 1");
    Click(OnLeft);
    EXPECT_EQ(Took(), "3, 6, 1, 2");
    Press(true);
    world.Step(3, 0.5);
    Move(OnRight);
    EXPECT_EQ(Took(), "3, 7, 5, 8 on it, 9 on it by 100");
    Press(false);
    EXPECT_EQ(Took(), "6, dropped, 11 on it");
    EventSystem::Current()->Select(Find("Left"));
    Input::Feed(KeyChange{Key::Escape, true});
    world.Step();
    EventSystem::Current()->Select({});
    EXPECT_EQ(Took(), "12 on it, 15 on it, 13 on it, 14 on it");
}

TEST_F(PointerFunctionsTest, ClicksAddUpAndTheLastDragHolds) {
    Run("for _, name in ipairs {'one', 'two'} do PM.OnRegisterEvent(P, left, 1, noting(name)) "
        "PM.OnRegisterEvent(P, left, 8, function() note('drag ' .. name) end) end");
    Click(OnLeft);
    Press(true);
    Move(OnRight);
    Press(false);
    EXPECT_EQ(Took(), "one, two, drag two");
}

TEST_F(PointerFunctionsTest, WithoutAFunctionAnObjectTakesNoTouches) {
    Run("PM.SetEventListener(P, right, nil) PM.SetDoubleClickEventListener(P, right, 1, nil) "
        "PM.SetLongPressEventListener(P, right, nil) PM.SetPastEventListener(P, right, nil) "
        "PM.OnRegisterEvent(P, right, 1, nil)");
    EXPECT_FALSE(Find("Right")->GetComponent<PointerClickHandler>());
}

TEST_F(PointerFunctionsTest, ClicksCanBeDoubleLongOrNone) {
    Run("PM.SetEventListener(P, left, noting 'click') PM.SetDoubleClickEventListener(P, left, 1, noting 'double') "
        "PM.SetLongPressEventListener(P, left, noting 'long') PM.SetPastEventListener(P, right, noting 'past')");
    const auto clickTwice = [this] {
        Click(OnLeft);
        Click(OnLeft);
        world.Step(1, 1);
        return Took();
    };
    EXPECT_EQ(clickTwice(), "double");
    // Only 1 lets the double click take the place of its clicks.
    Run("PM.SetEventListenerClickExclusion(P, left, 2)");
    EXPECT_EQ(clickTwice(), "click, click, double");
    Run("PM.SetDoubleClickInterval(0.01)");
    EXPECT_EQ(clickTwice(), "click, click");
    Click(OnRight);
    EXPECT_EQ(Took(), "past");
    Move(OnLeft);
    Press(true);
    world.Step(4, 0.5);
    Press(false);
    EXPECT_EQ(Took(), "long");
    const auto dragAndClick = [this](const std::string& isLocked) {
        Run("PM.SetEventListenerLock(P, left, " + isLocked + ")");
        Press(true);
        Move(OnLeft + Vector2(30, 0));
        Press(false);
        Move(OnLeft);
        return Took();
    };
    EXPECT_EQ(dragAndClick("true"), "");
    EXPECT_EQ(dragAndClick("false"), "click");
}

TEST_F(PointerFunctionsTest, DragsAreToldOnTheScreenOrInARectangle) {
    const auto drag = [this] {
        Move(OnLeft);
        Press(true);
        Move(OnRight);
        Press(false);
        return Took();
    };
    Run("item = find(33, 'Left') PM.InitUIDragItem(P, item, noting 'begin', noting 'drag', noting 'end')");
    EXPECT_EQ(drag(), "begin, drag 690 360, end 690 360");
    const std::string inRight =
        "PM.InitUIDragItemInverse(P, -1, item, P, -1, find(15, 'Right'), nil, noting 'drag', nil)";
    Run(inRight);
    EXPECT_EQ(drag(), "drag 690 360");
    const Ref<Camera> camera = Object::Create("uiCamera")->AddComponent<Camera>();
    camera->isOrthographic = true;
    camera->orthographicSize = 360;
    camera->GetTransform().SetPosition({640, 360, 0});
    RivexCamera::uiCamera = camera;
    EXPECT_EQ(drag(), "drag 0 0");
    Run("PM.InitUIDragItemInverse(P, -1, item, 99, -1, 0, nil, noting 'drag', nil) "
        "PM.InitUIDragItemInverse(P, -1, 99, P, -1, 0, nil, error, nil)");
    EXPECT_EQ(drag(), "drag 690 360");
}

/*
 * Feeds pointer input to the interface step by step and compares what the listeners report with an
 * expected list. The fixture writes a word into a diary for each event, and Take returns the diary
 * and empties it, so each comparison covers the time since the last one. The seconds passed to
 * Step matter as much as the input, because clicks, double clicks and long presses differ by time
 * alone. Later tests cover clicks that pass through several widgets, clicks and drags handed on to
 * another object, and the creation of children.
 */
#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/ui/framework/events/PastEvent.h"
#include "client/ui/framework/events/RivexTools.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "tests/support/interface/InterfaceFixture.h"

using namespace engine;
using namespace Ombrin;

namespace {

using Diary = std::vector<std::string>;

class ListenerTest : public InterfaceTest {
protected:
    EventTriggerListener& AddListener(const std::string& name, Rect place) {
        EventTriggerListener& listener = EventTriggerListener::Get(Add<Image>(name, place)->GetObject());
        Note(listener.onClick, "click");
        Note(listener.onDoubleClick, "double");
        Note(listener.onLongPress, "long");
        return listener;
    }
    void Note(Event<>& event, const std::string& text) {
        event.Add(Event<>::Handler([this, text] { diary.push_back(text); }));
    }
    // Leaves an empty diary behind, so nothing is counted twice.
    Diary Take() { return std::exchange(diary, {}); }
    // Holds the button down for so long.
    void Press(double seconds) {
        Step({MouseButton{0, true}});
        // Time passes in small frames, as it would for a real hold: 0.1 s is two steps of 0.05.
        for (double left = seconds; left > 0; left -= 0.05)
            Step({}, 0.05);
        Step({MouseButton{0, false}});
    }

    Diary diary;
};

}

TEST_F(ListenerTest, TellsClicksAndLongPressesApart) {
    AddListener("a", {0, 0, 100, 100});
    Step({MouseMove{{50, 50}}});
    struct Case {
        double seconds;
        Diary heard;
    };
    // A long press is reported somewhere between 0.9 and 1.2 s, and the click is lost somewhere
    // between 1.2 and 1.6 s; in between both are heard.
    for (const Case& each : {Case{0.1, {"click"}}, {0.9, {"click"}}, {1.2, {"long", "click"}}, {1.6, {"long"}}}) {
        Press(each.seconds);
        EXPECT_EQ(Take(), each.heard) << each.seconds;
        // The pause keeps this press and the next from being taken for a double click.
        Step({}, 1);
    }
}

TEST_F(ListenerTest, ADoubleClickMayTakeThePlaceOfItsClicks) {
    EventTriggerListener& listener = AddListener("a", {0, 0, 100, 100});
    const auto clickTwice = [&] {
        ClickAt({50, 50});
        Step({}, 0.1);
        ClickAt({50, 50});
        // Long enough for a click that was held back to come out, if no second one had replaced
        // it.
        Step({}, 0.5);
        return Take();
    };
    EXPECT_EQ(clickTwice(), (Diary{"click", "click", "double"}));
    listener.EnableClickExclusion(true);
    EXPECT_EQ(clickTwice(), Diary{"double"});
    ClickAt({50, 50});
    // With exclusion on, a single click has to wait until no second one can follow, so it is not
    // heard at once but after the 0.3 s below.
    EXPECT_EQ(Take(), Diary{});
    Step({}, 0.3);
    EXPECT_EQ(Take(), Diary{"click"});
}

TEST_F(ListenerTest, ADragIsNoLongPressAndCanDropItsClick) {
    EventTriggerListener& listener = AddListener("a", {0, 0, 300, 300});
    Vector2 way{0};
    listener.onDrag = EventTriggerListener::VectorDelegate([&](Object&, Vector2 delta) { way += delta; });
    const auto drag = [&] {
        Step({MouseMove{{50, 50}}, MouseButton{0, true}});
        Step({MouseMove{{90, 50}}});
        // As long as the hold that gave a long press above; the movement before it rules that out.
        Step({}, 1.2);
        Step({MouseButton{0, false}});
        return Take();
    };
    EXPECT_EQ(drag(), Diary{"click"});
    EXPECT_GT(way.x, 30);
    // The lock drops the click that ends a drag, while a click without movement still counts.
    listener.SetLockClick(true);
    EXPECT_EQ(drag(), Diary{});
    ClickAt({50, 50});
    EXPECT_EQ(Take(), Diary{"click"});
}

// The finger's release never reaches it.
TEST_F(ListenerTest, WhoIsHiddenDuringAPressForgetsIt) {
    EventTriggerListener& listener = AddListener("a", {0, 0, 100, 100});
    // The exclusion makes the first click wait, so there are two things to forget: that click and
    // the press that follows.
    listener.EnableClickExclusion(true);
    ClickAt({50, 50});
    Step({MouseButton{0, true}});
    listener.GetObject().SetActive(false);
    Step({MouseButton{0, false}}, 2);
    listener.GetObject().SetActive(true);
    // Enough time for a waiting click or a long press to show itself, had either survived the
    // hiding.
    Step({}, 2);
    Step({}, 2);
    EXPECT_EQ(Take(), Diary{});
}

TEST_F(ListenerTest, APassedClickReachesEachWidgetBelowOnce) {
    const Ref<Button> button = Add<Image>("button", {0, 0, 100, 100})->AddComponent<Button>();
    Note(button->clicked, "button");
    // Widgets of two objects that lie in turn on one another.
    for (const std::string name : {"first", "second"}) {
        const Ref<Image> image = Add<Image>(name, {0, 0, 100, 100});
        Note(PastEvent::Get(image->GetObject()).onClick, name);
    }
    // The child has no handler and covers its parent, so the click meets "first" by way of the
    // child and again by itself, yet it is told once.
    Add<Image>("above", {0, 0, 100, 100}, &Object::Find("Canvas/first")->GetTransform());
    ClickAt({50, 50});
    // As a submission and as a click.
    EXPECT_EQ(Take(), (Diary{"second", "first", "button", "button"}));
}

TEST_F(ListenerTest, ClicksAreForwarded) {
    const Ref<Button> target = Add<Image>("target", {200, 0, 100, 100})->AddComponent<Button>();
    Note(target->clicked, "target");
    const Ref<EventForward> forward = Add<Image>("copy", {0, 0, 100, 100})->AddComponent<EventForward>();
    forward->SuccessAction = Delegate<void()>([this] { diary.push_back("done"); });
    ClickAt({50, 50});
    // Without a target nothing is forwarded, and SuccessAction is not called either.
    EXPECT_EQ(Take(), Diary{});
    forward->Target = target->GetObject();
    ClickAt({50, 50});
    EXPECT_EQ(Take(), (Diary{"target", "done"}));
    Vector2 way{0};
    EventTriggerListener::Get(target->GetObject()).onDrag =
        EventTriggerListener::VectorDelegate([&way](Object&, Vector2 delta) { way += delta; });
    Step({MouseButton{0, true}});
    Step({MouseMove{{90, 60}}});
    Step({MouseButton{0, false}});
    // The pointer went from (50, 50) to (90, 60) over the copy, and the target hears the whole
    // way.
    EXPECT_EQ(way, Vector2(40, 10));
}

TEST_F(ListenerTest, NewChildrenFitIntoTheInterface) {
    canvas->GetObject().SetLayer(5);
    const Ref<Image> image = RivexTools::AddChild<Image>(&canvas->GetTransform());
    EXPECT_EQ(image->GetObject().Name(), "Image");
    EXPECT_EQ(image->GetObject().Layer(), 5);
    EXPECT_TRUE(RectTransform::Of(&image->GetTransform()));
    // With no parent there is no interface to fit into, and the child gets a plain transform.
    EXPECT_FALSE(RectTransform::Of(&RivexTools::AddChild(nullptr)->GetTransform()));
}

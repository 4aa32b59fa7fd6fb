/*
 * Feeds mouse, touch and key events into single frames and checks which objects hear of them, and
 * in which order. Noter and ClickNoter write what reaches them into the shared s_diary, and Take()
 * hands that over and empties it, so a check sees only what came since the last one. Most tests
 * put such components on images of the fixture's canvas; the last one puts them on colliders in
 * front of a camera. The order of events within a Step() matters, as they are handled one after
 * the other.
 */
#include "tests/support/interface/InterfaceFixture.h"

#include "engine/input/Gestures.h"
#include "engine/physics/Physics.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Image.h"

using namespace engine;

namespace {

using Diary = std::vector<std::string>;
Diary s_diary;

// Notes what reaches it as "<object> <event>".
class Noter : public EventTrigger {
public:
    // The index of a name is cast to TriggerKind, so the list must keep the order of that enum; a
    // name in the wrong place would put wrong words into the diary. "update" keeps its place in
    // the list but gets no handler, and so never appears in the diaries, which are mostly compared
    // whole.
    Noter() {
        static constexpr std::string_view names[] = {"enter",    "exit",   "down", "up",     "click",  "potential",
                                                     "begin",    "drag",   "end",  "drop",   "scroll", "select",
                                                     "deselect", "update", "move", "submit", "cancel"};
        for (std::size_t i = 0; i < std::size(names); ++i) {
            if (names[i] != "update")
                On(static_cast<TriggerKind>(i)).Add(Bind(this, [this, name = names[i]](PointerEvent&) {
                    s_diary.push_back(GetObject().Name() + " " + std::string(name));
                }));
        }
    }
};

// Handles clicks and nothing else, so presses and drags on it are left to a parent that wants
// them.
class ClickNoter : public Component, public PointerClickHandler {
public:
    void OnPointerClick(PointerEvent&) override { s_diary.push_back(GetObject().Name() + " click"); }
};

class Hole : public Component, public HitFilter {
public:
    // Refuses points from x = 50 on, so a click at (60, 60) goes through to what lies below.
    bool TakesHit(Vector2 point, const Camera*) const override { return point.x < 50; }
};

class PointerTest : public InterfaceTest {
protected:
    PointerTest() { s_diary.clear(); }

    // The image gives the pointer something to hit, and T decides which events are noted.
    template <class T = Noter>
    Ref<Image> AddNoter(std::string name, Rect place, Transform* parent = nullptr) const {
        const Ref<Image> image = Add<Image>(std::move(name), place, parent);
        image->AddComponent<T>();
        return image;
    }
    static Diary Take() { return std::exchange(s_diary, {}); }
};

}

TEST_F(PointerTest, AClickEntersPressesReleasesAndClicks) {
    AddNoter("a", {0, 0, 100, 100});
    Step({MouseMove{{50, 50}}});
    EXPECT_EQ(Take(), (Diary{"a enter"}));
    Step({MouseButton{0, true}});
    EXPECT_EQ(Take(), (Diary{"a down", "a potential"}));
    // Two pixels are too few for a drag, so no "begin" follows and the release still counts as a
    // click.
    Step({MouseMove{{52, 50}}});
    Step({MouseButton{0, false}});
    EXPECT_EQ(Take(), (Diary{"a up", "a click"}));
    Step({MouseMove{{500, 50}}});
    EXPECT_EQ(Take(), (Diary{"a exit"}));
    // All within one frame.
    Step({MouseMove{{50, 50}}, MouseButton{0, true}, MouseButton{0, false}, MouseMove{{500, 50}}});
    EXPECT_EQ(Take(), (Diary{"a enter", "a down", "a potential", "a up", "a click", "a exit"}));
}

TEST_F(PointerTest, TheClickComesBeforeTheEndOfADrag) {
    AddNoter("a", {0, 0, 100, 100});
    AddNoter("b", {100, 0, 100, 100});
    Step({MouseMove{{50, 50}}, MouseButton{0, true}});
    Step({MouseMove{{55, 50}}});
    Take();
    // Now 20 pixels from the press, the drag begins. Had the 5 pixels before been enough, "a
    // begin" would have gone with the Take() above and be missing here.
    Step({MouseMove{{70, 50}}});
    EXPECT_EQ(Take(), (Diary{"a begin", "a drag"}));
    Step({});
    EXPECT_EQ(Take(), Diary{});
    Step({MouseButton{0, false}});
    EXPECT_EQ(Take(), (Diary{"a up", "a click", "a end"}));

    Step({MouseButton{0, true}});
    Step({MouseMove{{150, 50}}});
    Take();
    // The pointer is over b by now, so b gets a drop and a gets no click. A release over a itself,
    // as above, gives the click and no drop.
    Step({MouseButton{0, false}});
    EXPECT_EQ(Take(), (Diary{"a up", "b drop", "a end"}));

    Screen::SetSize(1600, 1440);
    Step({MouseMove{{50, 50}}, MouseButton{0, true}});
    Take();
    // On this larger screen 12 pixels are not yet a drag, while the 20 of the next step are.
    Step({MouseMove{{62, 50}}});
    EXPECT_EQ(Take(), Diary{});
    Step({MouseMove{{70, 50}}});
    EXPECT_EQ(Take(), (Diary{"a begin", "a drag"}));
}

TEST_F(PointerTest, ADragThatBelongsToAnotherTakesThePress) {
    const Ref<Image> list = AddNoter("list", {0, 0, 300, 300});
    AddNoter<ClickNoter>("row", {0, 0, 100, 100}, &list->GetTransform());
    Step({MouseMove{{50, 50}}, MouseButton{0, true}});
    // The row does not handle drags, so this one goes to the list, and the row loses the click it
    // would have got on release. Other events are noted as well, hence the counting.
    Step({MouseMove{{50, 90}}});
    Step({MouseButton{0, false}});
    const Diary diary = Take();
    EXPECT_EQ(std::count(diary.begin(), diary.end(), "row click"), 0);
    EXPECT_EQ(std::count(diary.begin(), diary.end(), "list drag"), 1);
    ClickAt({50, 50});
    // Without a drag the row is clicked again. It comes last because the list, being a Noter, has
    // noted the press before it.
    EXPECT_EQ(Take().back(), "row click");
}

TEST_F(PointerTest, WhatLiesOnTopTakesTheHit) {
    AddNoter<ClickNoter>("below", {0, 0, 100, 100});
    const Ref<Image> above = AddNoter<ClickNoter>("above", {0, 0, 100, 100});
    const auto clicked = [&] {
        ClickAt({60, 60});
        return Take();
    };
    EXPECT_EQ(clicked(), Diary{"above click"});
    above->SetTakesHits(false);
    EXPECT_EQ(clicked(), Diary{"below click"});
    above->SetTakesHits(true);
    above->AddComponent<Hole>();
    EXPECT_EQ(clicked(), Diary{"below click"});
    above->GetComponent<Hole>()->Destroy();
    Step();

    const auto group = above->AddComponent<CanvasGroup>();
    // Being invisible does not stop hits; only SetTakesHits(false) on the group does.
    group->SetAlpha(0);
    EXPECT_EQ(clicked(), Diary{"above click"});
    group->SetTakesHits(false);
    EXPECT_EQ(clicked(), Diary{"below click"});
    group->SetTakesHits(true);
    above->GetTransform().SetSiblingIndex(0);
    EXPECT_EQ(clicked(), Diary{"below click"});
    // As first sibling, above lies underneath. A canvas of its own with a higher sorting order
    // lifts it over its siblings again, and that canvas needs its own raycaster to be hit.
    const auto own = above->AddComponent<Canvas>();
    own->AddComponent<CanvasRaycaster>();
    own->SetOverridesSorting(true);
    own->SetSortingOrder(5);
    EXPECT_EQ(clicked(), Diary{"above click"});

    const std::vector<PointerHit> hits = Raycaster::CastAll({60, 60});
    // The hits are sorted from front to back, and what is covered is listed too.
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[1].object->Name(), "below");
}

// As it is drawn: of two canvases with one order, the one that came later.
TEST_F(PointerTest, ALaterCanvasTakesTheHitFromAFullerOne) {
    // Three widgets here against one on the later canvas: the number of widgets must not decide
    // between canvases. A higher sorting order does, as the second click shows.
    for (const char* const name : {"one", "two", "three"})
        AddNoter<ClickNoter>(name, {0, 0, 100, 100});
    const Ref<Canvas> later = Object::CreateWith<RectTransform>("Later")->AddComponent<Canvas>();
    later->AddComponent<CanvasRaycaster>();
    AddNoter<ClickNoter>("later", {0, 0, 100, 100}, &later->GetTransform());
    Step();
    ClickAt({50, 50});
    EXPECT_EQ(Take(), Diary{"later click"});
    canvas->SetSortingOrder(1);
    ClickAt({50, 50});
    EXPECT_EQ(Take(), Diary{"three click"});
}

TEST_F(PointerTest, MasksStopHitsOutside) {
    RectTransform& view = AddRect("view", {0, 0, 50, 50});
    view.AddComponent<RectMask>();
    AddNoter<ClickNoter>("long", {0, 0, 500, 50}, &view);
    ClickAt({25, 25});
    EXPECT_EQ(Take(), Diary{"long click"});
    // The image reaches to x = 500, but the mask ends at 50.
    ClickAt({75, 25});
    EXPECT_EQ(Take(), Diary{});
}

TEST_F(PointerTest, EventsCanBeMadeAndPassedOn) {
    const Ref<Image> outer = AddNoter<ClickNoter>("outer", {0, 0, 100, 100});
    const Ref<Image> inner = Add<Image>("inner", {0, 0, 100, 100}, &outer->GetTransform());
    PointerEvent event;
    EXPECT_FALSE(Execute<&PointerClickHandler::OnPointerClick>(inner->GetObject(), event));
    EXPECT_TRUE(Execute<&PointerClickHandler::OnPointerClick>(outer->GetObject(), event));
    // Execute asks only the object it is given, so it fails on inner. ExecuteUpwards climbs to the
    // parents and returns the object that handled the event, here outer.
    EXPECT_EQ(ExecuteUpwards<&PointerClickHandler::OnPointerClick>(inner->GetObject(), event).Get(),
              &outer->GetObject());
    EXPECT_EQ(Take(), (Diary{"outer click", "outer click"}));
    // A disabled handler does not count, so the search upwards from inner ends with nothing.
    outer->GetComponent<ClickNoter>()->SetEnabled(false);
    EXPECT_FALSE(FindHandler<PointerClickHandler>(inner->GetObject()));
}

TEST_F(PointerTest, EachFingerIsItsOwnPointer) {
    AddNoter("a", {0, 0, 100, 100});
    AddNoter("b", {100, 0, 100, 100});
    Step({TouchChange{0, TouchPhase::Began, {50, 50}}, TouchChange{1, TouchPhase::Began, {150, 50}}});
    EXPECT_TRUE(events->IsOverInterface(0) && events->IsOverInterface(1) && !events->IsOverInterface(2));
    Take();
    // A finger that is lifted also leaves the widget, so "exit" follows the click. One that is
    // cancelled, as below, gets "up" and "exit" but no click.
    Step({TouchChange{1, TouchPhase::Ended, {150, 50}}});
    EXPECT_EQ(Take(), (Diary{"b up", "b click", "b exit"}));
    Step({TouchChange{0, TouchPhase::Cancelled, {50, 50}}});
    EXPECT_EQ(Take(), (Diary{"a up", "a exit"}));
    // The answer outlasts the finger until the next step, so that code running later in this frame
    // can still ask where it was.
    EXPECT_TRUE(events->IsOverInterface(0));
    Step();
    EXPECT_FALSE(events->IsOverInterface(0));
}

// A quick finger comes down and goes far within one frame, or is gone again.
TEST_F(PointerTest, GesturesCanAskWhetherTheFingerIsOnAWidget) {
    AddNoter("a", {0, 0, 100, 100});
    // Declared before the subscriptions, so it outlives the handlers that write to it.
    std::vector<bool> answers;
    const auto ask = [&](const Gesture& gesture) { answers.push_back(events->IsOverInterface(gesture.finger)); };
    const Subscription swipes = Gestures::SwipeStarted().Subscribe(Gestures::Heard::Handler(ask));
    const Subscription taps = Gestures::Tapped().Subscribe(Gestures::Heard::Handler(ask));
    Step({TouchChange{0, TouchPhase::Began, {50, 50}}, TouchChange{0, TouchPhase::Moved, {90, 50}}});
    Step({TouchChange{0, TouchPhase::Ended, {90, 50}}});
    Step({TouchChange{0, TouchPhase::Began, {50, 50}}, TouchChange{0, TouchPhase::Ended, {50, 50}}});
    Step({TouchChange{0, TouchPhase::Began, {500, 50}}, TouchChange{0, TouchPhase::Ended, {500, 50}}});
    // One answer for the swipe, whose release is no tap, one for the tap on the widget and one for
    // the tap beside it.
    EXPECT_EQ(answers, (std::vector<bool>{true, true, false}));
}

TEST_F(PointerTest, AllHandlersOfAnObjectHearWhatTheFirstOneChanges) {
    const Ref<Image> a = AddNoter("a", {0, 0, 100, 100});
    a->AddComponent<Noter>();
    // This handler runs after the one from the constructor of the first Noter, so "a cancel" is
    // noted first. Clearing the selection then reaches both Noters at once, in the middle of the
    // cancel, and the second Noter still has to hear its own "a cancel" afterwards.
    a->GetComponent<Noter>()->On(TriggerKind::Cancel).Add(Event<PointerEvent&>::Handler([&](PointerEvent&) {
        events->Select({});
    }));
    events->Select(a->GetObject());
    Take();
    Step({KeyChange{Key::Escape}});
    EXPECT_EQ(Take(), (Diary{"a cancel", "a deselect", "a deselect", "a cancel"}));
}

// A scene brings its own while that of the last one lives on.
TEST_F(PointerTest, OnlyOneEventSystemWorks) {
    const Ref<EventSystem> second = Object::Create("Second")->AddComponent<EventSystem>();
    AddNoter<ClickNoter>("a", {0, 0, 100, 100});
    // If both systems worked, the click would be noted twice.
    ClickAt({50, 50});
    EXPECT_EQ(Take(), Diary{"a click"});
    events->Destroy();
    Step();
    EXPECT_EQ(EventSystem::Current(), second);
    ClickAt({50, 50});
    EXPECT_EQ(Take(), Diary{"a click"});
}

TEST_F(PointerTest, AHandlerMayEndTheEventSystem) {
    const Ref<Image> a = AddNoter("a", {0, 0, 100, 100});
    AddNoter("b", {100, 0, 100, 100});
    // The handler destroys the event system while that is still delivering the press.
    a->GetComponent<Noter>()->On(TriggerKind::Press).Add(Event<PointerEvent&>::Handler([&](PointerEvent&) {
        events->GetObject().DestroyNow();
    }));
    // Finger 1 comes first, so b is already held when a's handler ends the system. That press must
    // still be closed with one "b up", while a gets no click as nothing is left to deliver it.
    Step({TouchChange{1, TouchPhase::Began, {150, 50}}, TouchChange{0, TouchPhase::Began, {50, 50}}});
    Step({TouchChange{0, TouchPhase::Ended, {50, 50}}});
    const Diary diary = Take();
    EXPECT_EQ(std::count(diary.begin(), diary.end(), "b up"), 1);
    EXPECT_EQ(std::count(diary.begin(), diary.end(), "a click"), 0);
    EXPECT_FALSE(EventSystem::Current());
}

TEST_F(PointerTest, SelectionAndKeysReachTheSelectedObject) {
    const Ref<Image> a = AddNoter("a", {0, 0, 100, 100});
    const Ref<Image> b = AddNoter("b", {100, 0, 100, 100});
    events->Select(a->GetObject());
    events->Select(b->GetObject());
    // The old object hears that it lost the selection before the new one hears that it got it.
    EXPECT_EQ(Take(), (Diary{"a select", "a deselect", "b select"}));
    Step({KeyChange{Key::ArrowUp}, KeyChange{Key::Return}, KeyChange{Key::Escape}});
    EXPECT_EQ(Take(), (Diary{"b move", "b submit", "b cancel"}));
    ClickAt({500, 500});
    EXPECT_EQ(Take(), Diary{"b deselect"});
    EXPECT_FALSE(events->Selected());
}

TEST_F(PointerTest, CollidersHearOfPointersThroughTheirCamera) {
    const Ref<Camera> camera = Object::Create("camera")->AddComponent<Camera>();
    camera->AddComponent<ColliderRaycaster>();
    const auto addBox = [](std::string name, float distance) {
        const Ref<Object> box = Object::Create(std::move(name));
        box->GetTransform().SetPosition({0, 0, distance});
        box->AddComponent<BoxCollider>();
        box->AddComponent<Noter>();
        return box;
    };
    // Made first but farther away: distance decides the hit, not the order of creation.
    addBox("far", 9);
    const Ref<Object> model = addBox("model", 5);
    const Vector2 middle(400, 300);
    Step({MouseMove{middle}, MouseButton{0, true}});
    EXPECT_EQ(Take(), (Diary{"model enter", "model down", "model potential"}));
    // Objects hit through a collider get pointer events but do not count as interface.
    EXPECT_FALSE(events->IsOverInterface());
    Step({MouseMove{middle + Vector2(20, 0)}, MouseButton{0, false}});
    EXPECT_EQ(Take(), (Diary{"model begin", "model drag", "model up", "model click", "model end"}));
    // What is seen from here hides the scene.
    AddNoter<ClickNoter>("panel", {0, 0, 800, 600});
    ClickAt(middle);
    // The panel notes only clicks, so its own "enter" is not in the diary.
    EXPECT_EQ(Take(), (Diary{"model exit", "panel click"}));
}

/*
 * Feeds input events by hand, steps a frame and reads what the input state, the gestures and the
 * joystick make of them. Events fed before a step belong to that frame, so several in one Step
 * happen together and an empty Step is a frame without news. Gesture tests write each gesture they
 * hear into a diary as a line of text. The services are ended after each test, so that no key,
 * finger or handler is carried over.
 */
#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/input/TextInput.h"
#include "engine/input/VirtualJoystick.h"

using namespace engine;

namespace {

class InputTest : public testing::Test {
protected:
    ~InputTest() override { EndServices(); }

    static void Step(std::initializer_list<InputEvent> events, double seconds = 0.1) {
        for (const InputEvent& event : events)
            Input::Feed(event);
        Frame::Step(seconds);
    }
};

using Diary = std::vector<std::string>;

void Note(Diary& diary, std::string name, Gestures::Heard& heard) {
    // Holds the diary by reference, so the diary must outlive the handler; the name is copied.
    heard.Add(Gestures::Heard::Handler([&diary, name](const Gesture& gesture) {
        diary.push_back(
            Format("{0} {1} {2},{3} {4}", name, gesture.finger, gesture.swipe.x, gesture.swipe.y, gesture.pinch));
    }));
}

void NoteGestures(Diary& diary) {
    Note(diary, "touch", Gestures::TouchStarted());
    Note(diary, "tap", Gestures::Tapped());
    Note(diary, "start", Gestures::SwipeStarted());
    Note(diary, "swipe", Gestures::Swiped());
    Note(diary, "end", Gestures::SwipeEnded());
    Note(diary, "in", Gestures::PinchedIn());
    Note(diary, "out", Gestures::PinchedOut());
    Note(diary, "unpinch", Gestures::PinchEnded());
}

}

TEST_F(InputTest, AKeyGoesDownOnceAndStaysHeld) {
    Step({KeyChange{Key::LeftShift}, KeyChange{Key::LeftShift, true, true}});
    EXPECT_TRUE(Input::WentDown(Key::LeftShift) && Input::IsHeld(Key::LeftShift) && Input::IsAnyHeld());
    Step({});
    EXPECT_TRUE(!Input::WentDown(Key::LeftShift) && Input::IsHeld(Key::LeftShift));
    // Pressed and released within one frame: both changes are reported, though the key is not held
    // at the end. A quick press would otherwise be lost.
    Step({KeyChange{Key::Escape}, KeyChange{Key::Escape, false}});
    EXPECT_TRUE(Input::WentDown(Key::Escape) && Input::WentUp(Key::Escape) && !Input::IsHeld(Key::Escape));
    EXPECT_TRUE(Input::NamedButtonWentDown("Cancel"));
    // Releases the keys that are held, because their release would go to another window.
    Step({FocusLoss()});
    EXPECT_TRUE(Input::WentUp(Key::LeftShift) && !Input::IsAnyHeld());
    // Values outside the known keys must read as not held instead of reaching past the table.
    EXPECT_FALSE(Input::IsHeld(static_cast<Key>(-7)) || Input::IsHeld(static_cast<Key>(30000)));
}

TEST_F(InputTest, AxesFollowKeysAndPointer) {
    // Gives the pointer a place to start from, so that the next move has a known distance.
    Step({MouseMove{{100, 50}}});
    Step({MouseMove{{120, 40}}, KeyChange{Key::D}});
    // The pointer axes give a tenth of the distance: 20 to the right is 2, 10 down is -1.
    EXPECT_FLOAT_EQ(Input::Axis("Mouse X"), 2);
    EXPECT_FLOAT_EQ(Input::Axis("Mouse Y"), -1);
    EXPECT_FLOAT_EQ(Input::RawAxis("Horizontal"), 1);
    // The raw axis jumps to 1, while this one moves by 3 a second: 0.3 after 0.1 seconds.
    EXPECT_NEAR(Input::Axis("Horizontal"), 0.3f, 1e-5f);
    Step({KeyChange{Key::D, false}, KeyChange{Key::ArrowLeft}}, 0.2);
    // On a change of direction the axis starts again from 0: 3 times 0.2 seconds gives -0.6. Going
    // on from 0.3 it would only have come to -0.3.
    EXPECT_NEAR(Input::Axis("Horizontal"), -0.6f, 1e-5f);
    EXPECT_FLOAT_EQ(Input::Axis("Mouse X"), 0);
    EXPECT_FLOAT_EQ(Input::Axis("Sideways"), 0);
}

TEST_F(InputTest, FirstFingerIsTheLeftButtonAndTheMouseIsAFinger) {
    Step({TouchChange{3, TouchPhase::Began, {10, 20}}});
    EXPECT_TRUE(Input::ButtonWentDown(0));
    EXPECT_EQ(Input::PointerPosition(), Vector2(10, 20));
    // The pointer jumps to where the finger lands, and that jump must not count as movement.
    EXPECT_FLOAT_EQ(Input::Axis("Mouse X"), 0);
    Step({TouchChange{4, TouchPhase::Began, {90, 90}}, TouchChange{3, TouchPhase::Moved, {20, 20}}});
    // The second finger does not move the pointer, which stays with the first.
    EXPECT_EQ(Input::PointerPosition(), Vector2(20, 20));
    ASSERT_EQ(Input::Touches().size(), 2u);
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Moved);
    Step({TouchChange{3, TouchPhase::Ended, {20, 20}}, TouchChange{4, TouchPhase::Ended, {90, 90}}});
    EXPECT_TRUE(Input::ButtonWentUp(0));
    // With no finger on the screen, the pressed mouse shows up among the touches under a number of
    // its own.
    Step({MouseMove{{5, 5}}, MouseButton{0, true}});
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].finger, Input::MouseFinger);
}

TEST_F(InputTest, GesturesTellTapsSwipesAndPinches) {
    struct Case {
        std::vector<std::vector<InputEvent>> frames;
        Diary expected;
    };
    const auto touch = [](int finger, TouchPhase phase, float x, float y) {
        return InputEvent(TouchChange{finger, phase, {x, y}});
    };
    using enum TouchPhase;
    // Each line reads name, finger, swipe and pinch. A finger that moves 2 stays a tap, one that
    // rests for half a second is none, and one that moves 20 starts a swipe. In the last case the
    // distance between the fingers goes from 10 to 14 and back to 12, which is 4 out and then 2
    // in; losing one finger ends the pinch.
    const Case cases[] = {
        {{{touch(0, Began, 10, 10)}, {touch(0, Ended, 12, 10)}}, {"touch 0 0,0 0", "tap 0 2,0 0"}},
        {{{touch(0, Began, 10, 10), touch(0, Ended, 10, 10)}}, {"touch 0 0,0 0", "tap 0 0,0 0"}},
        {{{touch(0, Began, 10, 10)}, {}, {}, {}, {}, {touch(0, Ended, 10, 10)}}, {"touch 0 0,0 0"}},
        {{{touch(0, Began, 10, 10)},
          {touch(0, Moved, 30, 10)},
          {touch(0, Moved, 30, 15)},
          {},
          {touch(0, Ended, 30, 15)}},
         {"touch 0 0,0 0", "start 0 20,0 0", "swipe 0 0,5 0", "end 0 0,0 0"}},
        {{{touch(0, Began, 0, 0), touch(1, Began, 10, 0)},
          {touch(1, Moved, 14, 0)},
          {touch(0, Moved, 2, 0)},
          {touch(1, Cancelled, 14, 0)}},
         {"touch 0 0,0 0", "touch 1 0,0 0", "out 0 0,0 4", "in 0 0,0 2", "unpinch 0 0,0 2"}},
    };
    for (const Case& wanted : cases) {
        // Starts each case with no fingers down and without the handlers of the case before, whose
        // diary no longer exists.
        EndServices();
        Diary diary;
        NoteGestures(diary);
        for (const auto& frame : wanted.frames) {
            for (const InputEvent& event : frame)
                Input::Feed(event);
            Frame::Step(0.1);
        }
        EXPECT_EQ(diary, wanted.expected);
    }
}

TEST_F(InputTest, AHandlerMaySwitchGesturesOff) {
    Diary diary;
    NoteGestures(diary);
    const auto switchOff = Gestures::Heard::Handler([](const Gesture&) { Gestures::SetEnabled(false); });
    // Added after the handler that writes the diary, so the start is still written before the
    // gestures go off.
    Gestures::SwipeStarted().Add(switchOff);
    const auto touchBoth = [](TouchPhase phase, float x) {
        // Moves both fingers alike and keeps them 50 apart, so the pinch stays at 0.
        Step({TouchChange{0, phase, {x, 0}}, TouchChange{1, phase, {x, 50}}});
    };
    touchBoth(TouchPhase::Began, 0);
    diary.clear();
    touchBoth(TouchPhase::Moved, 20);
    touchBoth(TouchPhase::Ended, 20);
    // Switching off ends at once what was going on, the pinch and the swipe, so that listeners are
    // not left waiting. The fingers that lift afterwards add nothing.
    EXPECT_EQ(diary, (Diary{"start 0 20,0 0", "unpinch 0 0,0 0", "end 0 0,0 0"}));

    diary.clear();
    Gestures::SetEnabled(true);
    // After switching on again, a finger used before must start afresh.
    Step({TouchChange{1, TouchPhase::Began, {0, 0}}});
    Step({TouchChange{1, TouchPhase::Ended, {0, 0}}});
    EXPECT_EQ(diary, (Diary{"touch 1 0,0 0", "tap 1 0,0 0"}));
}

TEST_F(InputTest, AJoystickHoldsTheFingerThatCameDownInItsArea) {
    const auto stick = Object::Create("stick")->AddComponent<VirtualJoystick>();
    stick->SetScreenRatio(2);
    int ends = 0;
    stick->moveEnded.Add(VirtualJoystick::Moved::Handler([&](Vector2) { ++ends; }));
    // Lands outside the area of the stick and stays down, which must not keep the next finger from
    // taking it.
    Step({TouchChange{0, TouchPhase::Began, {700, 100}}});
    EXPECT_FALSE(stick->IsHeld());
    Step({TouchChange{1, TouchPhase::Began, {500, 100}}});
    Step({TouchChange{1, TouchPhase::Moved, {580, 100}}});
    // 80 pixels are half the way here, so 160 give the full 1.
    EXPECT_EQ(stick->Axis(), Vector2(0.5f, 0));
    Step({TouchChange{1, TouchPhase::Moved, {500, 900}}});
    // 800 pixels up are far beyond the full way, so the axis is cut to length 1. It is measured
    // from where the finger came down, hence x is 0 again.
    EXPECT_EQ(stick->Axis(), Vector2(0, 1));
    Step({TouchChange{1, TouchPhase::Ended, {500, 900}}});
    EXPECT_TRUE(!stick->IsHeld() && ends == 1 && stick->Axis() == Vector2(0));
}

TEST_F(InputTest, TheAttitudeIsKnownWhileTheGyroscopeIsOn) {
    const Quaternion tilted = Euler(0, 30, 0);
    Step({AttitudeChange{tilted}});
    // Reports that come before an interval is set are passed over, not kept for later.
    EXPECT_EQ(Input::Attitude(), NoRotation);
    Input::SetGyroscopeInterval(0.1f);
    Step({AttitudeChange{tilted}});
    EXPECT_EQ(Input::Attitude(), tilted);
}

TEST_F(InputTest, TheClipboardIsTheProgramsOwnUntilAWindowBringsOne) {
    struct System : TextInput {
        std::string Clipboard() override { return "system"; }
    } system;
    TextInput::Get().SetClipboard("own");
    TextInput::Use(&system);
    EXPECT_EQ(TextInput::Get().Clipboard(), "system");
    // Must come before system goes out of scope, since Use was given a pointer to a local. The
    // text set earlier is still there.
    TextInput::Use(nullptr);
    EXPECT_EQ(TextInput::Get().Clipboard(), "own");
}

/*
 * Turns the touches of a frame into taps, swipes and pinches and tells them through events.
 * Advance walks a copy of the touches, lets Follow judge each finger alone and then FollowPinch
 * two together. The swiping fingers and the running pinch are kept from frame to frame, and they
 * are updated before an event tells of them, because a handler may call SetEnabled(false) in the
 * middle.
 */
#include "engine/input/Gestures.h"

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"

namespace engine {

namespace {

// A finger is never quite still.
constexpr float StillPixels = 5;
constexpr double TapSeconds = 0.3;

}

struct Gestures::State {
    Heard touchStarted, tapped, swipeStarted, swiped, swipeEnded, pinchedIn, pinchedOut, pinchEnded;
    std::vector<int> swiping;
    std::optional<Gesture> pinching;
    float pinchDistance = 0;
    bool areEnabled = true;

    // After the input and the widgets, so that a handler can ask whether a finger is over one.
    PhaseStep step{Phase::Input, [this] { Advance(); }, 20};

    void Advance() {
        // A handler may feed back into the list, and may switch the gestures off.
        const std::vector<Touch> touches = Input::Touches();
        for (const Touch& touch : touches) {
            // A touch that came and went in one frame is still new, so its start is told before
            // its tap.
            if (areEnabled && touch.isNew)
                touchStarted.Raise(GestureOf(touch));
            if (areEnabled)
                Follow(touch);
        }
        if (areEnabled)
            FollowPinch(touches);
    }

    static Gesture GestureOf(const Touch& touch) {
        return {touch.finger, touch.position, touch.startPosition, touch.movement};
    }

    void Follow(const Touch& touch) {
        const Gesture gesture = GestureOf(touch);
        const bool isOver = touch.phase >= TouchPhase::Ended;
        const auto known = std::ranges::find(swiping, touch.finger);
        const bool wasSwiping = known != swiping.end();
        const bool hasLeft = Distance(touch.position, touch.startPosition) > StillPixels;
        // At 3 pixels nothing starts; at 6 a swipe does, and it goes on even if the finger returns
        // to its start. Going far and being lifted within one frame gives neither swipe nor tap.
        if (!wasSwiping && hasLeft && !isOver) {
            swiping.push_back(touch.finger);
            swipeStarted.Raise(gesture);
        } else if (wasSwiping && isOver) {
            swiping.erase(known);
            swipeEnded.Raise(gesture);
        } else if (wasSwiping && touch.movement != Vector2(0)) {
            swiped.Raise(gesture);
        }
        // A touch that began in a frame at 10.0 s and was lifted in the next at 10.5 s counts as 0
        // s, so it is still a tap.
        const bool isShort = Input::LeastDuration(touch) <= TapSeconds;
        if (touch.phase == TouchPhase::Ended && !wasSwiping && !hasLeft && isShort)
            tapped.Raise(gesture);
    }

    void FollowPinch(const std::vector<Touch>& touches) {
        // A lifted finger stays listed for its last frame, so the pinch ends even if another
        // finger comes down at once. A third finger ends it too.
        const bool areTwo =
            touches.size() == 2 && touches[0].phase < TouchPhase::Ended && touches[1].phase < TouchPhase::Ended;
        if (!areTwo) {
            EndPinch();
            return;
        }
        const float distance = Distance(touches[0].position, touches[1].position);
        // The first frame has no earlier distance to compare with. After that, 100 pixels growing
        // to 130 raise pinchedOut with 30.
        const float change = pinching ? distance - pinchDistance : 0;
        pinchDistance = distance;
        const Gesture pinch{touches[0].finger, (touches[0].position + touches[1].position) / 2.0f,
                            (touches[0].startPosition + touches[1].startPosition) / 2.0f, Vector2(0), std::abs(change)};
        pinching = pinch;
        if (change != 0)
            (change < 0 ? pinchedIn : pinchedOut).Raise(pinch);
    }

    void EndPinch() {
        if (const auto ended = std::exchange(pinching, std::nullopt))
            pinchEnded.Raise(*ended);
    }

    void EndAll() {
        // Both ends empty their record before they raise, so a handler that gets here again ends
        // nothing twice.
        EndPinch();
        for (const int finger : std::exchange(swiping, {}))
            swipeEnded.Raise({finger, Input::PointerPosition(), Input::PointerPosition()});
    }
};

Gestures::State& Gestures::Now() {
    return Service<State>::Get();
}

Gestures::Heard& Gestures::TouchStarted() {
    return Now().touchStarted;
}
Gestures::Heard& Gestures::Tapped() {
    return Now().tapped;
}
Gestures::Heard& Gestures::SwipeStarted() {
    return Now().swipeStarted;
}
Gestures::Heard& Gestures::Swiped() {
    return Now().swiped;
}
Gestures::Heard& Gestures::SwipeEnded() {
    return Now().swipeEnded;
}
Gestures::Heard& Gestures::PinchedIn() {
    return Now().pinchedIn;
}
Gestures::Heard& Gestures::PinchedOut() {
    return Now().pinchedOut;
}
Gestures::Heard& Gestures::PinchEnded() {
    return Now().pinchEnded;
}

void Gestures::SetEnabled(bool areEnabled) {
    // Must come before the flag changes: Advance follows nothing while switched off, so a running
    // swipe would hear no end.
    if (!areEnabled)
        Now().EndAll();
    Now().areEnabled = areEnabled;
}

}

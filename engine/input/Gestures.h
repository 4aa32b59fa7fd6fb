#pragma once

#include "engine/input/Input.h"
#include "engine/life/Event.h"

namespace engine {

struct Gesture {
    int finger = 0;
    Vector2 position{0}, startPosition{0};
    // Of this frame.
    Vector2 swipe{0};
    // How far two fingers came together or apart in this frame; never negative.
    float pinch = 0;
};

// What fingers do, told in the input phase. Each finger swipes by itself, also while two of them pinch.
class Gestures {
public:
    using Heard = Event<const Gesture&>;

    static Heard& TouchStarted();
    // A short touch that stayed where it was.
    static Heard& Tapped();
    static Heard& SwipeStarted();
    static Heard& Swiped();
    static Heard& SwipeEnded();
    static Heard& PinchedIn();
    static Heard& PinchedOut();
    static Heard& PinchEnded();

    // While switched off nothing is told; a running swipe or pinch ends first.
    static void SetEnabled(bool areEnabled);

private:
    struct State;
    static State& Now();
};

}

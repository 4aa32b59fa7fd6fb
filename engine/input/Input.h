#pragma once

#include "engine/input/InputEvent.h"

namespace engine {

struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 position{0}, startPosition{0};
    // Of this frame.
    Vector2 movement{0};
    double startTime = 0; // unscaled
    // Came down in this frame; it may have been lifted again.
    bool isNew = true;
};

// What the player's hands do, as of this frame. The first finger also counts as the left mouse button and moves the
// pointer; a held left button also counts as a finger, so that touch code works with a mouse.
class Input {
public:
    // The finger that the mouse stands for.
    static constexpr int MouseFinger = -1;

    // Takes effect when the next input phase begins. A window reports real mouse and touch events only, none that the
    // system derives from the other kind.
    static void Feed(InputEvent event);
    // Of this frame, in order.
    static const std::vector<InputEvent>& Events();

    static bool IsHeld(Key key);
    static bool WentDown(Key key);
    static bool WentUp(Key key);
    // Keys and mouse buttons.
    static bool IsAnyHeld();

    static bool IsButtonHeld(int button);
    static bool ButtonWentDown(int button);
    static bool ButtonWentUp(int button);
    static Vector2 PointerPosition();
    // What moved it last: a finger, or the mouse.
    static int PointerFinger();
    // The latest press of the left button, while it lasts and in the frame of its end. Null in between.
    static const Touch* PointerPress();
    // Whether the system's pointer is seen over the window.
    static bool IsPointerShown();
    static void ShowPointer(bool isShown);
    static Vector2 Wheel();

    // A finger that was lifted stays for the rest of its frame.
    static const std::vector<Touch>& Touches();
    // It was down for at least so many seconds until now. Systems report what happened since the last frame without its
    // time: what is short stays short, however long the frames are.
    static double LeastDuration(const Touch& touch);

    // "Mouse X" and "Mouse Y" are a tenth of the pixels that the pointer moved; "Horizontal" and "Vertical" run from
    // -1 to 1 and follow the arrow keys and W, A, S, D within a third of a second. 0 for an unknown name.
    static float Axis(std::string_view name);
    // At once.
    static float RawAxis(std::string_view name);
    // "Cancel" and "Submit".
    static bool NamedButtonWentDown(std::string_view name);

    // No rotation where there is no gyroscope, and before the first report.
    static Quaternion Attitude();
    // How often the device reports it; 0 switches the gyroscope off, as it is at first.
    static void SetGyroscopeInterval(float seconds);

private:
    struct State;
    static State& Now();
};

}

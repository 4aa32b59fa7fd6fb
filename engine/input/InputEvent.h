#pragma once

#include "engine/base/Math.h"
#include "engine/input/Key.h"

// What a window reports and what tests make up. Positions are screen pixels from the lower left corner.
namespace engine {

enum class TouchPhase { Began, Moved, Resting, Ended, Cancelled };

struct KeyChange {
    Key key = Key::None;
    bool isDown = true;
    // The system repeats a held key.
    bool isRepeat = false;
};
struct TypedText {
    std::string text;
};
// What an input method shows before it is chosen; empty when that ends.
struct ComposedText {
    std::string text;
    // In characters.
    int cursor = 0;
};
struct MouseMove {
    Vector2 position{0};
};
// 0 is the left button, 1 the right one, 2 the middle one.
struct MouseButton {
    int button = 0;
    bool isDown = true;
};
// Up and right are positive.
struct WheelTurn {
    Vector2 steps{0};
};
struct TouchChange {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 position{0};
};
// How the device is held, while the gyroscope is on.
struct AttitudeChange {
    Quaternion attitude = NoRotation;
};
// Keys, buttons and fingers that were down are up from here on.
struct FocusLoss {};

using InputEvent = std::variant<KeyChange, TypedText, ComposedText, MouseMove, MouseButton, WheelTurn, TouchChange,
                                AttitudeChange, FocusLoss>;

}

/*
 * Collects what windows and tests feed in and turns it, once a frame, into a state that stays the
 * same until the next input phase. Feed only queues; Advance clears what belongs to the last
 * frame, applies the queued events in order through the Take overloads and then moves the key
 * axes. The public methods mostly read that state. Mouse and touch are merged here: the leading
 * finger drives button 0 and the pointer, and the left mouse button drives a touch of its own.
 */
#include "engine/input/Input.h"

#include <bitset>

#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"

namespace engine {

namespace {

// Buttons 0 to 7 are kept; changes to others are dropped and asking for them gives false.
constexpr int ButtonCount = 8;
constexpr float UnitsPerPixel = 0.1f;
// Of a key axis, a second.
constexpr float AxisSpeed = 3;

struct KeyAxis {
    std::string_view name;
    Key less[2], more[2];
};
constexpr KeyAxis KeyAxes[] = {
    {"Horizontal", {Key::ArrowLeft, Key::A}, {Key::ArrowRight, Key::D}},
    {"Vertical", {Key::ArrowDown, Key::S}, {Key::ArrowUp, Key::W}},
};

struct NamedButton {
    std::string_view name;
    Key keys[3];
};
constexpr NamedButton NamedButtons[] = {
    {"Cancel", {Key::Escape}},
    {"Submit", {Key::Return, Key::KeypadEnter, Key::Space}},
};

// Numbers come from scripts and settings: one that is unknown is never down.
template <std::size_t Size>
bool IsSet(const std::bitset<Size>& bits, int number) {
    return number >= 0 && static_cast<std::size_t>(number) < Size && bits[static_cast<std::size_t>(number)];
}
template <std::size_t Size>
bool IsSet(const std::bitset<Size>& bits, Key key) {
    return IsSet(bits, static_cast<int>(key));
}

template <std::size_t Size>
struct Switches {
    std::bitset<Size> held, wentDown, wentUp;

    // A report that changes nothing is ignored, so the repeats of a held key do not count as going
    // down again. A key pressed and released within one frame ends up not held, but in both
    // wentDown and wentUp. A negative number turns into a huge one in the cast and is dropped as
    // well.
    void Set(std::size_t number, bool isDown) {
        if (number >= Size || held[number] == isDown)
            return;
        held[number] = isDown;
        (isDown ? wentDown : wentUp)[number] = true;
    }
    void ReleaseAll() {
        // Has to precede the reset, which forgets which ones were held.
        wentUp |= held;
        held.reset();
    }
    void BeginFrame() {
        wentDown.reset();
        wentUp.reset();
    }
};

// The result points into the table itself, so a caller can subtract the table's start to get the
// row's index. Null when no name matches exactly.
template <class Row, std::size_t Size>
const Row* FindRow(const Row (&rows)[Size], std::string_view name) {
    const auto found = std::ranges::find(rows, name, &Row::name);
    return found == std::end(rows) ? nullptr : found;
}

}

struct Input::State {
    // Feed appends to the first, readers see the second. An event fed while a frame is handled
    // therefore waits for the next one and does not disturb a loop over Events().
    std::vector<InputEvent> waiting, events;
    Switches<static_cast<std::size_t>(Key::Count)> keys;
    Switches<ButtonCount> buttons;
    std::vector<Touch> touches;
    // Whose finger moves the pointer.
    std::optional<int> leadingFinger;
    int pointerFinger = MouseFinger;
    Vector2 pointer{0}, pointerAtStart{0}, wheel{0};
    bool isPointerShown = true;
    float axes[std::size(KeyAxes)] = {};
    Quaternion attitude = NoRotation;
    float gyroscopeInterval = 0;
    // Of this frame and of the one before.
    double time = 0, timeBefore = 0;

    PhaseStep step{Phase::Input, [this] { Advance(); }};

    void Advance() {
        // LeastDuration needs the time of the frame before, so it is saved before the new one
        // replaces it.
        timeBefore = std::exchange(time, Clock::UnscaledTime());
        keys.BeginFrame();
        buttons.BeginFrame();
        wheel = Vector2(0);
        pointerAtStart = pointer;
        // Touches that ended were kept for one frame so that everybody could see them; now they
        // go. The others rest unless an event below says otherwise.
        std::erase_if(touches, [](const Touch& touch) { return touch.phase >= TouchPhase::Ended; });
        for (Touch& touch : touches) {
            touch.phase = TouchPhase::Resting;
            touch.movement = Vector2(0);
            touch.isNew = false;
        }
        events.clear();
        events.swap(waiting);
        for (const InputEvent& event : events)
            std::visit([this](const auto& change) { Take(change); }, event);
        // After the events, so that a key pressed in this frame already moves its axis.
        for (std::size_t i = 0; i < std::size(KeyAxes); ++i)
            axes[i] = Follow(axes[i], Raw(KeyAxes[i]));
    }

    void Take(const KeyChange& change) { keys.Set(static_cast<std::size_t>(change.key), change.isDown); }
    void Take(const TypedText&) {}
    void Take(const ComposedText&) {}
    void Take(const WheelTurn& turn) { wheel += turn.steps; }
    void Take(const MouseMove& move) {
        pointer = move.position;
        pointerFinger = MouseFinger;
        // Button 0 may be held by a finger instead of the mouse; without a leading finger it is
        // the mouse's.
        if (buttons.held[0] && !leadingFinger)
            MoveTouch(MouseFinger, TouchPhase::Moved, pointer);
    }
    void Take(const MouseButton& change) {
        buttons.Set(static_cast<std::size_t>(change.button), change.isDown);
        pointerFinger = MouseFinger;
        if (change.button == 0)
            MoveTouch(MouseFinger, change.isDown ? TouchPhase::Began : TouchPhase::Ended, pointer);
    }
    void Take(const TouchChange& change) {
        MoveTouch(change.finger, change.phase, change.position);
        // Only a finger that comes down can take the lead. When the leading one is lifted, another
        // that is still down does not inherit it; the next new one does.
        if (change.phase == TouchPhase::Began && !leadingFinger) {
            leadingFinger = change.finger;
            // A finger comes from nowhere: its first place is no movement.
            pointer = pointerAtStart = change.position;
            buttons.Set(0, true);
        }
        if (leadingFinger != change.finger)
            return;
        pointer = change.position;
        pointerFinger = change.finger;
        if (change.phase >= TouchPhase::Ended) {
            buttons.Set(0, false);
            leadingFinger.reset();
        }
    }
    void Take(const AttitudeChange& change) {
        if (gyroscopeInterval > 0)
            attitude = change.attitude;
    }
    // The touches are cancelled rather than erased, so that their end can be seen for this frame.
    // Later reports of those fingers are dropped until they come down again.
    void Take(const FocusLoss&) {
        keys.ReleaseAll();
        buttons.ReleaseAll();
        for (Touch& touch : touches)
            touch.phase = TouchPhase::Cancelled;
        leadingFinger.reset();
    }

    // Only touches that are still down match: a finger lifted and set down again within a frame
    // gets a second entry. Moves of one frame add up, so 3 and then 4 pixels to the right give a
    // movement of 7. A move or an end of an unknown finger does nothing.
    void MoveTouch(int finger, TouchPhase phase, Vector2 position) {
        const auto known = std::ranges::find_if(touches, [finger](const Touch& touch) {
            return touch.finger == finger && touch.phase < TouchPhase::Ended;
        });
        if (phase == TouchPhase::Began && known == touches.end()) {
            touches.push_back({finger, phase, position, position, Vector2(0), Clock::UnscaledTime()});
        } else if (known != touches.end()) {
            known->movement += position - known->position;
            known->position = position;
            // Who comes and moves in one frame has begun.
            if (phase >= TouchPhase::Ended || known->phase != TouchPhase::Began)
                known->phase = phase;
        }
    }

    bool IsHeld(const Key (&either)[2]) const { return IsSet(keys.held, either[0]) || IsSet(keys.held, either[1]); }
    // 1, 0 or -1; holding both directions gives 0.
    float Raw(const KeyAxis& axis) const {
        return static_cast<float>(IsHeld(axis.more)) - static_cast<float>(IsHeld(axis.less));
    }
    // Turning round starts from rest.
    static float Follow(float value, float target) {
        // In a frame of 0.02 s the step is 0.06: from 0.5, letting go gives 0.44, while pressing
        // the opposite key drops to 0 first and gives -0.06.
        return MoveTowards(value * target < 0 ? 0 : value, target, AxisSpeed * Clock::UnscaledFrameTime());
    }
};

Input::State& Input::Now() {
    return Service<State>::Get();
}

void Input::Feed(InputEvent event) {
    Now().waiting.push_back(std::move(event));
}

const std::vector<InputEvent>& Input::Events() {
    return Now().events;
}

bool Input::IsHeld(Key key) {
    return IsSet(Now().keys.held, key);
}
bool Input::WentDown(Key key) {
    return IsSet(Now().keys.wentDown, key);
}
bool Input::WentUp(Key key) {
    return IsSet(Now().keys.wentUp, key);
}
// The leading finger counts as well, since it holds button 0.
bool Input::IsAnyHeld() {
    return Now().keys.held.any() || Now().buttons.held.any();
}

bool Input::IsButtonHeld(int button) {
    return IsSet(Now().buttons.held, button);
}
bool Input::ButtonWentDown(int button) {
    return IsSet(Now().buttons.wentDown, button);
}
bool Input::ButtonWentUp(int button) {
    return IsSet(Now().buttons.wentUp, button);
}
Vector2 Input::PointerPosition() {
    return Now().pointer;
}

int Input::PointerFinger() {
    return Now().pointerFinger;
}
// Searched from the back, because a quick second press can share the list with the first, which
// ended in the same frame. The pointer leads into the list of touches, so do not keep it beyond
// the frame.
const Touch* Input::PointerPress() {
    const std::vector<Touch>& touches = Now().touches;
    const auto last = std::find_if(touches.rbegin(), touches.rend(),
                                   [](const Touch& touch) { return touch.finger == PointerFinger(); });
    return last == touches.rend() ? nullptr : &*last;
}
bool Input::IsPointerShown() {
    return Now().isPointerShown;
}
void Input::ShowPointer(bool isShown) {
    Now().isPointerShown = isShown;
}
Vector2 Input::Wheel() {
    return Now().wheel;
}

const std::vector<Touch>& Input::Touches() {
    return Now().touches;
}

// Counts to the frame before this one, the last moment at which the touch was surely still down.
// For a touch that began in this frame the result is negative.
double Input::LeastDuration(const Touch& touch) {
    return Now().timeBefore - touch.startTime;
}

float Input::Axis(std::string_view name) {
    const KeyAxis* const axis = FindRow(KeyAxes, name);
    // Only key axes are smoothed; the mouse axes and unknown names are left to RawAxis.
    return axis ? Now().axes[axis - KeyAxes] : RawAxis(name);
}

float Input::RawAxis(std::string_view name) {
    // Measured from where the pointer was when the frame began: 25 pixels to the right give 2.5.
    if (name == "Mouse X")
        return (Now().pointer.x - Now().pointerAtStart.x) * UnitsPerPixel;
    if (name == "Mouse Y")
        return (Now().pointer.y - Now().pointerAtStart.y) * UnitsPerPixel;
    const KeyAxis* const axis = FindRow(KeyAxes, name);
    return axis ? Now().Raw(*axis) : 0;
}

bool Input::NamedButtonWentDown(std::string_view name) {
    const NamedButton* const button = FindRow(NamedButtons, name);
    // Rows may list fewer than three keys, and None must not trigger a button.
    return button && std::any_of(std::begin(button->keys), std::end(button->keys),
                                 [](Key key) { return key != Key::None && WentDown(key); });
}

Quaternion Input::Attitude() {
    return Now().attitude;
}
// A negative interval counts as 0. From then on reports are ignored and Attitude() keeps its last
// value.
void Input::SetGyroscopeInterval(float seconds) {
    Now().gyroscopeInterval = std::max(seconds, 0.0f);
}

}

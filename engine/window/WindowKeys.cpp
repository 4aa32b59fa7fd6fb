/*
 * Translates SDL's key codes into the engine's keys: ASCII codes are taken over as they are, and
 * the others are looked up in a table of runs.
 */
#include "engine/window/WindowKeys.h"

#include <SDL_keycode.h>

namespace engine {

namespace {

// Both ends belong to the run, and `key` is the one for `from`. A run may be joined only where
// both numberings go up in step, which is why keypad 0, which follows 9 in SDL, has its own entry.
struct KeyRange {
    std::int32_t from, to;
    Key key;
};

// Runs of keys that follow one another in both numberings.
constexpr KeyRange Ranges[] = {
    {SDLK_KP_1, SDLK_KP_9, static_cast<Key>(static_cast<int>(Key::Keypad0) + 1)},
    {SDLK_KP_0, SDLK_KP_0, Key::Keypad0},
    {SDLK_KP_PERIOD, SDLK_KP_PERIOD, Key::KeypadPeriod},
    {SDLK_KP_DIVIDE, SDLK_KP_ENTER, Key::KeypadDivide},
    {SDLK_KP_EQUALS, SDLK_KP_EQUALS, Key::KeypadEquals},
    {SDLK_UP, SDLK_UP, Key::ArrowUp},
    {SDLK_DOWN, SDLK_DOWN, Key::ArrowDown},
    {SDLK_RIGHT, SDLK_RIGHT, Key::ArrowRight},
    {SDLK_LEFT, SDLK_LEFT, Key::ArrowLeft},
    {SDLK_INSERT, SDLK_INSERT, Key::Insert},
    {SDLK_HOME, SDLK_HOME, Key::Home},
    {SDLK_END, SDLK_END, Key::End},
    {SDLK_PAGEUP, SDLK_PAGEUP, Key::PageUp},
    {SDLK_PAGEDOWN, SDLK_PAGEDOWN, Key::PageDown},
    {SDLK_F1, SDLK_F12, Key::F1},
    {SDLK_F13, SDLK_F15, static_cast<Key>(static_cast<int>(Key::F1) + 12)},
    {SDLK_NUMLOCKCLEAR, SDLK_NUMLOCKCLEAR, Key::NumLock},
    {SDLK_CAPSLOCK, SDLK_CAPSLOCK, Key::CapsLock},
    {SDLK_SCROLLLOCK, SDLK_SCROLLLOCK, Key::ScrollLock},
    {SDLK_RSHIFT, SDLK_RSHIFT, Key::RightShift},
    {SDLK_LSHIFT, SDLK_LSHIFT, Key::LeftShift},
    {SDLK_RCTRL, SDLK_RCTRL, Key::RightControl},
    {SDLK_LCTRL, SDLK_LCTRL, Key::LeftControl},
    {SDLK_RALT, SDLK_RALT, Key::RightAlt},
    {SDLK_LALT, SDLK_LALT, Key::LeftAlt},
    {SDLK_RGUI, SDLK_RGUI, Key::RightCommand},
    {SDLK_LGUI, SDLK_LGUI, Key::LeftCommand},
    {SDLK_PRINTSCREEN, SDLK_PRINTSCREEN, Key::PrintScreen},
    {SDLK_PAUSE, SDLK_PAUSE, Key::Pause},
};

}

Key KeyFromSystem(std::int32_t code) {
    // SDL's code for a printing key is its character. Zero, the unknown key, matches no run and
    // ends as Key::None, as does a letter such as é with 233.
    if (code > 0 && code < 128)
        return static_cast<Key>(code);
    for (const auto& [from, to, key] : Ranges) {
        // SDLK_KP_3 lies 2 past SDLK_KP_1, so it gives Keypad0 + 1 + 2, the keypad's 3.
        if (code >= from && code <= to)
            return static_cast<Key>(static_cast<int>(key) + code - from);
    }
    return Key::None;
}

}

#pragma once

#include "engine/base/Math.h"

namespace engine {

// What typing needs from the system: its clipboard, and its input method for composed texts. A window puts its own in
// place while it is open; without one the clipboard is the program's own.
class TextInput {
public:
    TextInput() = default;
    TextInput(const TextInput&) = delete;
    TextInput& operator=(const TextInput&) = delete;
    virtual ~TextInput() = default;

    // A text field is being written in; `field`, in screen pixels, is where composed text shows.
    virtual void Begin(const Rect& /*field*/) {}
    virtual void End() {}
    virtual std::string Clipboard() { return m_clipboard; }
    virtual void SetClipboard(const std::string& text) { m_clipboard = text; }

    static TextInput& Get();
    // None restores the program's own.
    static void Use(TextInput* system);

private:
    std::string m_clipboard;
};

}

#pragma once

#include "engine/frame/Frame.h"
#include "tests/support/Patience.h"

// A display that nobody sees, with a mouse and a keyboard that tests move. It is the display of this program while it
// lives. Points are pixels from the upper left corner.
class VirtualDisplay {
public:
    static constexpr int Width = 1280, Height = 800;

    VirtualDisplay();
    ~VirtualDisplay();
    VirtualDisplay(const VirtualDisplay&) = delete;
    VirtualDisplay& operator=(const VirtualDisplay&) = delete;

    // False where there is no X server to start.
    bool IsThere() const { return m_connection != nullptr; }

    void MovePointer(int x, int y);
    // As a click on its cross does; the display has one window at most.
    void CloseWindow();
    // 1 is the left button, 2 the middle one, 3 the right one, 4 and 5 turn the wheel.
    void PressButton(int button, bool isDown);
    void Click(int button = 1);
    // By the name that X gives the key: "a", "Return", "Shift_L".
    void PressKey(const char* name, bool isDown);
    void TypeKey(const char* name);
    // Letters, digits and blanks.
    void TypeText(std::string_view text);

private:
    int m_server = -1;
    void* m_connection = nullptr;
};

// Frames until something has happened: the display takes its time.
template <class Condition>
bool Wait(Condition hasHappened) {
    for (Patience patience; patience.Lasts();) {
        engine::Frame::Step(0.01);
        if (hasHappened())
            return true;
    }
    return false;
}

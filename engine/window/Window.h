#pragma once

#include "engine/frame/Frame.h"
#include "engine/input/InputEvent.h"
#include "engine/life/Event.h"
#include "engine/opengl/OpenGl.h"

struct SDL_Window;
union SDL_Event;

namespace engine {

// The numbers are fixed: preferences hold them.
enum class WindowState { Restored = 1, Minimised = 2, Maximised = 3 };

struct WindowSettings {
    std::string title = "Ombrin";
    int width = 1280, height = 720;
};

// The one window of the program. It shows the screen, feeds the input and lends its clipboard and input method while it
// lives. Positions reach the input in pixels of the screen, however large the window is.
class Window {
public:
    // None, with a log line, where there is no display; then MakeOffscreenOpenGl still draws.
    static std::unique_ptr<Window> Open(const WindowSettings& settings);
    // None where nobody looks.
    static Window* Current();
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // The player closed it; nothing happens by itself.
    bool WantsToClose() const { return m_wantsToClose; }
    void SetState(WindowState state);

private:
    class SystemText;
    explicit Window(SDL_Window* window);

    void TakeEvents();
    void Take(const SDL_Event& event);
    void TakeWindowEvent(const SDL_Event& event);
    // The screen follows the window.
    void Resized();
    // The system took the context with all that was in it; assets travel again when they are next drawn.
    void RenewGraphics();
    Vector2 ToScreen(float x, float y) const;
    int FingerNumber(std::int64_t systemFinger, bool isDown);

    SDL_Window* m_window;
    std::unique_ptr<SystemText> m_text;
    bool m_wantsToClose = false;
    // By our number; the system's are arbitrary.
    std::vector<std::optional<std::int64_t>> m_fingers;
    PhaseStep m_events;
};

}

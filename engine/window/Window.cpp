/*
 * Opens a window with an OpenGL ES context through SDL, hands the context to the graphics, and
 * turns SDL's events into input and notices for the screen and the scene. Window::Open gets
 * everything ready step by step and builds the Window only when all of it worked; the constructor
 * then hooks TakeEvents into the input phase. There each polled event goes through Take, and
 * window events go on to TakeWindowEvent. Mouse positions pass through ToScreen, which relies on
 * the screen size that Resized sets.
 */
#include "engine/window/Window.h"

#include <cmath>

#include <SDL.h>

#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Memory.h"
#include "engine/graphics/Graphics.h"
#include "engine/input/Input.h"
#include "engine/input/TextInput.h"
#include "engine/object/ObjectWorld.h"
#include "engine/window/WindowKeys.h"

namespace engine {

namespace {

// Owns the context but only borrows the window, so the window has to outlive it. The context may
// be null after construction, so IsThere is asked before the object is handed on.
class WindowContext final : public GlContext {
public:
    explicit WindowContext(SDL_Window* window) : m_window(window), m_context(SDL_GL_CreateContext(window)) {}
    ~WindowContext() override { SDL_GL_DeleteContext(m_context); }

    bool IsThere() const { return m_context != nullptr; }
    void MakeCurrent() override { SDL_GL_MakeCurrent(m_window, m_context); }
    std::pair<int, int> WindowSize() const override {
        int width = 0, height = 0;
        SDL_GL_GetDrawableSize(m_window, &width, &height);
        return {width, height};
    }
    void Swap() override { SDL_GL_SwapWindow(m_window); }

private:
    SDL_Window* m_window;
    SDL_GLContext m_context;
};

Window* s_current = nullptr;

// What SDL falls back to where there is no display.
bool IsSeen(std::string_view driver) {
    return driver != "offscreen" && driver != "dummy" && driver != "evdev";
}

// SDL counts the middle button as the second and the right one as the third.
int ButtonNumber(std::uint8_t button) {
    // Left 1 gives 0, right 3 gives 1, middle 2 stays 2, and the further buttons 4 and 5 give 3
    // and 4.
    return button == SDL_BUTTON_RIGHT ? 1 : button == SDL_BUTTON_MIDDLE ? 2 : button - 1;
}

}

class Window::SystemText final : public TextInput {
public:
    SystemText() { Use(this); }
    ~SystemText() override { Use(nullptr); }

    void Begin(const Rect& field) override {
        const float scale = Screen::FullSize().x / static_cast<float>(Screen::Width());
        // SDL measures from the upper edge and the field from the lower one: on a screen 720 high,
        // a field whose top is at 700 starts 20 below the upper edge.
        const float top = static_cast<float>(Screen::Height()) - field.Top();
        const SDL_Rect place{static_cast<int>(field.x * scale), static_cast<int>(top * scale),
                             static_cast<int>(field.width * scale), static_cast<int>(field.height * scale)};
        SDL_SetTextInputRect(&place);
        SDL_StartTextInput();
    }
    void End() override { SDL_StopTextInput(); }
    std::string Clipboard() override {
        char* const text = SDL_GetClipboardText();
        const std::string copy = text ? text : "";
        SDL_free(text);
        return copy;
    }
    void SetClipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }
};

std::unique_ptr<Window> Window::Open(const WindowSettings& settings) {
    // Without these two hints SDL makes mouse events out of touches and the other way round, and
    // one press would reach the input twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    // With this hint long compositions arrive as SDL_TEXTEDITING_EXT, which Take handles apart.
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetMainReady();
    // The error is read before the subsystem is shut down, because shutting it down may overwrite
    // the text.
    const auto fail = [](std::string_view step) {
        LogWarning("{0}: {1}", step, SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return nullptr;
    };
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        return fail("No display");
    // Starting can succeed with a driver that shows nothing, which counts as no display here.
    // SDL_SetError puts the reason where `fail` reads it.
    if (const std::string driver = SDL_GetCurrentVideoDriver(); !IsSeen(driver)) {
        SDL_SetError("only \"%s\", which nobody sees", driver.c_str());
        return fail("No display");
    }
    // The attributes count only for windows and contexts made afterwards, so they come before
    // SDL_CreateWindow.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    constexpr std::uint32_t Flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    SDL_Window* const window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                                settings.width, settings.height, Flags);
    if (!window)
        return fail("No window");
    auto context = std::make_unique<WindowContext>(window);
    if (!context->IsThere()) {
        SDL_DestroyWindow(window);
        return fail("No OpenGL in the window");
    }
    auto backend = MakeOpenGl(std::move(context));
    Device::SetGraphics(backend->DeviceName());
    Graphics::Use(std::move(backend));
    // Applies to the current context, so it has to follow its creation. Swap then waits for the
    // display's refresh.
    SDL_GL_SetSwapInterval(1);
    return std::unique_ptr<Window>(new Window(window));
}

// m_events is the last member, so it is built after the others and destroyed before them. Its
// callback holds `this`, which ties the Window to its address.
Window::Window(SDL_Window* window)
    : m_window(window), m_text(std::make_unique<SystemText>()), m_events(
                                                                    Phase::Input, [this] { TakeEvents(); }, -100) {
    Resized();
    // SDL may start with text input switched on; it stays off until SystemText::Begin asks for it.
    SDL_StopTextInput();
    s_current = this;
}

Window* Window::Current() {
    return s_current;
}

Window::~Window() {
    s_current = nullptr;
    // TakeEvents may have left the screen marked unseen, and after this nobody would mark it seen
    // again.
    Screen::SetSeen(true);
    // Its context goes before the window.
    Graphics::Use(nullptr);
    // Taken out of use while SDL's video part still runs; as a plain member it would go only after
    // the shutdown below.
    m_text.reset();
    SDL_DestroyWindow(m_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::SetState(WindowState state) {
    if (state == WindowState::Maximised)
        SDL_MaximizeWindow(m_window);
    else if (state == WindowState::Minimised)
        SDL_MinimizeWindow(m_window);
    else
        SDL_RestoreWindow(m_window);
}

// Turns window units counted from the top left into screen pixels counted from the bottom left.
// With a window of 640x360 and a screen of 1280x720, (100, 0) gives (200, 718), and the lowest
// row, 359, gives 0. A size of zero is taken as 1 for the division.
Vector2 Window::ToScreen(float x, float y) const {
    int width = 0, height = 0;
    SDL_GetWindowSize(m_window, &width, &height);
    const auto screenWidth = static_cast<float>(Screen::Width()), screenHeight = static_cast<float>(Screen::Height());
    const float scaleX = screenWidth / static_cast<float>(std::max(width, 1));
    const float scaleY = screenHeight / static_cast<float>(std::max(height, 1));
    return {x * scaleX, (static_cast<float>(height - 1) - y) * scaleY};
}

// Gives each finger the lowest free place and keeps it there until it lifts. If A and B go down
// they get 0 and 1; when A lifts, its 0 is free for the next finger, while B stays 1.
int Window::FingerNumber(std::int64_t systemFinger, bool isDown) {
    const auto known = std::ranges::find(m_fingers, systemFinger);
    const auto place = known != m_fingers.end() ? known : std::find(m_fingers.begin(), m_fingers.end(), std::nullopt);
    // Worked out before the list grows, since emplace_back may move the elements and void `place`.
    const auto number = static_cast<int>(place - m_fingers.begin());
    if (place == m_fingers.end())
        m_fingers.emplace_back();
    m_fingers[static_cast<std::size_t>(number)] = isDown ? std::optional(systemFinger) : std::nullopt;
    return number;
}

void Window::TakeEvents() {
    // The two sides are equal just when the screen saver is on although it should be off, or off
    // although it may run. SDL is thus called only on a change; the pointer below works alike.
    if (Device::KeepsAwake() == (SDL_IsScreenSaverEnabled() == SDL_TRUE))
        Device::KeepsAwake() ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    if (Input::IsPointerShown() != (SDL_ShowCursor(SDL_QUERY) == SDL_ENABLE))
        SDL_ShowCursor(Input::IsPointerShown() ? SDL_ENABLE : SDL_DISABLE);
    SDL_Event event;
    while (SDL_PollEvent(&event))
        Take(event);
    Screen::SetSeen(!(SDL_GetWindowFlags(m_window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)));
}

void Window::Take(const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT:
        m_wantsToClose = true;
        break;
    case SDL_WINDOWEVENT:
        TakeWindowEvent(event);
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        Input::Feed(KeyChange{KeyFromSystem(event.key.keysym.sym), event.type == SDL_KEYDOWN, event.key.repeat != 0});
        break;
    case SDL_TEXTINPUT:
        Input::Feed(TypedText{event.text.text});
        break;
    case SDL_TEXTEDITING:
        Input::Feed(ComposedText{event.edit.text, event.edit.start});
        break;
    // What is longer than the usual record can hold.
    case SDL_TEXTEDITING_EXT:
        Input::Feed(ComposedText{event.editExt.text, event.editExt.start});
        // Unlike the array inside the usual record, this text was allocated by SDL for the
        // receiver, who frees it once it has been fed.
        SDL_free(event.editExt.text);
        break;
    case SDL_MOUSEMOTION:
        Input::Feed(MouseMove{ToScreen(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y))});
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        // The place goes first, so that the button counts where it was pressed even if no motion
        // came before.
        Input::Feed(MouseMove{ToScreen(static_cast<float>(event.button.x), static_cast<float>(event.button.y))});
        Input::Feed(MouseButton{ButtonNumber(event.button.button), event.type == SDL_MOUSEBUTTONDOWN});
        break;
    case SDL_MOUSEWHEEL:
        Input::Feed(WheelTurn{{event.wheel.preciseX, event.wheel.preciseY}});
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
        // SDL gives fingers as fractions of the window from the top left, so they need no
        // ToScreen: 0.25 from the top on a screen 720 high is 540.
        const Vector2 place(event.tfinger.x * static_cast<float>(Screen::Width()),
                            (1 - event.tfinger.y) * static_cast<float>(Screen::Height()));
        const TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                                 : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                              : TouchPhase::Moved;
        Input::Feed(TouchChange{FingerNumber(event.tfinger.fingerId, event.type != SDL_FINGERUP), phase, place});
        break;
    }
    case SDL_APP_WILLENTERBACKGROUND:
    case SDL_APP_DIDENTERFOREGROUND:
        ObjectWorld::TellPause(event.type == SDL_APP_WILLENTERBACKGROUND);
        break;
    case SDL_RENDER_DEVICE_RESET:
        RenewGraphics();
        break;
    case SDL_APP_LOWMEMORY:
        Memory::RunsLow().Raise();
        break;
    default:
        break;
    }
}

void Window::TakeWindowEvent(const SDL_Event& event) {
    switch (event.window.event) {
    case SDL_WINDOWEVENT_CLOSE:
        m_wantsToClose = true;
        break;
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        Resized();
        break;
    // The last place inside would leave a button lit.
    case SDL_WINDOWEVENT_LEAVE: {
        int x = 0, y = 0, left = 0, top = 0;
        // The pointer is already outside, so its place on the desktop is taken, less the window's
        // own. A pointer at (50, 80) beside a window at (100, 100) gives (-50, -20), which
        // ToScreen doesn't clamp.
        SDL_GetGlobalMouseState(&x, &y);
        SDL_GetWindowPosition(m_window, &left, &top);
        Input::Feed(MouseMove{ToScreen(static_cast<float>(x - left), static_cast<float>(y - top))});
        break;
    }
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        ObjectWorld::TellFocus(true);
        break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        Input::Feed(FocusLoss{});
        ObjectWorld::TellFocus(false);
        break;
    default:
        break;
    }
}

void Window::Resized() {
    int width = 0, height = 0;
    // Pixels, not window units: on a dense display there are more of them than SDL_GetWindowSize
    // tells.
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    // Some systems take a minimised window's size away.
    if (width > 0 && height > 0)
        Screen::SetSize(width, height);
}

void Window::RenewGraphics() {
    auto context = std::make_unique<WindowContext>(m_window);
    // Without a new context the graphics in use are left as they are.
    if (!context->IsThere())
        return LogError("The graphics device was reset and gives no new context: {0}", SDL_GetError());
    LogWarning("The graphics device was reset");
    Graphics::Use(MakeOpenGl(std::move(context)));
}

}

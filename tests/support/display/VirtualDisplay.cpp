/*
 * Starts an Xvfb server as a child process, connects to it through Xlib and turns the calls of a
 * test into mouse and keyboard input. The constructor puts the server's number into DISPLAY, so
 * the object has to exist before the program opens its window. The input methods use the
 * connection as it is, so IsThere must be true before they are called. Each of them ends with
 * XSync: the server has then handled the request, but the program still needs frames to see the
 * event.
 */
#include "tests/support/display/VirtualDisplay.h"

#include <X11/Xlib.h>
#include <X11/extensions/XTest.h>
#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

// Drivers and system libraries that come with a window keep memory to the end. The sanitizer's search for leaks cannot
// tell theirs from ours, so it is off in programs that open one.
extern "C" int __lsan_is_turned_off() {
    return 1;
}

namespace {

Display* From(void* connection) {
    return static_cast<Display*>(connection);
}

// Starts the server on a free number, which it writes to a pipe once it is ready. Empty when it does not start.
std::string StartServer(int& process) {
    int pipeEnds[2];
    if (pipe(pipeEnds) != 0)
        return {};
    process = fork();
    if (process == 0) {
        close(pipeEnds[0]);
        // The server is told to write to descriptor 3, and a copy made by dup2 stays open across
        // exec. With pipe ends 3 and 4, 3 is closed first and then becomes the copy of 4.
        dup2(pipeEnds[1], 3);
        const std::string screen =
            std::to_string(VirtualDisplay::Width) + "x" + std::to_string(VirtualDisplay::Height) + "x24";
        execlp("Xvfb", "Xvfb", "-displayfd", "3", "-screen", "0", screen.c_str(), "-nolisten", "tcp", "-noreset",
               nullptr);
        // Reached only when Xvfb could not be run. _exit skips the exit handlers and buffers
        // copied from the parent, and the pipe closes with the child, so the parent reads an empty
        // number.
        _exit(1);
    }
    // While the parent held this end open, read would never report the end of the pipe, and a
    // server that fails would leave the loop below waiting.
    close(pipeEnds[1]);
    std::string number;
    // This is also the wait for the server, which writes its number only when it is ready: "99"
    // and a line break give "99".
    for (char sign; read(pipeEnds[0], &sign, 1) == 1 && sign != '\n';)
        number += sign;
    close(pipeEnds[0]);
    return number;
}

}

VirtualDisplay::VirtualDisplay() {
    const std::string number = StartServer(m_server);
    if (number.empty())
        return;
    setenv("DISPLAY", (":" + number).c_str(), 1);
    // Who runs the tests does not want to hear them.
    setenv("ALSOFT_DRIVERS", "null", 1);
    m_connection = XOpenDisplay(nullptr);
}

VirtualDisplay::~VirtualDisplay() {
    // The connection goes before the server does, since Xlib ends the whole program when it finds
    // its server gone.
    if (m_connection)
        XCloseDisplay(From(m_connection));
    unsetenv("DISPLAY");
    // The number is -1 when pipe or fork failed, and kill would take -1 as every process it may
    // signal. waitpid then collects the child, so that no zombie stays.
    if (m_server > 0) {
        kill(m_server, SIGTERM);
        waitpid(m_server, nullptr, 0);
    }
}

void VirtualDisplay::MovePointer(int x, int y) {
    XTestFakeMotionEvent(From(m_connection), -1, x, y, CurrentTime);
    XSync(From(m_connection), False);
}

void VirtualDisplay::CloseWindow() {
    Display* const display = From(m_connection);
    Window root = 0, parent = 0, *windows = nullptr;
    unsigned count = 0;
    // Without a window manager, the windows of programs are direct children of the root. The list
    // belongs to the caller, hence XFree.
    XQueryTree(display, DefaultRootWindow(display), &root, &parent, &windows, &count);
    const Atom protocols = XInternAtom(display, "WM_PROTOCOLS", False);
    for (unsigned i = 0; i < count; ++i) {
        XEvent event{};
        event.xclient.type = ClientMessage;
        event.xclient.window = windows[i];
        event.xclient.message_type = protocols;
        event.xclient.format = 32;
        event.xclient.data.l[0] = static_cast<long>(XInternAtom(display, "WM_DELETE_WINDOW", False));
        // With an empty event mask the message goes to the client that created the window, which
        // then closes it by itself.
        XSendEvent(display, windows[i], False, NoEventMask, &event);
    }
    XFree(windows);
    XSync(display, False);
}

void VirtualDisplay::PressButton(int button, bool isDown) {
    XTestFakeButtonEvent(From(m_connection), static_cast<unsigned>(button), isDown, CurrentTime);
    XSync(From(m_connection), False);
}

void VirtualDisplay::Click(int button) {
    PressButton(button, true);
    PressButton(button, false);
}

void VirtualDisplay::PressKey(const char* name, bool isDown) {
    // A key code carries no case: "A" and "a" lie on the same key, so capitals need Shift held
    // around them.
    const KeyCode code = XKeysymToKeycode(From(m_connection), XStringToKeysym(name));
    XTestFakeKeyEvent(From(m_connection), code, isDown, CurrentTime);
    XSync(From(m_connection), False);
}

void VirtualDisplay::TypeKey(const char* name) {
    PressKey(name, true);
    PressKey(name, false);
}

void VirtualDisplay::TypeText(std::string_view text) {
    for (const char letter : text) {
        const bool isUpper = std::isupper(static_cast<unsigned char>(letter));
        // "Hi 5" becomes Shift_L down, h, Shift_L up, then i, space and 5.
        const std::string name = letter == ' ' ? "space" : std::string(1, static_cast<char>(std::tolower(letter)));
        if (isUpper)
            PressKey("Shift_L", true);
        TypeKey(name.c_str());
        if (isUpper)
            PressKey("Shift_L", false);
    }
}

#pragma once

#include <string>

namespace Ombrin {

// How the game's window stands on the desktop. The numbers are Windows' own, and are stored.
enum class WindowState { Restored = 1, Minimised = 2, Maximised = 3 };

// The game's window and its place among others.
class Desktop {
public:
    using Window = void*;

    // The first window of this process that has no parent; none when there is none.
    static Window GetProcessWnd();
    static void Show(Window window, WindowState state);
    // The windows of one id are one group in the task bar.
    static bool SetCurrentProcessExplicitAppUserModelID(const std::string& modelId);
};

// The launcher library of the platform that started the game. Without it nothing happens.
class QhSdkTools {
public:
    static void QhStart360();
    // Opens the page of a payment.
    static void QhPay(const std::string& url);
    // 0 without the library.
    static int UserAuthentic();
};

}

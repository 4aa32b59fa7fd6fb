/*
 * Wraps a few Windows calls for the game's window and forwards launcher requests to functions
 * looked up by name in the launcher's library. Each request looks up its function anew through
 * Find; where the library or the function is absent, it does nothing or answers 0.
 */
#include "client/platform/windows/Desktop.h"

#include <windows.h>

#include <shobjidl.h>

namespace Ombrin {

namespace {

std::wstring Wide(const std::string& text) {
    // With -1 as the length Windows counts the closing zero too, so "abc" gives 4. That zero is
    // part of the string's size: pass the result on by c_str() and do not append to it.
    std::wstring wide(static_cast<std::size_t>(MultiByteToWideChar(CP_UTF8, 0, text.c_str(), -1, nullptr, 0)), L'\0');
    MultiByteToWideChar(CP_UTF8, 0, text.c_str(), -1, wide.data(), static_cast<int>(wide.size()));
    return wide;
}

// Only from the game's own folder: whatever lies where the game was started from is not ours.
HMODULE Load360Dll() {
    constexpr const wchar_t* Name = L"360GameLauncher.dll";
    // Finds the library again after the first load. Nothing here frees it, so the functions found
    // in it stay valid.
    if (const HMODULE loaded = GetModuleHandleW(Name))
        return loaded;
    return LoadLibraryExW(Name, nullptr, LOAD_LIBRARY_SEARCH_APPLICATION_DIR);
}

template <class Function>
Function Find(const char* name) {
    const HMODULE library = Load360Dll();
    return library ? reinterpret_cast<Function>(reinterpret_cast<void*>(GetProcAddress(library, name))) : nullptr;
}

}

Desktop::Window Desktop::GetProcessWnd() {
    struct Search {
        DWORD process;
        HWND found;
    } search{GetCurrentProcessId(), nullptr};
    EnumWindows(
        [](HWND window, LPARAM parameter) -> BOOL {
            Search& search = *reinterpret_cast<Search*>(parameter);
            DWORD process = 0;
            GetWindowThreadProcessId(window, &process);
            // GetParent also gives the owner of an owned popup, so such dialogs are passed over.
            // Returning TRUE goes on to the next window, FALSE ends the search at the first match.
            if (GetParent(window) || process != search.process)
                return TRUE;
            search.found = window;
            return FALSE;
        },
        reinterpret_cast<LPARAM>(&search));
    return search.found;
}

void Desktop::Show(Window window, WindowState state) {
    // The cast works because the enum has the numbers of SW_SHOWNORMAL, SW_SHOWMINIMIZED and
    // SW_SHOWMAXIMIZED.
    ShowWindow(static_cast<HWND>(window), static_cast<int>(state));
}

bool Desktop::SetCurrentProcessExplicitAppUserModelID(const std::string& modelId) {
    // The leading :: reaches the Windows function; without it the name would mean this method.
    return SUCCEEDED(::SetCurrentProcessExplicitAppUserModelID(Wide(modelId).c_str()));
}

void QhSdkTools::QhStart360() {
    if (const auto open = Find<void (*)()>("QH_Open360Game"))
        open();
}

void QhSdkTools::QhPay(const std::string& url) {
    if (const auto open = Find<void (*)(const wchar_t*)>("QH_OpenPayUrl"))
        open(Wide(url).c_str());
}

int QhSdkTools::UserAuthentic() {
    const auto ask = Find<int (*)(HWND)>("QH_UserAuthentic");
    return ask ? ask(static_cast<HWND>(Desktop::GetProcessWnd())) : 0;
}

}

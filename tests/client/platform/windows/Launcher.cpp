// Stands in for the platform's launcher library.
#include <fstream>

#include <windows.h>

extern "C" {
__declspec(dllexport) void QH_Open360Game() {
    std::ofstream("launcher.txt", std::ios::app) << "open ";
}
// Notes the length in wide characters, which shows how the text was converted.
__declspec(dllexport) void QH_OpenPayUrl(const wchar_t* url) {
    std::ofstream("launcher.txt", std::ios::app) << "pay " << std::wstring(url).size() << " ";
}
// Tells by its answer whether a window came along.
__declspec(dllexport) int QH_UserAuthentic(HWND window) {
    return window ? 7 : 5;
}
}

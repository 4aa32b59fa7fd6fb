// Both ends of a real pipe: started without arguments this is the lobby, which starts itself again as the game.
#include <fstream>
#include <iostream>
#include <sstream>
#include <thread>

#include <windows.h>

#include "client/platform/lobby/MsgHandler.h"
#include "client/platform/windows/Desktop.h"
#include "client/platform/windows/NamedPipe.h"

using namespace Ombrin;
using namespace std::chrono_literals;

namespace {

// Becomes the exit code of the lobby's process, so 0 means that everything was fine.
int s_failures = 0;

// A failure is counted and the run goes on, so one run shows them all.
void Check(bool isFine, const char* what) {
    std::cout << (isFine ? "fine: " : "FAILED: ") << what << std::endl;
    s_failures += !isFine;
}

// The ending "test" has to agree with PROCPARA in the command line of TestLobby, as the game finds
// the pipe by it.
constexpr const char* PipeName = R"(\\.\PIPE\QQGAMEtest)";

// Says what it hears, and ends with the lobby.
int PlayGame(const std::vector<std::string>& arguments) {
    // The handler's callbacks hold references to these two, so they are declared first and outlive
    // it.
    bool isOver = false;
    std::string events;
    QQGameMsg::MsgHandler handler(
        {.openPipe = &OpenNamedPipe,
         .quit = [&] { isOver = true; },
         .log = [](const std::string& text, bool) { std::cout << text << std::endl; },
         .push = [&](const std::string& event, const auto&, const auto&,
                     const std::vector<std::string>& values) { events += event + (values.empty() ? "" : values[0]); },
         .isPushing = [] { return false; },
         .setModelID = [](const std::string& id) { Desktop::SetCurrentProcessExplicitAppUserModelID(id); }},
        arguments);
    // Asked for before the first update, yet the lobby must read the greeting first and the order
    // after it.
    handler.RequestCharge("order");
    // At least ten seconds in all. If the lobby never leaves, the game ends with 1 instead of
    // hanging.
    for (int frame = 0; frame < 1000 && !isOver; ++frame) {
        handler.Update();
        std::this_thread::sleep_for(10ms);
    }
    // Each event is followed directly by its first value. The "next" at the end is the text that
    // TestLobby writes into the pipe.
    const bool heard = events == "BootGameBootConnectQQSuccessGameAcceptedConnectFromQQnext";
    return isOver && heard ? 42 : 1;
}

std::string ReadFrame(HANDLE pipe) {
    // A byte pipe may hand over fewer bytes than asked for, so this reads on until the size is
    // reached. A broken pipe gives an empty text.
    const auto read = [pipe](DWORD size) {
        std::string bytes(size, '\0');
        DWORD count = 0;
        for (DWORD at = 0; at < size; at += count)
            if (!ReadFile(pipe, bytes.data() + at, size - at, &count, nullptr))
                return std::string();
        return bytes;
    };
    const std::string header = read(12);
    // The first of the twelve header bytes is the length of the encrypted body.
    return header.empty() ? "" : QQGameMsg::Crypter(QQGameMsg::NamedPipeClient::Key).Decrypt(read(header[0]));
}

void TestLobby(const char* program) {
    // The pipe has to exist before the game starts and looks for it.
    const HANDLE pipe = CreateNamedPipeA(PipeName, PIPE_ACCESS_DUPLEX, PIPE_TYPE_BYTE, 1, 4096, 4096, 0, nullptr);
    // The quotes keep a path with blanks in one piece. The arguments behind it are what makes main
    // play the game.
    std::string line = std::string("\"") + program + "\" ID=ann,Key=k,PROCPARA=test,ModelID=Ombrin.Game http://events";
    STARTUPINFOA start{.cb = sizeof start};
    PROCESS_INFORMATION game{};
    Check(CreateProcessA(nullptr, line.data(), nullptr, nullptr, FALSE, 0, nullptr, nullptr, &start, &game),
          "the lobby starts the game");
    // Returns at once if the game has already connected, so the result does not matter.
    ConnectNamedPipe(pipe, nullptr);
    Check(ReadFrame(pipe) == "HELLO QQGAME", "the game says hello");
    Check(ReadFrame(pipe).substr(8, 5) == "order", "an order arrives");
    // The length is given because the text contains zeros: two numbers of four bytes and "next"
    // with its closing zero make 13. The second number, 5, is the length of that last part.
    const std::string body =
        QQGameMsg::Crypter(QQGameMsg::NamedPipeClient::Key).Encrypt(std::string("\x0b\0\0\0\x05\0\0\0next\0", 13));
    std::string frame(12, '\0');
    frame[0] = static_cast<char>(body.size());
    frame += body;
    DWORD written = 0;
    WriteFile(pipe, frame.data(), static_cast<DWORD>(frame.size()), &written, nullptr);
    // Disconnecting throws away what has not been read, so the game gets half a second to read it.
    std::this_thread::sleep_for(500ms);
    DisconnectNamedPipe(pipe);
    CloseHandle(pipe);
    DWORD code = 0;
    // 42 comes only from a game that got all events and noticed the end of the pipe.
    Check(WaitForSingleObject(game.hProcess, 20000) == WAIT_OBJECT_0 && GetExitCodeProcess(game.hProcess, &code) &&
              code == 42,
          "the game has heard the lobby, and ends with it");
}

void TestPipes() {
    const auto start = std::chrono::steady_clock::now();
    Check(!OpenNamedPipe(R"(\\.\PIPE\QQGAMEnobody)", 200ms), "nobody has made this pipe");
    Check(std::chrono::steady_clock::now() - start < 2s, "it does not wait longer than it should");

    // This lobby opens its end and then neither reads nor writes, so the read below can only run
    // out of time.
    const HANDLE lobby = CreateNamedPipeA(PipeName, PIPE_ACCESS_DUPLEX, PIPE_TYPE_BYTE, 1, 4096, 4096, 0, nullptr);
    const auto pipe = OpenNamedPipe(PipeName, 1000ms);
    Check(pipe && pipe->Available() == 0, "a silent lobby");
    // It reads late, and nobody waits for that.
    pipe->Write("late");
    std::string error;
    try {
        pipe->Read(4);
    } catch (const std::runtime_error& failure) {
        error = failure.what();
    }
    // The message has to name the call that ran out of time.
    Check(error.find("WaitForSingleObject") != std::string::npos, "a read gives up after five seconds");
    CloseHandle(lobby);
}

void TestDesktop() {
    Check(Desktop::GetProcessWnd() == nullptr, "no window yet");
    // The launcher library in the tests answers 5 without a window and 7 with one, so this must
    // come before the window is made.
    Check(QhSdkTools::UserAuthentic() == 5, "the launcher is asked without a window");
    // STATIC is a class that Windows brings along, so none has to be registered.
    const HWND window =
        CreateWindowExA(0, "STATIC", "game", WS_OVERLAPPEDWINDOW, 0, 0, 300, 200, nullptr, nullptr, nullptr, nullptr);
    Check(Desktop::GetProcessWnd() == window, "the game's window");
    Check(QhSdkTools::UserAuthentic() == 7, "the launcher gets the window");
    Desktop::Show(window, WindowState::Maximised);
    Check(IsZoomed(window), "maximised");
    Desktop::Show(window, WindowState::Restored);
    Check(!IsZoomed(window), "restored");
    Desktop::Show(window, WindowState::Minimised);
    Check(IsIconic(window), "minimised");

    // The library appends to this file, and lines from an earlier run would spoil the comparison.
    DeleteFileA("launcher.txt");
    QhSdkTools::QhStart360();
    // Seven plain characters and two Chinese ones make 9 wide characters; as UTF-8 bytes it would
    // be 13.
    QhSdkTools::QhPay("http://支付");
    std::stringstream said;
    said << std::ifstream("launcher.txt").rdbuf();
    Check(said.str() == "open pay 9 ", "the launcher opens game and payment");
}

}

int main(int argc, char** argv) {
    // The program's own name is passed along as the first argument.
    if (argc > 1)
        return PlayGame({argv, argv + argc});
    TestLobby(argv[0]);
    TestPipes();
    TestDesktop();
    return s_failures;
}

/*
 * Opens the lobby's pipe and moves bytes through it with a time limit. Read and Write each start
 * an overlapped operation with an event from Begin and leave the waiting and most of the error
 * handling to Finish. Failed transfers are thrown as std::runtime_error, while OpenNamedPipe
 * returns null for a pipe that it could not open in time.
 */
#include "client/platform/windows/NamedPipe.h"

#include <windows.h>

namespace Ombrin {

namespace {

// Milliseconds for a single read or write, so 5 seconds.
constexpr DWORD TransferLimit = 5000;

// Lets unique_ptr own a Windows handle. unique_ptr skips null but not INVALID_HANDLE_VALUE, so
// OpenNamedPipe tests for that before it wraps the handle.
struct CloseHandleOf {
    void operator()(void* handle) const { CloseHandle(handle); }
};
using Handle = std::unique_ptr<void, CloseHandleOf>;

[[noreturn]] void Fail(const std::string& what, DWORD code) {
    throw std::runtime_error(what + std::to_string(code));
}

class NamedPipe : public QQGameMsg::Pipe {
public:
    explicit NamedPipe(HANDLE pipe) : m_pipe(pipe) {}

    std::size_t Available() override {
        DWORD count = 0;
        // Without a buffer, peeking counts the waiting bytes and leaves them in the pipe.
        if (PeekNamedPipe(m_pipe.get(), nullptr, 0, nullptr, &count, nullptr))
            return count;
        const DWORD error = GetLastError();
        if (error == ERROR_PIPE_NOT_CONNECTED)
            throw std::runtime_error("管道由大厅侧断开");
        Fail("PeekNamedPipe failed, error=", error);
    }

    std::string Read(std::size_t length) override {
        std::string bytes(length, '\0');
        OVERLAPPED state{};
        // The operation signals this event, so the handle has to live until Finish has returned.
        const Handle event = Begin(state);
        const BOOL isDone = ReadFile(m_pipe.get(), bytes.data(), static_cast<DWORD>(length), nullptr, &state);
        // ERROR_MORE_DATA means that the buffer is full and the message goes on, so the read
        // counts as done. Fewer bytes than asked for are an error, not a partial result.
        if (Finish(state, isDone || GetLastError() == ERROR_MORE_DATA, "接收数据") != length)
            throw std::runtime_error("接收数据长度有误");
        return bytes;
    }

    // The lobby can read what was written also after we have closed the pipe, so nobody waits for it.
    void Write(std::string_view bytes) override {
        OVERLAPPED state{};
        const Handle event = Begin(state);
        const BOOL isDone = WriteFile(m_pipe.get(), bytes.data(), static_cast<DWORD>(bytes.size()), nullptr, &state);
        if (Finish(state, isDone, "发送数据") != bytes.size())
            throw std::runtime_error("发送数据长度有误");
    }

private:
    static Handle Begin(OVERLAPPED& state) {
        state.hEvent = CreateEventW(nullptr, FALSE, FALSE, nullptr);
        return Handle(state.hEvent);
    }

    std::size_t Finish(OVERLAPPED& state, bool isDone, const std::string& what) {
        // ERROR_IO_PENDING says that the operation is still running, which is the normal case for
        // a wait.
        if (!isDone && GetLastError() != ERROR_IO_PENDING)
            Fail(what + "失败, error=", GetLastError());
        DWORD count = 0;
        if (!isDone) {
            const DWORD result = WaitForSingleObject(state.hEvent, TransferLimit);
            if (result != WAIT_OBJECT_0) {
                // The system uses the buffer until it has really given up.
                CancelIo(m_pipe.get());
                // CancelIo only asks for the end; TRUE makes this call wait for it. Throwing
                // earlier would destroy state, and in Read the buffer, while the system may still
                // write to them.
                GetOverlappedResult(m_pipe.get(), &state, &count, TRUE);
                Fail(what + "超时(WaitForSingleObject), rt=", result);
            }
        }
        if (!GetOverlappedResult(m_pipe.get(), &state, &count, FALSE) && GetLastError() != ERROR_MORE_DATA)
            Fail(what + "失败(GetOverlappedResult), error=", GetLastError());
        return count;
    }

    Handle m_pipe;
};

}

std::unique_ptr<QQGameMsg::Pipe> OpenNamedPipe(const std::string& path, std::chrono::milliseconds limit) {
    constexpr DWORD Pause = 10;
    const auto end = std::chrono::steady_clock::now() + limit;
    while (true) {
        // FILE_FLAG_OVERLAPPED lets a transfer run while Finish waits with a limit; without it
        // ReadFile and WriteFile could block for as long as the lobby is silent.
        const HANDLE pipe = CreateFileA(path.c_str(), GENERIC_READ | GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE,
                                        nullptr, OPEN_EXISTING, FILE_FLAG_OVERLAPPED, nullptr);
        if (pipe != INVALID_HANDLE_VALUE)
            return std::make_unique<NamedPipe>(pipe);
        // Looked at after an attempt, so a limit of 0 still tries once. With 25 ms and exact
        // pauses it tries at 0, 10, 20 and 30 ms, then gives up.
        if (std::chrono::steady_clock::now() >= end)
            return nullptr;
        Sleep(Pause);
    }
}

}

#pragma once

#include "engine/base/Format.h"

namespace engine {

enum class LogLevel { Info, Warning, Error };

// Writes one line to the log. May be called from any thread.
void LogText(LogLevel level, std::string_view text);

// LogInfo("{0} servers", count): see Format for the pattern.
template <class... Args>
void LogInfo(std::string_view pattern, const Args&... args) {
    LogText(LogLevel::Info, Format(pattern, args...));
}
template <class... Args>
void LogWarning(std::string_view pattern, const Args&... args) {
    LogText(LogLevel::Warning, Format(pattern, args...));
}
template <class... Args>
void LogError(std::string_view pattern, const Args&... args) {
    LogText(LogLevel::Error, Format(pattern, args...));
}

// Runs `step` and logs what it throws, as "<what>: <message>". True when it threw nothing.
bool Guarded(std::string_view what, const std::function<void()>& step);

// The text of the exception that is being handled.
std::string CurrentErrorText();

using LogSink = std::function<void(LogLevel, std::string_view)>;

// Replaces where lines go, and gives back the sink that served until now. None restores standard error.
LogSink SetLogSink(LogSink sink);

// Keeps the lines that are logged while it lives, for tests and for the log that a report attaches.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::vector<std::string> Lines(LogLevel level) const;
    bool Contains(std::string_view part) const;
    std::size_t Count(LogLevel level) const { return Lines(level).size(); }

private:
    struct State;
    std::shared_ptr<State> m_state;
    LogSink m_previous;
};

}

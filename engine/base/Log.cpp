/*
 * Sends each line to one replaceable sink, standard error at first, and turns exceptions into
 * lines. A LogCapture puts its own sink in place and gives the earlier one back when it ends, so
 * captures that overlap must end in the reverse order of their making.
 */
#include "engine/base/Log.h"

#include <cstdio>
#include <mutex>

namespace engine {

namespace {

std::mutex& SinkLock() {
    static auto* lock = new std::mutex;
    return *lock;
}

const char* Prefix(LogLevel level) {
    switch (level) {
    case LogLevel::Warning:
        return "warning: ";
    case LogLevel::Error:
        return "error: ";
    default:
        return "";
    }
}

void WriteToStandardError(LogLevel level, std::string_view text) {
    // Built whole and written in one call, so that lines of several threads don't mix.
    std::string line = Prefix(level);
    line.append(text).push_back('\n');
    std::fwrite(line.data(), 1, line.size(), stderr);
}

// Never destroyed: worker threads and static objects may log until the process is gone.
LogSink& Sink() {
    static auto* sink = new LogSink(&WriteToStandardError);
    return *sink;
}

}

void LogText(LogLevel level, std::string_view text) {
    LogSink sink;
    {
        std::lock_guard guard(SinkLock());
        // Copied so that the sink runs without the lock and may itself log or call SetLogSink. A
        // sink can therefore still be called shortly after it was replaced.
        sink = Sink();
    }
    sink(level, text);
}

std::string CurrentErrorText() {
    try {
        // Rethrows to find the type; with no exception being handled this ends the program.
        throw;
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
        return "unknown error";
    }
}

bool Guarded(std::string_view what, const std::function<void()>& step) {
    try {
        step();
        return true;
    } catch (...) {
        LogError("{0}: {1}", what, CurrentErrorText());
        return false;
    }
}

LogSink SetLogSink(LogSink sink) {
    std::lock_guard guard(SinkLock());
    return std::exchange(Sink(), sink ? std::move(sink) : LogSink(&WriteToStandardError));
}

struct LogCapture::State {
    mutable std::mutex lock;
    std::vector<std::pair<LogLevel, std::string>> lines;
};

LogCapture::LogCapture() : m_state(std::make_shared<State>()) {
    // The sink shares the state, so a thread that copied it before the capture ended still has
    // somewhere to write.
    m_previous = SetLogSink([state = m_state](LogLevel level, std::string_view text) {
        std::lock_guard guard(state->lock);
        state->lines.emplace_back(level, text);
    });
}

LogCapture::~LogCapture() {
    SetLogSink(std::move(m_previous));
}

std::vector<std::string> LogCapture::Lines(LogLevel level) const {
    std::lock_guard guard(m_state->lock);
    std::vector<std::string> found;
    for (const auto& [lineLevel, text] : m_state->lines) {
        if (lineLevel == level)
            found.push_back(text);
    }
    return found;
}

bool LogCapture::Contains(std::string_view part) const {
    std::lock_guard guard(m_state->lock);
    return std::ranges::any_of(m_state->lines,
                               [part](const auto& line) { return line.second.find(part) != std::string::npos; });
}

}

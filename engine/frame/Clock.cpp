/*
 * Keeps the times of the program in one shared state, which the frame loop moves on and everybody
 * else reads. Advance is called once at the start of a frame; FixedStepsDue then tells how many
 * fixed steps it needs, and BeginFixedStep goes before each of them. Real time is either read from
 * the system or equal to the unscaled time, and a wall clock that was set goes on with it.
 */
#include "engine/frame/Clock.h"

#include <cmath>
#include <ctime>

#include "engine/base/Service.h"

namespace engine {

// After a long stall physics catches up this many steps and lets the rest go.
constexpr int MostFixedStepsAFrame = 15;
// Faster, and the time would run out: servers and scripts may say anything.
constexpr float FastestScale = 100;

struct Clock::State {
    double time = 0, unscaledTime = 0, fixedTime = 0;
    float frameTime = 0, unscaledFrameTime = 0, smoothedFrameTime = 0;
    float timeScale = 1, fixedStep = 0.02f;
    std::int64_t frame = 0;
    int targetFrameRate = 0;
    bool followsRealTime = false;
    // The system time at which the unscaled time would have been 0.
    double start = 0;
    std::optional<std::int64_t> setMilliseconds;
    // The real time at which the wall clock was set.
    double setAt = 0;
};

Clock::State& Clock::Now() {
    return Service<State>::Get();
}

double Clock::Time() {
    return Now().time;
}
float Clock::FrameTime() {
    return Now().frameTime;
}
double Clock::UnscaledTime() {
    return Now().unscaledTime;
}
float Clock::UnscaledFrameTime() {
    return Now().unscaledFrameTime;
}
float Clock::SmoothedFrameTime() {
    return Now().smoothedFrameTime;
}
std::int64_t Clock::Frame() {
    return Now().frame;
}
float Clock::TimeScale() {
    return Now().timeScale;
}
void Clock::SetTimeScale(float scale) {
    // The order of arguments matters: with 0 first, std::max turns a NaN into 0 as well. A scale
    // of -2 gives 0 and 500 gives 100.
    Now().timeScale = std::min(std::max(0.0f, scale), FastestScale);
}
float Clock::FixedStep() {
    return Now().fixedStep;
}
double Clock::FixedTime() {
    return Now().fixedTime;
}
int Clock::TargetFrameRate() {
    return Now().targetFrameRate;
}
void Clock::SetTargetFrameRate(int rate) {
    Now().targetFrameRate = std::max(0, rate);
}

double Clock::SystemTime() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

double Clock::RealTime() {
    const State& now = Now();
    return now.followsRealTime ? SystemTime() - now.start : now.unscaledTime;
}

void Clock::FollowRealTime(bool follow) {
    State& now = Now();
    // The start is chosen so that real time goes on without a jump: at unscaled time 12 and system
    // time 500 it becomes 488. Asking for the same mode again changes nothing.
    if (std::exchange(now.followsRealTime, follow) != follow)
        now.start = SystemTime() - now.unscaledTime;
}

void Clock::PassOver(double seconds) {
    Now().unscaledTime += seconds;
}

void Clock::Advance(double seconds) {
    State& now = Now();
    ++now.frame;
    now.unscaledFrameTime = static_cast<float>(seconds);
    now.unscaledTime += seconds;
    now.frameTime = static_cast<float>(seconds * now.timeScale);
    now.time += seconds * now.timeScale;
    // The first frame has nothing to blend with. Later a jump counts by a fifth: after 0.02, a
    // frame of 0.12 gives 0.04.
    now.smoothedFrameTime = now.frame == 1 ? now.frameTime : now.smoothedFrameTime * 0.8f + now.frameTime * 0.2f;
}

int Clock::FixedStepsDue() {
    State& now = Now();
    // The small addition keeps a step that is due from being lost to rounding. With steps of 0.02
    // and 0.05 seconds to catch up, 2 are due and 0.01 is left for later frames.
    const int due = static_cast<int>(std::floor((now.time - now.fixedTime) / now.fixedStep + 1e-6));
    // With 20 steps due, fixed time skips 5 of them here and 15 are run. Without this the debt
    // would stay and fill the following frames too.
    if (due > MostFixedStepsAFrame)
        now.fixedTime += (due - MostFixedStepsAFrame) * static_cast<double>(now.fixedStep);
    return std::clamp(due, 0, MostFixedStepsAFrame);
}

void Clock::BeginFixedStep() {
    Now().fixedTime += Now().fixedStep;
}

std::int64_t Clock::UnixMilliseconds() {
    const State& now = Now();
    // Set to 1000 at real time 5, the clock shows 3500 at 7.5.
    if (now.setMilliseconds)
        return *now.setMilliseconds + std::llround((RealTime() - now.setAt) * 1000);
    const auto time = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(time).count();
}

void Clock::SetUnixMilliseconds(std::int64_t milliseconds) {
    Now().setMilliseconds = milliseconds;
    Now().setAt = RealTime();
}

std::tm Clock::LocalDate() {
    const auto seconds = static_cast<std::time_t>(UnixMilliseconds() / 1000);
    std::tm date{};
    localtime_r(&seconds, &date);
    return date;
}

std::int64_t Clock::LocalTicks() {
    constexpr std::int64_t Until1970 = 621355968000000000;
    // The offset comes in seconds east of UTC and a millisecond has 10000 ticks, so one hour adds
    // 36000000000.
    return Until1970 + (UnixMilliseconds() + LocalDate().tm_gmtoff * 1000) * 10000;
}

}

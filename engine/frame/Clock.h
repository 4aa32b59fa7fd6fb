#pragma once

namespace engine {

// The times of the running frame, in seconds. All but RealTime keep one value for the whole frame.
class Clock {
public:
    // Scaled: stands still at time scale 0.
    static double Time();
    static float FrameTime();
    static double UnscaledTime();
    static float UnscaledFrameTime();
    // The scaled frame time without its jumps.
    static float SmoothedFrameTime();
    // Since the start, read at this moment. Follows the steps while nobody runs the frames in real time.
    static double RealTime();
    static std::int64_t Frame();

    static float TimeScale();
    static void SetTimeScale(float scale);
    static float FixedStep();
    // Of the running fixed step.
    static double FixedTime();

    // Frames a second; 0 leaves it to the platform.
    static int TargetFrameRate();
    static void SetTargetFrameRate(int rate);

    // Wall clock, UTC.
    static std::int64_t UnixMilliseconds();
    static std::tm LocalDate();
    // Local time in steps of 100 nanoseconds since the year 1: a stamp that servers know.
    static std::int64_t LocalTicks();
    // From here on the wall clock shows this and goes on with the frames.
    static void SetUnixMilliseconds(std::int64_t milliseconds);

private:
    friend class Frame;
    struct State;
    static State& Now();
    static void Advance(double seconds);
    // Time in which the program stood still: it counts, but belongs to no frame.
    static void PassOver(double seconds);
    // Seconds since the machine was started, also those in which it slept.
    static double SystemTime();
    static int FixedStepsDue();
    static void BeginFixedStep();
    static void FollowRealTime(bool follow);
};

}

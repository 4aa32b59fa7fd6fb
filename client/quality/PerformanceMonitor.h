#pragma once

#include <deque>

#include "engine/object/Object.h"

namespace Ombrin {

// Watches how many frames a second the game has. When it stays slow the scripts are asked to lower the settings, and
// to bring them back once it runs well again. What it counts are whole seconds in the game's world.
class PerformanceMonitor final : public engine::Component {
public:
    // The one that was made last.
    static engine::Ref<PerformanceMonitor> instance();

    // A window of `stepLength` seconds is slow up to the first average, and smooth above the second. So many slow ones
    // in a row lower the settings; more smooth ones than the other number bring them back.
    struct Params {
        int lowThreshold = 20, smoothThreshold = 25;
        int stepLength = 30;
        int silentlyCount = 2, recoverCount = 4;
        bool checksLow = true;
    };
    void InitParams(const Params& params) { m_params = params; }
    // Logs the average frame rate, under this name, after so many seconds. Each waits for the one before.
    void AddEventInfo(int seconds, const std::string& key);

    // One more second, with as many frames.
    void CountSecond(int frames);

    void Created() override;
    void EachFrame() override;

private:
    struct FrameEventInfo {
        int seconds;
        std::string key;
    };
    void CheckWindow(int average);
    void CountTotal(int frames);

    Params m_params;
    int m_frames = 0;
    double m_periodEnd = 0;

    int m_windowFrames = 0, m_windowSeconds = 0;
    int m_lowWindows = 0, m_smoothWindows = 0;
    bool m_isLower = false;

    std::deque<FrameEventInfo> m_events;
    std::int64_t m_totalFrames = 0, m_totalSeconds = 0;
};

}

/*
 * Counts frames, closes a period about once a second and judges averages over windows of several
 * seconds. EachFrame passes a period on to CountSecond only in the game and outside loading;
 * CountSecond feeds the logged totals and the window, and CheckWindow asks the scripts to lower or
 * restore the settings.
 */
#include "client/quality/PerformanceMonitor.h"

#include "client/characters/graphics/DevicesLevel.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/android/PluginTool.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace {

// The local Slot type gives this reference a service entry of its own. It is empty until a monitor
// is created, and each later one replaces it.
engine::Ref<PerformanceMonitor>& Last() {
    struct Slot {
        engine::Ref<PerformanceMonitor> monitor;
    };
    return engine::Service<Slot>::Get().monitor;
}

}

engine::Ref<PerformanceMonitor> PerformanceMonitor::instance() {
    return Last();
}

void PerformanceMonitor::Created() {
    Last() = *this;
}

void PerformanceMonitor::AddEventInfo(int seconds, const std::string& key) {
    if (seconds > 0 && !key.empty())
        m_events.push_back({seconds, key});
}

void PerformanceMonitor::EachFrame() {
    ++m_frames;
    const double now = engine::Clock::RealTime();
    if (now < m_periodEnd)
        return;
    m_periodEnd = now + 1;
    // Reset before the test of the state, so frames drawn while loading are not carried into the
    // next counted second.
    const int frames = std::exchange(m_frames, 0);
    if (ClientStateMgr::GetInstance().cur_stateType() == EGameStateType::Game &&
        !GameSceneManager::GetInstance().isLoadingState())
        CountSecond(frames);
}

void PerformanceMonitor::CountSecond(int frames) {
    // Comes before the early return below, so the logged averages go on even when stepLength is 0
    // or the checks are off.
    CountTotal(frames);
    m_windowFrames += frames;
    ++m_windowSeconds;
    // The scripts may have made it shorter meanwhile.
    if (m_params.stepLength <= 0 || m_windowSeconds < m_params.stepLength)
        return;
    // Whole division drops the remainder: 615 frames in 30 seconds give 20, which is still slow at
    // the default threshold. Both sums start again at 0, even when the check is off.
    const int average = std::exchange(m_windowFrames, 0) / std::exchange(m_windowSeconds, 0);
    if (m_params.checksLow)
        CheckWindow(average);
}

void PerformanceMonitor::CheckWindow(int average) {
    if (average <= m_params.lowThreshold) {
        m_smoothWindows = 0;
        // With the defaults the second slow window in a row makes the call. The third does not, as
        // the count has passed 2, and m_isLower prevents another call until the settings are back.
        if (++m_lowWindows == m_params.silentlyCount && !std::exchange(m_isLower, true))
            CallLuaMethodManager::SilentlyLower();
        return;
    }
    m_lowWindows = 0;
    // The order of the tests matters, as the count rises only in the last one. While lowered, an
    // average of 21 to 25 leaves the smooth count as it is, and by default the fifth window above
    // 25 brings the settings back.
    if (!m_isLower || average <= m_params.smoothThreshold || ++m_smoothWindows <= m_params.recoverCount)
        return;
    m_isLower = false;
    m_smoothWindows = 0;
    CallLuaMethodManager::RecoverSetting();
}

void PerformanceMonitor::CountTotal(int frames) {
    if (m_events.empty())
        return;
    m_totalFrames += frames;
    // The totals are not reset between events. With events at 10 and 30 seconds, the first logs
    // the average of 10 seconds and the second that of all 30. While no event waits, seconds are
    // not added.
    if (++m_totalSeconds < m_events.front().seconds)
        return;
    engine::LogInfo("{0}: [{1}] - [{2}] - [{3}]", m_events.front().key, PluginTool::instance().GetMobilePhoneMode(),
                    DevicesLevel::NameOf(DevicesLevel::level()), m_totalFrames / m_totalSeconds);
    m_events.pop_front();
}

}

/*
 * Takes the clock once per update, so that all who ask in between get the same tick.
 */
#include "client/core/base/NativeTime.h"

#include <ctime>

#include "engine/frame/Clock.h"

namespace Ombrin {

void NativeTime::set_server_time(std::int32_t seconds) {
    m_serverTime = seconds;
    // server_time counts on from here: 1000 told at tick 5000 gives 1002 at tick 7900.
    m_serverClip = m_tickTime;
}

void NativeTime::OnUpdate(float /*frameTime*/) {
    m_tickTime = static_cast<std::int64_t>(engine::Clock::RealTime() * 1000);
}

std::tm NativeTime::GetDateBySeconds(std::uint32_t seconds) {
    const std::time_t time = seconds;
    std::tm date{};
    ::localtime_r(&time, &date);
    return date;
}

}

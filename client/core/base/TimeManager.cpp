/*
 * Keeps one shared record of the last sync and derives two server clocks from it. GetCurServerTime
 * adds the unscaled running time since the sync; the cur_time family adds a fixed offset to the
 * device's clock, so it moves when that clock is changed. SyncServerTime has to come first for
 * either to follow the server.
 */
#include "client/core/base/TimeManager.h"

#include <ctime>

#include "client/core/neighbours/ConfigServices.h"
#include "engine/base/Format.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace {

struct ServerClock {
    std::int64_t offsetMilliseconds = 0;
    std::int32_t syncedTime = 0;
    double syncedAt = 0;
};

ServerClock& Server() {
    return engine::Service<ServerClock>::Get();
}

// How far the device's local time was ahead of universal time on the first day of the count.
std::int64_t LocalOffsetMilliseconds() {
    // Measured at time zero rather than now, so daylight saving in force today does not enter.
    const std::time_t start = 0;
    std::tm local{};
    ::localtime_r(&start, &local);
    return local.tm_gmtoff * 1000LL;
}

}

void TimeManager::SyncServerTime(std::int32_t server_time) {
    ServerClock& server = Server();
    server.syncedTime = server_time;
    server.syncedAt = engine::Clock::UnscaledTime();
    // Zero must not go through the subtraction, which would set the clock back to 1970. The 1000LL
    // keeps the product from overflowing 32 bits.
    server.offsetMilliseconds = server_time == 0 ? 0 : server_time * 1000LL - time_stamp();
}

std::int32_t TimeManager::GetCurServerTime() {
    return Server().syncedTime + static_cast<std::int32_t>(engine::Clock::UnscaledTime() - Server().syncedAt);
}

std::tm TimeManager::cur_time() {
    const std::time_t now = cur_time_seconds();
    std::tm date{};
    ::localtime_r(&now, &date);
    return date;
}

std::int64_t TimeManager::cur_time_seconds() {
    return cur_time_millseconds() / 1000;
}

std::int64_t TimeManager::cur_time_millseconds() {
    return time_stamp() + Server().offsetMilliseconds;
}

std::int64_t TimeManager::time_stamp() {
    return engine::Clock::UnixMilliseconds() - LocalOffsetMilliseconds();
}

std::string TimeManager::GetTimeFormat1(std::int32_t leftTime) {
    const auto text = [](const char* key, auto... numbers) {
        return engine::Format(ConfigServices::Get().GetStaticString(key), numbers...);
    };
    // The comparisons are strict: 3661 gives 1, 1 and 1, while exactly 3600 stays 60 minutes and 0
    // seconds.
    const std::int32_t hours = leftTime > 3600 ? leftTime / 3600 : 0;
    const std::int32_t inHour = hours > 0 ? leftTime % 3600 : leftTime;
    const std::int32_t minutes = inHour > 60 ? inHour / 60 : 0;
    const std::int32_t seconds = minutes > 0 ? inHour % 60 : inHour;
    // Days begin at 25 hours, so 86400 still reads as 24 hours; 90000 becomes 1 day and 1 hour,
    // without minutes and seconds.
    if (hours >= 25)
        return text("FormatTimeDay", hours / 24, hours % 24);
    if (hours > 0)
        return text("FormatTimeHour", hours, minutes, seconds);
    if (minutes > 0)
        return text("FormatTimeMinute", minutes, seconds);
    return text("FormatTimeSecond", seconds);
}

std::string TimeManager::GetStrCurTimeInfo() {
    const std::tm now = engine::Clock::LocalDate();
    return engine::Format("( {0}-{1}-{2} ) - ( {3}-{4}-{5} )", now.tm_year + 1900, now.tm_mon + 1, now.tm_mday,
                          now.tm_hour, now.tm_min, now.tm_sec);
}

}

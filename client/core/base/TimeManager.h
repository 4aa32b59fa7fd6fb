#pragma once

namespace Ombrin {

// Server time, from the device's clock and the last time that the server told.
//
// Seconds and milliseconds count from 1970-01-01 of the device's local time: Unix time less the device's offset from
// universal time. Once the server's time is known, cur_time_seconds is the server's.
class TimeManager {
public:
    // 0 forgets the server's time.
    static void SyncServerTime(std::int32_t server_time);

    // By the running game, deaf to changes of the device's clock.
    static std::int32_t GetCurServerTime();
    // The server's time as clocks show it where the device is.
    static std::tm cur_time();
    static std::int64_t cur_time_seconds();
    static std::int64_t cur_time_millseconds();
    // Without the server's part.
    static std::int64_t time_stamp();

    // "1 hour 0 minutes 1 second", in the texts of the static strings.
    static std::string GetTimeFormat1(std::int32_t leftTime);
    // "( 2024-1-5 ) - ( 9-30-0 )", the device's local time.
    static std::string GetStrCurTimeInfo();
};

}

/*
 * Checks server time, local clock texts, duration texts and timed callbacks against an engine
 * clock that the tests set and step themselves. Some tests change the time zone of the whole
 * process, so they put it back to UTC at their end.
 */
#include <gtest/gtest.h>

#include <stdlib.h>
#include <time.h>

#include "client/core/base/NativeTime.h"
#include "client/core/base/TimeManager.h"
#include "client/core/base/XjClockMgr.h"
#include "client/core/neighbours/ConfigServices.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"

using namespace Ombrin;

namespace {

class TimeTest : public testing::Test {
protected:
    ~TimeTest() override { engine::EndServices(); }
};

struct DurationTexts : ConfigServices {
    // Dropping the first ten characters of the key leaves the unit, so a result shows both which
    // text was chosen and which numbers were filled in.
    std::string GetStaticString(const std::string& key) override { return key.substr(10) + " {0} {1} {2}"; }
};

// The C library rereads TZ at tzset; the 1 lets setenv overwrite the previous zone.
void UseTimeZone(const char* zone) {
    ::setenv("TZ", zone, 1);
    ::tzset();
}

}

TEST_F(TimeTest, ServerTimeGoesOnFromTheLastSyncWhateverTheZone) {
    constexpr std::int32_t server = 1700000000;
    for (const char* zone : {"UTC", "Asia/Shanghai", "America/New_York"}) {
        UseTimeZone(zone);
        // The device clock is set far from the server's, so a result taken from it would be
        // noticed.
        engine::Clock::SetUnixMilliseconds(1600000000700);
        TimeManager::SyncServerTime(server);
        EXPECT_EQ(TimeManager::cur_time_seconds(), server) << zone;
        engine::Frame::Step(2);
        EXPECT_EQ(TimeManager::cur_time_seconds(), server + 2) << zone;
        EXPECT_EQ(TimeManager::GetCurServerTime(), server + 2) << zone;
    }
    // After a sync with zero, time comes from the device clock again.
    TimeManager::SyncServerTime(0);
    EXPECT_EQ(TimeManager::cur_time_millseconds(), TimeManager::time_stamp());
    UseTimeZone("UTC");
}

TEST_F(TimeTest, ClocksShowTheTimeOfTheZone) {
    // 22:13:20 on a day in November and 9:46:40 on one in July, in universal time.
    constexpr std::int32_t Winter = 1700000000, Summer = 1720000000;
    // New York is five hours behind universal time in winter and four in summer: 22 becomes 17 and
    // 9 becomes 5. Shanghai is eight ahead, so 22 becomes 6 on the next day.
    const struct {
        const char* zone;
        std::int32_t time;
        int hour;
    } cases[] = {{"America/New_York", Winter, 17}, {"America/New_York", Summer, 5}, {"Asia/Shanghai", Winter, 6}};
    for (const auto& [zone, time, hour] : cases) {
        UseTimeZone(zone);
        TimeManager::SyncServerTime(time);
        EXPECT_EQ(TimeManager::cur_time().tm_hour, hour) << zone << " " << time;
    }
    // The zone is still Shanghai from the last case. The product needs 64 bits, as 1700000000000
    // does not fit in 32.
    engine::Clock::SetUnixMilliseconds(Winter * std::int64_t{1000});
    EXPECT_EQ(TimeManager::GetStrCurTimeInfo(), "( 2023-11-15 ) - ( 6-13-20 )");
    EXPECT_EQ(engine::Clock::LocalTicks(), 638356256000000000);
    UseTimeZone("UTC");
}

TEST_F(TimeTest, NativeTimeCountsFromItsLastSetting) {
    NativeTime& time = NativeTime::GetInstance();
    const auto step = [](double seconds) {
        engine::Frame::Step(seconds);
        BaseManager::UpdateAll(static_cast<float>(seconds));
    };
    step(3);
    time.set_server_time(1000);
    step(2.5);
    // 1000 plus 2.5 seconds gives 1002: the fraction is dropped, and the 3 seconds before the
    // setting do not count.
    EXPECT_EQ(time.server_time(), 1002);
    BaseManager::ClearAll();
    EXPECT_EQ(time.server_time(), 1002);
}

TEST_F(TimeTest, DurationsChooseTheirText) {
    ConfigServices::Install(std::make_unique<DurationTexts>());
    // A unit gives way only above its limit: 60 is still seconds and 3600 still 60 minutes. 3660
    // leaves 60 seconds beside one hour, and days begin at 90000, which is 25 hours. Places
    // without a number become empty.
    const std::pair<int, const char*> cases[] = {
        {0, "Second 0  "},    {60, "Second 60  "},   {61, "Minute 1 1 "},      {3600, "Minute 60 0 "},
        {3601, "Hour 1 0 1"}, {3660, "Hour 1 0 60"}, {89999, "Hour 24 59 59"}, {90000, "Day 1 1 "},
    };
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(TimeManager::GetTimeFormat1(seconds), text);
}

TEST_F(TimeTest, ClocksThatAreDueAtOnceRunInTheSamePass) {
    XjClockMgr& clocks = XjClockMgr::GetInstance();
    std::vector<int> ran;
    const auto clock = [&](int number, auto next) {
        return engine::Delegate<void()>([&ran, number, next] {
            ran.push_back(number);
            next();
        });
    };
    const auto nothing = [] {};
    clocks.Add(1, clock(4, nothing));
    // The overdue clock runs first and adds another that is due at once. That one still runs in
    // this pass, after clock 2, whose exception does not stop it.
    clocks.Add(-1, clock(1, [&] { clocks.Add(0, clock(3, nothing)); }));
    clocks.Add(0, clock(2, [] { throw std::runtime_error("broken"); }));
    clocks.DoUpdate(0);
    EXPECT_EQ(ran, (std::vector<int>{1, 2, 3}));
    engine::Frame::Step(1);
    clocks.DoUpdate(0);
    EXPECT_EQ(ran.back(), 4);
}

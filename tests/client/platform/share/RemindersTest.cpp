/*
 * Checks when reminders are handed to the device and when they are withdrawn, with the clock fixed
 * at one minute to noon on a Sunday. A recording phone turns schedules and cancellations into
 * short texts, so that the order and the times in milliseconds can be compared. The last test uses
 * the desktop version directly and moves its time on by stepping frames.
 */
#include "client/platform/share/DesktopNotifications.h"
#include "client/platform/share/LocalNotificationManager.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "schema/config/ui_style.pb.h"
#include "tests/support/config/ConfigTexts.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using testing::ElementsAre;

namespace {

// Writes down the id, delay and interval in the order of the calls. A cancellation becomes "no"
// and the id, so both kinds fit in one list.
struct Phone : LocalNotifications {
    std::vector<std::string> reminders;
    void Schedule(const Reminder& reminder) override {
        reminders.push_back(engine::Format("{0} in {1} every {2}", reminder.id, reminder.delay, reminder.interval));
    }
    void Cancel(int id) override { reminders.push_back(engine::Format("no {0}", id)); }
    void ClearShown() override {}
};

class RemindersTest : public testing::Test {
protected:
    RemindersTest() {
        // A Sunday.
        std::tm now{.tm_min = 59, .tm_hour = 11, .tm_mday = 4, .tm_mon = 0, .tm_year = 126, .tm_isdst = -1};
        // The time is local, as the reminders' hours are, so the delays hold in whatever time zone
        // the test runs. The factor turns seconds into milliseconds and is 64 bits wide to avoid
        // an overflow.
        engine::Clock::SetUnixMilliseconds(std::mktime(&now) * std::int64_t{1000});
    }
    ~RemindersTest() override { engine::EndServices(); }

    Phone& phone = LocalNotifications::Install(std::make_unique<Phone>());
};

}

TEST_F(RemindersTest, TodaysAreLeftToTheDevice) {
    // Noon is 60 seconds away, hence 60000, and the daily interval of 86400 seconds becomes
    // 86400000. Without repetition the interval is 0. The time of 11:58 has passed, so the third
    // is not scheduled although it repeats.
    LocalNotificationManager::NotificationMessage(1, "t", "m", 12, 0, 86400, true);
    LocalNotificationManager::NotificationMessage(2, "t", "m", 12, 1, 86400, false);
    LocalNotificationManager::NotificationMessage(3, "t", "m", 11, 58, 86400, true);
    EXPECT_THAT(phone.reminders, ElementsAre("1 in 60000 every 86400000", "2 in 120000 every 0"));
}

TEST_F(RemindersTest, EachHasItsDays) {
    ConfigTexts config;
    // Of the type 0 entries, those without days or with Sunday among them are scheduled today, and
    // the one for Monday is not. The type 1 entry goes out in spite of its Monday and repeats
    // after its timeout of 60 seconds.
    config.Named<Common::Config::CfgNotificationConfig>("notification_config", R"(
        notifications { id: 1 type: 0 hour: 12 }
        notifications { id: 2 type: 0 hour: 12 dayweek: "Monday,Sunday" }
        notifications { id: 3 type: 0 hour: 12 dayweek: "Monday" }
        notifications { id: 4 type: 1 hour: 12 dayweek: "Monday" timeout: 60 })");
    config.Open();
    LocalNotificationManager& reminders = LocalNotificationManager::GetInstance();
    reminders.RegisterAllNotification();
    // Empties the list as well, so that the cancellations are compared on their own.
    EXPECT_THAT(std::exchange(phone.reminders, {}),
                ElementsAre("1 in 60000 every 0", "2 in 60000 every 0", "4 in 60000 every 60000"));
    reminders.ClearOncePush();
    // Number 3 is cancelled too, although it was not scheduled today.
    EXPECT_THAT(phone.reminders, ElementsAre("no 1", "no 2", "no 3")) << "what repeats stays with the device";
}

TEST_F(RemindersTest, ADesktopWithoutAServiceLogsThem) {
    // Copied into a string, because setenv may overwrite the text that getenv points to.
    const std::string path = std::getenv("PATH");
    // With this path no notification program can be found, which leaves the log as the place for
    // the reminder.
    setenv("PATH", "/nowhere", 1);
    engine::LogCapture log;
    DesktopNotifications desktop;
    desktop.Schedule({.id = 1, .delay = 1000, .title = "Tea", .message = "is ready"});
    desktop.Schedule({.id = 2, .delay = 1000, .title = "Rain"});
    desktop.Cancel(2);
    // At 0.9 seconds the delay of 1000 ms is not over; the next step brings it to 1.1. The second
    // reminder was cancelled before it was due and must stay out of the log.
    engine::Frame::Step(0.9);
    EXPECT_FALSE(log.Contains("Tea"));
    engine::Frame::Step(0.2);
    EXPECT_TRUE(log.Contains("Reminder: Tea: is ready"));
    EXPECT_FALSE(log.Contains("Rain"));
    setenv("PATH", path.c_str(), 1);
}

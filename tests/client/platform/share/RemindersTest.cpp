#include "client/platform/share/LocalNotificationManager.h"
#include "client/platform/share/LocalNotifications.h"
#include "engine/base/Format.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using testing::ElementsAre;

TEST(RemindersTest, TodaysAreLeftToTheDevice) {
    struct Phone : LocalNotifications {
        std::vector<std::string> reminders;
        void Schedule(const Reminder& reminder) override {
            reminders.push_back(engine::Format("{0} in {1} every {2}", reminder.id, reminder.delay, reminder.interval));
        }
        void Cancel(int) override {}
        void ClearShown() override {}
    };
    Phone& phone = LocalNotifications::Install(std::make_unique<Phone>());
    std::tm now = engine::Clock::LocalDate();
    now.tm_hour = 11;
    now.tm_min = 59;
    now.tm_sec = 0;
    engine::Clock::SetUnixMilliseconds(std::mktime(&now) * std::int64_t{1000});
    LocalNotificationManager::NotificationMessage(1, "t", "m", 12, 0, 86400, true);
    LocalNotificationManager::NotificationMessage(2, "t", "m", 12, 1, 86400, false);
    LocalNotificationManager::NotificationMessage(3, "t", "m", 11, 58, 86400, true);
    EXPECT_THAT(phone.reminders, ElementsAre("1 in 60000 every 86400000", "2 in 120000 every 0"));
    engine::EndServices();
}

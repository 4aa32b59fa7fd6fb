/*
 * Hands the configured reminders to the device. RegisterAllNotification picks those that fit
 * today's weekday, or repeat, and NotificationMessage turns hour and minute into a delay from now.
 * The id from the configuration ties what is scheduled to what ClearOncePush cancels later.
 */
#include "client/platform/share/LocalNotificationManager.h"

#include "client/config/XmlCfgManager.h"
#include "client/platform/share/LocalNotifications.h"
#include "engine/frame/Clock.h"
#include "schema/config/ui_style.pb.h"

namespace Ombrin {

namespace {

// In the order of tm_wday, where Sunday is 0.
constexpr const char* Weekdays[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

google::protobuf::RepeatedPtrField<Common::Config::CfgNotificationInfo> Reminders() {
    const auto* const config =
        Common::XmlCfgManager::GetInstance().GetXmlConfigByName<Common::Config::CfgNotificationConfig>(
            "notification_config");
    return config ? config->notifications() : google::protobuf::RepeatedPtrField<Common::Config::CfgNotificationInfo>();
}

}

void LocalNotificationManager::Init() {
    LocalNotifications::Get().ClearShown();
}

void LocalNotificationManager::ClearOncePush() {
    for (const auto& info : Reminders())
        if (info.type() == 0)
            LocalNotifications::Get().Cancel(info.id());
}

void LocalNotificationManager::RegisterAllNotification() {
    const std::string today = Weekdays[engine::Clock::LocalDate().tm_wday];
    for (const auto& info : Reminders()) {
        const bool repeats = info.type() != 0;
        // The day is searched as part of the text, so "Monday,Friday" fits a Friday; repeating
        // ones skip this test.
        if (repeats || info.dayweek() == "All" || info.dayweek().find(today) != std::string::npos)
            NotificationMessage(info.id(), info.title(), info.message(), info.hour(), info.minute(), info.timeout(),
                                repeats);
    }
}

void LocalNotificationManager::NotificationMessage(int id, const std::string& title, const std::string& message,
                                                   int hour, int minute, int timeout, bool isRepeatDay) {
    std::tm due = engine::Clock::LocalDate();
    due.tm_hour = hour;
    due.tm_min = minute;
    due.tm_sec = 0;
    // Lets mktime find out whether summer time applies at that hour.
    due.tm_isdst = -1;
    const std::int64_t left = std::mktime(&due) * std::int64_t{1000} - engine::Clock::UnixMilliseconds();
    if (left <= 0)
        return;
    // The delay drops to whole seconds, 90500 becoming 90000. The interval is multiplied in 64
    // bits: 2592000 seconds would overflow a 32-bit int as milliseconds.
    LocalNotifications::Get().Schedule({.id = id,
                                        .delay = left / 1000 * 1000,
                                        .interval = isRepeatDay ? timeout * std::int64_t{1000} : 0,
                                        .title = title,
                                        .message = message});
}

}

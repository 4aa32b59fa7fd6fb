/*
 * Keeps reminders in a map by id, and Update shows those that are due through notify-send, or in
 * the log if that can't be started. Repeating ones get a new time, others are erased.
 */
#include "client/platform/share/DesktopNotifications.h"

#include "engine/base/Log.h"
#include "engine/device/Program.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

std::unique_ptr<LocalNotifications> LocalNotifications::Default() {
    return std::make_unique<DesktopNotifications>();
}

void DesktopNotifications::Schedule(const Reminder& reminder) {
    // Milliseconds become seconds: a delay of 1500 at time 10 is due at 11.5. A reminder with the
    // same id is replaced.
    m_reminders[reminder.id] = {reminder, engine::Clock::UnscaledTime() + static_cast<double>(reminder.delay) / 1000};
}

void DesktopNotifications::Update() {
    for (auto at = m_reminders.begin(); at != m_reminders.end();) {
        auto& [reminder, time] = at->second;
        if (engine::Clock::UnscaledTime() < time) {
            ++at;
            continue;
        }
        std::string error;
        // After "--" a title that starts with a dash is not taken for an option.
        if (!engine::StartProgram({"notify-send", "--", reminder.title, reminder.message}, error))
            engine::LogInfo("Reminder: {0}: {1}", reminder.title, reminder.message);
        // Counted from the due time, not from now, so late frames don't add up.
        time += static_cast<double>(reminder.interval) / 1000;
        at = reminder.interval > 0 ? std::next(at) : m_reminders.erase(at);
    }
}

}

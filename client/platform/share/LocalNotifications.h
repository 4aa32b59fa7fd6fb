#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

struct Reminder {
    int id = 0;
    // Milliseconds until it comes, and until it comes again; 0 for once.
    std::int64_t delay = 0, interval = 0;
    std::string title, message;
};

// The device's own reminders, which the player sees while the game is not in front. DesktopNotifications serves unless
// something else is installed.
class LocalNotifications : public Neighbour<LocalNotifications> {
public:
    // Takes the place of the one with the same id.
    virtual void Schedule(const Reminder& reminder) = 0;
    virtual void Cancel(int id) = 0;
    // Those that are shown already.
    virtual void ClearShown() = 0;

private:
    friend class Neighbour<LocalNotifications>;
    static std::unique_ptr<LocalNotifications> Default();
};

}

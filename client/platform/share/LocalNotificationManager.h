#pragma once

#include "client/core/base/BaseManager.h"

namespace Ombrin {

// Reminds the player of what happens in the game today: "notification_config" lists it. The device learns of it whenever
// the player turns to something else.
class LocalNotificationManager : public Singleton<LocalNotificationManager> {
public:
    void Init();
    void RegisterAllNotification();
    // Those that come again and again stay.
    void ClearOncePush();

    // For today, seconds between two for one that repeats. What is over today is left out.
    static void NotificationMessage(int id, const std::string& title, const std::string& message, int hour, int minute,
                                    int timeout, bool isRepeatDay);
};

}

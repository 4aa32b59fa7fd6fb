#pragma once

#include "client/platform/share/LocalNotifications.h"
#include "engine/frame/Frame.h"

namespace Ombrin {

// Reminders on a desktop: they live as long as the client, and the desktop's own service shows them. Where there is
// none they are a line of the log.
class DesktopNotifications : public LocalNotifications {
public:
    void Schedule(const Reminder& reminder) override;
    void Cancel(int id) override { m_reminders.erase(id); }
    void ClearShown() override {}

private:
    struct Waiting {
        Reminder reminder;
        double time;
    };
    void Update();

    std::map<int, Waiting> m_reminders;
    engine::PhaseStep m_step{engine::Phase::Results, [this] { Update(); }};
};

}

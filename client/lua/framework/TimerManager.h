#pragma once

#include "client/core/framework/Facade.h"

namespace Voltis {

class ITimerBehaviour : public engine::Mortal {
public:
    virtual void TimerUpdate() = 0;
};

struct TimerInfo {
    std::string className;
    engine::Ref<ITimerBehaviour> target;
    // How often it ran.
    std::int64_t tick = 0;
    // Skipped for now, and dropped after the running round.
    bool isStopped = false;
    bool isDeleted = false;
};

// Calls its entries again and again, all at the same interval.
class TimerManager : public Core::Manager {
public:
    using Entry = std::shared_ptr<TimerInfo>;

    float interval = 0;

    // At once, then every `seconds`.
    void StartTimer(float seconds);
    void StopTimer();

    // None of these but the first does anything for an entry that is not listed.
    void AddTimerEvent(const Entry& entry);
    void RemoveTimerEvent(const Entry& entry);
    void StopTimerEvent(const Entry& entry);
    // Also takes back a removal that has not been carried out.
    void ResumeTimerEvent(const Entry& entry);

    void Started() override { StartTimer(1); }

private:
    void Run(float elapsed);
    bool IsListed(const Entry& entry) const;

    std::vector<Entry> m_objects;
};

}

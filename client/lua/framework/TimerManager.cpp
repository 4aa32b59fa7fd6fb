/*
 * Drives a list of shared entries from one repeating timer and calls each active target once a
 * round. Adding appends to the list, while removing and stopping only set flags that Run reads, so
 * an entry leaves the list at the end of a round and never in the middle of one.
 */
#include "client/lua/framework/TimerManager.h"

#include "engine/frame/Timers.h"

namespace Voltis {

using engine::Timers;

void TimerManager::StartTimer(float seconds) {
    interval = seconds;
    // Without this a second start would leave the earlier repetition running beside the new one.
    StopTimer();
    const Timers::Callback run = engine::Bind<&TimerManager::Run>(this);
    Timers::After(0, run);
    Timers::Every(static_cast<double>(seconds), run);
}

void TimerManager::StopTimer() {
    Timers::Cancel(engine::Bind<&TimerManager::Run>(this));
}

bool TimerManager::IsListed(const Entry& entry) const {
    return entry && std::ranges::find(m_objects, entry) != m_objects.end();
}

void TimerManager::AddTimerEvent(const Entry& entry) {
    if (entry && !IsListed(entry))
        m_objects.push_back(entry);
}

void TimerManager::RemoveTimerEvent(const Entry& entry) {
    if (IsListed(entry))
        entry->isDeleted = true;
}

void TimerManager::StopTimerEvent(const Entry& entry) {
    if (IsListed(entry))
        entry->isStopped = true;
}

void TimerManager::ResumeTimerEvent(const Entry& entry) {
    if (IsListed(entry))
        entry->isDeleted = entry->isStopped = false;
}

void TimerManager::Run(float /*elapsed*/) {
    // Entries come and go meanwhile.
    for (std::size_t i = 0; i < m_objects.size(); ++i) {
        // A copy, because TimerUpdate may add entries and so move the vector's storage.
        const Entry entry = m_objects[i];
        if (entry->isDeleted || entry->isStopped || !entry->target)
            continue;
        entry->target->TimerUpdate();
        ++entry->tick;
    }
    std::erase_if(m_objects, [](const Entry& entry) { return entry->isDeleted; });
}

}

#pragma once

#include "client/core/base/ClientEventManager.h"
#include "client/core/base/SingleManager.h"

namespace Ombrin::Common {

using OnInterimTaskComplete = engine::Delegate<void()>;

// Waits for the next event of one id and then calls back, once.
class InterimTask : public engine::Mortal {
public:
    InterimTask(std::int32_t eventID, OnInterimTaskComplete onComplete);

    void Start();
    void Cancel();

private:
    void OnEvent(const ClientEvent::ClientEvent& event);

    std::int32_t m_eventID;
    OnInterimTaskComplete onInterimTaskComplete;
};

class InterimTaskManager : public SingletonBase<InterimTaskManager> {
public:
    engine::Ref<InterimTask> AddInterimTask(std::int32_t eventID, OnInterimTaskComplete onComplete);
    // False when it was not there.
    bool RemoveInterimTask(const engine::Ref<InterimTask>& task);

private:
    std::vector<std::unique_ptr<InterimTask>> m_interimTaskList;
};

}

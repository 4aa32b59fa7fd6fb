/*
 * Runs a callback once when an event comes. The manager owns the task and its caller gets only a
 * reference; the task registers itself on the event bus, and at the event it unregisters, leaves
 * the list and calls back.
 */
#include "client/core/base/InterimTaskManager.h"

namespace Ombrin::Common {

using ClientEvent::ClientEventManager;

InterimTask::InterimTask(std::int32_t eventID, OnInterimTaskComplete onComplete)
    : m_eventID(eventID), onInterimTaskComplete(std::move(onComplete)) {}

void InterimTask::Start() {
    ClientEventManager::GetInstance().RegisterEvent(m_eventID, engine::Bind<&InterimTask::OnEvent>(this));
}

void InterimTask::Cancel() {
    ClientEventManager::GetInstance().UnRegisterEvent(m_eventID, engine::Bind<&InterimTask::OnEvent>(this));
}

void InterimTask::OnEvent(const ClientEvent::ClientEvent&) {
    // Moved into a local, because RemoveInterimTask destroys this task. After that no member may
    // be touched, and the callback runs from the stack.
    const OnInterimTaskComplete complete = std::move(onInterimTaskComplete);
    Cancel();
    // Ends this task.
    InterimTaskManager::GetInstance().RemoveInterimTask(this);
    complete();
}

engine::Ref<InterimTask> InterimTaskManager::AddInterimTask(std::int32_t eventID, OnInterimTaskComplete onComplete) {
    auto& task = m_interimTaskList.emplace_back(std::make_unique<InterimTask>(eventID, std::move(onComplete)));
    task->Start();
    return task.get();
}

bool InterimTaskManager::RemoveInterimTask(const engine::Ref<InterimTask>& task) {
    return std::erase_if(m_interimTaskList, [&](const auto& listed) { return listed.get() == task.Get(); }) > 0;
}

}

#include "client/resources/loading/LoadingTaskManager.h"

#include "client/resources/loading/SimpleLoaderManager.h"

namespace Ombrin::Common::Resource {

void LoadingTaskManager::OnUpdate(float) {
    if (m_pauseTask)
        return;
    TakeNewTasks();
    int completed = 0;
    for (std::size_t i = m_activeLoadingTaskList.size(); i-- > 0 && completed < s_TaskCompletedFrameCount;) {
        const LoadingTaskPtr task = m_activeLoadingTaskList[i];
        engine::Guarded("loading task", [&task] { task->DoUpdate(); });
        if (!task->isDone())
            continue;
        ++completed;
        m_activeLoadingTaskList.erase(m_activeLoadingTaskList.begin() + static_cast<std::ptrdiff_t>(i));
        task->CompletedNotify();
    }
}

void LoadingTaskManager::TakeNewTasks() {
    if (m_delayLoadingTasks.empty())
        return;
    for (LoadingTaskPtr& task : std::exchange(m_delayLoadingTasks, {})) {
        for (const auto& resource : task->resourceList())
            SimpleLoaderManager::GetInstance().AddTask({resource, task->priority()});
        task->TaskStartLoading();
        m_activeLoadingTaskList.push_back(std::move(task));
    }
    std::stable_sort(m_activeLoadingTaskList.begin(), m_activeLoadingTaskList.end(),
                     [](const auto& a, const auto& b) { return a->priority() < b->priority(); });
}

}

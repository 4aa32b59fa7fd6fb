#include "client/resources/loading/LoadingTaskManager.h"

#include "client/resources/loading/SimpleLoaderManager.h"

namespace Ombrin::Common::Resource {

void LoadingTaskManager::OnUpdate(float) {
    if (m_PauseTask)
        return;
    TakeNewTasks();
    int completed = 0;
    for (std::size_t i = m_ActiveLoadingTaskList.size(); i-- > 0 && completed < s_TaskCompletedFrameCount;) {
        const LoadingTaskPtr task = m_ActiveLoadingTaskList[i];
        engine::Guarded("loading task", [&task] { task->DoUpdate(); });
        if (!task->isDone())
            continue;
        ++completed;
        m_ActiveLoadingTaskList.erase(m_ActiveLoadingTaskList.begin() + static_cast<std::ptrdiff_t>(i));
        task->CompletedNotify();
    }
}

void LoadingTaskManager::TakeNewTasks() {
    if (m_DelayLoadingTasks.empty())
        return;
    for (LoadingTaskPtr& task : std::exchange(m_DelayLoadingTasks, {})) {
        for (const auto& resource : task->resourceList())
            SimpleLoaderManager::GetInstance().AddTask({resource, task->priority()});
        task->TaskStartLoading();
        m_ActiveLoadingTaskList.push_back(std::move(task));
    }
    std::stable_sort(m_ActiveLoadingTaskList.begin(), m_ActiveLoadingTaskList.end(),
                     [](const auto& a, const auto& b) { return a->priority() < b->priority(); });
}

}

#pragma once

#include "client/core/base/VessorSingleton.h"
#include "client/resources/loading/LoadingTask.h"
#include "engine/base/Setting.h"

namespace Ombrin::Common::Resource {

// Hands the resources of new tasks to the loaders and tells who made a task when all of them are there.
class LoadingTaskManager : public VessorSingleton<LoadingTaskManager> {
public:
    // So many tasks complete in a frame; their callbacks often create objects.
    static inline engine::Setting<int> s_TaskCompletedFrameCount{10};

    // Taken up in the next step.
    void AddTask(LoadingTaskPtr task) { m_delayLoadingTasks.push_back(std::move(task)); }
    // No new loads and no completions. Loaders that run go on.
    void SetPause(bool pause) { m_pauseTask = pause; }

    void OnUpdate(float frameTime) override;

private:
    void TakeNewTasks();

    bool m_pauseTask = false;
    std::vector<LoadingTaskPtr> m_delayLoadingTasks;
    // Ascending by priority value.
    std::vector<LoadingTaskPtr> m_activeLoadingTaskList;
};

}

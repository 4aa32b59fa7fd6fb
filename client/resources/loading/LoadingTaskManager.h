#pragma once

#include "client/core/base/VessorSingleton.h"
#include "client/resources/loading/Loader.h"
#include "client/resources/loading/LoadingTask.h"

namespace Ombrin::Common::Resource {

// Loads what tasks wait for, lower kinds first, and tells who made a task when all of it is there. Icons have a lane of
// their own, so that they never wait behind anything large.
class LoadingTaskManager : public VessorSingleton<LoadingTaskManager> {
public:
    static constexpr int MAX_LOADING_CNT = 30;
    static constexpr int MAX_SMALLRES_LOADING_CNT = 20;
    // How many may load at once while a scene loads, and otherwise.
    static inline engine::Setting<int> s_MaxLoadingCount{20};
    static inline engine::Setting<int> s_NormalLoadingCount{5};
    // So many tasks complete in a frame; their callbacks often create objects.
    static inline engine::Setting<int> s_TaskCompletedFrameCount{10};

    // Taken up in the next step.
    void AddTask(LoadingTaskPtr task) { m_newTasks.push_back(std::move(task)); }

    void SetMaxLoadCount(int count) { m_normal.limit = std::min(count, MAX_LOADING_CNT); }
    void SetMaxSmallResLoadingCount(int count) { m_icons.limit = std::min(count, MAX_SMALLRES_LOADING_CNT); }
    // For a scene: more at once, but only these kinds begin to load. The others wait.
    void LimitTo(std::vector<EAssetType> kinds);
    void LiftLimit();
    // Nothing begins to load and no task completes. What loads goes on.
    void SetPause(bool pause) { m_isPaused = pause; }

    void OnUpdate(float frameTime) override;

private:
    struct Lane {
        int limit;
        std::vector<Loader> active;
    };

    void TakeNewTasks();
    void CompleteTasks();
    void StartLoaders();

    std::vector<LoadingTaskPtr> m_newTasks;
    // Ascending by kind.
    std::vector<LoadingTaskPtr> m_tasks;
    Lane m_normal{10, {}}, m_icons{2, {}};
    std::vector<EAssetType> m_onlyKinds;
    bool m_isPaused = false;
};

}

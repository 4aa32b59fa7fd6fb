/*
 * Moves the loading tasks on once a frame. New tasks are sorted in, finished ones are removed and
 * notified, the running loaders advance, and free places are filled. A task's kind decides its
 * place in the queue, while a resource's own kind decides its lane. During a pause only the
 * running loaders advance.
 */
#include "client/resources/loading/LoadingTaskManager.h"

#include "client/resources/loading/ResourceConst.h"
#include "schema/codec/Records.h"

namespace Ombrin::Common::Resource {

void LoadingTaskManager::LimitTo(std::vector<EAssetType> kinds) {
    m_onlyKinds = std::move(kinds);
    SetMaxLoadCount(s_MaxLoadingCount);
}

void LoadingTaskManager::LiftLimit() {
    m_onlyKinds.clear();
    SetMaxLoadCount(ResourceConst::s_LoadType == ELoadType::ELoad_AssetBundle ? s_NormalLoadingCount : 1);
}

void LoadingTaskManager::OnUpdate(float) {
    if (!m_isPaused) {
        TakeNewTasks();
        CompleteTasks();
    }
    for (Lane* const lane : {&m_normal, &m_icons}) {
        for (Loader& loader : lane->active)
            loader.Update();
        std::erase_if(lane->active, [](const Loader& loader) { return loader.isDone(); });
    }
    if (!m_isPaused)
        StartLoaders();
}

void LoadingTaskManager::TakeNewTasks() {
    if (m_newTasks.empty())
        return;
    for (LoadingTaskPtr& task : std::exchange(m_newTasks, {}))
        m_tasks.push_back(std::move(task));
    // Stable, so that tasks of the same kind keep the order in which they came.
    std::ranges::stable_sort(m_tasks, {}, &LoadingTask::assetType);
}

void LoadingTaskManager::CompleteTasks() {
    int completed = 0;
    // Goes backwards, so that an erase does not shift the entries still to be visited. Only
    // finished tasks count towards the limit.
    for (std::size_t i = m_tasks.size(); i-- > 0 && completed < s_TaskCompletedFrameCount;) {
        const LoadingTaskPtr task = m_tasks[i];
        engine::Guarded("loading task", [&task] { task->DoUpdate(); });
        if (!task->isDone())
            continue;
        ++completed;
        m_tasks.erase(m_tasks.begin() + static_cast<std::ptrdiff_t>(i));
        // Tasks that the callbacks add go to m_newTasks, so m_tasks does not change under this
        // loop.
        task->CompletedNotify();
    }
}

void LoadingTaskManager::StartLoaders() {
    for (const LoadingTaskPtr& task : m_tasks) {
        for (const auto& resource : task->resourceList()) {
            const EAssetType kind = resource->assetType();
            Lane& lane = kind == EAssetType::EAsset_Icon ? m_icons : m_normal;
            const bool mayStart = m_onlyKinds.empty() || Contains(m_onlyKinds, kind);
            // A lowered limit does not stop running loaders: with 20 at work and a limit of 5, 16
            // must end before another starts.
            if (resource->resStateType() == EResStateType::EResState_Indexed && mayStart &&
                std::ssize(lane.active) < lane.limit)
                lane.active.emplace_back(resource);
        }
    }
}

}

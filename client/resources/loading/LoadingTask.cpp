/*
 * Follows one request from loading to done. DoUpdate waits until the loaders have finished with
 * each resource, then loads the main assets and unpacks the others, either at once or through a
 * coroutine for cutscenes. When isDone holds, LoadingTaskManager calls CompletedNotify to tell the
 * listeners. The task counts as a user of its resources from construction until Dispose, which may
 * also close those that nobody else holds.
 */
#include "client/resources/loading/LoadingTask.h"

#include "client/resources/loading/ResourceProcessor.h"
#include "schema/codec/Records.h"

namespace Ombrin::Common::Resource {

using enum ELoadingStateType;

namespace {

// A cutscene is given a new frame after so many resources.
constexpr std::size_t UnpackedInOneFrame = 5;

}

LoadingTask::LoadingTask(EAssetType type, std::vector<std::shared_ptr<AssetResource>> resources) : m_assetType(type) {
    for (auto& resource : resources) {
        // A package that is listed twice is counted once, because Dispose also lowers the count
        // once for each entry. The first place is kept, so the main resource stays in front.
        if (Contains(m_resourceList, resource))
            continue;
        resource->ChangeRefCount(1);
        m_resourceList.push_back(std::move(resource));
    }
}

float LoadingTask::progress() const {
    return m_resourceList.empty() ? 0
                                  : static_cast<float>(m_curLoadedCount) / static_cast<float>(m_resourceList.size());
}

bool LoadingTask::IsContainsResource(std::string_view resKey) const {
    return std::ranges::any_of(m_resourceList, [&](const auto& one) { return one->ResourceKey() == resKey; });
}

void LoadingTask::Dispose(Unused unused) {
    // Stopped first, so that it does not go on unpacking packages that are about to close.
    m_unpacking.Stop();
    m_taskCompletedCallback.Clear();
    m_mainResLoadedCallback.Clear();
    // The list is empty before the first package closes, so the task already counts as done and
    // has no main resource.
    for (const auto& resource : std::exchange(m_resourceList, {})) {
        resource->ChangeRefCount(-1);
        if (unused == Unused::Closes && resource->refCount() <= 0)
            resource->UnLoad();
    }
}

void LoadingTask::DoUpdate() {
    // Not before: its callbacks come in the same moment, and whoever finds it done finds their work done too.
    if (m_loadingStateType == ELoadingState_Unpacking && !m_unpacking.IsRunning())
        m_loadingStateType = ELoadingState_Done;
    if (m_loadingStateType != ELoadingState_Loading || m_resourceList.empty())
        return;
    // Related and Loaded both count, and a failed resource is Loaded, so it does not hold up the
    // task. With three of four there, progress is 0.75 and the task waits on.
    m_curLoadedCount = static_cast<std::size_t>(std::ranges::count_if(m_resourceList, [](const auto& resource) {
        return resource->resStateType() > EResStateType::EResState_Cache;
    }));
    if (m_curLoadedCount < m_resourceList.size())
        return;
    // These are done once their packages are open; no assets are loaded here.
    if (m_assetType == EAssetType::EAsset_Shader || m_assetType == EAssetType::EAsset_Scene) {
        m_loadingStateType = ELoadingState_Done;
        return;
    }
    // A scene that needs it too opens it without its assets.
    if (const auto main = GetMainResource(); main->isUnpacked())
        main->LoadAllAssets();
    if (IsUnpackedInSteps()) {
        m_loadingStateType = ELoadingState_Unpacking;
        m_unpacking = ResourceProcessor::GetInstance().StartTask(UnpackResourcesAsync());
        return;
    }
    UnpackResources();
    m_loadingStateType = ELoadingState_Done;
}

bool LoadingTask::NeedsUnpacking(const AssetResource& resource) {
    return resource.resStateType() <= EResStateType::EResState_Related && !resource.isUnpacked();
}

void LoadingTask::UnpackResources() {
    // Somebody who hears that a resource is there may dispose the task.
    const auto resources = m_resourceList;
    for (const auto& resource : resources) {
        if (NeedsUnpacking(*resource))
            resource->TryUnpack();
    }
}

engine::Task LoadingTask::UnpackResourcesAsync() {
    const auto resources = m_resourceList;
    const auto main = GetMainResource();
    // Starts at 1 because the main resource comes last, after the packages that it needs.
    for (std::size_t i = 1; i < resources.size(); ++i) {
        if (!NeedsUnpacking(*resources[i]))
            continue;
        resources[i]->TryUnpack();
        // Waits a frame after the indexes 4, 9, 14 and so on. A resource that is skipped at such
        // an index brings no wait.
        if ((i + 1) % UnpackedInOneFrame == 0)
            co_await engine::NextFrame();
    }
    co_await main->TryUnpackAsync();
}

void LoadingTask::CompletedNotify() {
    m_taskCompletedCallback.Raise(*this);
    // Asked for only now, because a callback above may have disposed the task, which leaves no
    // main resource.
    if (const auto main = GetMainResource())
        m_mainResLoadedCallback.Raise(*main);
}

}

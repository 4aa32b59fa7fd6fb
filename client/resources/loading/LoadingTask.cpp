#include "client/resources/loading/LoadingTask.h"

#include "client/resources/loading/ResourceProcessor.h"

namespace Ombrin::Common::Resource {

using enum ELoadingStateType;

namespace {

// A cutscene is given a new frame after so many resources.
constexpr std::size_t UnpackedInOneFrame = 5;

}

float LoadingTask::progress() const {
    return m_resourceList.empty() ? 0
                                  : static_cast<float>(m_curLoadedCount) / static_cast<float>(m_resourceList.size());
}

bool LoadingTask::AddResource(const std::shared_ptr<AssetResource>& resource, bool isMainResource) {
    if (!resource || m_isDataLocked)
        return false;
    if (isMainResource)
        m_mainResource = resource;
    if (!IsContainsResource(resource->ResourceKey()))
        m_resourceList.push_back(resource);
    return true;
}

bool LoadingTask::IsContainsResource(std::string_view resKey) const {
    return std::any_of(m_resourceList.begin(), m_resourceList.end(),
                       [&](const auto& resource) { return resource->ResourceKey() == resKey; });
}

void LoadingTask::AddTaskCompletedCallback(const LoadingTaskCompletedCallback& callback) {
    if (callback)
        m_taskCompletedCallback.Add(callback);
}

void LoadingTask::AddMainResLoadedCallback(const ResourceLoadedCallback& callback) {
    if (callback)
        m_mainResLoadedCallback.Add(callback);
}

void LoadingTask::AddRefCount() {
    if (std::exchange(m_isHolding, true))
        return;
    for (const auto& resource : m_resourceList)
        resource->ChangeRefCount(1);
}

void LoadingTask::Dispose(bool unloadUnuse, bool unloadAllLoadedObjects) {
    m_unpacking.Stop();
    const auto resources = std::exchange(m_resourceList, {});
    if (std::exchange(m_isHolding, false)) {
        for (const auto& resource : resources) {
            resource->ChangeRefCount(-1);
            if (unloadUnuse && resource->refCount() <= 0)
                resource->UnLoad(unloadAllLoadedObjects);
        }
    }
    m_isDataLocked = false;
    m_params.clear();
    m_curLoadedCount = 0;
    m_loadingStateType = ELoadingState_Waiting;
    m_taskCompletedCallback.Clear();
    m_mainResLoadedCallback.Clear();
    m_mainResource = nullptr;
}

void LoadingTask::TaskStartLoading() {
    m_isDataLocked = true;
    m_curLoadedCount = 0;
    m_loadingStateType = ELoadingState_Loading;
}

void LoadingTask::DoUpdate() {
    // Not before: its callbacks come in the same moment, and whoever finds it done finds their work done too.
    if (m_loadingStateType == ELoadingState_Unpacking && !m_unpacking.IsRunning())
        m_loadingStateType = ELoadingState_Done;
    if (m_loadingStateType != ELoadingState_Loading)
        return;
    m_curLoadedCount =
        static_cast<std::size_t>(std::count_if(m_resourceList.begin(), m_resourceList.end(), [](const auto& resource) {
            return resource->resStateType() > EResStateType::EResState_Cache;
        }));
    if (m_curLoadedCount < m_resourceList.size())
        return;
    if (m_assetType == EAssetType::EAsset_Shader || m_assetType == EAssetType::EAsset_Scene) {
        m_loadingStateType = ELoadingState_Done;
        return;
    }
    // A scene that needs it too opens it without its assets.
    if (m_mainResource && m_mainResource->isUnpacked())
        m_mainResource->LoadAllAssets();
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
    const auto main = m_mainResource;
    for (std::size_t i = 0; i < resources.size(); ++i) {
        if (resources[i] == main || !NeedsUnpacking(*resources[i]))
            continue;
        resources[i]->TryUnpack();
        if ((i + 1) % UnpackedInOneFrame == 0)
            co_await engine::NextFrame();
    }
    if (main)
        co_await main->TryUnpackAsync();
}

void LoadingTask::CompletedNotify() {
    m_taskCompletedCallback.Raise(*this);
    if (const auto main = m_mainResource)
        m_mainResLoadedCallback.Raise(*main);
}

}

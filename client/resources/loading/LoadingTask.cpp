#include "client/resources/loading/LoadingTask.h"

#include "client/resources/loading/ResourceProcessor.h"

namespace Ombrin::Common::Resource {

using enum ELoadingStateType;

namespace {

// A cutscene is given a new frame after so many resources.
constexpr std::size_t UnpackedInOneFrame = 5;

}

float LoadingTask::progress() const {
    return m_ResourceList.empty() ? 0
                                  : static_cast<float>(m_CurLoadedCount) / static_cast<float>(m_ResourceList.size());
}

bool LoadingTask::AddResource(const std::shared_ptr<AssetResource>& resource, bool isMainResource) {
    if (!resource || m_IsDataLocked)
        return false;
    if (isMainResource)
        m_MainResource = resource;
    if (!IsContainsResource(resource->ResourceKey()))
        m_ResourceList.push_back(resource);
    return true;
}

bool LoadingTask::IsContainsResource(std::string_view resKey) const {
    return std::any_of(m_ResourceList.begin(), m_ResourceList.end(),
                       [&](const auto& resource) { return resource->ResourceKey() == resKey; });
}

void LoadingTask::AddTaskCompletedCallback(const LoadingTaskCompletedCallback& callback) {
    if (callback)
        m_TaskCompletedCallback.Add(callback);
}

void LoadingTask::AddMainResLoadedCallback(const ResourceLoadedCallback& callback) {
    if (callback)
        m_MainResLoadedCallback.Add(callback);
}

void LoadingTask::AddRefCount() {
    if (std::exchange(m_IsHolding, true))
        return;
    for (const auto& resource : m_ResourceList)
        resource->ChangeRefCount(1);
}

void LoadingTask::Dispose(bool unloadUnuse, bool unloadAllLoadedObjects) {
    m_Unpacking.Stop();
    const auto resources = std::exchange(m_ResourceList, {});
    if (std::exchange(m_IsHolding, false)) {
        for (const auto& resource : resources) {
            resource->ChangeRefCount(-1);
            if (unloadUnuse && resource->refCount() <= 0)
                resource->UnLoad(unloadAllLoadedObjects);
        }
    }
    m_IsDataLocked = false;
    m_Params.clear();
    m_CurLoadedCount = 0;
    m_LoadingStateType = ELoadingState_Waiting;
    m_TaskCompletedCallback.Clear();
    m_MainResLoadedCallback.Clear();
    m_MainResource = nullptr;
}

void LoadingTask::TaskStartLoading() {
    m_IsDataLocked = true;
    m_CurLoadedCount = 0;
    m_LoadingStateType = ELoadingState_Loading;
}

void LoadingTask::DoUpdate() {
    // Not before: its callbacks come in the same moment, and whoever finds it done finds their work done too.
    if (m_LoadingStateType == ELoadingState_Unpacking && !m_Unpacking.IsRunning())
        m_LoadingStateType = ELoadingState_Done;
    if (m_LoadingStateType != ELoadingState_Loading)
        return;
    m_CurLoadedCount =
        static_cast<std::size_t>(std::count_if(m_ResourceList.begin(), m_ResourceList.end(), [](const auto& resource) {
            return resource->resStateType() > EResStateType::EResState_Cache;
        }));
    if (m_CurLoadedCount < m_ResourceList.size())
        return;
    if (m_AssetType == EAssetType::EAsset_Shader || m_AssetType == EAssetType::EAsset_Scene) {
        m_LoadingStateType = ELoadingState_Done;
        return;
    }
    // A scene that needs it too opens it without its assets.
    if (m_MainResource && m_MainResource->isUnpacked())
        m_MainResource->LoadAllAssets();
    if (IsUnpackedInSteps()) {
        m_LoadingStateType = ELoadingState_Unpacking;
        m_Unpacking = ResourceProcessor::GetInstance().StartTask(UnpackResourcesAsync());
        return;
    }
    UnpackResources();
    m_LoadingStateType = ELoadingState_Done;
}

bool LoadingTask::NeedsUnpacking(const AssetResource& resource) {
    return resource.resStateType() <= EResStateType::EResState_Related && !resource.isUnpacked();
}

void LoadingTask::UnpackResources() {
    // Somebody who hears that a resource is there may dispose the task.
    const auto resources = m_ResourceList;
    for (const auto& resource : resources) {
        if (NeedsUnpacking(*resource))
            resource->TryUnpack();
    }
}

engine::Task LoadingTask::UnpackResourcesAsync() {
    const auto resources = m_ResourceList;
    const auto main = m_MainResource;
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
    m_TaskCompletedCallback.Raise(*this);
    if (const auto main = m_MainResource)
        m_MainResLoadedCallback.Raise(*main);
}

}

#pragma once

#include "client/resources/loading/AssetResource.h"
#include "engine/base/Setting.h"
#include "engine/life/Value.h"

namespace Ombrin::Common::Resource {

enum class ELoadingStateType {
    ELoadingState_Waiting,
    ELoadingState_Loading,
    ELoadingState_Unpacking,
    ELoadingState_Done,
};

class LoadingTask;
using LoadingTaskPtr = std::shared_ptr<LoadingTask>;
using LoadingTaskCompletedCallback = engine::Delegate<void(LoadingTask&)>;

// One request: a main resource and the packages that it needs. Whoever made it keeps it while it uses the assets: they
// go with the last LoadingTaskPtr to it.
class LoadingTask : public engine::Mortal {
public:
    // Cutscenes are unpacked over several frames.
    static inline engine::Setting<bool> s_CutsceneAsync{true};

    explicit LoadingTask(EAssetType type) : m_assetType(type) {}

    EAssetType assetType() const { return m_assetType; }
    int priority() const { return static_cast<int>(m_assetType); }
    float progress() const;
    bool isDone() const {
        return m_loadingStateType == ELoadingStateType::ELoadingState_Done || m_resourceList.empty();
    }

    // A resource that is there already is not added again, but may become the main one. False once loading began.
    bool AddResource(const std::shared_ptr<AssetResource>& resource, bool isMainResource);
    bool IsContainsResource(std::string_view resKey) const;
    const std::vector<std::shared_ptr<AssetResource>>& resourceList() const { return m_resourceList; }
    // None without one, and after Dispose.
    const std::shared_ptr<AssetResource>& GetMainResource() const { return m_mainResource; }

    // Each is called once, when the task is done.
    void AddTaskCompletedCallback(const LoadingTaskCompletedCallback& callback);
    void AddMainResLoadedCallback(const ResourceLoadedCallback& callback);

    // The caller's own, untouched.
    void SetParams(engine::ValueList params) { m_params = std::move(params); }
    template <class T>
    T GetParameter(std::size_t index) const {
        return index < m_params.size() ? m_params[index].To<T>() : T();
    }

    // Holds its resources; it counts as one user of each.
    void AddRefCount();
    // Lets go of them before. With `unloadUnuse` what nobody else holds is closed, with `unloadAllLoadedObjects`
    // together with all that came out of it.
    void Dispose(bool unloadUnuse, bool unloadAllLoadedObjects);

    // For the LoadingTaskManager.
    void TaskStartLoading();
    void DoUpdate();
    void CompletedNotify();

private:
    void UnpackResources();
    engine::Task UnpackResourcesAsync();
    static bool NeedsUnpacking(const AssetResource& resource);
    bool IsUnpackedInSteps() const { return s_CutsceneAsync && m_assetType == EAssetType::EAsset_Cinema; }

    const EAssetType m_assetType;
    bool m_isDataLocked = false;
    bool m_isHolding = false;
    std::size_t m_curLoadedCount = 0;
    ELoadingStateType m_loadingStateType = ELoadingStateType::ELoadingState_Waiting;
    engine::ValueList m_params;
    std::shared_ptr<AssetResource> m_mainResource;
    std::vector<std::shared_ptr<AssetResource>> m_resourceList;
    engine::Event<LoadingTask&> m_taskCompletedCallback;
    engine::Event<AssetResource&> m_mainResLoadedCallback;
    engine::TaskHandle m_unpacking;
};

}

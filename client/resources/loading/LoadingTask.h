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

    explicit LoadingTask(EAssetType type) : m_AssetType(type) {}

    EAssetType assetType() const { return m_AssetType; }
    int priority() const { return static_cast<int>(m_AssetType); }
    float progress() const;
    bool isDone() const {
        return m_LoadingStateType == ELoadingStateType::ELoadingState_Done || m_ResourceList.empty();
    }

    // A resource that is there already is not added again, but may become the main one. False once loading began.
    bool AddResource(const std::shared_ptr<AssetResource>& resource, bool isMainResource);
    bool IsContainsResource(std::string_view resKey) const;
    const std::vector<std::shared_ptr<AssetResource>>& resourceList() const { return m_ResourceList; }
    // None without one, and after Dispose.
    const std::shared_ptr<AssetResource>& GetMainResource() const { return m_MainResource; }

    // Each is called once, when the task is done.
    void AddTaskCompletedCallback(const LoadingTaskCompletedCallback& callback);
    void AddMainResLoadedCallback(const ResourceLoadedCallback& callback);

    // The caller's own, untouched.
    void SetParams(engine::ValueList params) { m_Params = std::move(params); }
    template <class T>
    T GetParameter(std::size_t index) const {
        return index < m_Params.size() ? m_Params[index].To<T>() : T();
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
    bool IsUnpackedInSteps() const { return s_CutsceneAsync && m_AssetType == EAssetType::EAsset_Cinema; }

    const EAssetType m_AssetType;
    bool m_IsDataLocked = false;
    bool m_IsHolding = false;
    std::size_t m_CurLoadedCount = 0;
    ELoadingStateType m_LoadingStateType = ELoadingStateType::ELoadingState_Waiting;
    engine::ValueList m_Params;
    std::shared_ptr<AssetResource> m_MainResource;
    std::vector<std::shared_ptr<AssetResource>> m_ResourceList;
    engine::Event<LoadingTask&> m_TaskCompletedCallback;
    engine::Event<AssetResource&> m_MainResLoadedCallback;
    engine::TaskHandle m_Unpacking;
};

}

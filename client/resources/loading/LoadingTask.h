#pragma once

#include "client/resources/loading/AssetResource.h"
#include "engine/base/Setting.h"

namespace Ombrin::Common::Resource {

enum class ELoadingStateType {
    ELoadingState_Loading,
    ELoadingState_Unpacking,
    ELoadingState_Done,
};

class LoadingTask;
using LoadingTaskPtr = std::shared_ptr<LoadingTask>;

// What becomes of packages that nobody holds any more.
enum class Unused { StaysOpen, Closes };

// One request: a main resource and the packages that it needs, which close with the last LoadingTaskPtr to it.
class LoadingTask : public engine::Mortal {
public:
    // Cutscenes are unpacked over several frames.
    static inline engine::Setting<bool> s_CutsceneAsync{true};

    // The first is the main resource. It counts as one user of each.
    LoadingTask(EAssetType type, std::vector<std::shared_ptr<AssetResource>> resources);

    EAssetType assetType() const { return m_assetType; }
    float progress() const;
    bool isDone() const {
        return m_loadingStateType == ELoadingStateType::ELoadingState_Done || m_resourceList.empty();
    }

    const std::vector<std::shared_ptr<AssetResource>>& resourceList() const { return m_resourceList; }
    // None after Dispose.
    std::shared_ptr<AssetResource> GetMainResource() const {
        return m_resourceList.empty() ? nullptr : m_resourceList.front();
    }

    bool IsContainsResource(std::string_view resKey) const;

    // Each is called once, when the task is done.
    void AddTaskCompletedCallback(const engine::Delegate<void(LoadingTask&)>& callback) {
        m_taskCompletedCallback.Add(callback);
    }
    void AddMainResLoadedCallback(const ResourceLoadedCallback& callback) { m_mainResLoadedCallback.Add(callback); }
    // Lets go of its resources before.
    void Dispose(Unused unused);

    // For the LoadingTaskManager.
    void DoUpdate();
    void CompletedNotify();

private:
    void UnpackResources();
    engine::Task UnpackResourcesAsync();
    static bool NeedsUnpacking(const AssetResource& resource);
    bool IsUnpackedInSteps() const { return s_CutsceneAsync && m_assetType == EAssetType::EAsset_Cinema; }

    const EAssetType m_assetType;
    std::size_t m_curLoadedCount = 0;
    ELoadingStateType m_loadingStateType = ELoadingStateType::ELoadingState_Loading;
    std::vector<std::shared_ptr<AssetResource>> m_resourceList;
    engine::Event<LoadingTask&> m_taskCompletedCallback;
    engine::Event<AssetResource&> m_mainResLoadedCallback;
    engine::TaskHandle m_unpacking;
};

}

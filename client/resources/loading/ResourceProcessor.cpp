#include "client/resources/loading/ResourceProcessor.h"

#include "client/core/neighbours/ResourceServices.h"
#include "client/resources/loading/LoadingTaskManager.h"
#include "client/resources/loading/SimpleLoaderManager.h"

namespace Ombrin::Common::Resource {

void ResourceProcessor::InitResources(engine::Delegate<void(bool)> callback) {
    m_bundleDependcies = std::make_unique<AssetBundleDependencies>();
    m_bundleDependcies->Init(std::move(callback));
    loadingSceneRes = false;
}

LoadingTaskPtr ResourceProcessor::CreateResLoadingTask(const std::string& resPath, const std::string& resName,
                                                       ResourceLoadedCallback callback, EAssetType assetType,
                                                       AssetPathType pathType, bool forceBundle,
                                                       engine::ValueList args) {
    if (resPath.empty())
        return nullptr;
    const auto task = std::make_shared<LoadingTask>(assetType);
    const auto main = GetBaseResource(resPath, resName, assetType, pathType, forceBundle);
    main->SetResourceName(resName);
    task->AddResource(main, true);
    for (const std::string& need : GetAllDependencies(resPath))
        task->AddResource(GetBaseResource(need, need, assetType, pathType, forceBundle), false);
    task->AddMainResLoadedCallback(callback);
    return Start(task, std::move(args));
}

LoadingTaskPtr ResourceProcessor::CreateResLoadingTask(const std::vector<std::string>& resPaths,
                                                       LoadingTaskCompletedCallback loadedFunc, EAssetType assetType,
                                                       AssetPathType pathType, bool forceBundle,
                                                       const std::string& mainRes, engine::ValueList args) {
    const auto task = std::make_shared<LoadingTask>(assetType);
    for (const std::string& path : resPaths) {
        if (!path.empty())
            task->AddResource(GetBaseResource(path, path, assetType, pathType, forceBundle), path == mainRes);
    }
    task->AddTaskCompletedCallback(loadedFunc);
    return Start(task, std::move(args));
}

LoadingTaskPtr ResourceProcessor::Start(LoadingTaskPtr task, engine::ValueList args) {
    task->SetParams(std::move(args));
    LoadingTaskManager::GetInstance().AddTask(task);
    task->AddRefCount();
    // The queue has it, too, until it is done.
    return LoadingTaskPtr(task.get(), [task](LoadingTask*) { task->Dispose(true, true); });
}

std::shared_ptr<AssetResource> ResourceProcessor::GetBaseResource(const std::string& resPath,
                                                                  const std::string& resName, EAssetType resType,
                                                                  AssetPathType pathType, bool forceBundle) {
    const bool isPartial = ResourceServices::Get().IsMiniClient();
    std::shared_ptr<AssetResource>& resource = m_assetResources[resPath];
    if (!resource) {
        resource = std::make_shared<AssetResource>(resPath, resName, resType, pathType);
        resource->SetResStateType(EResStateType::EResState_Indexed);
    } else if (resource->isLoaded() && resource->isInvalid() && (isPartial || resource->wasPartial())) {
        // It may have been downloaded since.
        resource->TryReload();
        // Others may still wait for it, and whoever asks now may give up before its own task begins.
        if (resource->refCount() > 0)
            SimpleLoaderManager::GetInstance().AddTask({resource, static_cast<int>(resType)});
    }
    resource->SetWasPartial(isPartial);
    if (!loadingSceneRes || resource->assetType() != EAssetType::EAsset_Scene)
        resource->SetAssetType(resType);
    resource->SetForceBundle(forceBundle);
    return resource;
}

std::string ResourceProcessor::GetResPath(const std::string& key, EBundleType bundleType) const {
    return m_bundleDependcies ? BundleNames::GetResPath(key, bundleType) : key;
}

std::vector<std::string> ResourceProcessor::GetAllDependencies(std::string_view assetBundleName) const {
    return m_bundleDependcies
               ? m_bundleDependcies->GetAllDependencies(assetBundleName).value_or(std::vector<std::string>())
               : std::vector<std::string>();
}

std::vector<std::string> ResourceProcessor::GetSceneDependencies(std::string_view sceneName) const {
    return m_bundleDependcies ? m_bundleDependcies->GetSceneDependencies(sceneName) : std::vector<std::string>();
}

engine::Ref<engine::PostProfile> ResourceProcessor::GetPostProfile(std::string_view name) const {
    return m_bundleDependcies ? m_bundleDependcies->GetPostProfile(name) : nullptr;
}

float ResourceProcessor::shader_progress() const {
    return m_bundleDependcies ? m_bundleDependcies->shader_load_progress() : 0;
}

void ResourceProcessor::UnloadUnusedAssets() {
    for (const auto& [path, resource] : m_assetResources) {
        if (resource->refCount() <= 0)
            resource->UnLoad(true);
    }
}

}

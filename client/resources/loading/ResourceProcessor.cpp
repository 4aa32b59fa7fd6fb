/*
 * Turns requests for packages into loading tasks and shares one resource object per path among
 * them. A request looks up what the package depends on, fetches or creates each resource and
 * queues a task; the caller's handle ends that task when dropped. Resources stay in the map after
 * they close, so a later request meets the same object. Dependencies are known only after
 * InitResources and the reading of the manifest; until then a package is requested alone.
 */
#include "client/resources/loading/ResourceProcessor.h"

#include "client/resources/loading/LoadingTaskManager.h"

namespace Ombrin::Common::Resource {

namespace {

// A sweep looks at every asset that there is, and icons come and go many times a second.
constexpr double SweepDelay = 10;

}

void ResourceProcessor::InitResources(engine::Delegate<void(bool)> callback) {
    // Each call starts over with a fresh object. From here on GetResPath translates keys, even
    // before the callback has come.
    m_bundleDependcies = std::make_unique<AssetBundleDependencies>();
    m_bundleDependcies->Init(std::move(callback));
    loadingSceneRes = false;
}

LoadingTaskPtr ResourceProcessor::CreateResLoadingTask(const std::string& resPath, const std::string& resName,
                                                       ResourceLoadedCallback callback, EAssetType assetType) {
    if (resPath.empty())
        return nullptr;
    std::vector<std::string> paths = GetAllDependencies(resPath);
    // The main package must stand first, because the task takes its main resource from there.
    paths.insert(paths.begin(), resPath);
    LoadingTaskPtr task = CreateResLoadingTask(paths, assetType);
    task->GetMainResource()->SetResourceName(resName);
    task->AddMainResLoadedCallback(callback);
    return task;
}

LoadingTaskPtr ResourceProcessor::CreateResLoadingTask(const std::vector<std::string>& resPaths, EAssetType assetType) {
    std::vector<std::shared_ptr<AssetResource>> resources;
    for (const std::string& path : resPaths)
        resources.push_back(GetBaseResource(path, assetType));
    // The caller gets a second pointer with a count of its own. When its last copy goes, the task
    // is disposed of, not deleted, and the captured pointer keeps the object alive until then. A
    // caller who drops the result therefore ends the task at once.
    const auto task = std::make_shared<LoadingTask>(assetType, std::move(resources));
    LoadingTaskManager::GetInstance().AddTask(task);
    // The queue has it, too, until it is done.
    return LoadingTaskPtr(task.get(), [task](LoadingTask*) { task->Dispose(Unused::Closes); });
}

std::shared_ptr<AssetResource> ResourceProcessor::GetBaseResource(const std::string& resPath, EAssetType resType) {
    // A reference into the map: on the first request the entry is created empty and filled through
    // it.
    std::shared_ptr<AssetResource>& resource = m_assetResources[resPath];
    if (!resource)
        resource = std::make_shared<AssetResource>(resPath, resType);
    // It may have been downloaded since.
    if (resource->isLoaded() && resource->isInvalid() && (s_isPartial || resource->wasPartial()))
        resource->TryReload();
    // Remembered for the next request. If a load failed while s_isPartial was on and it is then
    // switched off, the next request still tries again; the one after that doesn't.
    resource->SetWasPartial(s_isPartial);
    // Otherwise the latest request decides the kind, which SimpleLoaderManager uses to choose the
    // lane and to filter.
    if (!loadingSceneRes || resource->assetType() != EAssetType::EAsset_Scene)
        resource->SetAssetType(resType);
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
        // Only closes the resource. The entry stays, so the map isn't changed while it is walked.
        if (resource->refCount() <= 0)
            resource->UnLoad();
    }
}

void ResourceProcessor::SweepSoon() {
    // A running wait is not extended: calls at 0 and 7 seconds share the sweep at 10, and one at
    // 12 starts a new wait until 22.
    if (!m_sweep.IsRunning())
        m_sweep = StartTask(SweepLater());
}

engine::Task ResourceProcessor::SweepLater() {
    co_await engine::Seconds(SweepDelay);
    engine::Assets::Sweep();
}

}

#pragma once

#include "client/core/base/VessorSingleton.h"
#include "client/resources/loading/AssetBundleDependencies.h"
#include "engine/base/Setting.h"

namespace Ombrin::Common::Resource {

// Where everything is asked for that comes out of packages. A package is open once, however many need it, and closes
// when no task holds it any more.
//
//     m_task = ResourceProcessor::GetInstance().CreateResLoadingTask(
//         path, name, Bind<&Lamp::OnLoaded>(this), EAssetType::EAsset_Particle);
class ResourceProcessor : public VessorSingleton<ResourceProcessor> {
public:
    // Packages may still come while the client runs: one that was missing is looked for again.
    static inline engine::Setting<bool> s_isPartial{true};

    // Set while the packages of a scene load: what is of kind EAsset_Scene then stays so, whoever else asks for it.
    bool loadingSceneRes = false;

    // See AssetBundleDependencies::Init. After a false another call tries again.
    void InitResources(engine::Delegate<void(bool)> callback);

    // One package and all that it needs. The callback receives the main resource, which is invalid when the load
    // failed. None for an empty path.
    [[nodiscard]] LoadingTaskPtr CreateResLoadingTask(const std::string& resPath, const std::string& resName,
                                                      ResourceLoadedCallback callback, EAssetType assetType);
    // Just these packages; the first is the main one.
    [[nodiscard]] LoadingTaskPtr CreateResLoadingTask(const std::vector<std::string>& resPaths, EAssetType assetType);

    // The package of a key; the key itself before InitResources.
    std::string GetResPath(const std::string& key, EBundleType bundleType) const;
    // These find nothing before the manifest is read.
    std::vector<std::string> GetAllDependencies(std::string_view assetBundleName) const;
    std::vector<std::string> GetSceneDependencies(std::string_view sceneName) const;
    engine::Ref<engine::PostProfile> GetPostProfile(std::string_view name) const;
    float shader_progress() const;

    // Closes the packages that no task holds.
    void UnloadUnusedAssets();
    // Frees what came out of closed packages and is used by nobody: once for all that close in the next seconds.
    void SweepSoon();
    // Forgets them all; what is open stays open for those who hold it.
    void ClearAllResource() { m_assetResources.clear(); }

private:
    std::shared_ptr<AssetResource> GetBaseResource(const std::string& resPath, EAssetType resType);
    static engine::Task SweepLater();

    std::unique_ptr<AssetBundleDependencies> m_bundleDependcies;
    std::unordered_map<std::string, std::shared_ptr<AssetResource>> m_assetResources;
    engine::TaskHandle m_sweep;
};

}

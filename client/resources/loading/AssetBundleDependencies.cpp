/*
 * Starts the resource system in two stages and afterwards answers questions about package
 * dependencies and post profiles. Init loads the manifest, and its arrival starts the shader and
 * post-processing packages side by side. Their handlers may run in either order, and both paths
 * lead to OnInitEnd, which reports to the callback given to Init. Without a manifest that callback
 * gets false and the second stage does not start.
 */
#include "client/resources/loading/AssetBundleDependencies.h"

#include "client/core/neighbours/PanelServices.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourceProcessor.h"

namespace Ombrin::Common::Resource {

using engine::Bind;

namespace {

LoadingTaskPtr Load(const std::string& path, EAssetType type, ResourceLoadedCallback loaded) {
    return ResourceProcessor::GetInstance().CreateResLoadingTask(path, path, std::move(loaded), type);
}

}

AssetBundleDependencies::~AssetBundleDependencies() {
    // Tasks of the second stage are null if the manifest never arrived.
    for (const LoadingTaskPtr& task : {m_manifestTask, m_shaderTask, m_postTask}) {
        if (task)
            task->Dispose(Unused::StaysOpen);
    }
}

void AssetBundleDependencies::Init(engine::Delegate<void(bool)> callback) {
    m_onInitedCallback = std::move(callback);
    m_manifestTask = Load(std::string(ResourceConst::PkgBundleFolder), EAssetType::EAsset_Manifest,
                          Bind<&AssetBundleDependencies::OnLoadManifestComplete>(this));
}

void AssetBundleDependencies::OnLoadManifestComplete(AssetResource& resource) {
    resource.LoadAllAssets();
    m_manifest = resource.mainObject().As<engine::PackageManifest>();
    if (!m_manifest) {
        engine::LogError("there is no readable package manifest");
        // The next attempt reads it again.
        resource.TryReload();
        // The member is emptied before the call, so a callback that calls Init again does not lose
        // its new callback. For the same reason the reload comes first.
        std::exchange(m_onInitedCallback, nullptr)(false);
        return;
    }
    m_shaderTask = Load(ResourceConst::bundleShader(), EAssetType::EAsset_Shader,
                        Bind<&AssetBundleDependencies::OnShaderPackageComplete>(this));
    m_postTask = Load(ResourceConst::bundlePostProcessing(), EAssetType::EAsset_PostProcess,
                      Bind<&AssetBundleDependencies::OnLoadAllPostComplete>(this));
    PanelServices::Get().ChangeCanvasTopAllFont();
}

void AssetBundleDependencies::OnShaderPackageComplete(AssetResource&) {
    // The flag says that the package has arrived, not that its shaders are loaded.
    // shader_load_progress reports from this point on.
    m_allShaderLoaded = true;
    ResourceProcessor::GetInstance().StartTask(LoadShaderAsync(m_shaderTask->GetMainResource()));
}

// The resource is taken by value, so the coroutine holds a share of it while it waits.
engine::Task AssetBundleDependencies::LoadShaderAsync(std::shared_ptr<AssetResource> resource) {
    co_await resource->LoadAllAsync();
    OnInitEnd();
}

void AssetBundleDependencies::OnLoadAllPostComplete(AssetResource& resource) {
    m_postLoaded = true;
    for (const auto& asset : resource.LoadAllAssets()) {
        // Assets of other types are skipped, and a later profile replaces an earlier one of the
        // same name.
        if (const auto profile = asset.As<engine::PostProfile>())
            m_allPostDatas[profile->Name()] = profile;
    }
    OnInitEnd();
}

void AssetBundleDependencies::OnInitEnd() {
    if (!m_postLoaded || !m_allShaderLoaded)
        return;
    const auto callback = std::exchange(m_onInitedCallback, nullptr);
    engine::Guarded("resources ready", [&callback] { callback(true); });
}

// None also while there is no manifest, which callers must tell apart from an empty list.
std::optional<std::vector<std::string>>
AssetBundleDependencies::GetAllDependencies(std::string_view assetBundleName) const {
    return m_manifest ? m_manifest->AllNeedsOf(assetBundleName) : std::nullopt;
}

std::vector<std::string> AssetBundleDependencies::GetSceneDependencies(std::string_view sceneName) const {
    if (sceneName.empty())
        return {};
    // The scene's own package comes first and is filtered out of its needs, so it is not listed
    // twice. If the needs are unknown, an error is logged and the result holds this package alone.
    std::vector<std::string> packages{GetResPath(sceneName, EBundleType::EBundle_Scene)};
    const auto needs = GetAllDependencies(packages.front());
    if (!needs)
        engine::LogError("GetSceneDependencies is null : {0}", packages.front());
    else
        std::ranges::copy_if(*needs, std::back_inserter(packages),
                             [&](const std::string& need) { return need != packages.front(); });
    return packages;
}

engine::Ref<engine::PostProfile> AssetBundleDependencies::GetPostProfile(std::string_view name) const {
    const auto found = m_allPostDatas.find(name);
    return found == m_allPostDatas.end() ? nullptr : found->second;
}

// The flag is tested first because m_shaderTask may still be null before it is set; until then the
// progress is 0.
float AssetBundleDependencies::shader_load_progress() const {
    return m_allShaderLoaded && m_shaderTask->GetMainResource() ? m_shaderTask->GetMainResource()->loadAssetProgress()
                                                                : 0;
}

}

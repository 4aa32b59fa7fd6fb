#include "client/resources/loading/AssetBundleDependencies.h"

#include "client/core/neighbours/PanelServices.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourceProcessor.h"

namespace Ombrin::Common::Resource {

using engine::Bind;

AssetBundleDependencies::~AssetBundleDependencies() {
    for (const LoadingTaskPtr& task : {m_ManifestTask, m_ShaderTask, m_PostTask}) {
        if (task)
            task->Dispose(false, false);
    }
}

LoadingTaskPtr AssetBundleDependencies::Load(const std::string& path, EAssetType type, ResourceLoadedCallback loaded) {
    constexpr bool ForceBundle = true;
    return ResourceProcessor::GetInstance().CreateResLoadingTask(path, path, std::move(loaded), type,
                                                                 AssetPathType::Type_Default, ForceBundle);
}

void AssetBundleDependencies::Init(engine::Delegate<void(bool)> callback) {
    m_OnInitedCallback = std::move(callback);
    m_ManifestTask = Load(std::string(ResourceConst::PkgBundleFolder), EAssetType::EAsset_Manifest,
                          Bind<&AssetBundleDependencies::OnLoadManifestComplete>(this));
}

void AssetBundleDependencies::OnLoadManifestComplete(AssetResource& resource) {
    resource.LoadAllAssets();
    m_Manifest = resource.mainObject().As<engine::PackageManifest>();
    if (!m_Manifest) {
        engine::LogError("there is no readable package manifest");
        // The next attempt reads it again.
        resource.TryReload();
        std::exchange(m_OnInitedCallback, nullptr)(false);
        return;
    }
    m_ShaderTask = Load(ResourceConst::bundleShader(), EAssetType::EAsset_Shader,
                        Bind<&AssetBundleDependencies::OnShaderPackageComplete>(this));
    m_PostTask = Load(ResourceConst::bundlePostProcessing(), EAssetType::EAsset_PostProcess,
                      Bind<&AssetBundleDependencies::OnLoadAllPostComplete>(this));
    PanelServices::Get().ChangeCanvasTopAllFont();
}

void AssetBundleDependencies::OnShaderPackageComplete(AssetResource&) {
    m_AllShaderLoaded = true;
    ResourceProcessor::GetInstance().StartTask(LoadShaderAsync(m_ShaderTask->GetMainResource()));
}

engine::Task AssetBundleDependencies::LoadShaderAsync(std::shared_ptr<AssetResource> resource) {
    co_await resource->LoadAllAsync();
    OnInitEnd();
}

void AssetBundleDependencies::OnLoadAllPostComplete(AssetResource& resource) {
    m_PostLoaded = true;
    for (const auto& asset : resource.LoadAllAssets()) {
        if (const auto profile = asset.As<engine::PostProfile>())
            m_AllPostDatas[profile->Name()] = profile;
    }
    OnInitEnd();
}

void AssetBundleDependencies::OnInitEnd() {
    if (!m_PostLoaded || !m_AllShaderLoaded)
        return;
    const auto callback = std::exchange(m_OnInitedCallback, nullptr);
    engine::Guarded("resources ready", [&callback] { callback(true); });
}

std::optional<std::vector<std::string>>
AssetBundleDependencies::GetAllDependencies(std::string_view assetBundleName) const {
    return m_Manifest ? m_Manifest->AllNeedsOf(assetBundleName) : std::nullopt;
}

std::vector<std::string> AssetBundleDependencies::GetSceneDependencies(std::string_view sceneName) const {
    if (sceneName.empty())
        return {};
    std::vector<std::string> packages{GetResPath(sceneName, EBundleType::EBundle_Scene)};
    const auto needs = GetAllDependencies(packages.front());
    if (!needs)
        engine::LogError("GetSceneDependencies is null : {0}", packages.front());
    else
        std::copy_if(needs->begin(), needs->end(), std::back_inserter(packages),
                     [&](const std::string& need) { return need != packages.front(); });
    return packages;
}

engine::Ref<engine::PostProfile> AssetBundleDependencies::GetPostProfile(std::string_view name) const {
    const auto found = m_AllPostDatas.find(name);
    return found == m_AllPostDatas.end() ? nullptr : found->second;
}

float AssetBundleDependencies::shader_load_progress() const {
    return m_AllShaderLoaded && m_ShaderTask->GetMainResource() ? m_ShaderTask->GetMainResource()->loadAssetProgress()
                                                                : 0;
}

}

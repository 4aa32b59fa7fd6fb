#pragma once

#include "client/resources/loading/BundleNames.h"
#include "client/resources/loading/LoadingTask.h"
#include "engine/assets/PackageManifest.h"
#include "engine/effects/PostProcessing.h"

namespace Ombrin::Common::Resource {

// Which package needs which others, as the manifest says, and the two packages that everything needs: the shaders and
// the post-processing profiles.
class AssetBundleDependencies : public engine::Mortal, public BundleNames {
public:
    ~AssetBundleDependencies() override;

    // Reads the manifest and then loads both packages. The callback comes once, with true when both had their turn; the
    // shaders themselves may still be loading. It comes with false when there is no readable manifest.
    void Init(engine::Delegate<void(bool)> callback);

    // Directly and indirectly, as the manifest lists them. None for a package that it does not know.
    std::optional<std::vector<std::string>> GetAllDependencies(std::string_view assetBundleName) const;
    // The scene's own package comes first.
    std::vector<std::string> GetSceneDependencies(std::string_view sceneName) const;
    engine::Ref<engine::PostProfile> GetPostProfile(std::string_view name) const;
    // 0 to 1.
    float shader_load_progress() const;

private:
    void OnLoadManifestComplete(AssetResource& resource);
    void OnShaderPackageComplete(AssetResource& resource);
    engine::Task LoadShaderAsync(std::shared_ptr<AssetResource> resource);
    void OnLoadAllPostComplete(AssetResource& resource);
    void OnInitEnd();

    engine::Delegate<void(bool)> m_onInitedCallback;
    engine::Ref<engine::PackageManifest> m_manifest;
    LoadingTaskPtr m_manifestTask, m_shaderTask, m_postTask;
    bool m_allShaderLoaded = false;
    bool m_postLoaded = false;
    std::map<std::string, engine::Ref<engine::PostProfile>, std::less<>> m_allPostDatas;
};

}

/*
 * Opens a package or loads a built-in asset for one AssetResource and hands over the result. The
 * constructor starts the request, and Update polls it in each frame and passes its progress on.
 * When the request is done or its time is up, one call to RelateAssetBundle or RelateAssetObject
 * ends the work, depending on which request the variant holds.
 */
#include "client/resources/loading/Loader.h"

#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/assets/Resources.h"
#include "engine/frame/Clock.h"

namespace Ombrin::Common::Resource {

namespace {

// What everything else needs comes in packages also where the rest is built in.
bool IsPackage(EAssetType type) {
    return ResourceConst::s_LoadType == ELoadType::ELoad_AssetBundle || type == EAssetType::EAsset_Manifest ||
           type == EAssetType::EAsset_Shader || type == EAssetType::EAsset_PostProcess;
}

}

Loader::Loader(std::shared_ptr<AssetResource> resource) : m_assetResource(std::move(resource)) {
    // Leaves Indexed at once, so that StartLoaders does not start another loader when several
    // tasks list the same resource.
    m_assetResource->SetResStateType(EResStateType::EResState_Loading);
    if (IsPackage(m_assetResource->assetType()))
        m_request = Open(*m_assetResource);
    else
        m_request = engine::Resources::LoadAsync(m_assetResource->ResourceKey());
}

// What is missing is done at once, without a result.
Loader::Opening Loader::Open(const AssetResource& resource) {
    const std::string& key = resource.ResourceKey();
    const std::string path = ResourcePath::GetBundleResPath(key);
    // Of a partial installation some are still to come, and what is built in may have one or not.
    if (path.empty() && !resource.wasPartial() && !key.starts_with("assets/resources/"))
        engine::LogWarning("There is no package \"{0}\": what it holds is left out", key);
    return path.empty() ? Opening() : engine::PackageStore::OpenAsync(path);
}

void Loader::Update() {
    if (isDone())
        return;
    AssetResource& resource = *m_assetResource;
    m_staLoadTime += engine::Clock::FrameTime();
    const bool isArrived = std::visit(
        [&](const auto& request) {
            resource.SetLoadProgress(request.Progress());
            return request.IsDone();
        },
        m_request);
    // A result that arrives in the very frame in which the time runs out still counts.
    const bool isTooLate = !isArrived && m_staLoadTime >= static_cast<float>(s_MaxLoadTime);
    if (!isArrived && !isTooLate)
        return;
    if (isTooLate)
        engine::LogError("failed to load-{0}", resource.ResourceKey());
    // Emptied before the calls below, since they may raise callbacks, which then find this loader
    // done. The local pointer keeps the resource alive meanwhile. An empty result marks it as
    // invalid.
    const auto kept = std::exchange(m_assetResource, nullptr);
    if (const auto* const opening = std::get_if<Opening>(&m_request))
        kept->RelateAssetBundle(isArrived ? opening->Result() : engine::Ref<engine::Package>());
    else
        kept->RelateAssetObject(isArrived ? std::get<Loading>(m_request).Result() : engine::Ref<engine::Asset>());
}

}

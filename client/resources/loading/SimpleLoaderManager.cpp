/*
 * Queues resources and starts loaders for them, up to a limit in each of two lanes. AddTask sorts
 * a request into a lane, and each frame first updates the running loaders and then fills the free
 * places from the queue. The filter on kinds holds for both lanes and is checked only at the
 * start, so running loaders go on when it or the limit changes.
 */
#include "client/resources/loading/SimpleLoaderManager.h"

#include "client/resources/loading/ResourceConst.h"

namespace Ombrin::Common::Resource {

void SimpleLoaderManager::AddTask(ResLoadingInfo loadingInfo) {
    if (!loadingInfo.m_Resource)
        return;
    if (loadingInfo.m_Resource->assetType() == EAssetType::EAsset_Icon) {
        m_icons.waiting.push_back(std::move(loadingInfo));
        return;
    }
    auto& waiting = m_normal.waiting;
    // Lower numbers go first, and equal ones keep their order of arrival: into 1, 3, 3 a new 2
    // goes after the 1 and a new 3 at the end.
    const auto place = std::upper_bound(waiting.begin(), waiting.end(), loadingInfo,
                                        [](const auto& a, const auto& b) { return a.m_Priority < b.m_Priority; });
    waiting.insert(place, std::move(loadingInfo));
}

void SimpleLoaderManager::RecoverNormalLoadCount() {
    // Without packages only one resource loads at a time.
    SetMaxLoadCount(ResourceConst::s_LoadType == ELoadType::ELoad_AssetBundle ? s_NormalLoadingCount : 1);
}

void SimpleLoaderManager::EnableLimitAndRegisterAllow(EAssetType allowType) {
    m_enableFilter = true;
    m_assetTypeFilters.set(static_cast<std::size_t>(allowType));
}

void SimpleLoaderManager::DisableLimitAndRegisterAllow() {
    m_enableFilter = false;
    // The kinds add up from call to call, so they are cleared here or the next limit would still
    // allow them.
    m_assetTypeFilters.reset();
}

bool SimpleLoaderManager::MayStart(const AssetResource& resource) const {
    return !m_enableFilter || m_assetTypeFilters.test(static_cast<std::size_t>(resource.assetType()));
}

void SimpleLoaderManager::OnUpdate(float) {
    for (Lane* const lane : {&m_normal, &m_icons}) {
        // Finished loaders leave first, so that their places are filled in the same frame.
        UpdateLoaded(*lane);
        HandleLoading(*lane);
    }
}

void SimpleLoaderManager::UpdateLoaded(Lane& lane) {
    for (Loader& loader : lane.active)
        loader.Update();
    std::erase_if(lane.active, [](const Loader& loader) { return loader.isDone(); });
}

void SimpleLoaderManager::HandleLoading(Lane& lane) {
    for (std::size_t i = 0; i < lane.waiting.size() && static_cast<int>(lane.active.size()) < lane.limit;) {
        // A copy, because the entry that holds the resource is erased before the loader takes it.
        const std::shared_ptr<AssetResource> resource = lane.waiting[i].m_Resource;
        // Two tasks may have asked for it.
        const bool isWanted = resource->resStateType() == EResStateType::EResState_Indexed;
        // A kind that isn't allowed keeps its place and lets later ones pass. The index moves on
        // only here; after an erase the next entry has slid into it.
        if (isWanted && !MayStart(*resource)) {
            ++i;
            continue;
        }
        lane.waiting.erase(lane.waiting.begin() + static_cast<std::ptrdiff_t>(i));
        if (isWanted)
            lane.active.emplace_back(resource);
    }
}

}

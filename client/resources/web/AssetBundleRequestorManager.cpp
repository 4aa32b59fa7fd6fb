/*
 * Each package gets a requestor from the component pool, which does the download and calls the
 * callback itself. The list here only holds the running requestors, and OnUpdate offers it to the
 * pool so that the free ones can be used again.
 */
#include "client/resources/web/AssetBundleRequestorManager.h"

#include "client/core/base/ComponentPoolManager.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"

namespace Ombrin {

bool AssetBundleRequestorManager::StartWWWRequest(Request request, ResponseDelegate callback,
                                                  UpdateProgressDelegate progressCallback) {
    engine::LogInfo("StartWWWRequest {0} --- {1} --- {2} --- {3}", engine::WithoutSecrets(request.url), request.timeout,
                    request.timeoutRate, request.retryTimes);
    const engine::Ref<AssetBundleRequestor> requestor =
        ComponentPoolManager::GetInstance().GetVessor<AssetBundleRequestor>();
    if (!requestor)
        return false;
    // The requestor joins the list only after it has accepted the request. One that refuses goes
    // straight back to the pool, still inactive and not persisted.
    if (!requestor->StartWWWRequest(std::move(request), std::move(callback), std::move(progressCallback))) {
        ComponentPoolManager::GetInstance().AddToCache(requestor);
        return false;
    }
    requestor->GetObject().SetActive(true);
    // The answer is waited for whatever scene comes next.
    requestor->GetObject().Persist();
    m_bundleRequestorList.push_back(requestor);
    return true;
}

void AssetBundleRequestorManager::OnUpdate(float) {
    ComponentPoolManager::GetInstance().AddFreeToCache(m_bundleRequestorList);
}

}

#pragma once

#include "client/core/base/BaseManager.h"
#include "client/resources/web/AssetBundleRequestor.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// Packages from the web, opened and handed over. What is opened belongs to the callback.
class AssetBundleRequestorManager : public Singleton<AssetBundleRequestorManager> {
public:
    using Request = AssetBundleRequestor::Request;
    using ResponseDelegate = AssetBundleRequestor::ResponseDelegate;
    using UpdateProgressDelegate = AssetBundleRequestor::UpdateProgressDelegate;

    // For which cached copies are good; 0 while it is unknown, and then there are none.
    static inline engine::Setting<std::int32_t> s_ResVersion{0};

    // False when it is refused, and then nobody is told.
    bool StartWWWRequest(Request request, ResponseDelegate callback, UpdateProgressDelegate progressCallback = {});

    void OnUpdate(float frameTime) override;

private:
    std::vector<engine::Ref<AssetBundleRequestor>> m_bundleRequestorList;
};

}

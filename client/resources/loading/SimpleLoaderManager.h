#pragma once

#include <bitset>

#include "client/core/base/VessorSingleton.h"
#include "client/resources/loading/Loader.h"
#include "engine/base/Setting.h"

namespace Ombrin::Common::Resource {

struct ResLoadingInfo {
    std::shared_ptr<AssetResource> m_Resource;
    int m_Priority = 0;
};

// Decides which resources load now. Icons have a lane of their own, so that they never wait behind anything large.
class SimpleLoaderManager : public VessorSingleton<SimpleLoaderManager> {
public:
    static constexpr int MAX_LOADING_CNT = 30;
    static constexpr int MAX_SMALLRES_LOADING_CNT = 20;
    // How many may load at once while a scene loads, and otherwise.
    static inline engine::Setting<int> s_MaxLoadingCount{20};
    static inline engine::Setting<int> s_NormalLoadingCount{5};

    void AddTask(ResLoadingInfo loadingInfo);

    int maxLoadingCount() const { return m_normal.limit; }
    void SetMaxLoadCount(int count) { m_normal.limit = std::min(count, MAX_LOADING_CNT); }
    void OpenMaxLoadCount() { SetMaxLoadCount(s_MaxLoadingCount); }
    void RecoverNormalLoadCount();
    int maxSmallResLoadingCount() const { return m_icons.limit; }
    void SetMaxSmallResLoadingCount(int count) { m_icons.limit = std::min(count, MAX_SMALLRES_LOADING_CNT); }

    // Only allowed kinds begin to load; the others wait. Each call allows one more.
    void EnableLimitAndRegisterAllow(EAssetType allowType);
    void DisableLimitAndRegisterAllow();

    void OnUpdate(float frameTime) override;

private:
    struct Lane {
        int limit;
        std::vector<ResLoadingInfo> waiting;
        std::vector<Loader> active;
    };

    static void UpdateLoaded(Lane& lane);
    void HandleLoading(Lane& lane);
    bool MayStart(const AssetResource& resource) const;

    Lane m_normal{10};
    Lane m_icons{2};
    bool m_enableFilter = false;
    std::bitset<static_cast<std::size_t>(EAssetType::EAsset_All) + 1> m_assetTypeFilters;
};

}

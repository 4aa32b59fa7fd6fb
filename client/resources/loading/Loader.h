#pragma once

#include "client/resources/loading/AssetResource.h"
#include "engine/base/Setting.h"

namespace Ombrin::Common::Resource {

// Brings one resource to its open package, or in resource-folder mode to its built-in asset. What it can't bring in
// time, or at all, is completed as invalid.
class Loader {
public:
    // Seconds of frame time.
    static inline engine::Setting<int> s_MaxLoadTime{15};

    // The resource begins to load.
    explicit Loader(std::shared_ptr<AssetResource> resource);

    // Once a frame until it is done.
    void Update();
    bool isDone() const { return !m_assetResource; }

private:
    using Opening = engine::Pending<engine::Ref<engine::Package>>;
    using Loading = engine::Pending<engine::Ref<engine::Asset>>;

    static Opening Open(const AssetResource& resource);

    std::shared_ptr<AssetResource> m_assetResource;
    std::variant<Opening, Loading> m_request;
    float m_staLoadTime = 0;
};

}

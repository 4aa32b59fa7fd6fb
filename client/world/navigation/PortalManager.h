#pragma once

#include "client/core/base/SingleManager.h"
#include "schema/config/scene_portal.pb.h"

namespace Portal {

using Ombrin::Common::Config::CfgPortal;

// A way through scenes: what the portals cost together, and which to take. The first stands in the scene where it
// begins.
struct PortalPathInfo {
    std::int32_t sceneID = 0;
    std::int32_t weight = 0;
    std::vector<const CfgPortal*> cfgPortalList;

    // For logs.
    std::string ToString() const;
};

// Knows which scenes are joined, and finds the cheapest way from one to another.
class PortalManager : public Ombrin::BaseSingle<PortalManager> {
public:
    void OnInit() override;

    // None, with a warning, when there is no way.
    std::optional<PortalPathInfo> GetProtalPath(std::int32_t startSceneID, std::int32_t targetSceneID);
    // From the current scene.
    std::optional<PortalPathInfo> GetProtalPath(std::int32_t targetSceneID);

private:
    using Config = Ombrin::Common::Config::CfgScenePortalConfig;
    const Config& ScenePortals();

    const Config* m_cfgScenePortalConfig = nullptr;
};

}

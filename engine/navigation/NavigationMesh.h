#pragma once

#include "engine/object/Asset.h"

namespace engine {

class NavigationTiles;
struct NavigationPlan;

// Where one can walk, baked by the packer out of "town-navigation.glb". A NavigationSurface puts it into the scene.
class NavigationMesh : public Asset {
public:
    // For any thread.
    explicit NavigationMesh(const NavigationPlan& plan);
    ~NavigationMesh() override;

    // One mesh stands in one scene, so it is never copied.
    std::unique_ptr<Asset> MakeCopy() const override { return nullptr; }

private:
    friend class NavigationWorld;
    std::unique_ptr<NavigationTiles> m_tiles;
};

}

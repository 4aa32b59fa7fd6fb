#pragma once

#include "engine/base/Math.h"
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

    // How near to a place one gets who walks straight towards it, and along what stops him; none for who stands beside
    // the area. For whoever has a mesh to himself, on any thread.
    std::optional<Vector3> Walk(Vector3 from, Vector3 to, std::string_view area) const;

private:
    friend class NavigationWorld;
    std::unique_ptr<NavigationTiles> m_tiles;
};

}

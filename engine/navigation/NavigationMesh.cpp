/*
 * Wraps the tiles as an asset and answers a straight walk on them without the scene's world.
 */
#include "engine/navigation/NavigationMesh.h"

#include "engine/navigation/NavigationTiles.h"

namespace engine {

NavigationMesh::NavigationMesh(const NavigationPlan& plan) : m_tiles(std::make_unique<NavigationTiles>(plan)) {}

// Stands here because the header only declares NavigationTiles.
NavigationMesh::~NavigationMesh() = default;

std::optional<Vector3> NavigationMesh::Walk(Vector3 from, Vector3 to, std::string_view area) const {
    const dtQueryFilter filter = m_tiles->FilterOf(area);
    const auto start = m_tiles->Nearest(from, NavigationTiles::EndTolerance, filter);
    if (!start)
        return {};
    const dtNavMeshQuery& query = m_tiles->Query();
    std::array<dtPolyRef, 64> polygons;
    int count = 0;
    Vector3 end = start->place;
    // Slides along walls instead of stopping at them. The height it returns is not that of the
    // ground, so the last polygon supplies it.
    query.moveAlongSurface(start->polygon, &start->place.x, &to.x, &filter, &end.x, polygons.data(), &count,
                           static_cast<int>(polygons.size()));
    if (count > 0)
        query.getPolyHeight(polygons[static_cast<std::size_t>(count - 1)], &end.x, &end.y);
    return end;
}

}

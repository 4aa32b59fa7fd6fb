/*
 * Floods the mesh from one polygon across its links and marks by number what it gets to, so that a
 * later question is one snap and one lookup. The marks are made once, in the constructor, and do
 * not follow later changes of the mesh. Without a mesh or a start near it they stay empty, and Has
 * answers no.
 */
#include "engine/navigation/NavigationReach.h"

#include "engine/navigation/NavigationTiles.h"
#include "engine/navigation/NavigationWorld.h"

namespace engine {

NavigationReach::NavigationReach(Vector3 from, AreaMask areas) : m_areas(areas) {
    NavigationTiles* const tiles = NavigationWorld::Now().Tiles();
    if (!tiles)
        return;
    const dtQueryFilter filter = tiles->FilterOf(areas);
    const auto start = tiles->Nearest(from, NavigationTiles::EndTolerance, filter);
    if (!start)
        return;
    const dtNavMesh& mesh = tiles->Mesh();
    m_isReached.resize(NavigationTiles::PolygonLimit);
    std::vector<dtPolyRef> next{start->polygon};
    // Marked when it is put on the list, not when it is taken off. Links lead both ways, and this
    // keeps a polygon from being listed twice.
    m_isReached[NavigationTiles::NumberOf(start->polygon)] = true;
    while (!next.empty()) {
        const dtPolyRef polygon = next.back();
        next.pop_back();
        const dtMeshTile* tile = nullptr;
        const dtPoly* shape = nullptr;
        mesh.getTileAndPolyByRefUnsafe(polygon, &tile, &shape);
        for (unsigned int link = shape->firstLink; link != DT_NULL_LINK; link = tile->links[link].next) {
            const dtPolyRef beside = tile->links[link].ref;
            if (!beside || m_isReached[NavigationTiles::NumberOf(beside)])
                continue;
            const dtMeshTile* otherTile = nullptr;
            const dtPoly* other = nullptr;
            mesh.getTileAndPolyByRefUnsafe(beside, &otherTile, &other);
            // The same flags decide in a path search, so both agree on which areas are open.
            if ((other->flags & filter.getIncludeFlags()) == 0)
                continue;
            m_isReached[NavigationTiles::NumberOf(beside)] = true;
            next.push_back(beside);
        }
    }
}

bool NavigationReach::Has(Vector3 point) const {
    const NavigationTiles* const tiles = m_isReached.empty() ? nullptr : NavigationWorld::Now().Tiles();
    const auto spot =
        tiles ? tiles->Nearest(point, NavigationTiles::EndTolerance, tiles->FilterOf(m_areas)) : std::nullopt;
    return spot && m_isReached[NavigationTiles::NumberOf(spot->polygon)];
}

}

#pragma once

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationFile.h"

// The tiles of a navigation mesh, and the holes in them. Only for this folder.
namespace engine {

// What an obstacle takes out.
struct Hole {
    Vector3 centre{0};
    // Half of its size. A round one is as wide as x.
    Vector3 reach{0};
    // From the world into the hole.
    Quaternion turn = NoRotation;
    bool isRound = false;

    bool Covers(Vector3 point) const;
    // Around it, however it is turned.
    Bounds Around() const;
};

class NavigationTiles {
public:
    // Throws when the plan is damaged. For any thread.
    explicit NavigationTiles(const NavigationPlan& plan);
    ~NavigationTiles();

    dtNavMesh& Mesh() { return *m_mesh; }
    const dtNavMeshQuery& Query() const { return *m_query; }
    dtQueryFilter FilterOf(AreaMask areas) const;
    dtQueryFilter FilterOf(std::string_view area) const;

    // So far beside the mesh a path or a ray may begin and end.
    static constexpr float EndTolerance = 1;
    struct Spot {
        Vector3 place{0};
        dtPolyRef polygon = 0;
    };
    // See Navigation::Nearest.
    std::optional<Spot> Nearest(Vector3 point, float radius, const dtQueryFilter& filter) const;

    // Of polygons, below PolygonLimit. It holds until its tile changes.
    static constexpr int NumberBits = 22;
    static constexpr std::size_t PolygonLimit = std::size_t(1) << NumberBits;
    static std::size_t NumberOf(dtPolyRef polygon) { return polygon & (PolygonLimit - 1); }

    // The tiles below it are built anew by the next steps.
    int Dig(const Hole& hole);
    void Fill(int hole);
    // Builds some of the tiles that changed: few enough for one frame.
    void Step();

private:
    struct Layer;
    struct Deleter {
        void operator()(dtNavMesh* mesh) const { dtFreeNavMesh(mesh); }
        void operator()(dtNavMeshQuery* query) const { dtFreeNavMeshQuery(query); }
    };

    template <class IsWanted>
    dtQueryFilter FilterBy(IsWanted isWanted) const;
    void Build(const Layer& layer);
    void MarkChanged(const Hole& hole);

    Vector3 m_origin;
    std::vector<std::string> m_areas;
    std::vector<Layer> m_layers;
    // By tile.
    std::multimap<std::pair<int, int>, std::size_t> m_layerNumbers;
    std::unique_ptr<dtNavMesh, Deleter> m_mesh;
    std::unique_ptr<dtNavMeshQuery, Deleter> m_query;
    std::map<int, Hole> m_holes;
    int m_lastHole = 0;
    std::set<std::size_t> m_changed;
};

}

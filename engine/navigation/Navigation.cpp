#include "engine/navigation/Navigation.h"

#include <cmath>

#include "engine/assets/AssetTypes.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationWorld.h"
#include "engine/object/Layers.h"

namespace engine {

namespace {

// So far beside the mesh a path or a ray may begin and end.
constexpr float EndTolerance = 1;
constexpr std::size_t LongestPath = 2048;
// A place this near to an edge lies on it.
constexpr float EdgeWidth = 0.01f;

Vector3 Level(Vector3 vector) {
    return Normalized(Vector3(vector.x, 0, vector.z));
}

struct Segment {
    Vector3 from, to;

    float DistanceTo(Vector3 point) const {
        const Vector3 along = to - from;
        const float length = SquaredLength(along);
        const float part = length > 0 ? Clamp01(Dot(point - from, along) / length) : 0;
        return Distance(point, from + along * part);
    }
};

// Of all edges that run through the place, which points into the mesh at a corner too.
Vector3 NormalAt(const dtNavMeshQuery& query, const dtQueryFilter& filter, Vector3 place) {
    constexpr int MostPolygons = 16, MostEdges = 32;
    std::array<dtPolyRef, MostPolygons> polygons;
    int polygonCount = 0;
    const Vector3 reach{EdgeWidth, Walker::Step, EdgeWidth};
    query.queryPolygons(&place.x, &reach.x, &filter, polygons.data(), &polygonCount, MostPolygons);
    Vector3 normal(0);
    for (int i = 0; i < polygonCount; ++i) {
        std::array<Segment, MostEdges> edges;
        int edgeCount = 0;
        query.getPolyWallSegments(polygons[static_cast<std::size_t>(i)], &filter, &edges[0].from.x, nullptr, &edgeCount,
                                  MostEdges);
        for (int edge = 0; edge < edgeCount; ++edge) {
            const Segment& segment = edges[static_cast<std::size_t>(edge)];
            if (segment.DistanceTo(place) < EdgeWidth)
                normal += Level(Cross(Up, segment.to - segment.from));
        }
    }
    return Level(normal);
}

}

AreaMask AreaMask::Of(std::initializer_list<std::string_view> names) {
    AreaMask mask;
    for (const std::string_view name : names)
        mask = mask | Of(NavigationAreas::Number(name));
    return mask;
}

std::optional<Vector3> Navigation::Nearest(Vector3 point, float radius, AreaMask areas) {
    const NavigationTiles* const tiles = NavigationWorld::Now().Tiles();
    const auto spot = tiles ? tiles->Nearest(point, radius, tiles->FilterOf(areas)) : std::nullopt;
    return spot ? std::optional(spot->place) : std::nullopt;
}

NavigationPath Navigation::FindPath(Vector3 from, Vector3 to, AreaMask areas) {
    const NavigationTiles* const tiles = NavigationWorld::Now().Tiles();
    if (!tiles)
        return {};
    const dtQueryFilter filter = tiles->FilterOf(areas);
    const auto start = tiles->Nearest(from, EndTolerance, filter);
    auto end = tiles->Nearest(to, EndTolerance, filter);
    if (!start || !end)
        return {};

    const dtNavMeshQuery& query = tiles->Query();
    std::vector<dtPolyRef> polygons(LongestPath);
    int count = 0;
    query.findPath(start->polygon, end->polygon, &start->place.x, &end->place.x, &filter, polygons.data(), &count,
                   static_cast<int>(polygons.size()));
    if (count == 0)
        return {};
    NavigationPath path;
    const dtPolyRef last = polygons[static_cast<std::size_t>(count - 1)];
    path.isComplete = last == end->polygon;
    if (const Vector3 wanted = end->place; !path.isComplete)
        query.closestPointOnPoly(last, &wanted.x, &end->place.x, nullptr);
    path.corners.resize(LongestPath);
    int corners = 0;
    query.findStraightPath(&start->place.x, &end->place.x, polygons.data(), count, &path.corners[0].x, nullptr, nullptr,
                           &corners, static_cast<int>(path.corners.size()));
    path.corners.resize(static_cast<std::size_t>(corners));
    return path;
}

std::optional<EdgeHit> Navigation::CastRay(Vector3 from, Vector3 to, AreaMask areas) {
    const NavigationTiles* const tiles = NavigationWorld::Now().Tiles();
    if (!tiles)
        return {};
    const dtQueryFilter filter = tiles->FilterOf(areas);
    const auto start = tiles->Nearest(from, EndTolerance, filter);
    if (!start)
        return EdgeHit{from, Level(from - to), 0};
    dtRaycastHit hit{};
    std::array<dtPolyRef, 256> polygons;
    hit.path = polygons.data();
    hit.maxPath = static_cast<int>(polygons.size());
    tiles->Query().raycast(start->polygon, &start->place.x, &to.x, &filter, 0, &hit);
    if (hit.t > 1)
        return {};
    EdgeHit edge{Lerp(start->place, to, hit.t)};
    if (hit.pathCount > 0 && hit.pathCount < hit.maxPath)
        tiles->Query().getPolyHeight(polygons[static_cast<std::size_t>(hit.pathCount - 1)], &edge.place.x,
                                     &edge.place.y);
    edge.normal = Level(Vector3(hit.hitNormal[0], 0, hit.hitNormal[2]));
    if (Dot(edge.normal, to - from) > 0)
        edge.normal = -edge.normal;
    edge.distance = Distance(from, edge.place);
    return edge;
}

std::optional<EdgeHit> Navigation::ClosestEdge(Vector3 point, AreaMask areas) {
    const NavigationTiles* const tiles = NavigationWorld::Now().Tiles();
    if (!tiles)
        return {};
    const dtQueryFilter filter = tiles->FilterOf(areas);
    const auto start = tiles->Nearest(point, EndTolerance, filter);
    if (!start)
        return {};
    EdgeHit edge;
    Vector3 away(0);
    if (dtStatusFailed(tiles->Query().findDistanceToWall(start->polygon, &start->place.x, 1e4f, &filter, &edge.distance,
                                                         &edge.place.x, &away.x)))
        return {};
    edge.normal =
        edge.distance > EdgeWidth ? Level(start->place - edge.place) : NormalAt(tiles->Query(), filter, edge.place);
    return edge;
}

void AddNavigationTypes() {
    Types::Add<NavigationSurface, NavigationObstacle, NavigationAgent>();
    AssetTypes::Add(".navigation",
                    [](std::string bytes) { return std::make_unique<NavigationMesh>(DecodeNavigation(bytes)); });
}

}

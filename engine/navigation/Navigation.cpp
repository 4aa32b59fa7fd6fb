/*
 * Answers questions about walkable ground by putting them to Detour over the tiles that
 * NavigationWorld holds at that moment. A question fetches the tiles, turns the area mask into a
 * filter, and snaps its points to polygons with the tiles' Nearest, because Detour's searches
 * begin at a polygon and not at a bare point. CastAlong is the ray behind both CastRay and the
 * straightening of paths. No state is kept between calls, so no polygon reference outlives a
 * change of the mesh here.
 */
#include "engine/navigation/Navigation.h"

#include <cmath>

#include "engine/assets/AssetTypes.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationWorld.h"
#include "engine/object/Layers.h"

namespace engine {

namespace {

// Limits polygons and corners alike. A way through more polygons is cut off at its far end, and
// FindPath then reports it as incomplete.
constexpr std::size_t LongestPath = 2048;
// A place this near to an edge lies on it.
constexpr float EdgeWidth = 0.01f;

// Drops the height before it scales to length 1: (3, 5, 4) becomes (0.6, 0, 0.8).
Vector3 Level(Vector3 vector) {
    return Normalized(Vector3(vector.x, 0, vector.z));
}

// Must stay two vectors and nothing else: Detour writes each wall as six floats in a row straight
// into an array of these.
struct Segment {
    Vector3 from, to;

    float DistanceTo(Vector3 point) const {
        const Vector3 along = to - from;
        const float length = SquaredLength(along);
        // The clamp keeps the nearest point between the ends. From (0, 0, 0) to (4, 0, 0), the
        // point (5, 0, 0) gives 1.25, cut to 1, so the distance is 1. An edge without length
        // counts as its first point.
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
        // Without an array for neighbours Detour returns walls only. A border to a polygon that
        // the filter shuts out is a wall too.
        query.getPolyWallSegments(polygons[static_cast<std::size_t>(i)], &filter, &edges[0].from.x, nullptr, &edgeCount,
                                  MostEdges);
        for (int edge = 0; edge < edgeCount; ++edge) {
            const Segment& segment = edges[static_cast<std::size_t>(edge)];
            // Each near wall adds its own direction, so a corner of walls facing (1, 0, 0) and (0,
            // 0, 1) ends as about (0.71, 0, 0.71).
            if (segment.DistanceTo(place) < EdgeWidth)
                normal += Level(Cross(Up, segment.to - segment.from));
        }
    }
    return Level(normal);
}

// The polygons that a path or a ray runs through.
using Polygons = std::vector<dtPolyRef>;

struct Cast {
    // How much of the way is free: 1 and more for all of it.
    float part = 0;
    Vector3 end{0};
    Vector3 normal{0};
};

Cast CastAlong(const dtNavMeshQuery& query, const dtQueryFilter& filter, const NavigationTiles::Spot& from,
               Vector3 to) {
    std::array<dtPolyRef, 256> polygons;
    dtRaycastHit hit{};
    hit.path = polygons.data();
    hit.maxPath = static_cast<int>(polygons.size());
    query.raycast(from.polygon, &from.place.x, &to.x, &filter, 0, &hit);
    // Detour sets t to the largest float when no wall is hit. The part keeps that, while the end
    // is held at the goal.
    Cast cast{hit.t, Lerp(from.place, to, std::min(hit.t, 1.0f)), Level({hit.hitNormal[0], 0, hit.hitNormal[2]})};
    // The ray ignores height, so the end's y is only blended between both points until the last
    // polygon supplies its own.
    if (hit.pathCount > 0)
        query.getPolyHeight(polygons[static_cast<std::size_t>(hit.pathCount - 1)], &cast.end.x, &cast.end.y);
    return cast;
}

// A search runs from edge to edge of the polygons, which bends it where nothing stands in the way.
void Straighten(const dtNavMeshQuery& query, const dtQueryFilter& filter, std::vector<Vector3>& corners,
                Polygons polygons) {
    // A corner goes when its two neighbours see each other. After that i stays: with A, B, C, D
    // and B removed, A is tried against D next.
    for (std::size_t i = 1; i + 1 < corners.size();) {
        const Cast cast = CastAlong(query, filter, {corners[i - 1], polygons[i - 1]}, corners[i + 1]);
        // Not on another storey.
        const bool isFree = cast.part > 0.999f && std::abs(cast.end.y - corners[i + 1].y) < Walker::Height / 2;
        if (!isFree) {
            ++i;
            continue;
        }
        corners.erase(corners.begin() + static_cast<std::ptrdiff_t>(i));
        // Both lists lose the same entry, since the next ray starts from the polygon with the
        // corner's index.
        polygons.erase(polygons.begin() + static_cast<std::ptrdiff_t>(i));
    }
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
    const auto start = tiles->Nearest(from, NavigationTiles::EndTolerance, filter);
    auto end = tiles->Nearest(to, NavigationTiles::EndTolerance, filter);
    if (!start || !end)
        return {};

    const dtNavMeshQuery& query = tiles->Query();
    Polygons polygons(LongestPath), cornerPolygons(LongestPath);
    int count = 0;
    query.findPath(start->polygon, end->polygon, &start->place.x, &end->place.x, &filter, polygons.data(), &count,
                   static_cast<int>(polygons.size()));
    if (count == 0)
        return {};
    NavigationPath path;
    // When the end cannot be reached, Detour leads to the polygon nearest to it. So only the last
    // polygon tells whether the path is whole.
    const dtPolyRef last = polygons[static_cast<std::size_t>(count - 1)];
    path.isComplete = last == end->polygon;
    // The goal moves onto the last polygon reached. The copy is needed because the call writes
    // over the place that it would be reading.
    if (const Vector3 wanted = end->place; !path.isComplete)
        query.closestPointOnPoly(last, &wanted.x, &end->place.x, nullptr);
    // Detour fills a plain float array, so the vector has its full size first and is cut to the
    // real count afterwards.
    path.corners.resize(LongestPath);
    int corners = 0;
    query.findStraightPath(&start->place.x, &end->place.x, polygons.data(), count, &path.corners[0].x, nullptr,
                           cornerPolygons.data(), &corners, static_cast<int>(path.corners.size()));
    path.corners.resize(static_cast<std::size_t>(corners));
    Straighten(query, filter, path.corners, std::move(cornerPolygons));
    return path;
}

std::optional<EdgeHit> Navigation::CastRay(Vector3 from, Vector3 to, AreaMask areas) {
    const NavigationTiles* const tiles = NavigationWorld::Now().Tiles();
    if (!tiles)
        return {};
    const dtQueryFilter filter = tiles->FilterOf(areas);
    const auto start = tiles->Nearest(from, NavigationTiles::EndTolerance, filter);
    // The walk is stopped where it begins, with a normal that points back against its direction.
    if (!start)
        return EdgeHit{from, Level(from - to), 0};
    const Cast cast = CastAlong(tiles->Query(), filter, *start, to);
    // Only the mark for "no wall" lies above 1.
    if (cast.part > 1)
        return {};
    EdgeHit edge{cast.end, cast.normal};
    // Measured from the point asked for, not from its snapped place on the mesh.
    edge.distance = Distance(from, edge.place);
    return edge;
}

std::optional<EdgeHit> Navigation::ClosestEdge(Vector3 point, AreaMask areas) {
    const NavigationTiles* const tiles = NavigationWorld::Now().Tiles();
    if (!tiles)
        return {};
    const dtQueryFilter filter = tiles->FilterOf(areas);
    const auto start = tiles->Nearest(point, NavigationTiles::EndTolerance, filter);
    if (!start)
        return {};
    EdgeHit edge;
    Vector3 away(0);
    // Detour insists on writing a normal, but it goes unused: the normal is worked out below.
    if (dtStatusFailed(tiles->Query().findDistanceToWall(start->polygon, &start->place.x, 1e4f, &filter, &edge.distance,
                                                         &edge.place.x, &away.x)))
        return {};
    // On the edge itself the two places nearly coincide and their difference has no usable
    // direction, so the walls around it decide.
    edge.normal =
        edge.distance > EdgeWidth ? Level(start->place - edge.place) : NormalAt(tiles->Query(), filter, edge.place);
    return edge;
}

void AddNavigationTypes() {
    Types::Add<NavigationSurface, NavigationObstacle, NavigationAgent>();
    // Decoding and building the tiles both throw on bad data, so a failure shows while the asset
    // loads.
    AssetTypes::Add(".navigation",
                    [](std::string bytes) { return std::make_unique<NavigationMesh>(DecodeNavigation(bytes)); });
}

}

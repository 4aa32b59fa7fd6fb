/*
 * Picks the corners that a flyer follows to its destination and, where the route begins with a
 * climb or descent, the point to reach first. Find tries four sources in a fixed order and takes
 * the first that gives a result: the straight line, the surfaces right above and below the flyer,
 * those around it, and a path along the ground with a final rise. The vertical rays supply start
 * points, which FindWay turns into navigation paths. These attempts share one cached reach around
 * the destination.
 */
#include "client/world/ways/FlyRoute.h"

#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/world/navigation/NavMeshManager.h"
#include "engine/physics/Physics.h"

namespace Ombrin {

using engine::LayerMask;
using engine::Physics;
using engine::Vector3;

namespace {

constexpr float Far = 1000;

LayerMask Solid() {
    return LayerMask::Of(LayerUtils::PointToObjectLayer) | LayerMask::Of(LayerUtils::Ref_PointToObjectLayer) |
           LayerMask::Of(LayerUtils::TerrainLayer) | LayerMask::Of(LayerUtils::BuildingLayer) |
           LayerMask::Of(LayerUtils::DefaultLayer);
}

bool IsWalkable(int layer) {
    return layer == LayerUtils::FlyLayer || layer == LayerUtils::PointToObjectLayer ||
           layer == LayerUtils::Ref_PointToObjectLayer || layer == LayerUtils::TerrainLayer;
}

// Planes for those who fly stop nobody: they may be triggers.
std::optional<engine::RayHit> CastRay(const engine::Ray& ray) {
    const auto solid = Physics::CastRay(ray, Far, Solid());
    // The second ray goes no farther than the solid hit, so a plane it finds is never behind
    // something solid. With a roof at 40, a plane at 25 is returned, but one at 60 is missed and
    // the roof is returned.
    const auto plane = Physics::CastRay(ray, solid ? solid->distance : Far, LayerMask::Of(LayerUtils::FlyLayer),
                                        engine::Triggers::Include);
    return plane ? plane : solid;
}

float LengthOf(const std::vector<Vector3>& corners) {
    float length = 0;
    for (std::size_t i = 1; i < corners.size(); ++i)
        length += engine::Distance(corners[i - 1], corners[i]);
    return length;
}

}

bool FlyRoutes::IsStraightPathFree(Vector3 from, Vector3 to) {
    constexpr float Raise = 0.5f, Short = 0.1f;
    // The ray starts 0.5 higher but keeps the direction from foot to foot, so it runs parallel to
    // the flight and low bumps don't block it. Air walls count here, though the vertical rays
    // ignore them.
    const engine::Ray ray{from + Vector3(0, Raise, 0), engine::Normalized(to - from)};
    const float length = engine::Distance(ray.origin, to) - Short;
    return length <= 0 || !Physics::CastRay(ray, length, Solid() | LayerMask::Of(LayerUtils::AirWallLayer));
}

std::optional<Vector3> FlyRoutes::FindPlane(Vector3 below) const {
    const auto hit = CastRay({below + engine::Up, engine::Up});
    // The first thing hit must be the plane itself: a roof or a terrain ledge beneath it means
    // that there is no way up from here.
    const bool isPlane = hit && hit->object->Layer() == LayerUtils::FlyLayer;
    return isPlane && !NavMeshManager::IsBlock(hit->point, m_flyer.areas) ? std::optional(hit->point) : std::nullopt;
}

std::optional<Vector3> FlyRoutes::FindGround(Vector3 above) const {
    // Starting one unit higher lets the ray meet ground that lies exactly at the given place. A
    // flying plane counts as ground too, but a building doesn't.
    const auto hit = CastRay({above + engine::Up, -engine::Up});
    const bool isGround = hit && IsWalkable(hit->object->Layer());
    return isGround && !NavMeshManager::IsBlock(hit->point, m_flyer.areas) ? std::optional(hit->point) : std::nullopt;
}

std::optional<FlyRoutes::Way> FlyRoutes::FindWay(const std::optional<Vector3>& plane) const {
    if (!plane || !IsJoinedToDestination(*plane))
        return {};
    engine::NavigationPath path = engine::Navigation::FindPath(*plane, m_destination, m_flyer.areas);
    return path.isComplete ? std::optional(Way{std::move(path.corners), *plane}) : std::nullopt;
}

bool FlyRoutes::IsJoinedToDestination(Vector3 place) const {
    // Built on first use and kept, since neither destination nor areas change in this object. One
    // Find may ask about up to 26 places: two for each of 13 starts.
    if (!m_aroundDestination)
        m_aroundDestination.emplace(m_destination, m_flyer.areas);
    return m_aroundDestination->Has(place);
}

std::optional<FlyRoutes::Way> FlyRoutes::OverPlanes(Vector3 start) const {
    std::optional<Way> sky = FindWay(FindPlane(start));
    const float skyLength = sky ? LengthOf(sky->corners) : 0;
    if (sky && skyLength >= m_rules.longSkyPath)
        return sky;
    std::optional<Way> ground = FindWay(FindGround(start));
    // Lengths run from the plane or the ground point, so the climb or descent isn't counted. With
    // a sky way of 40 and a bonus of 10, a ground way of 49 wins and one of 50 loses.
    if (sky && ground)
        return LengthOf(ground->corners) < skyLength + m_rules.groundBonus ? ground : sky;
    return sky ? sky : ground;
}

std::optional<FlyRoutes::Way> FlyRoutes::FromPlacesAround() const {
    constexpr float Spacing = 3;
    for (const float ring : {1.0f, 2.0f, 3.0f}) {
        for (const float angle : {0.0f, 90.0f, 180.0f, 270.0f}) {
            // The rings lie 3, 6 and 9 units out, with four directions each, starting with the
            // facing. The first place with a way wins, even if a later one would be shorter.
            const Vector3 aside = engine::AngleAxis(angle, engine::Up) * m_flyer.facing * (ring * Spacing);
            std::optional<Way> way = OverPlanes(m_flyer.place + aside + engine::Up);
            if (!way)
                continue;
            // Level to above or below the plane, then to it.
            const Vector3 turn(way->plane.x, m_flyer.place.y, way->plane.z);
            if (!Utils::IsEqualEx(turn, m_flyer.place))
                way->corners.insert(way->corners.begin(), turn);
            // Inserted last so that it comes first: the flyer's place, the turn, then the way
            // itself.
            way->corners.insert(way->corners.begin(), m_flyer.place);
            return way;
        }
    }
    return {};
}

std::optional<FlyRoutes::Way> FlyRoutes::OverGroundBelowDestination() const {
    const std::optional<Vector3> ground = FindGround(m_destination);
    if (!ground)
        return {};
    engine::NavigationPath path = engine::Navigation::FindPath(m_flyer.place, *ground, m_flyer.areas);
    if (!path.isComplete)
        return {};
    path.corners.push_back(m_destination);
    return Way{std::move(path.corners)};
}

std::optional<FlyRoute> FlyRoutes::Find() const {
    if (IsStraightPathFree(m_flyer.place, m_destination))
        return FlyRoute{{m_flyer.place, m_destination}, {}};
    if (const std::optional<Way> way = OverPlanes(m_flyer.place))
        return FlyRoute{way->corners, way->plane};
    std::optional<Way> way = FromPlacesAround();
    if (!way)
        way = OverGroundBelowDestination();
    return way ? std::optional(FlyRoute{way->corners, {}}) : std::nullopt;
}

}

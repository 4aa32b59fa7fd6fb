#pragma once

#include "engine/navigation/NavigationReach.h"

// How one flies to a place: straight, or over the planes that the scene has for flying.
namespace Ombrin {

struct FlyRoute {
    std::vector<engine::Vector3> corners;
    // A plane above, or the ground below, to which one goes first.
    std::optional<engine::Vector3> climbTo;
};

// What the configuration says of routes.
struct FlyRouteRules {
    // A way over the sky that is so long is the best one.
    float longSkyPath = 0;
    // The way over the ground may be longer by less than this.
    float groundBonus = 0;
};

class FlyRoutes {
    using Vector3 = engine::Vector3;

public:
    struct Flyer {
        Vector3 place{0}, facing{0, 0, 1};
        engine::AreaMask areas;
    };
    FlyRoutes(const Flyer& flyer, Vector3 destination, const FlyRouteRules& rules)
        : m_flyer(flyer), m_destination(destination), m_rules(rules) {}

    // Nothing stands in the way.
    static bool IsStraightPathFree(Vector3 from, Vector3 to);
    // None when no way leads there.
    std::optional<FlyRoute> Find() const;

private:
    struct Way {
        std::vector<Vector3> corners;
        Vector3 plane{0};
    };
    // Straight above a place, or below it.
    std::optional<Vector3> FindPlane(Vector3 below) const;
    std::optional<Vector3> FindGround(Vector3 above) const;
    std::optional<Way> FindWay(const std::optional<Vector3>& plane) const;
    // Before the search: one that finds nothing looks everywhere.
    bool IsJoinedToDestination(Vector3 place) const;
    std::optional<Way> OverPlanes(Vector3 start) const;
    std::optional<Way> FromPlacesAround() const;
    std::optional<Way> OverGroundBelowDestination() const;

    Flyer m_flyer;
    Vector3 m_destination;
    FlyRouteRules m_rules;
    mutable std::optional<engine::NavigationReach> m_aroundDestination;
};

}

/*
 * Compares plain numbers without looking up any entity: one function orders two targets, the other
 * tests whether a place is in reach.
 */
#include "client/entities/combat/TargetRules.h"

namespace Ombrin::TargetRules {

bool ComesBefore(const Rank& a, const Rank& b) {
    // Of two targets with fight type 0 neither comes first, as a sort's strict order demands.
    if (a.fightType == 0 || b.fightType == 0)
        return a.fightType != 0;
    return std::tuple(-a.weight, a.distance) < std::tuple(-b.weight, b.distance);
}

bool IsWithin(const Reach& reach, engine::Vector3 source, engine::Vector3 target) {
    const engine::Vector3 way = target - source;
    if (std::abs(way.y) > reach.height)
        return false;
    // A way of (3, 2, 4) is 5 long on the ground, but about 5.4 in the air.
    return engine::Length({way.x, reach.isFlying ? way.y : 0, way.z}) < reach.range;
}

}

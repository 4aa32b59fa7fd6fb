#pragma once

#include "engine/base/Math.h"

namespace engine {

// Some of the areas that navigation meshes are divided into.
struct AreaMask {
    std::uint32_t bits = 0;

    static AreaMask All() { return {~0u}; }
    // By the number of NavigationAreas.
    static AreaMask Of(int area) { return {area >= 0 && area < 32 ? 1u << area : 0u}; }
    // Unknown names add nothing.
    static AreaMask Of(std::initializer_list<std::string_view> names);

    bool Has(int area) const { return (Of(area).bits & bits) != 0; }
    friend AreaMask operator|(AreaMask a, AreaMask b) { return {a.bits | b.bits}; }
    friend bool operator==(AreaMask, AreaMask) = default;
};

struct NavigationPath {
    // From the start to the end, both included; none when one of them is nowhere near the mesh.
    std::vector<Vector3> corners;
    // Otherwise the corners lead as near to the end as one can get.
    bool isComplete = false;
};

// A place where the mesh ends for the wanted areas.
struct EdgeHit {
    Vector3 place{0};
    // Level, and towards the walkable side.
    Vector3 normal{0};
    float distance = 0;
};

// Questions to the navigation mesh of the scene, answered at once. Without a mesh nothing is found.
//
// The mesh is flat over a few units: its heights are good enough to tell a bridge from the road below, and no more.
// Whoever stands on the ground asks a ray for the height.
class Navigation {
public:
    // The nearest walkable point. One that lies above or below the mesh keeps its x and z to the last bit. The radius
    // is level; up and down it looks 1 further.
    static std::optional<Vector3> Nearest(Vector3 point, float radius, AreaMask areas);
    // Both ends may lie 1 beside the mesh, and 2 above or below it.
    static NavigationPath FindPath(Vector3 from, Vector3 to, AreaMask areas);
    // Where a straight walk is stopped; none when it gets there. One that begins outside the mesh is stopped at once.
    static std::optional<EdgeHit> CastRay(Vector3 from, Vector3 to, AreaMask areas);
    // None when the point is nowhere near the mesh.
    static std::optional<EdgeHit> ClosestEdge(Vector3 point, AreaMask areas);
};

void AddNavigationTypes();

}

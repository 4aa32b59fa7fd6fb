#pragma once

#include <recastnavigation/DetourCrowd.h>

#include "engine/navigation/NavigationAgent.h"

namespace engine {

class NavigationTiles;

// Moves all working agents together, so that they make way for one another. Only for this folder.
class NavigationCrowd {
public:
    void Add(NavigationAgent& agent);
    void Remove(NavigationAgent& agent);
    // After each change of the scene's mesh; they begin anew on that.
    void SetTiles(NavigationTiles* tiles);
    void Step(float seconds);

private:
    struct Walk {
        Ref<NavigationAgent> agent;
        // In the crowd; none while the agent is not near the mesh.
        int number = -1;
        Vector3 place{0};
        std::optional<Vector3> destination;
    };
    struct Deleter {
        void operator()(dtCrowd* crowd) const { dtFreeCrowd(crowd); }
    };

    void Prepare(Walk& walk);
    void Apply(Walk& walk, float seconds);
    void Leave(Walk& walk);

    NavigationTiles* m_tiles = nullptr;
    std::unique_ptr<dtCrowd, Deleter> m_crowd;
    std::vector<Walk> m_walks;
};

}

#pragma once

#include "engine/frame/Frame.h"
#include "engine/navigation/NavigationCrowd.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/navigation/NavigationTiles.h"

namespace engine {

// The surface that counts now, what obstacles take out of it, and who walks on it. Only for this folder.
class NavigationWorld {
public:
    static NavigationWorld& Now();

    void Add(NavigationSurface& surface);
    void Remove(NavigationSurface& surface);
    // None while no surface with a mesh works.
    NavigationTiles* Tiles();

    // Holds wherever the scene's mesh changes.
    int Dig(const Hole& hole);
    void Fill(int hole);

    NavigationCrowd& Agents() { return m_agents; }

private:
    struct Dug {
        Hole hole;
        // In the mesh that counts; none without one.
        int number = 0;
    };

    void Step();

    std::vector<Ref<NavigationSurface>> m_surfaces;
    Ref<NavigationMesh> m_mesh;
    std::map<int, Dug> m_holes;
    int m_lastHole = 0;
    NavigationCrowd m_agents;
    // After the components said what they want.
    PhaseStep m_step{Phase::EachFrame, [this] { Step(); }, 1};
};

}

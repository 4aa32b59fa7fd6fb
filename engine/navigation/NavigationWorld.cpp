/*
 * Lets the surface added last decide which mesh counts, and keeps the holes of obstacles dug in
 * it. Tiles() notices a change of mesh when it is next asked, moves the holes over and gives the
 * agents the new tiles, so Dig, Fill and Step all go through it.
 */
#include "engine/navigation/NavigationWorld.h"

#include "engine/base/Service.h"
#include "engine/frame/Clock.h"

namespace engine {

NavigationWorld& NavigationWorld::Now() {
    return Service<NavigationWorld>::Get();
}

void NavigationWorld::Add(NavigationSurface& surface) {
    m_surfaces.emplace_back(surface);
}

void NavigationWorld::Remove(NavigationSurface& surface) {
    std::erase(m_surfaces, Ref<NavigationSurface>(surface));
}

NavigationTiles* NavigationWorld::Tiles() {
    // None, too, once the mesh is gone: references to it would still be equal.
    const Ref<NavigationMesh> mesh = m_surfaces.empty() ? nullptr : m_surfaces.back()->mesh.Get();
    if (mesh != m_mesh) {
        // A number means something only in the mesh that gave it, so each hole is filled in the
        // old mesh, if that still lives, and dug anew in the next.
        for (auto& [number, dug] : m_holes) {
            if (m_mesh)
                m_mesh->m_tiles->Fill(dug.number);
            dug.number = mesh ? mesh->m_tiles->Dig(dug.hole) : 0;
        }
        m_mesh = mesh;
        m_agents.SetTiles(m_mesh ? m_mesh->m_tiles.get() : nullptr);
    }
    return m_mesh ? m_mesh->m_tiles.get() : nullptr;
}

int NavigationWorld::Dig(const Hole& hole) {
    NavigationTiles* const tiles = Tiles();
    // Tiles() was asked before the entry is made: were the hole in the map already, a change of
    // mesh would dig it there and this line once more.
    m_holes[++m_lastHole] = {hole, tiles ? tiles->Dig(hole) : 0};
    return m_lastHole;
}

void NavigationWorld::Fill(int hole) {
    const auto found = m_holes.find(hole);
    if (found == m_holes.end())
        return;
    if (NavigationTiles* const tiles = Tiles())
        tiles->Fill(found->second.number);
    m_holes.erase(found);
}

void NavigationWorld::Step() {
    if (NavigationTiles* const tiles = Tiles())
        tiles->Step();
    m_agents.Step(Clock::FrameTime());
}

}

#pragma once

#include "engine/object/Object.h"

namespace engine {

// Walks its object over the scene's navigation mesh, round obstacles and other agents, and looks where it goes. Others
// may move the object too: it goes on from there.
class NavigationAgent : public Component {
public:
    // Units a second.
    float speed = 3.5f;
    // Near enough to where it should go.
    float stoppingDistance = 0;
    float radius = 0.5f;
    float height = 2;

    void SetDestination(Vector3 place) { m_destination = place; }
    // Stands still at once, and has nowhere to go.
    void Stop();
    Vector3 Velocity() const { return m_velocity; }

    void Enabled() override;
    void Disabled() override;
    static void Fields(FieldList& fields);

private:
    friend class NavigationCrowd;
    std::optional<Vector3> m_destination;
    Vector3 m_velocity{0};
};

}

#pragma once

#include "engine/physics/Hull.h"

namespace engine {

class PhysicsWorld;

// Moves the bodies that live by velocity and forces. Everything else that is solid stands in their way. Costs next to
// nothing while there is no such body.
class Simulation {
public:
    Simulation();
    ~Simulation();

    // Moves the transforms. The world is up to date before it, and no longer after it.
    void Step(const PhysicsWorld& world, float seconds);
    // The solid hulls that came together or lay together in the last step.
    const std::vector<std::pair<Hull*, Hull*>>& Touches() const { return m_touches; }

    // The hull is another one now, or belongs to another body.
    void Update(Hull& hull);
    void Forget(const Hull& hull);
    void Forget(const BodyParts& body);

private:
    struct Engine;

    void ChooseBodies(const PhysicsWorld& world);
    void FindTouches();

    // From the first simulated body to the last.
    std::unique_ptr<Engine> m_engine;
    std::vector<std::pair<Hull*, Hull*>> m_touches;
};

}

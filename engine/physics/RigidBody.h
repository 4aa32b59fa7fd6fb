#pragma once

#include "engine/object/Object.h"

namespace engine {

struct BodyParts;

struct Axes {
    bool x = false, y = false, z = false;

    static constexpr Axes All() { return {true, true, true}; }
    static void Fields(FieldList& fields);
    friend bool operator==(const Axes&, const Axes&) = default;
};

// Binds the colliders of its object and of what lies below it into one body, and moves it by velocity, forces and
// contacts. A kinematic body, and one with all axes frozen, moves only when its transform is written.
//
// A simulated body turns about the origin of its object. Its transform may be written at any time: it goes on from
// there.
class RigidBody : public Component {
public:
    // Of no weight when it is not above zero.
    float Mass() const { return m_mass; }
    void SetMass(float mass) { m_mass = mass; }
    void SetUsesGravity(bool usesGravity) { m_usesGravity = usesGravity; }
    void SetKinematic(bool isKinematic) { m_isKinematic = isKinematic; }
    // World axes along which it does not move, and about which it does not turn.
    Axes FrozenTurns() const { return m_frozenTurns; }
    void Freeze(Axes moves, Axes turns);

    // Units a second.
    Vector3 Velocity() const { return m_velocity; }
    void SetVelocity(Vector3 velocity) { m_velocity = velocity; }

    void Enabled() override;
    void Disabled() override;
    static void Fields(FieldList& fields);

private:
    friend class PhysicsWorld;
    friend class SimulatedBody;
    friend class Simulation;
    bool IsSimulated() const;

    float m_mass = 1;
    bool m_usesGravity = true;
    bool m_isKinematic = false;
    Axes m_frozenMoves, m_frozenTurns;
    Vector3 m_velocity{0};
    // Only while it works.
    BodyParts* m_parts = nullptr;
};

}

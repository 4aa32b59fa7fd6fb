/*
 * Holds the settings of a body and registers it with PhysicsWorld while it is enabled. Changed
 * settings take effect when the next simulation step reads them.
 */
#include "engine/physics/RigidBody.h"

#include "engine/physics/PhysicsWorld.h"

namespace engine {

void Axes::Fields(FieldList& fields) {
    fields.Add("x", &Axes::x);
    fields.Add("y", &Axes::y);
    fields.Add("z", &Axes::z);
}

void RigidBody::Fields(FieldList& fields) {
    fields.Add("mass", &RigidBody::m_mass);
    fields.Add("gravity", &RigidBody::m_usesGravity);
    fields.Add("kinematic", &RigidBody::m_isKinematic);
    fields.Add("frozenMoves", &RigidBody::m_frozenMoves);
    fields.Add("frozenTurns", &RigidBody::m_frozenTurns);
}

void RigidBody::Freeze(Axes moves, Axes turns) {
    m_frozenMoves = moves;
    m_frozenTurns = turns;
}

// All six axes must be frozen to leave the simulation; with only the moves frozen the body can
// still turn.
bool RigidBody::IsSimulated() const {
    return !m_isKinematic && !(m_frozenMoves == Axes::All() && m_frozenTurns == Axes::All());
}

void RigidBody::Enabled() {
    PhysicsWorld::Now().Add(*this);
}

void RigidBody::Disabled() {
    if (m_parts)
        PhysicsWorld::Now().Remove(*this);
}

}

#pragma once

#include "engine/physics/Hull.h"

namespace engine {

// One RigidBody that Bullet moves: its solid hulls as one shape.
class SimulatedBody {
public:
    explicit SimulatedBody(BodyParts& parts);

    // The component's and the transform's values before a step of Bullet, and back after it.
    void Take();
    void Give();

    btRigidBody& Rigid() { return m_rigid; }
    const BodyParts& Parts() const { return m_parts; }
    // Of a child of the shape, as contacts name it.
    Hull* Member(int child) const;

private:
    void Follow();
    void Assemble();

    BodyParts& m_parts;
    btCompoundShape m_shape{false};
    // What the shape is made of, child by child.
    std::vector<std::pair<Hull*, std::shared_ptr<btCollisionShape>>> m_members;
    btRigidBody m_rigid{1, nullptr, &m_shape};
    // The transform's, when it was last read or written here.
    std::uint32_t m_moveCount = 0;
};

}

#pragma once

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/frame/Frame.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/Simulation.h"

namespace engine {

// All working colliders, in a tree of the boxes around them. It follows the scene: whatever moved since the last
// question is looked at again before the next one.
class PhysicsWorld {
public:
    static PhysicsWorld& Now();
    ~PhysicsWorld();

    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    // Something about it has changed.
    void LookAgain(Hull& hull);
    // None while the collider does not work.
    static const Hull* HullOf(const Collider& collider) { return collider.m_hull; }

    bool DoLayersMeet(int a, int b) const { return !m_layersApart[static_cast<std::size_t>(a & 31)].Has(b); }
    void SetLayersMeet(int a, int b, bool doMeet);
    // Whether two hulls may stop and hear each other at all.
    bool DoMeet(const Hull& a, const Hull& b) const;

    void Refresh();
    // After Refresh. `visit` takes a Hull&.
    template <class Visit>
    void EachNear(const btVector3& low, const btVector3& high, const Visit& visit) const {
        Visitor<Visit> visitor(visit);
        m_tree.collideTV(m_tree.m_root, btDbvtVolume::FromMM(low, high), visitor);
    }
    template <class Visit>
    void EachAlong(const btVector3& from, const btVector3& to, const Visit& visit) const {
        Visitor<Visit> visitor(visit);
        btDbvt::rayTest(m_tree.m_root, from, to, visitor);
    }
    // In the order of their numbers.
    const std::map<std::uint32_t, Hull*>& Triggers() const { return m_triggers; }
    const std::map<std::uint32_t, std::unique_ptr<Hull>>& Hulls() const { return m_hulls; }
    const std::map<std::uint32_t, std::unique_ptr<BodyParts>>& Bodies() const { return m_bodies; }

private:
    template <class Visit>
    struct Visitor : btDbvt::ICollide {
        const Visit& visit;
        explicit Visitor(const Visit& with) : visit(with) {}
        void Process(const btDbvtNode* leaf) override { visit(*static_cast<Hull*>(leaf->data)); }
    };

    void FixedStep();
    void Refresh(Hull& hull);
    void PutInTree(Hull& hull, bool isOfUse);
    void PutInBody(Hull& hull, BodyParts* body);
    BodyParts* FindBody(const Transform& transform) const;

    btDbvt m_tree;
    std::map<std::uint32_t, std::unique_ptr<Hull>> m_hulls;
    std::map<std::uint32_t, Hull*> m_triggers;
    std::vector<Hull*> m_stale;
    std::map<std::uint32_t, std::unique_ptr<BodyParts>> m_bodies;
    std::unordered_map<const Object*, BodyParts*> m_bodyOf;
    std::array<LayerMask, 32> m_layersApart{};
    std::uint32_t m_lastNumber = 0;
    Contacts m_contacts;
    Simulation m_simulation;
    PhaseStep m_fixedStep{Phase::FixedStep, [this] { FixedStep(); }, 1};
};

}

/*
 * Keeps working colliders as numbered hulls in a tree of boxes, and bodies as lists of the hulls
 * they own. Adding a hull or changing it only queues it in m_stale; Refresh then reads its layer,
 * trigger flag, body and shape, and hands the result to the simulation. A fixed step refreshes,
 * moves the bodies, refreshes again because their transforms have changed, and only then works out
 * contacts.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/physics/RigidBody.h"

namespace engine {

namespace {

// How far a hull may move before its place in the tree changes.
constexpr btScalar TreeMargin = 0.2f;

}

PhysicsWorld& PhysicsWorld::Now() {
    return Service<PhysicsWorld>::Get();
}

// Colliders and bodies can outlive the world, so their pointers into it are cleared;
// RigidBody::Disabled relies on that null.
PhysicsWorld::~PhysicsWorld() {
    for (const auto& [number, hull] : m_hulls)
        hull->collider.m_hull = nullptr;
    for (const auto& [number, parts] : m_bodies)
        parts->owner.m_parts = nullptr;
}

void PhysicsWorld::Add(Collider& collider) {
    // Hulls and bodies draw from one rising count that starts at 1, so the maps run in the order
    // of adding.
    const std::uint32_t number = ++m_lastNumber;
    Hull& hull = *(m_hulls[number] = std::make_unique<Hull>(collider, number));
    collider.m_hull = &hull;
    LookAgain(hull);
}

void PhysicsWorld::Remove(Collider& collider) {
    Hull& hull = *std::exchange(collider.m_hull, nullptr);
    // The slot is emptied, not erased, so that the indices other waiting hulls remember stay
    // right. Refresh skips it.
    if (hull.stalePlace >= 0)
        m_stale[static_cast<std::size_t>(hull.stalePlace)] = nullptr;
    m_simulation.Forget(hull);
    // The body, the tree and the trigger map hold plain pointers to the hull, so they let go
    // before m_hulls destroys it.
    PutInBody(hull, nullptr);
    PutInTree(hull, false);
    m_triggers.erase(hull.number);
    m_hulls.erase(hull.number);
    // Last, since whoever hears of it finds the collider gone and may switch it on again.
    m_contacts.Forget(collider);
}

void PhysicsWorld::Add(RigidBody& body) {
    const std::uint32_t number = ++m_lastNumber;
    body.m_parts = (m_bodies[number] = std::make_unique<BodyParts>(body, number)).get();
    // It takes over from one that goes at the end of this frame.
    m_bodyOf[&body.GetObject()] = body.m_parts;
    for (const auto& collider : body.GetObject().GetComponentsInChildren<Collider>())
        collider->PlaceChanged();
}

void PhysicsWorld::Remove(RigidBody& body) {
    BodyParts& parts = *std::exchange(body.m_parts, nullptr);
    m_simulation.Forget(parts);
    for (Hull* const hull : parts.hulls) {
        // Set directly, because PutInBody would erase from the very list this loop walks. The next
        // Refresh looks for another body further up.
        hull->body = nullptr;
        LookAgain(*hull);
    }
    const auto found = m_bodyOf.find(&body.GetObject());
    // A newer body on the same object may have taken the entry over; then it has to stay.
    if (found != m_bodyOf.end() && found->second == &parts)
        m_bodyOf.erase(found);
    m_bodies.erase(parts.number);
}

// A hull waits at most once: stalePlace is its index in m_stale, or below zero when it does not
// wait.
void PhysicsWorld::LookAgain(Hull& hull) {
    if (hull.stalePlace >= 0)
        return;
    hull.stalePlace = static_cast<int>(m_stale.size());
    m_stale.push_back(&hull);
}

// Both directions are written, since DoLayersMeet reads only the mask of its first layer. Numbers
// wrap at 32, so 33 counts as 1.
void PhysicsWorld::SetLayersMeet(int a, int b, bool doMeet) {
    const auto set = [&](int one, int other) {
        std::uint32_t& apart = m_layersApart[static_cast<std::size_t>(one & 31)].bits;
        const std::uint32_t bit = LayerMask::Of(other & 31).bits;
        apart = doMeet ? apart & ~bit : apart | bit;
    };
    set(a, b);
    set(b, a);
    m_contacts.MeasureAll();
}

bool PhysicsWorld::DoMeet(const Hull& a, const Hull& b) const {
    return &a.collider.GetObject() != &b.collider.GetObject() && !(a.body && a.body == b.body) &&
           DoLayersMeet(a.layer, b.layer);
}

// The nearest body wins, starting with the object itself and going up through its parents.
BodyParts* PhysicsWorld::FindBody(const Transform& transform) const {
    if (m_bodyOf.empty())
        return nullptr;
    for (const Transform* at = &transform; at; at = at->Parent()) {
        if (const auto found = m_bodyOf.find(&at->GetObject()); found != m_bodyOf.end())
            return found->second;
    }
    return nullptr;
}

void PhysicsWorld::PutInBody(Hull& hull, BodyParts* body) {
    if (hull.body == body)
        return;
    if (hull.body)
        std::erase(hull.body->hulls, &hull);
    hull.body = body;
    if (body)
        body->hulls.push_back(&hull);
}

void PhysicsWorld::PutInTree(Hull& hull, bool isOfUse) {
    if (!isOfUse) {
        if (hull.leaf)
            m_tree.remove(std::exchange(hull.leaf, nullptr));
        return;
    }
    const Figure& figure = hull.shape.At();
    btDbvtVolume box = btDbvtVolume::FromMM(figure.low, figure.high);
    // A box still inside the stored one leaves the tree as it is; otherwise the new box is stored,
    // grown by the margin.
    if (hull.leaf)
        m_tree.update(hull.leaf, box, TreeMargin);
    else
        hull.leaf = m_tree.insert(box, &hull);
}

void PhysicsWorld::Refresh(Hull& hull) {
    const Collider& collider = hull.collider;
    const Transform& transform = collider.GetTransform();
    hull.stalePlace = -1;
    hull.changedAt = m_contacts.NextStep();
    hull.layer = collider.GetObject().Layer();
    if (std::exchange(hull.isTrigger, collider.IsTrigger()) != collider.IsTrigger()) {
        if (hull.isTrigger)
            m_triggers[hull.number] = &hull;
        else
            m_triggers.erase(hull.number);
    }
    // Body and leaf are settled before the simulation is told, since its Update decides by both.
    PutInBody(hull, FindBody(transform));
    PutInTree(hull, hull.shape.Fit(collider.Form(), transform));
    m_simulation.Update(hull);
}

void PhysicsWorld::Refresh() {
    for (Hull* const hull : m_stale) {
        if (hull)
            Refresh(*hull);
    }
    m_stale.clear();
}

void PhysicsWorld::FixedStep() {
    Refresh();
    m_simulation.Step(*this, Clock::FixedStep());
    Refresh();
    // A little rebalancing each step, growing with the tree: 250 leaves give 3 passes.
    m_tree.optimizeIncremental(1 + m_tree.m_leaves / 100);
    m_contacts.Step(*this, m_simulation.Touches());
}

}

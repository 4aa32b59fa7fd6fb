/*
 * Runs Bullet for the simulated bodies and keeps the other solid hulls as static obstacles. The
 * engine lives only while such a body exists; Update and Forget do nothing without it. A step
 * chooses the bodies, lets each Take, advances Bullet once, lets each Give, and gathers touches.
 * User pointers lead back from Bullet: to a SimulatedBody from a rigid body, to a Hull from an
 * obstacle.
 */
#include "engine/physics/Simulation.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SimulatedBody.h"

namespace engine {

namespace {

// Solid things that lie on each other are kept about this near.
constexpr btScalar TouchDistance = 0.01f;

// A solid hull that no simulated body owns.
struct Obstacle {
    btCollisionObject object;
    // The object points plainly at its shape; this keeps that shape alive even after the hull has
    // got another.
    std::shared_ptr<btCollisionShape> shape;
};

// A simulated body counts as a whole, with the layer of its own object, whatever the layers of its
// hulls. An obstacle has its hull's layer.
int LayerOf(const btCollisionObject& object) {
    return btRigidBody::upcast(&object)
               ? static_cast<const SimulatedBody*>(object.getUserPointer())->Parts().owner.GetObject().Layer()
               : static_cast<const Hull*>(object.getUserPointer())->layer;
}

// The child index matters only for a simulated body, whose compound holds several hulls.
Hull* HullOf(const btCollisionObject& object, int child) {
    return btRigidBody::upcast(&object) ? static_cast<const SimulatedBody*>(object.getUserPointer())->Member(child)
                                        : static_cast<Hull*>(object.getUserPointer());
}

// Bullet calls this for pairs whose boxes overlap. It asks the layers each time, so a change also
// reaches pairs that already touch.
void MeetIfLayersDo(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
    const auto& a = *static_cast<const btCollisionObject*>(pair.m_pProxy0->m_clientObject);
    const auto& b = *static_cast<const btCollisionObject*>(pair.m_pProxy1->m_clientObject);
    if (PhysicsWorld::Now().DoLayersMeet(LayerOf(a), LayerOf(b))) {
        btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
    } else if (pair.m_algorithm) {
        // It holds their last contacts.
        pair.m_algorithm->~btCollisionAlgorithm();
        // The dispatcher owns the memory, so destroying and freeing are two steps. The null lets
        // the pair start afresh if its layers meet again; old contacts left in place would still
        // reach FindTouches.
        dispatcher.freeCollisionAlgorithm(std::exchange(pair.m_algorithm, nullptr));
    }
}

}

struct Simulation::Engine {
    Engine() { dispatcher.setNearCallback(MeetIfLayersDo); }
    // Bodies and obstacles are declared after the world and so would be destroyed before it, while
    // it still points at them. Taking them out first prevents that.
    ~Engine() {
        while (!bodies.empty())
            Remove(bodies.begin()->first);
        while (!obstacles.empty())
            Remove(*obstacles.begin()->first);
    }

    void Remove(const Hull& hull) {
        const auto found = obstacles.find(&hull);
        if (found == obstacles.end())
            return;
        world.removeCollisionObject(&found->second->object);
        obstacles.erase(found);
    }
    void Remove(std::uint32_t body) {
        const auto found = bodies.find(body);
        if (found == bodies.end())
            return;
        world.removeRigidBody(&found->second->Rigid());
        bodies.erase(found);
    }

    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    // The world keeps pointers to the four members above, so it is made after them and destroyed
    // before them.
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    std::unordered_map<const Hull*, std::unique_ptr<Obstacle>> obstacles;
    // By number.
    std::map<std::uint32_t, std::unique_ptr<SimulatedBody>> bodies;
};

// Defined here because destroying the unique_ptr needs the complete Engine.
Simulation::Simulation() = default;
Simulation::~Simulation() = default;

void Simulation::Forget(const Hull& hull) {
    if (m_engine)
        m_engine->Remove(hull);
}

void Simulation::Forget(const BodyParts& body) {
    if (m_engine)
        m_engine->Remove(body.number);
}

void Simulation::Update(Hull& hull) {
    if (!m_engine)
        return;
    // A hull with no leaf has no usable figure. Hulls of kinematic or wholly frozen bodies do
    // count as obstacles, since those bodies are not in the engine.
    const bool isObstacle =
        hull.leaf && !hull.isTrigger && !(hull.body && m_engine->bodies.contains(hull.body->number));
    const auto known = m_engine->obstacles.find(&hull);
    // Bullet remembers how two shapes meet, so another shape needs another object.
    if (known != m_engine->obstacles.end() && (!isObstacle || known->second->shape != hull.shape.Solid()))
        m_engine->Remove(hull);
    if (!isObstacle)
        return;
    // Makes an empty entry for a hull not yet known, which is filled in below.
    auto& obstacle = m_engine->obstacles[&hull];
    if (obstacle) {
        obstacle->object.setWorldTransform(hull.shape.At().place);
        m_engine->world.updateSingleAabb(&obstacle->object);
        return;
    }
    obstacle = std::make_unique<Obstacle>();
    obstacle->shape = hull.shape.Solid();
    obstacle->object.setUserPointer(&hull);
    obstacle->object.setCollisionShape(obstacle->shape.get());
    obstacle->object.setWorldTransform(hull.shape.At().place);
    // Obstacles are in the static group and their mask leaves that group out, so two of them never
    // form a pair.
    m_engine->world.addCollisionObject(&obstacle->object, btBroadphaseProxy::StaticFilter,
                                       btBroadphaseProxy::AllFilter ^ btBroadphaseProxy::StaticFilter);
}

// Compares what each body wants with what the engine holds, and acts only on a difference.
void Simulation::ChooseBodies(const PhysicsWorld& world) {
    for (const auto& [number, parts] : world.Bodies()) {
        const bool isKnown = m_engine && m_engine->bodies.contains(number);
        if (parts->owner.IsSimulated() == isKnown)
            continue;
        if (isKnown) {
            m_engine->Remove(number);
        } else {
            const bool isFirst = !m_engine;
            if (isFirst)
                m_engine = std::make_unique<Engine>();
            auto& body = m_engine->bodies[number] = std::make_unique<SimulatedBody>(*parts);
            // The body was made with mass 1, so Bullet files it as a moving one and pairs it with
            // obstacles.
            m_engine->world.addRigidBody(&body->Rigid());
            // A new engine has no obstacles yet, since Update passed over the hulls until now.
            if (isFirst) {
                for (const auto& [hullNumber, hull] : world.Hulls())
                    Update(*hull);
            }
        }
        // These hulls change sides: from obstacles to parts of the body, or back.
        for (Hull* const hull : parts->hulls)
            Update(*hull);
    }
    if (m_engine && m_engine->bodies.empty())
        m_engine.reset();
}

void Simulation::Step(const PhysicsWorld& world, float seconds) {
    // Cleared before the early return, so that no old touches remain when nothing is simulated.
    m_touches.clear();
    ChooseBodies(world);
    if (!m_engine)
        return;
    for (const auto& [number, body] : m_engine->bodies)
        body->Take();
    // With 0 substeps Bullet makes one step of the whole time instead of saving it up and
    // interpolating.
    m_engine->world.stepSimulation(seconds, 0);
    for (const auto& [number, body] : m_engine->bodies)
        body->Give();
    FindTouches();
}

void Simulation::FindTouches() {
    btDispatcher& dispatcher = m_engine->dispatcher;
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        for (int k = 0; k < manifold.getNumContacts(); ++k) {
            const btManifoldPoint& point = manifold.getContactPoint(k);
            // Bullet also keeps points that are slightly apart, and overlap is a negative
            // distance: -0.02 and 0.005 count, 0.015 does not. A pair is added once for each such
            // point, so it may appear several times.
            if (point.getDistance() <= TouchDistance)
                m_touches.emplace_back(HullOf(*manifold.getBody0(), point.m_index0),
                                       HullOf(*manifold.getBody1(), point.m_index1));
        }
    }
}

}

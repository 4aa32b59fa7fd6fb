/*
 * Mirrors the enabled agents in a Detour crowd and moves them through it. In each step Prepare
 * hands over place, settings and goal, the crowd moves all at once, and Apply writes the results
 * back to the objects. A Walk remembers what the crowd last knew, which is how changes from
 * outside are noticed.
 */
#include "engine/navigation/NavigationCrowd.h"

#include "engine/navigation/NavigationTiles.h"

namespace engine {

namespace {

constexpr int MostAgents = 512;
constexpr float WidestAgent = 4;
// Half a turn takes 180 / 720 = 0.25 seconds.
constexpr float DegreesInSecond = 720;
// An agent that somebody else put further away goes on from there. Its height is nobody's business: others stand it on
// the ground.
constexpr float Nudge = 0.01f;
// As near as one gets without a stopping distance.
constexpr float Arrival = 0.1f;

Vector3 Level(Vector3 vector) {
    return {vector.x, 0, vector.z};
}

dtCrowdAgentParams ParametersOf(const NavigationAgent& agent) {
    dtCrowdAgentParams parameters{};
    // The crowd is set up for agents up to this radius, so a wider one is cut down.
    parameters.radius = std::min(agent.radius, WidestAgent);
    parameters.height = agent.height;
    parameters.maxSpeed = agent.speed;
    // Full speed is reached in an eighth of a second: 3.5 gives 28. Slow agents get at least 8.
    parameters.maxAcceleration = std::max(agent.speed * 8, 8.0f);
    parameters.collisionQueryRange = parameters.radius * 12;
    parameters.pathOptimizationRange = parameters.radius * 30;
    parameters.separationWeight = 2;
    parameters.updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OPTIMIZE_VIS | DT_CROWD_OPTIMIZE_TOPO |
                             DT_CROWD_OBSTACLE_AVOIDANCE | DT_CROWD_SEPARATION;
    return parameters;
}

}

void NavigationCrowd::Add(NavigationAgent& agent) {
    m_walks.push_back({agent});
}

void NavigationCrowd::Remove(NavigationAgent& agent) {
    const auto found = std::ranges::find(m_walks, Ref<NavigationAgent>(agent), &Walk::agent);
    if (found == m_walks.end())
        return;
    Leave(*found);
    m_walks.erase(found);
}

void NavigationCrowd::SetTiles(NavigationTiles* tiles) {
    // Agents must leave before the crowd is freed, or their numbers would point into the next one.
    for (Walk& walk : m_walks)
        Leave(walk);
    m_crowd.reset();
    m_tiles = tiles;
}

void NavigationCrowd::Step(float seconds) {
    if (!m_tiles || m_walks.empty() || seconds <= 0)
        return;
    if (!m_crowd) {
        m_crowd.reset(dtAllocCrowd());
        m_crowd->init(MostAgents, WidestAgent, &m_tiles->Mesh());
    }
    for (Walk& walk : m_walks)
        Prepare(walk);
    m_crowd->update(seconds, nullptr);
    for (Walk& walk : m_walks)
        Apply(walk, seconds);
}

void NavigationCrowd::Prepare(Walk& walk) {
    const NavigationAgent& agent = *walk.agent;
    const Vector3 place = agent.GetTransform().Position();
    if (Length(Level(place - walk.place)) > Nudge)
        Leave(walk);
    const dtCrowdAgentParams parameters = ParametersOf(agent);
    if (walk.number < 0) {
        // Too far from the mesh: the agent stays out of the crowd and is tried again in the next
        // step.
        if (!m_tiles->Nearest(place, Walker::Radius, dtQueryFilter()))
            return;
        walk.number = m_crowd->addAgent(&place.x, &parameters);
        walk.place = place;
        if (walk.number < 0)
            return;
    }
    m_crowd->updateAgentParameters(walk.number, &parameters);

    std::optional<Vector3> destination = agent.m_destination;
    // Only the crowd's goal is dropped. The agent keeps its own, so it walks again when it is
    // pushed out of this distance.
    if (destination && Distance(place, *destination) <= std::max(agent.stoppingDistance, Arrival))
        destination.reset();
    // Only a change is passed on, as each request makes the crowd plan a new path.
    if (destination == walk.destination)
        return;
    walk.destination = destination;
    const auto end = destination ? m_tiles->Nearest(*destination, 1, dtQueryFilter()) : std::nullopt;
    if (end) {
        m_crowd->requestMoveTarget(walk.number, end->polygon, &end->place.x);
        return;
    }
    m_crowd->resetMoveTarget(walk.number);
    // Without a goal the crowd would brake gradually; clearing the speed stops the agent at once.
    dtCrowdAgent& state = *m_crowd->getEditableAgent(walk.number);
    std::fill_n(state.vel, 3, 0.0f);
    state.desiredSpeed = 0;
}

void NavigationCrowd::Apply(Walk& walk, float seconds) {
    const dtCrowdAgent* const state = walk.number < 0 ? nullptr : m_crowd->getAgent(walk.number);
    if (!state)
        return;
    NavigationAgent& agent = *walk.agent;
    Transform& transform = agent.GetTransform();
    agent.m_velocity = Vector3(state->vel[0], state->vel[1], state->vel[2]);
    // Kept so that the next Prepare can tell the crowd's own move from somebody else's.
    walk.place = Vector3(state->npos[0], state->npos[1], state->npos[2]);
    transform.SetPosition(walk.place);
    if (const Vector3 direction = Level(agent.m_velocity); Length(direction) > 0.1f)
        transform.SetRotation(RotateTowards(transform.Rotation(), LookRotation(direction), DegreesInSecond * seconds));
}

void NavigationCrowd::Leave(Walk& walk) {
    if (walk.number >= 0)
        m_crowd->removeAgent(walk.number);
    walk.number = -1;
    walk.destination.reset();
}

}

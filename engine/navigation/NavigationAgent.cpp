/*
 * Holds an agent's settings and goal, and enters it into the world's crowd while it is enabled.
 */
#include "engine/navigation/NavigationAgent.h"

#include "engine/base/Service.h"
#include "engine/navigation/NavigationWorld.h"

namespace engine {

void NavigationAgent::Fields(FieldList& fields) {
    fields.Add("speed", &NavigationAgent::speed);
    fields.Add("stoppingDistance", &NavigationAgent::stoppingDistance);
    fields.Add("radius", &NavigationAgent::radius);
    fields.Add("height", &NavigationAgent::height);
}

void NavigationAgent::Enabled() {
    NavigationWorld::Now().Agents().Add(*this);
}

void NavigationAgent::Disabled() {
    // The world may already be gone.
    if (Service<NavigationWorld>::Exists())
        NavigationWorld::Now().Agents().Remove(*this);
    // The destination stays, so the agent walks on once enabled again; Stop drops it.
    m_velocity = Vector3(0);
}

void NavigationAgent::Stop() {
    m_destination.reset();
    m_velocity = Vector3(0);
}

}

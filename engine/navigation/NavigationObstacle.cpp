/*
 * Watches its object each frame and digs a hole into the world's mesh once the object has stood
 * long enough. Moving or turning too far fills the hole and starts the wait again.
 */
#include "engine/navigation/NavigationObstacle.h"

#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/navigation/NavigationWorld.h"

namespace engine {

// So far it may turn while it stands still.
constexpr float TurnThreshold = 5;

void NavigationObstacle::Fields(FieldList& fields) {
    fields.Add("shape", &NavigationObstacle::shape, {"capsule", "box"});
    fields.Add("size", &NavigationObstacle::size);
    fields.Add("moveThreshold", &NavigationObstacle::moveThreshold);
    fields.Add("secondsToStand", &NavigationObstacle::secondsToStand);
}

void NavigationObstacle::Enabled() {
    m_stand.reset();
}

void NavigationObstacle::Disabled() {
    Fill();
}

void NavigationObstacle::FieldsChanged() {
    // The standing time is kept, so the next frame can dig again with the new settings.
    Fill();
}

void NavigationObstacle::EachFrame() {
    // Compared with where the stand began, not with the last frame, so slow drift adds up: at 0.03
    // a frame, the fourth frame passes 0.1.
    const Stand now{GetTransform().Position(), GetTransform().Rotation()};
    if (!m_stand) {
        // What appears stands still from the first.
        m_stand = now;
        m_standingTime = secondsToStand;
    } else if (Distance(now.position, m_stand->position) > moveThreshold ||
               AngleBetween(now.rotation, m_stand->rotation) > TurnThreshold) {
        Fill();
        m_stand = now;
        m_standingTime = 0;
    } else {
        m_standingTime += Clock::FrameTime();
    }
    if (m_hole == 0 && m_standingTime >= secondsToStand)
        Dig();
}

void NavigationObstacle::Dig() {
    // Half the size, as reach counts from the centre. A width of 2 gives 1, and the walker's
    // radius below makes it 1.4.
    const Vector3 reach = glm::abs(size * GetTransform().WorldScale()) / 2.0f;
    m_hole = NavigationWorld::Now().Dig({.centre = m_stand->position,
                                         .reach = reach + Vector3(Walker::Radius, 0, Walker::Radius),
                                         .turn = AngleAxis(-GetTransform().EulerAngles().y, Up),
                                         .isRound = shape == ObstacleShape::Capsule});
}

void NavigationObstacle::Fill() {
    if (const int hole = std::exchange(m_hole, 0); hole && Service<NavigationWorld>::Exists())
        NavigationWorld::Now().Fill(hole);
}

}

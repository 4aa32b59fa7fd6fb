#pragma once

#include "engine/base/Math.h"

namespace Ombrin {

class CharacterEntity;

// What the server has heard of the moves of a character that this client moves itself, and when it has to hear more.
class MoveReport {
public:
    // Gone so far, and at what speed now.
    void Moved(float distance, float speed);
    // True when it moved until now.
    bool Stopped();
    bool isMoving() const { return m_speed > 0; }
    float distance() const { return m_distance; }

    // On the ground: so far that it matters, another speed, or another direction.
    bool IsDue(float angle) const;
    // In the air: all but the second report of a stand.
    bool IsDueInFlight() const;
    void Send(const CharacterEntity& entity);
    bool IsLastPlace(engine::Vector3 position) const;
    void Sent(engine::Vector3 position, float angle);

private:
    // Below 0 before the first.
    float m_speed = -1, m_lastSpeed = -1;
    float m_lastAngle = 0;
    float m_distance = 0;
    engine::Vector3 m_lastPosition{0};
    // Of the last flight; the server is told of it on the ground, too.
    std::optional<engine::Vector3> m_flyDirection;
};

}

#pragma once

#include "engine/base/Math.h"

// How dropped things get to the ground, and from there to who picks them up.
namespace Ombrin::ItemFlights {

using engine::Vector3;

// Up out of the creature, and down to the thing's place.
class Drop {
public:
    // `height` is that of the highest point over the start, or higher for a start on the ground.
    Drop(Vector3 from, Vector3 to, float gravity, float height);

    // None from the end on, and for a flight that can't be.
    std::optional<Vector3> At(float seconds) const;
    float Duration() const { return m_duration; }

private:
    Vector3 m_from, m_speed{0};
    float m_gravity;
    float m_duration = 0;
};

// After the picker in a spiral, faster and faster, and up to his chest.
class Pickup {
public:
    Pickup(Vector3 item, Vector3 picker, float acceleration);

    // From where the thing is, so many seconds after the start. None when it is there.
    std::optional<Vector3> Next(Vector3 item, Vector3 picker, float seconds);

private:
    float m_acceleration;
    float m_startHeight;
    float m_flyTime;
    float m_lastTime = 0, m_lastSpeed = 0;
};

}

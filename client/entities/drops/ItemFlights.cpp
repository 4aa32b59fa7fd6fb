/*
 * Works out where a thing in the air is, and moves nothing itself. Drop fixes its whole arc when
 * it is made and can be asked for a time in it in any order. Pickup goes step by step, so its
 * caller hands back the last place with a growing time.
 */
#include "client/entities/drops/ItemFlights.h"

#include "client/core/utilities/Utils.h"

namespace Ombrin::ItemFlights {

namespace {

float GroundDistance(Vector3 a, Vector3 b) {
    return Utils::fastApproxDistance(a.x, a.z, b.x, b.z);
}

}

Drop::Drop(Vector3 from, Vector3 to, float gravity, float height) : m_from(from), m_gravity(gravity) {
    constexpr float OnGround = 0.2f, FromGround = 1;
    // Without a downward pull m_duration stays 0, and At gives none.
    if (!(gravity < 0))
        return;
    if (from.y - to.y < OnGround)
        height += FromGround;
    const float rise = std::sqrt(2 * height / -gravity);
    // Time up plus time down. With gravity -10, height 4 and level ends, height becomes 5: 1 s up,
    // 1 s down, upward speed 10.
    const float duration = rise + std::sqrt(2 * std::max(0.0f, from.y + height - to.y) / -gravity);
    if (!(duration > 0))
        return;
    m_duration = duration;
    m_speed = {(to.x - from.x) / duration, -gravity * rise, (to.z - from.z) / duration};
}

std::optional<Vector3> Drop::At(float seconds) const {
    if (seconds >= m_duration)
        return {};
    return m_from + m_speed * seconds + Vector3(0, m_gravity * seconds * seconds / 2, 0);
}

Pickup::Pickup(Vector3 item, Vector3 picker, float acceleration)
    : m_acceleration(acceleration), m_startHeight(item.y),
      m_flyTime(acceleration > 0 ? std::sqrt(2 * GroundDistance(item, picker) / acceleration) : 0) {}

std::optional<Vector3> Pickup::Next(Vector3 item, Vector3 picker, float seconds) {
    constexpr float IsThere = 0.2f, ChestHeight = 1.5f, SideAngle = 0.75f * 0.47123894f;
    const float distance = GroundDistance(item, picker);
    const float speed = seconds * m_acceleration;
    // Mean speed times the time since the last step: with acceleration 4, from 0 to 0.5 s, that is
    // 0.5.
    const float step = (seconds - m_lastTime) * (speed + m_lastSpeed) / 2;
    if (distance < IsThere || distance <= step || m_flyTime <= 0)
        return {};
    const float part = engine::Clamp01(seconds / m_flyTime);
    // Aims beside the picker at first, and straight at him once m_flyTime is over.
    const float heading = std::atan2(picker.z - item.z, picker.x - item.x) + SideAngle * (1 - part);
    m_lastTime = seconds;
    m_lastSpeed = speed;
    return Vector3(item.x + step * std::cos(heading),
                   m_startHeight + part * (picker.y + ChestHeight - m_startHeight),
                   item.z + step * std::sin(heading));
}

}

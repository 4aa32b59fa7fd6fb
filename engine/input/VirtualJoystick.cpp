/*
 * Lets one finger hold a stick: EachFrame claims a new touch inside the area and reports its way
 * from the start as an axis, and Release ends the hold when the finger is gone or the component is
 * disabled.
 */
#include "engine/input/VirtualJoystick.h"

namespace engine {

void VirtualJoystick::Fields(FieldList& fields) {
    fields.Add("area", &VirtualJoystick::m_area);
    fields.Add("radius", &VirtualJoystick::m_radius);
    fields.Add("screenRatio", &VirtualJoystick::m_screenRatio);
}

void VirtualJoystick::EachFrame() {
    const std::vector<Touch> touches = Input::Touches();
    for (const Touch& touch : touches) {
        const bool isOver = touch.phase >= TouchPhase::Ended;
        if (!m_finger && touch.isNew && !isOver && m_area.Contains(touch.startPosition / m_screenRatio)) {
            m_finger = touch.finger;
            moveStarted.Raise(m_axis);
        }
        // A moveStarted handler may have caused a Release; m_finger is then empty and the touch is
        // skipped.
        if (m_finger != touch.finger || isOver)
            continue;
        // With radius 80 and ratio 2, 80 pixels to the right give 0.5; from 160 on the length
        // stays 1.
        const Vector2 way = (touch.position - touch.startPosition) / (m_radius * m_screenRatio);
        m_axis = Length(way) > 1 ? Normalized(way) : way;
        moved.Raise(m_axis);
        return;
    }
    // Also reached in idle frames, where the empty m_finger keeps moveEnded silent.
    Release();
}

void VirtualJoystick::Release() {
    m_axis = Vector2(0);
    if (std::exchange(m_finger, std::nullopt))
        moveEnded.Raise(m_axis);
}

void AddInputTypes() {
    Types::Add<VirtualJoystick>();
}

}

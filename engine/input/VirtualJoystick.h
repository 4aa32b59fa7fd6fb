#pragma once

#include "engine/input/Gestures.h"
#include "engine/object/Object.h"

namespace engine {

// A stick on the screen: a finger that comes down in its area holds it until it is lifted. It draws nothing itself.
class VirtualJoystick : public Component {
public:
    // `axis` runs from -1 to 1 on both axes, up and right are positive.
    using Moved = Event<Vector2>;

    Moved moveStarted, moved, moveEnded;

    // In units of a virtual screen, from its lower left corner.
    const Rect& Area() const { return m_area; }
    // Screen pixels a unit.
    float ScreenRatio() const { return m_screenRatio; }
    void SetScreenRatio(float ratio) { m_screenRatio = ratio; }
    Vector2 Axis() const { return m_axis; }
    bool IsHeld() const { return m_finger.has_value(); }

    void EachFrame() override;
    void Disabled() override { Release(); }
    static void Fields(FieldList& fields);

private:
    void Release();

    Rect m_area{0, 0, 300, 300};
    float m_radius = 80;
    float m_screenRatio = 1;
    std::optional<int> m_finger;
    Vector2 m_axis{0};
};

// The component types of this folder.
void AddInputTypes();

}

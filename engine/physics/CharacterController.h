#pragma once

#include "engine/physics/Collider.h"

namespace engine {

// On which sides something stood in the way.
struct Collisions {
    bool sides = false, above = false, below = false;

    explicit operator bool() const { return sides || above || below; }
    friend bool operator==(const Collisions&, const Collisions&) = default;
};

// An upright capsule that is moved on demand and stops at what is solid: it slides along walls, climbs slopes and low
// steps. Gravity is the caller's business.
class CharacterController : public Collider {
public:
    // Where it really got is the object's position afterwards. Switched off it goes through everything.
    Collisions Move(Vector3 offset);

    void SetRadius(float radius) { Change(m_radius, radius); }
    void SetHeight(float height) { Change(m_height, height); }
    // The distance that it keeps from what stands in its way.
    void SetSkinWidth(float width) { m_skinWidth = width; }
    static void Fields(FieldList& fields);

private:
    ColliderForm Form() const override;
    float m_radius = 0.5f;
    float m_height = 2;
    float m_skinWidth = 0.02f;
    // The steepest ground that it walks up, in degrees.
    float m_slopeLimit = 45;
    float m_stepHeight = 0.3f;
};

}

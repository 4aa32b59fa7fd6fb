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

    float Radius() const { return m_radius; }
    void SetRadius(float radius) { Change(m_radius, radius); }
    float Height() const { return m_height; }
    void SetHeight(float height) { Change(m_height, height); }
    // The distance that it keeps from what stands in its way.
    float SkinWidth() const { return m_skinWidth; }
    void SetSkinWidth(float width) { m_skinWidth = width; }
    // The steepest ground that it walks up, in degrees.
    float SlopeLimit() const { return m_slopeLimit; }
    void SetSlopeLimit(float degrees) { m_slopeLimit = degrees; }
    float StepHeight() const { return m_stepHeight; }
    void SetStepHeight(float height) { m_stepHeight = height; }
    static void Fields(FieldList& fields);

private:
    ColliderForm Form() const override;
    float m_radius = 0.5f;
    float m_height = 2;
    float m_skinWidth = 0.02f;
    float m_slopeLimit = 45;
    float m_stepHeight = 0.3f;
};

}

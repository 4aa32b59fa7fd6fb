#pragma once

#include "client/arena/bullets/BulletRules.h"
#include "client/arena/units/Unit.h"

namespace Vortak {

class ShootParticle;

// One of a volley: it flies by the arena's clock, hurts what its triggers meet, and ends by its time or its hits.
class Bullet final : public engine::Component {
public:
    _BulletRot rotType = _BulletRot::Face;
    _BulletMove moveType = _BulletMove::Static;
    float speed = 1;
    // Degrees a second.
    float rotSpeed = 5;
    // Before what stays in it is hit again, and between such hits.
    float delayTime = 0, hitCD = 0;
    // Off the edges of the picture, and from one target to the next.
    bool hitCamera = false, hitUnitReflect = false;
    // An ability that it launches on its way.
    int subSkill = 0;
    float firstSubSkill = 0, subSkillCD = 0;

    // Its place in the volley's template.
    engine::Vector3 orgPos{0}, orgRot{0};
    engine::Ref<Unit> initTargetUnit;

    static void Fields(engine::FieldList& fields);

    // Once it stands at its place.
    void DoStart(ShootParticle& volley);
    // Back to its volley.
    void Deactivate();
    bool IsIdle() const { return m_isIdle; }

    void EachFrame() override;
    // What its triggers hear.
    void ContactEntered(engine::Collider& other);
    void ContactStayed(engine::Collider& other);
    void ContactLeft(engine::Collider& other);

private:
    bool HitsAgain() const { return hitCD > 0 || delayTime > 0; }
    void Follow();
    void LaunchSubSkill(float elapsed, float seconds);
    void HitWhoStays(float seconds);
    void Hit(engine::Object& other);
    void HitUnit(Unit& unit);
    void TurnToNextTarget();

    engine::Ref<ShootParticle> m_volley;
    engine::Ref<engine::Transform> m_followed;
    engine::Vector3 m_velocity{0};
    float m_currSpeed = 0;
    double m_startTime = 0;
    int m_currHitNum = 0;
    // Those that came during a pause, and those that wait for the next hit.
    std::vector<engine::Ref<engine::Collider>> m_entered, m_staying;
    float m_currHitCD = 0, m_currSubSkillCD = 0;
    bool m_isIdle = true;
};

}

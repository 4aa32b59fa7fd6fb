/*
 * Links a bullet's collider to the Bullet above it. Started looks up both parents and remembers
 * the box as it was made; after that the trigger calls pass contacts on to the bullet, and
 * LateInFrame reshapes the box, as a beam or after the first particle. Without a volley the box
 * keeps its shape, and without a bullet contacts are dropped.
 */
#include "client/arena/bullets/BulletTrigger.h"

#include "client/arena/base/Zarn.h"
#include "client/arena/bullets/ShootParticle.h"
#include "engine/physics/Physics.h"

namespace Vortak {

using engine::Vector3;

void BulletTrigger::Started() {
    GetObject().SetLayer(ArenaLayer::ShootObject);
    // Parents that are switched off at this moment have to be found too.
    m_volley = GetObject().GetComponentInParents<ShootParticle>(engine::Search::WithInactive);
    m_bullet = GetObject().GetComponentInParents<Bullet>(engine::Search::WithInactive);
    if (isLaser)
        m_line = GetObject().GetComponentInChildren<engine::LineRenderer>();
    else if (!synPartilce)
        synPartilce = GetComponent<engine::ParticleSystem>();
    m_box = GetComponent<engine::BoxCollider>();
    if (m_box) {
        // FollowParticle works from these two. Scaling the current size instead would multiply it
        // anew each frame.
        m_bornSize = m_box->Size();
        m_bornCentre = m_box->Centre();
    }
}

void BulletTrigger::LateInFrame() {
    if (!m_volley)
        return;
    if (isLaser)
        Beam();
    else if (m_box && (synParticleSize || synParticlePos) && synPartilce && !synPartilce->Particles().empty())
        FollowParticle();
}

void BulletTrigger::FollowParticle() {
    const engine::Particle& first = synPartilce->Particles().front();
    if (synParticleSize)
        m_box->SetSize(m_bornSize * first.size);
    if (synParticlePos)
        m_box->SetCentre(m_bornCentre + first.place);
}

// The cast looks only for `targetMask`, so nothing but the other side cuts the beam short.
void BulletTrigger::Beam() {
    constexpr float Radius = 0.25f;
    const engine::Transform& transform = GetTransform();
    float range = m_volley->range;
    // The player is a trigger himself.
    const auto hit = shootThrough ? std::nullopt
                                  : engine::Physics::CastSphere({transform.Position(), transform.Forward()}, Radius,
                                                                range, m_volley->targetMask, engine::Triggers::Include);
    if (hit)
        range = engine::Distance(transform.Position(), hit->point);
    if (m_line)
        m_line->points = {Vector3(0), engine::Forward * range};
    if (!m_box)
        return;
    // A box reaches equally far both ways from its centre, so it is moved out by half its length:
    // a target met at 4 gives centre 2 and length 4.
    m_box->SetCentre(engine::Forward * (range / 2));
    m_box->SetSize({1, 1, range});
}

void BulletTrigger::TriggerEntered(engine::Collider& other) {
    if (m_bullet)
        m_bullet->ContactEntered(other);
}

void BulletTrigger::TriggerStayed(engine::Collider& other) {
    if (m_bullet)
        m_bullet->ContactStayed(other);
}

void BulletTrigger::TriggerLeft(engine::Collider& other) {
    if (m_bullet)
        m_bullet->ContactLeft(other);
}

void BulletTrigger::Fields(engine::FieldList& fields) {
    fields.Add("synPartilce", &BulletTrigger::synPartilce);
    fields.Add("synParticleSize", &BulletTrigger::synParticleSize);
    fields.Add("synParticlePos", &BulletTrigger::synParticlePos);
    fields.Add("isLaser", &BulletTrigger::isLaser);
    fields.Add("shootThrough", &BulletTrigger::shootThrough);
}

}

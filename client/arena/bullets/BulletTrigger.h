#pragma once

#include "client/arena/bullets/Bullet.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/LineRenderer.h"

namespace Vortak {

// The part of a bullet that hits. Its box may follow the first particle of an effect, or be a beam.
class BulletTrigger final : public engine::Component {
public:
    engine::Ref<engine::ParticleSystem> synPartilce;
    bool synParticleSize = false, synParticlePos = false;
    // As long as the volley's range, or up to the first target.
    bool isLaser = false, shootThrough = false;

    static void Fields(engine::FieldList& fields);
    void Started() override;
    void LateInFrame() override;
    void TriggerEntered(engine::Collider& other) override;
    void TriggerStayed(engine::Collider& other) override;
    void TriggerLeft(engine::Collider& other) override;

private:
    void FollowParticle();
    void Beam();

    engine::Ref<ShootParticle> m_volley;
    engine::Ref<Bullet> m_bullet;
    engine::Ref<engine::BoxCollider> m_box;
    engine::Vector3 m_bornSize{1}, m_bornCentre{0};
    engine::Ref<engine::LineRenderer> m_line;
};

}

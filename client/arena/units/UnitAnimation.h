#pragma once

#include "engine/animation/Animator.h"

namespace Vortak {

// Drives an animator that was laid out with placeholders, and gives it the unit's own clips.
class UnitAnimation final : public engine::Component {
public:
    using Clip = engine::Ref<engine::AnimationClip>;

    engine::Ref<engine::Animator> animator;
    Clip clipIdle, clipForward, clipBackward, clipStrafeLeft, clipStrafeRight;
    Clip clipAttackRange, clipAttackMelee, clipHit, clipDestroyed;

    static void Fields(engine::FieldList& fields);
    void Created() override;

    void Move(float speedZ, float speedX);
    void AttackRange() { Fire("AttackRange"); }
    void AttackMelee() { Fire("AttackMelee"); }
    void Hit() { Fire("Hit"); }
    // For how many seconds it dies.
    float Die();
    engine::Ref<engine::Transform> GetAnimatorT() const;

private:
    void Fire(const char* trigger);
};

}

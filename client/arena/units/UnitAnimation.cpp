/*
 * Replaces the placeholder clips of an animator layout with the unit's own and passes movement,
 * attacks, hits and death on to that animator. The Clips table ties each clip member to both its
 * field name and its placeholder, so loading and replacing go by the same rows. Created reads the
 * clips once, so they must be filled in before it runs.
 */
#include "client/arena/units/UnitAnimation.h"

#include "client/arena/units/Unit.h"

namespace Vortak {

namespace {

// What the animator's layout calls its clips.
const struct {
    const char* field;
    const char* placeholder;
    UnitAnimation::Clip UnitAnimation::*clip;
} Clips[] = {
    {"clipIdle", "ZarnDummyIdle", &UnitAnimation::clipIdle},
    {"clipForward", "ZarnDummyMoveForward", &UnitAnimation::clipForward},
    {"clipBackward", "ZarnDummyMoveBackward", &UnitAnimation::clipBackward},
    {"clipStrafeLeft", "ZarnDummyMoveStrafeLeft", &UnitAnimation::clipStrafeLeft},
    {"clipStrafeRight", "ZarnDummyMoveStrafeRight", &UnitAnimation::clipStrafeRight},
    {"clipAttackRange", "ZarnDummyAttackRange", &UnitAnimation::clipAttackRange},
    {"clipAttackMelee", "ZarnDummyAttackMelee", &UnitAnimation::clipAttackMelee},
    {"clipHit", "ZarnDummyHit", &UnitAnimation::clipHit},
    {"clipDestroyed", "ZarnDummyDestroy", &UnitAnimation::clipDestroyed},
};

}

void UnitAnimation::Fields(engine::FieldList& fields) {
    fields.Add("animator", &UnitAnimation::animator);
    for (const auto& row : Clips)
        fields.Add(row.field, row.clip);
}

void UnitAnimation::Created() {
    if (const auto unit = GetComponent<Unit>())
        unit->uAnimation = this;
    if (!animator)
        return;
    // The override wraps the controller in a new asset, so units that share a layout can still
    // carry different clips.
    const auto clips = engine::MakeAsset<engine::AnimatorOverride>(animator->Controller());
    for (const auto& row : Clips)
        clips->Set(row.placeholder, this->*row.clip);
    animator->SetController(clips);
}

void UnitAnimation::Move(float speedZ, float speedX) {
    if (!animator)
        return;
    animator->SetNumber("SpeedZ", speedZ);
    animator->SetNumber("SpeedX", speedX);
}

float UnitAnimation::Die() {
    Fire("Destroyed");
    // The length is read from the clip, so it is right even without an animator; without a clip it
    // is 0.
    return clipDestroyed ? clipDestroyed->Length() : 0;
}

engine::Ref<engine::Transform> UnitAnimation::GetAnimatorT() const {
    return animator ? &animator->GetTransform() : nullptr;
}

void UnitAnimation::Fire(const char* trigger) {
    if (animator)
        animator->SetTrigger(trigger);
}

}

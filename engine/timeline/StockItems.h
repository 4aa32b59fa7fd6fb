#pragma once

#include "engine/animation/Pose.h"
#include "engine/timeline/TimelineItem.h"

namespace engine {

// Switches an object on or off for good.
class SwitchEvent final : public TimelineEvent {
public:
    Ref<Object> target;
    bool isActive = true;

    void Fire() override;
    static void Fields(FieldList& fields);
};

// An object is there while this lasts: an effect begins that way.
class PresenceAction final : public TimelineAction {
public:
    Ref<Object> target;

    void Begin() override { Show(true); }
    void End() override { Show(false); }
    void BeginReversed() override { Show(false); }
    void EndReversed() override { Show(true); }
    void Stopped() override { Show(false); }
    static void Fields(FieldList& fields);

private:
    void Show(bool isActive) const;
};

// Shows a clip on an object and what is below it, always at the running time: a camera is right after a jump too. What
// it moved stays where the clip left it.
class ClipAction final : public TimelineAction {
public:
    Ref<Object> target;
    Ref<AnimationClip> clip;
    float speed = 1;

    void Begin() override { m_pose.Forget(); }
    void End() override { At(length); }
    void BeginReversed() override { At(0); }
    void At(float seconds) override;
    static void Fields(FieldList& fields);

private:
    Pose m_pose;
};

}

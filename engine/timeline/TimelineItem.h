#pragma once

#include "engine/object/Object.h"

namespace engine {

class Timeline;

// Something that a timeline does at its time. It stands on an object below the timeline, and is passed over while it is
// off. From any of these calls an item may pause, stop, move or destroy its timeline.
class TimelineItem : public Component {
public:
    // In seconds from the timeline's start.
    float time = 0;

    Ref<Timeline> GetTimeline() const;

    static void Fields(FieldList& fields);
};

// Happens once, whenever the timeline plays over its time.
class TimelineEvent : public TimelineItem {
public:
    // Also when the timeline is moved forwards beyond it, so that the music is right after a jump. Without this it is
    // left out then: what waits for the player would stop the jump.
    bool firesWhenPassed = true;

    virtual void Fire() = 0;

    static void Fields(FieldList& fields);
};

// Lasts for a while. What begins with the timeline's way back ends with the one forwards, and the other way round.
class TimelineAction : public TimelineItem {
public:
    float length = 1;

    virtual void Begin() {}
    virtual void End() {}
    // The timeline moved back beyond its start, or back into it from behind its end.
    virtual void BeginReversed() {}
    virtual void EndReversed() {}
    // After Begin or EndReversed, in each frame and after each jump: so many seconds after its start.
    virtual void At(float /*seconds*/) {}
    // What happens to the timeline while this goes on. After Stopped there is no End.
    virtual void Stopped() {}
    virtual void Paused() {}
    virtual void Resumed() {}

    static void Fields(FieldList& fields);
};

}

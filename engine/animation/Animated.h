#pragma once

#include "engine/animation/Pose.h"

namespace engine {

// A component that moves its object by itself, in the frame's animation phase while it works.
class Animated : public Component {
public:
    void Enabled() override;
    void Disabled() override;

protected:
    friend class AnimationRun;

    // Scaled seconds.
    virtual void Animate(float seconds) = 0;
    // The last thing that a step does: a handler may end this component.
    static void Tell(const Ref<Object>& object, const std::vector<AnimationEvent>& passed);
};

}

/*
 * Gives every enabled component its turn from one shared list. Enabled() and Disabled() enter and
 * remove a component, and in the animation phase Step() calls Animate() on those that work.
 */
#include "engine/animation/Animated.h"

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"

namespace engine {

// Hands out the frame's time to whoever works.
class AnimationRun {
public:
    static void Add(Animated& animated) { Service<AnimationRun>::Get().m_working.emplace_back(animated); }
    static void Remove(const Animated& animated) {
        if (Service<AnimationRun>::Exists())
            std::erase_if(Service<AnimationRun>::Get().m_working, [&](auto& one) { return one.Get() == &animated; });
    }

private:
    void Step() {
        // Walks a copy, since an event handler may enable or disable components and so change
        // m_working. One that stopped working meanwhile is left out by the test below.
        const std::vector<Ref<Animated>> working = m_working;
        for (const Ref<Animated>& animated : working) {
            if (animated && animated->IsWorking())
                Guarded("animation", [&] { animated->Animate(Clock::FrameTime()); });
        }
    }

    std::vector<Ref<Animated>> m_working;
    PhaseStep m_step{Phase::Animation, [this] { Step(); }};
};

void Animated::Enabled() {
    AnimationRun::Add(*this);
}

void Animated::Disabled() {
    AnimationRun::Remove(*this);
}

void Animated::Tell(const Ref<Object>& object, const std::vector<AnimationEvent>& passed) {
    for (const AnimationEvent& event : passed) {
        // Tested before each event, because the handler of the one before may have ended the
        // object.
        if (object)
            object->Send(event.function, Json(event.text));
    }
}

}

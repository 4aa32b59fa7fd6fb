#pragma once

#include "engine/life/Delegate.h"

namespace Ombrin::KinetraControlUtil {

// Whether the animation ran to its end, or was replaced.
using OnAnimationEnd =
    engine::Delegate<void(const std::string& modelName, const std::string& animationName, bool isFinished)>;

// How an animation is to be played. Times are seconds.
struct AnimationWish {
    std::string name;
    float transitionSeconds = 0.15f;
    float speed = 1;
    // Above 0 it is held that long: a clip that does not loop is shown again until the time is over.
    float playSeconds = 0;
    // A part of the clip.
    float beginTime = 0;
    OnAnimationEnd onEnd;

    // A handler hears it once. It may ask for another animation, which takes the place of this one.
    void End(const std::string& modelName, bool isFinished) {
        if (const OnAnimationEnd handler = std::exchange(onEnd, nullptr))
            handler(modelName, std::string(name), isFinished);
    }
};

struct QueueAnimationParameter : AnimationWish {
    // Takes the place of the last one in the queue when that has the same name.
    bool removeDuplicate = true;
};

struct PlayAnimationParameter : AnimationWish {
    // From the start, also while the same animation runs.
    bool restart = false;
    bool clearQueue = true;

    PlayAnimationParameter() = default;
    explicit PlayAnimationParameter(AnimationWish wish) : AnimationWish(std::move(wish)) {}
    explicit PlayAnimationParameter(const QueueAnimationParameter& queued)
        : AnimationWish(queued), restart(true), clearQueue(false) {}
};

}

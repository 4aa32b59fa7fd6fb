#pragma once

#include "client/core/base/BaseManager.h"

namespace Ombrin {

// Plays sets of effects on entities: a state, what hangs on the body, sounds and what happens to the whole screen.
class AnimationFxManager : public Singleton<AnimationFxManager> {
public:
    void PlayAnimationFxSetByID(std::int32_t /*entityId*/, std::int32_t /*animationFxId*/) {}
};

}

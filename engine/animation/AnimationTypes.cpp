#include "engine/animation/AnimationTypes.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"

namespace engine {

void AddAnimationTypes() {
    Types::Add<AnimationClip, AnimatorController, Animator, ClipPlayer>();
}

}

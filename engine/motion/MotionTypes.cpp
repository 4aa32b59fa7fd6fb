/*
 * Adds the two tween components to the known types.
 */
#include "engine/motion/MotionTypes.h"

#include "engine/motion/TweenAnimation.h"
#include "engine/motion/TweenPath.h"

namespace engine {

void AddMotionTypes() {
    Types::Add<TweenAnimation, TweenPath>();
}

}

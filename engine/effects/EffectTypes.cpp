/*
 * Makes the image effects and their profile known to the engine's types, in one call.
 */
#include "engine/effects/EffectTypes.h"

#include "engine/effects/Blur.h"
#include "engine/effects/PencilDrawing.h"
#include "engine/effects/PostProcessing.h"

namespace engine {

void AddEffectTypes() {
    Types::Add<Blur, RadialBlur, MotionBlur, PencilDrawing, PostProcessing, PostProfile>();
}

}

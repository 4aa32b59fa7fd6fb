/*
 * Registers the engine's content types by calling the function of one folder after another. The
 * constructor of Runtime runs it before the application adds its own types.
 */
#include "engine/animation/AnimationTypes.h"
#include "engine/assets/AssetTypes.h"
#include "engine/audio/AudioTypes.h"
#include "engine/effects/EffectTypes.h"
#include "engine/film/FilmTypes.h"
#include "engine/graphics/GraphicsTypes.h"
#include "engine/input/VirtualJoystick.h"
#include "engine/motion/MotionTypes.h"
#include "engine/navigation/Navigation.h"
#include "engine/particles/ParticleTypes.h"
#include "engine/physics/Physics.h"
#include "engine/render/RenderTypes.h"
#include "engine/runtime/Runtime.h"
#include "engine/skin/SkinTypes.h"
#include "engine/text/Font.h"
#include "engine/timeline/TimelineTypes.h"
#include "engine/ui/Interface.h"

namespace engine {

// Nothing here remembers an earlier call, so each Runtime that is built runs the whole list again.
void AddEngineTypes() {
    AddAssetTypes();
    AddInputTypes();
    AddGraphicsTypes();
    AddRenderTypes();
    AddEffectTypes();
    AddTextTypes();
    AddInterfaceTypes();
    AddPhysicsTypes();
    AddNavigationTypes();
    AddAnimationTypes();
    // Brings the reader for .skin files as well as components.
    AddSkinTypes();
    AddMotionTypes();
    AddParticleTypes();
    AddTimelineTypes();
    AddAudioTypes();
    AddFilmTypes();
}

}

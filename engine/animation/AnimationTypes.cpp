/*
 * Registers the decoder for .clip files and makes the clip, controller and player types known to
 * the type list.
 */
#include "engine/animation/AnimationTypes.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipFile.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/assets/AssetTypes.h"

namespace engine {

void AddAnimationTypes() {
    AssetTypes::Add(".clip", [](std::string bytes) { return DecodeClip(bytes); });
    Types::Add<AnimationClip, AnimatorController, Animator, ClipPlayer>();
}

}

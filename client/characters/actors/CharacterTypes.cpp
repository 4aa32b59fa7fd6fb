/*
 * Hands three classes to the engine's type registry in one call, a component and an asset among
 * them.
 */
#include "client/characters/actors/CharacterTypes.h"

#include "client/characters/actors/CharacterBoneInfo.h"
#include "client/characters/animation/AnimationEventControl.h"
#include "client/characters/animation/GPUAnimationData.h"

namespace Ombrin {

void AddCharacterTypes() {
    engine::Types::Add<CharacterBoneInfo, Common::AnimationTriggerEvent, Rendering::Optimize::GPUAnimationData>();
}

}

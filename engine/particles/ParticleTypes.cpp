/*
 * Registers the particle system and its renderer as content types.
 */
#include "engine/particles/ParticleTypes.h"

#include "engine/particles/ParticleRenderer.h"

namespace engine {

void AddParticleTypes() {
    Types::Add<ParticleSystem, ParticleRenderer>();
}

}

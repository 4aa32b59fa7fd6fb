#pragma once

namespace engine {

// Makes the types of this folder known to content.
void AddParticleTypes();

}

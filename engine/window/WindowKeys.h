#pragma once

#include "engine/input/Key.h"

namespace engine {

// The key that SDL's key code stands for.
Key KeyFromSystem(std::int32_t code);

}

#pragma once

namespace engine {

// The tweens that content sets up.
void AddMotionTypes();

}

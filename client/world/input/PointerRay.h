#pragma once

#include "engine/physics/Physics.h"

namespace Ombrin {

// What of the world lies under the pointer.
class PointerRay {
public:
    // The nearest first. Nothing while the pointer is over the interface, or no camera shows the world.
    static std::vector<engine::RayHit> Cast(engine::LayerMask layers);
    static bool IsOverInterface();
};

}

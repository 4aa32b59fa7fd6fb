#pragma once

#include "engine/physics/Physics.h"

namespace Ombrin {

// What of the world lies under the pointer.
class PointerRay {
public:
    // The nearest first. Nothing while the pointer is over the interface, or no camera shows the world.
    static std::vector<engine::RayHit> Cast(engine::LayerMask layers,
                                            engine::Triggers triggers = engine::Triggers::Skip);
    // The ids of living players and creatures, and of things that can be operated: these have no more than a trigger.
    static std::vector<std::int32_t> FindCharacters();
    // Such a touch doesn't mean the world, also when what it pressed has gone meanwhile.
    static bool BeganOnInterface(int finger);
};

}

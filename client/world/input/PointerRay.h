#pragma once

#include "engine/physics/Physics.h"

namespace Ombrin {

// What of the world lies under a place of the screen, where the pointer was pressed or released: it may be elsewhere by
// the end of the frame.
class PointerRay {
    using Vector2 = engine::Vector2;

public:
    // The nearest first. Nothing where the interface is, or while no camera shows the world.
    static std::vector<engine::RayHit> Cast(Vector2 place, engine::LayerMask layers,
                                            engine::Triggers triggers = engine::Triggers::Skip);
    // The ids of living players and creatures, and of things that can be operated: these have no more than a trigger.
    static std::vector<std::int32_t> FindCharacters(Vector2 place);
    // Such a touch doesn't mean the world, also when what it pressed has gone meanwhile.
    static bool BeganOnInterface(int finger);
};

}

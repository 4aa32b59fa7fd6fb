#pragma once

#include "engine/particles/ParticlePlan.h"

namespace engine {

// Where and how a new particle begins, in the space of its object.
struct Start {
    Vector3 place{0}, direction = Up;
};

Start StartIn(const EmitterShape& shape);
// Around all places where one may begin.
Bounds BoundsOf(const EmitterShape& shape);
// Around all directions that one may take.
Bounds DirectionsOf(const EmitterShape& shape);

}

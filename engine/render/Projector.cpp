/*
 * Keeps a projector listed in DrawingState while it is enabled, and tells which things its box
 * touches.
 */
#include "engine/render/Projector.h"

#include "engine/render/DrawingState.h"
#include "engine/render/Frustum.h"

namespace engine {

bool Projector::Reaches(int layer, const Bounds& bounds) const {
    // The turned box is widened to one along the world's axes, so Reaches can also accept things
    // just outside it.
    const Bounds box = TransformBounds(GetTransform().LocalToWorld(), {Vector3(0), size * 0.5f});
    // The gap along each axis, negative where they overlap: centres 10 apart with extents 4 and 5
    // leave 1, which is out of reach.
    const Vector3 away = glm::abs(box.centre - bounds.centre) - box.extents - bounds.extents;
    return layers.Has(layer) && std::max({away.x, away.y, away.z}) <= 0;
}

void Projector::Enabled() {
    DrawingState::Add(&DrawingState::projectors, this);
}

void Projector::Disabled() {
    DrawingState::Remove(&DrawingState::projectors, this);
}

void Projector::Fields(FieldList& fields) {
    fields.Add("material", &Projector::material);
    fields.Add("size", &Projector::size);
    fields.Add("layers", &Projector::layers);
}

}

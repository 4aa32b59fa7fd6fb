#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/object/Fields.h"

namespace engine {

// How a line looks from its first point to its last.
struct RibbonLook {
    float startWidth = 1, endWidth = 1;
    Colour startColour{}, endColour{};
    static void Fields(FieldList& fields);
};

// A band through the points that turns its flat side to the eye. The texture runs along it once.
void BuildRibbon(Mesh& mesh, std::span<const Vector3> points, const RibbonLook& look, Vector3 eye);

}

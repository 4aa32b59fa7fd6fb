#pragma once

#include "engine/graphics/Material.h"
#include "engine/object/Object.h"

namespace engine {

// Draws a material once more over all solid things in its box, like light that falls on them.
class Projector : public Component {
public:
    Ref<Material> material;
    // Of the box around its object, in its own space.
    Vector3 size{20, 20, 20};
    // What it falls on.
    LayerMask layers = LayerMask::All();

    bool Reaches(int layer, const Bounds& bounds) const;

    void Enabled() override;
    void Disabled() override;
    static void Fields(FieldList& fields);
};

}

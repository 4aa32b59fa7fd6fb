#pragma once

#include "engine/object/Object.h"

namespace engine {

enum class LightKind {
    Directional, // along its object's forward axis, everywhere
    Point,       // from its object's place, up to its range
};

class Light : public Component {
public:
    LightKind kind = LightKind::Directional;
    // Multiplied by the intensity. Channels above 1 simply are brighter.
    Colour colour;
    float intensity = 1;
    // How much of it surfaces throw back: brightens the shaded sides of what it reaches.
    float bounceIntensity = 1;
    float range = 10;
    // What it shines on.
    LayerMask layers = LayerMask::All();

    void Enabled() override;
    void Disabled() override;
    static void Fields(FieldList& fields);
};

}

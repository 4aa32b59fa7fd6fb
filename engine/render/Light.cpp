/*
 * Keeps a light listed in DrawingState::lights from Enabled to Disabled, and names the fields it
 * offers to a FieldList.
 */
#include "engine/render/Light.h"

#include "engine/render/DrawingState.h"

namespace engine {

void Light::Enabled() {
    DrawingState::Add(&DrawingState::lights, this);
}

void Light::Disabled() {
    DrawingState::Remove(&DrawingState::lights, this);
}

void Light::Fields(FieldList& fields) {
    // The names follow the order of LightKind, Directional first.
    fields.Add("kind", &Light::kind, {"directional", "point"});
    fields.Add("colour", &Light::colour);
    fields.Add("intensity", &Light::intensity);
    fields.Add("bounceIntensity", &Light::bounceIntensity);
    fields.Add("range", &Light::range);
    fields.Add("layers", &Light::layers);
}

}

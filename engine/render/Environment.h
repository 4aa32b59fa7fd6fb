#pragma once

#include "engine/graphics/Material.h"
#include "engine/object/Object.h"

namespace engine {

enum class FogMode { Linear, Exponential, ExponentialSquared };

struct Fog {
    bool isOn = false;
    FogMode mode = FogMode::ExponentialSquared;
    Colour colour{0.5f, 0.5f, 0.5f, 1};
    // Of the exponential modes.
    float density = 0.01f;
    // Of the linear one.
    float start = 0, end = 300;

    static void Fields(FieldList& fields);
    friend bool operator==(const Fog&, const Fog&) = default;
};

// What surrounds the whole scene. Read and write it at any time; the next drawing follows.
struct Environment {
    Fog fog;
    // Light without a direction.
    Colour ambient{0.3f, 0.32f, 0.36f, 1};
    Ref<Material> sky;

    static Environment& Now();
    // What is drawn meanwhile is not in the fog, whatever the scenes say of it.
    static void HideFog(bool isHidden);
    static bool IsFogHidden();
    static void Fields(FieldList& fields);
};

// Puts the environment of its scene in place when it is enabled.
class SceneEnvironment : public Component {
public:
    Environment environment;

    void Enabled() override { Environment::Now() = environment; }
    static void Fields(FieldList& fields);
};

}

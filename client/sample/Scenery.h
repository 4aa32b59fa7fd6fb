#pragma once

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/object/Object.h"

// What makes the sample world good to look at: each of these shows one thing that cameras can do.
namespace engine {
class Camera;
}

namespace Ombrin::Sample {

// Throws the shadows of some layers down along its object's forward axis, by a map that a camera of its own draws.
class ShadowThrower : public engine::Component {
public:
    engine::LayerMask casters;
    // Half the width of what the map covers.
    float reach = 12;
    // What stands higher has no shadow on it: the map does not know how high the casters are.
    float highest = 1;
    // What is left of the light.
    float light = 0.5f;

    void Enabled() override;
    void Disabled() override;
    void LateInFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    engine::Ref<engine::Camera> m_eye;
};

// Petals that drift down with the wind for ever, all in one drawing.
class Petals : public engine::Component {
public:
    engine::Ref<engine::Mesh> mesh;
    engine::Ref<engine::Material> material;
    int count = 150;
    // Of the box below and around its object in which they fall.
    engine::Vector3 size{16, 8, 16};
    // In units a second.
    engine::Vector3 wind{0.5f, -0.7f, 0};

    void LateInFrame() override;
    static void Fields(engine::FieldList& fields);
};

}

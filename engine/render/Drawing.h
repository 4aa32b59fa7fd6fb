#pragma once

#include "engine/render/Renderer.h"

namespace engine {

// Draws the frame in the drawing phase: the working cameras in their order, then what lies on the screen itself.
class Drawing {
public:
    static constexpr std::size_t MostInstances = 499;

    // At once; the drawing phase does it for the running client.
    static void DrawFrame();

    // Draws a mesh in this frame as if a renderer of that layer did, once at each place. Lists in `values` give every
    // instance its own number. What lies beyond MostInstances is left out.
    static void DrawInstances(Ref<Mesh> mesh, int subMesh, Ref<Material> material, std::span<const Matrix4> places,
                              PropertyBlock values = {}, int layer = 0);

private:
    static void DrawScreenLayer();
    static void TellVisibility();
};

}

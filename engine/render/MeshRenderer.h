/*
 * Holds the mesh that a renderer shows; WorldBounds and Draw read it at each call, so SetMesh
 * takes effect from the next one on.
 */
#pragma once

#include "engine/render/Renderer.h"

namespace engine {

// Shows a mesh where its object stands.
class MeshRenderer : public Renderer {
public:
    const Ref<Mesh>& GetMesh() const { return m_mesh; }
    void SetMesh(Ref<Mesh> mesh) { m_mesh = std::move(mesh); }

    std::optional<Bounds> WorldBounds() const override;
    void Draw(DrawList& list, const Camera* camera) override;
    static void Fields(FieldList& fields);

private:
    Ref<Mesh> m_mesh;
};

}

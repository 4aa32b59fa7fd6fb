/*
 * Adds a mesh to the draw list at its object's place, once for each material that is set.
 */
#include "engine/render/MeshRenderer.h"

#include "engine/render/Frustum.h"

namespace engine {

std::optional<Bounds> MeshRenderer::WorldBounds() const {
    const Matrix4& place = GetTransform().LocalToWorld();
    // Without a mesh the bounds shrink to a point at the object, taken from the matrix's fourth
    // column.
    return m_mesh ? TransformBounds(place, m_mesh->GetBounds()) : Bounds{Vector3(place[3]), Vector3(0)};
}

void MeshRenderer::Draw(DrawList& list, const Camera*) {
    if (m_mesh)
        AddParts(list, *m_mesh, GetTransform().LocalToWorld());
}

void MeshRenderer::Fields(FieldList& fields) {
    Renderer::Fields(fields);
    fields.Add("mesh", &MeshRenderer::m_mesh);
}

}

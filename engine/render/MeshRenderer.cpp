#include "engine/render/MeshRenderer.h"

#include "engine/render/Frustum.h"

namespace engine {

std::optional<Bounds> MeshRenderer::WorldBounds() const {
    const Matrix4& place = GetTransform().LocalToWorld();
    return m_mesh ? TransformBounds(place, m_mesh->GetBounds()) : Bounds{Vector3(place[3]), Vector3(0)};
}

void MeshRenderer::Draw(DrawList& list, const Camera*) {
    if (!m_mesh || m_mesh->SubMeshCount() == 0)
        return;
    const auto& materials = Materials();
    // Materials beyond the last sub-mesh lie over it.
    for (std::size_t i = 0; i < materials.size(); ++i) {
        if (materials[i])
            list.Add(*m_mesh, std::min(static_cast<int>(i), m_mesh->SubMeshCount() - 1), *materials[i],
                     GetTransform().LocalToWorld());
    }
}

void MeshRenderer::Fields(FieldList& fields) {
    Renderer::Fields(fields);
    fields.Add("mesh", &MeshRenderer::m_mesh);
}

}

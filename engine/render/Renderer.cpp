/*
 * Holds what renderers have in common: their materials, their entry in DrawingState and the group
 * data for their drawings. Materials are shared until OwnMaterial copies one.
 */
#include "engine/render/Renderer.h"

#include "engine/render/DrawingState.h"

namespace engine {

void Renderer::SetMaterials(std::vector<Ref<Material>> materials) {
    m_materials = std::move(materials);
    // The new materials are shared ones, so OwnMaterial has to copy again.
    m_ownMaterials = 0;
}

void Renderer::SetMainMaterial(Ref<Material> material) {
    if (m_materials.empty())
        m_materials.emplace_back();
    m_materials.front() = std::move(material);
    m_ownMaterials &= ~1u;
}

Ref<Material> Renderer::OwnMaterial(std::size_t index) {
    if (index >= m_materials.size() || !m_materials[index])
        return {};
    // Index 2 has bit 4; while it is set, later calls return the same copy.
    const std::uint32_t bit = 1u << (index & 31);
    if (!(m_ownMaterials & bit)) {
        m_materials[index] = MakeAsset<Material>(*m_materials[index]);
        m_ownMaterials |= bit;
    }
    return m_materials[index];
}

DrawGroup Renderer::Group() const {
    // The group points to this renderer's overrides, so the renderer must outlive its use. Without
    // bounds it counts as a point at its object.
    return {.layer = GetObject().Layer(),
            .sortingOrder = m_sortingOrder,
            .receivesShadows = m_receivesShadows,
            .bounds = WorldBounds().value_or(Bounds{GetTransform().Position(), Vector3(0)}),
            .overrides = &m_overrides,
            .keyword = Keyword()};
}

void Renderer::AddParts(DrawList& list, const Mesh& mesh, const Matrix4& place, const PropertyBlock* values) const {
    for (std::size_t i = 0; mesh.SubMeshCount() > 0 && i < m_materials.size(); ++i) {
        // With two sub-meshes and three materials, the third is drawn on sub-mesh 1 again.
        if (m_materials[i])
            list.Add(mesh, std::min(static_cast<int>(i), mesh.SubMeshCount() - 1), *m_materials[i], place, values);
    }
}

void Renderer::Enabled() {
    DrawingState::Add(&DrawingState::renderers, this);
}

void Renderer::Disabled() {
    DrawingState::Remove(&DrawingState::renderers, this);
    // The event comes only if a camera had seen it, and the flag is already off when handlers run.
    if (std::exchange(m_isVisible, false))
        becameInvisible.Raise();
}

void Renderer::Fields(FieldList& fields) {
    fields.Add("materials", &Renderer::m_materials);
    fields.Add("sortingOrder", &Renderer::m_sortingOrder);
    fields.Add("castsShadows", &Renderer::m_castsShadows);
    fields.Add("receivesShadows", &Renderer::m_receivesShadows);
}

}

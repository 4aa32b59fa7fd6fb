/*
 * Collects the ground spots added during a frame and draws them as one mesh of quads. AddShadow
 * appends four corners for each spot, and LateInFrame hands them to the mesh and empties the list,
 * so a spot that isn't added again is gone in the next frame.
 */
#include "client/characters/shadows/SimpleShadowMgr.h"

#include "engine/assets/Resources.h"
#include "engine/render/MeshRenderer.h"

namespace Ombrin {

using engine::Vector2;
using engine::Vector3;

void SimpleShadowMgr::OnInit() {
    m_mesh = engine::MakeAsset<engine::Mesh>();
    m_mesh->SetName("shadow");
    m_mesh->MarkDynamic();
    m_object = engine::Object::Create("_ShadowMesh", &GetTransform());
    const engine::Ref<engine::MeshRenderer> renderer = m_object->AddComponent<engine::MeshRenderer>();
    renderer->SetMesh(m_mesh);
    renderer->SetMainMaterial(engine::Resources::Load<engine::Material>("Common/OthersShadow"));
    renderer->SetCastsShadows(false);
    renderer->SetReceivesShadows(false);
}

void SimpleShadowMgr::AddShadow(Vector3 place, float size) {
    constexpr float OverGround = 0.02f;
    if (m_corners.size() >= 4 * MostShadows)
        return;
    place.y += OverGround;
    // The corners lie on the axes, so the square stands on its tip: size 0.8 makes a diagonal of
    // 1.6.
    for (const Vector3 corner : {Vector3(-size, 0, 0), Vector3(0, 0, size), Vector3(size, 0, 0), Vector3(0, 0, -size)})
        m_corners.push_back(place + corner);
}

void SimpleShadowMgr::ShowShadow(bool show) {
    m_object->SetActive(show);
}

void SimpleShadowMgr::LateInFrame() {
    const std::size_t count = m_corners.size() / 4;
    // With an unchanged count the uvs and indices still fit, and new positions are enough.
    if (std::exchange(m_meshShadows, count) != count) {
        std::vector<Vector2> uvs;
        std::vector<std::uint32_t> triangles;
        for (std::size_t i = 0; i < count; ++i) {
            uvs.insert(uvs.end(), {{0, 0}, {1, 0}, {1, 1}, {0, 1}});
            // The second spot starts at corner 4 and gets the triangles 4, 5, 6 and 6, 7, 4.
            const auto first = static_cast<std::uint32_t>(4 * i);
            for (const std::uint32_t corner : {0, 1, 2, 2, 3, 0})
                triangles.push_back(first + corner);
        }
        m_mesh->Clear();
        m_mesh->SetPositions(m_corners);
        m_mesh->SetUvs(0, uvs);
        m_mesh->SetIndices(0, triangles);
    } else {
        m_mesh->SetPositions(m_corners);
    }
    m_corners.clear();
}

}

#include "client/world/camera/CameraCollider.h"

#include "client/core/utilities/LayerUtils.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

namespace Ombrin {

using engine::Ref;

namespace {

bool CanFade(const engine::Object& object) {
    const int layer = object.Layer();
    return layer == LayerUtils::BuildingLayer || layer == LayerUtils::SmallObjectLayer ||
           layer == LayerUtils::ObjectLayer || layer == LayerUtils::BlockLayer;
}

}

void CameraCollider::Created() {
    GetObject().AddComponent<engine::RigidBody>()->SetKinematic(true);
    m_Collider = GetObject().AddComponent<engine::BoxCollider>();
    m_Collider->SetTrigger(true);
    SetColliderSize(m_Distance);
    m_ReplaceShader = engine::Shader::Find(tShaderName);
}

void CameraCollider::SetColliderSize(float size) {
    m_Distance = size;
    if (!m_Collider)
        return;
    m_Collider->SetCentre({0, 0, size / 2});
    m_Collider->SetSize({1, 1, size});
}

void CameraCollider::TriggerEntered(engine::Collider& other) {
    engine::Object& object = other.GetObject();
    if (!CanFade(object) || !m_ReplaceShader || m_faded.contains(object))
        return;
    std::vector<Faded>& renderers = m_faded[object];
    for (const Ref<engine::Renderer>& renderer : object.GetComponentsInChildren<engine::Renderer>()) {
        renderers.push_back({renderer, renderer->Materials()});
        std::vector<Ref<engine::Material>> materials = renderer->Materials();
        for (Ref<engine::Material>& material : materials)
            material = FadedCopy(material);
        renderer->SetMaterials(std::move(materials));
    }
}

Ref<engine::Material> CameraCollider::FadedCopy(const Ref<engine::Material>& material) const {
    if (!material)
        return {};
    const Ref<engine::Material> faded = engine::Assets::Copy(material);
    faded->SetShader(m_ReplaceShader);
    faded->Set("_MinTransparent", m_MiniAlpha);
    faded->Set("_CountDownTime", m_CountDownTime);
    return faded;
}

void CameraCollider::Faded::Restore() const {
    if (renderer)
        renderer->SetMaterials(materials);
}

void CameraCollider::TriggerLeft(engine::Collider& other) {
    const auto node = m_faded.extract(other.GetObject());
    if (node.empty())
        return;
    for (const Faded& faded : node.mapped())
        faded.Restore();
}

void CameraCollider::Clear() {
    for (const auto& [object, renderers] : std::exchange(m_faded, {})) {
        for (const Faded& faded : renderers)
            faded.Restore();
    }
}

void CameraCollider::Fields(engine::FieldList& fields) {
    fields.Add("shader", &CameraCollider::tShaderName);
    fields.Add("opacity", &CameraCollider::m_MiniAlpha);
    fields.Add("seconds", &CameraCollider::m_CountDownTime);
}

}

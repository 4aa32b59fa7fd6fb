/*
 * Fades buildings and objects that get between the game camera and what it shows. A trigger box
 * reaches from the camera along its view; what enters has its materials swapped for copies with
 * the fading shader, and gets the originals back on leaving. One map remembers which renderers
 * each collider brought along, the other how many colliders hold a renderer faded and how it
 * looked before. Both have to change together, since leaving looks up the second through the
 * first.
 */
#include "client/world/camera/CameraCollider.h"

#include "client/core/utilities/LayerUtils.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

namespace Ombrin {

using engine::Ref;

namespace {

// Drawn before the names behind it, it would cut them out.
constexpr int AboveNames = 100;

bool CanFade(const engine::Object& object) {
    const int layer = object.Layer();
    return layer == LayerUtils::BuildingLayer || layer == LayerUtils::SmallObjectLayer ||
           layer == LayerUtils::ObjectLayer || layer == LayerUtils::BlockLayer;
}

}

void CameraCollider::Created() {
    GetObject().AddComponent<engine::RigidBody>()->SetKinematic(true);
    m_collider = GetObject().AddComponent<engine::BoxCollider>();
    m_collider->SetTrigger(true);
    SetColliderSize(m_distance);
    m_replaceShader = engine::Shader::Find(tShaderName);
}

void CameraCollider::SetColliderSize(float size) {
    m_distance = size;
    // Before Created there is no box yet; the size waits in m_distance, and Created applies it.
    if (!m_collider)
        return;
    // The box begins at the camera: a size of 12 puts the centre at z 6, so it spans 0 to 12.
    m_collider->SetCentre({0, 0, size / 2});
    m_collider->SetSize({1, 1, size});
}

void CameraCollider::TriggerEntered(engine::Collider& other) {
    if (!CanFade(other.GetObject()) || !m_replaceShader || m_between.contains(other))
        return;
    const auto renderers = other.GetObject().GetComponentsInChildren<engine::Renderer>();
    m_between[other] = renderers;
    for (const Ref<engine::Renderer>& renderer : renderers) {
        Faded& faded = m_faded[renderer];
        // Only the first collider saves the look; a second would save the faded one as the
        // original. A door held by its own collider and the house's counts 2, and stays faded
        // until both have left.
        if (faded.count++ > 0)
            continue;
        faded.materials = renderer->Materials();
        faded.sortingOrder = renderer->SortingOrder();
        renderer->SetSortingOrder(AboveNames);
        std::vector<Ref<engine::Material>> materials = faded.materials;
        for (Ref<engine::Material>& material : materials)
            material = FadedCopy(material);
        renderer->SetMaterials(std::move(materials));
    }
}

Ref<engine::Material> CameraCollider::FadedCopy(const Ref<engine::Material>& material) const {
    // An empty slot stays empty, so the other materials keep their places.
    if (!material)
        return {};
    const Ref<engine::Material> faded = engine::Assets::Copy(material);
    faded->SetShader(m_replaceShader);
    faded->Set("_MinTransparent", m_miniAlpha);
    faded->Set("_CountDownTime", m_countDownTime);
    return faded;
}

void CameraCollider::TriggerLeft(engine::Collider& other) {
    // After Clear a collider may still leave that is no longer known here.
    const auto node = m_between.extract(other);
    if (node.empty())
        return;
    for (const Ref<engine::Renderer>& renderer : node.mapped()) {
        const auto faded = m_faded.find(renderer);
        if (--faded->second.count > 0)
            continue;
        Restore(renderer, faded->second);
        m_faded.erase(faded);
    }
}

void CameraCollider::Restore(const Ref<engine::Renderer>& renderer, const Faded& faded) {
    // The renderer may have been destroyed while it was faded.
    if (!renderer)
        return;
    renderer->SetMaterials(faded.materials);
    renderer->SetSortingOrder(faded.sortingOrder);
}

void CameraCollider::Clear() {
    m_between.clear();
    for (const auto& [renderer, faded] : std::exchange(m_faded, {}))
        Restore(renderer, faded);
}

void CameraCollider::Fields(engine::FieldList& fields) {
    fields.Add("shader", &CameraCollider::tShaderName);
    fields.Add("opacity", &CameraCollider::m_miniAlpha);
    fields.Add("seconds", &CameraCollider::m_countDownTime);
}

}

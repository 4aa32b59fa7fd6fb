/*
 * Draws the particles of the system on the same object, in the world or within a canvas. Draw
 * rebuilds the mesh to face the camera, and adds it to the list with the canvas's clip if a mask
 * applies. It uses the system that WorldBounds has found, so without an earlier call of
 * WorldBounds it draws nothing.
 */
#include "engine/particles/ParticleRenderer.h"

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasParts.h"

namespace engine {

namespace {

// For particles that are in world space already: the identity leaves them where they are.
const Matrix4 InWorld(1);

// Directions of the viewer as something that stands there has them.
Viewer SeenFrom(const Quaternion& viewer, const Quaternion& object) {
    // Takes the viewer's rotation out of the world into the object's space. If both are turned
    // alike, the result is plain Right, Up and Forward.
    const Quaternion turn = Inverse(object) * viewer;
    return {turn * Right, turn * Up, turn * Forward};
}

}

ParticleRenderer::ParticleRenderer() {
    SetCastsShadows(false);
}

const Canvas* ParticleRenderer::FindCanvas() const {
    // Begins with the object itself and climbs past plain transforms; the nearest RectTransform
    // decides, even if it finds no canvas.
    for (const Transform* at = &GetTransform(); at; at = at->Parent()) {
        if (const RectTransform* const rect = RectTransform::Of(at))
            return rect->FindCanvas();
    }
    return nullptr;
}

DrawSpace ParticleRenderer::Space() const {
    const Canvas* const canvas = FindCanvas();
    return canvas ? canvas->Space() : DrawSpace::World;
}

std::optional<Bounds> ParticleRenderer::WorldBounds() const {
    if (!m_system)
        m_system = GetObject().GetComponent<ParticleSystem>();
    // Without a system the bounds shrink to a point at the object.
    return m_system ? m_system->Reach() : Bounds{GetTransform().Position(), Vector3(0)};
}

bool ParticleRenderer::FollowMasks(const Canvas& canvas) {
    static const Property ToCanvas("_ToCanvas"), CanvasMask("_CanvasMask"), MaskSide("_MaskSide");
    // No clip means no mask around it, and Draw then shows the particles whole, whichever side was
    // asked for.
    const std::optional<Rect> clip = canvas.ClipAround(maskFrom ? maskFrom->GetTransform() : GetTransform());
    if (!clip)
        return false;
    m_clip.Set(ToCanvas, canvas.GetTransform().WorldToLocal());
    m_clip.Set(CanvasMask, Vector4(clip->x, clip->y, clip->Right(), clip->Top()));
    m_clip.Set(MaskSide, mask == MaskInteraction::VisibleInside ? 1.0f : -1.0f);
    return true;
}

void ParticleRenderer::Draw(DrawList& list, const Camera* camera) {
    const Ref<Material> material = MainMaterial();
    if (!m_system || m_system->Particles().empty() || !material)
        return;
    const Canvas* const canvas = FindCanvas();
    if (canvas && !canvas->IsShownBy(camera))
        return;
    const bool isInWorld = m_system->plan.usesWorldSpace;
    // On a screen canvas there may be no camera, and the view is then unturned. In other spaces a
    // call without a camera uses the mesh as last built.
    if (camera || Space() == DrawSpace::Screen) {
        const Quaternion eye = camera ? camera->GetTransform().Rotation() : NoRotation;
        m_mesh.Build(m_system->Particles(), look, m_system->plan.sheet,
                     SeenFrom(eye, isInWorld ? NoRotation : GetTransform().Rotation()));
    }
    // m_clip may still hold values from an earlier draw, so it is passed on only when FollowMasks
    // has just filled it.
    const bool isMasked = canvas && mask != MaskInteraction::None && FollowMasks(*canvas);
    list.Add(m_mesh.GetMesh(), 0, *material, isInWorld ? InWorld : GetTransform().LocalToWorld(),
             isMasked ? &m_clip : nullptr);
}

void ParticleRenderer::Fields(FieldList& fields) {
    Renderer::Fields(fields);
    fields.Add("look", &ParticleRenderer::look);
    fields.Add("mask", &ParticleRenderer::mask, {"none", "visibleInside", "visibleOutside"});
}

}

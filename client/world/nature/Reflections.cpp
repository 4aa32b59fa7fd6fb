/*
 * Gives flat surfaces a mirrored picture of the scene. When a surface's renderer is about to be
 * drawn by a camera, Reflect finds or makes the eye for that viewer, lets Draw render a new
 * picture once enough requests have come, and lets Show hand picture and matrix to the materials.
 * The eyes last from one request to the next and go when their viewer is gone or the component is
 * disabled. A flag shared by all surfaces of one kind stops them from reflecting one another
 * without end.
 */
#include "client/world/nature/Reflections.h"

#include "client/core/utilities/LayerUtils.h"
#include "engine/graphics/Quality.h"
#include "engine/render/Frustum.h"
#include "engine/render/Renderer.h"

namespace Ombrin {

using engine::Camera;
using engine::Matrix4;
using engine::Ref;
using engine::Renderer;
using engine::Vector3;
using engine::Vector4;

namespace {

// From clip space to a texture's own, 0 to 1.
const Matrix4 OnTexture = engine::Compose(Vector3(0.5f), engine::NoRotation, Vector3(0.5f));

// With a unit normal, the dot product of this plane and (point, 1) is the height above it. Point
// (0, 2, 0) and up (0, 1, 0) give (0, 1, 0, -2), so a place at height 5 gets 3.
Vector4 PlaneThrough(Vector3 point, Vector3 up) {
    return {up, -glm::dot(up, point)};
}

Matrix4 MirroredAt(Vector4 plane) {
    const Vector3 up(plane);
    Matrix4 mirrored(1);
    // Takes twice the height above the plane off along the normal. For the plane (0, 1, 0, -2), y
    // becomes 4 - y: height 5 lands at -1, as far below 2 as it was above. This holds only for a
    // unit normal.
    for (int column = 0; column < 4; ++column)
        mirrored[column] -= Vector4(2 * plane[column] * up, 0);
    return mirrored;
}

}

void PlanarReflection::Enabled() {
    if (const Ref<Renderer> surface = GetComponent<Renderer>())
        m_drawn = surface->aboutToBeDrawn.Subscribe(engine::Bind<&PlanarReflection::Reflect>(this));
}

void PlanarReflection::Disabled() {
    m_drawn = {};
    // The list is emptied before the cameras are destroyed, so a later Enabled starts without old
    // eyes.
    for (const Eye& eye : std::exchange(m_eyes, {})) {
        if (eye.camera)
            eye.camera->GetObject().DestroyNow();
    }
}

void PlanarReflection::Reflect(Camera& viewer) {
    // Render in Draw can bring another surface of this kind here. Without this return they would
    // draw each other endlessly, and EyeOf could move the eye that Draw still uses.
    if (IsInsideRendering() || !IsAllowed())
        return;
    Eye& eye = EyeOf(viewer);
    // With an interval of 3, two requests pass and the third draws. Until its first picture an eye
    // has no way and nothing is shown.
    if (++eye.requests >= TickInterval) {
        eye.requests = 0;
        Draw(eye, viewer);
    }
    // Done also without a new picture, since another viewer's request may have put its own on the
    // same materials.
    if (eye.way)
        Show(eye);
}

PlanarReflection::Eye& PlanarReflection::EyeOf(Camera& viewer) {
    // Eyes of viewers that are gone are cleared first, together with their cameras. The reference
    // returned below is good only until the next call, which may move the eyes.
    std::erase_if(m_eyes, [](const Eye& eye) {
        if (!eye.viewer)
            eye.camera->GetObject().Destroy();
        return !eye.viewer;
    });
    const auto known = std::ranges::find(m_eyes, &viewer, [](const Eye& eye) { return eye.viewer.Get(); });
    if (known != m_eyes.end())
        return *known;
    const Ref<Camera> camera = engine::Object::Create(engine::Format("Mirror Refl Camera id{0} for {1}",
                                                                     InstanceNumber(), viewer.InstanceNumber()))
                                   ->AddComponent<Camera>();
    camera->SetEnabled(false);
    // The texture is made once with the eye, so a change of m_textureSize reaches only eyes made
    // later.
    camera->target = engine::MakeAsset<engine::RenderTexture>(engine::TargetShape{m_textureSize, m_textureSize, 16});
    return m_eyes.emplace_back(Eye{viewer, camera});
}

void PlanarReflection::Draw(Eye& eye, const Camera& viewer) const {
    const engine::Transform& surface = GetTransform();
    const Vector3 above = surface.Position() + surface.Up() * m_clipPlaneOffset;
    const Vector4 plane = PlaneThrough(above, surface.Up());
    const Matrix4 mirrored = MirroredAt(plane);
    Camera& camera = *eye.camera;
    camera.layers = m_reflectLayers;
    // Water is left out of the picture whatever m_reflectLayers says.
    camera.layers.bits &= ~engine::LayerMask::Of(LayerUtils::WatersLayer).bits;
    camera.clearMode = viewer.clearMode;
    camera.clearColour = viewer.clearColour;
    camera.sky = viewer.sky;
    camera.nearPlane = viewer.nearPlane;
    camera.farPlane = viewer.farPlane;
    camera.GetTransform().SetPosition(engine::TransformPoint(mirrored, viewer.GetTransform().Position()));
    // World places are mirrored first and then seen as the viewer sees them. This must come before
    // SetProjection, which reads the new view.
    camera.SetView(viewer.View() * mirrored);
    // The surface is the near plane, so that nothing below it is seen.
    camera.SetProjection(engine::CutAt(viewer.Projection(), camera.View(), plane));

    // The number of pixel lights is a global setting, so it is kept here and put back after
    // rendering.
    const int pixelLights = engine::Quality::PixelLights();
    if (m_disablePixelLights)
        engine::Quality::SetPixelLights(0);
    IsInsideRendering() = true;
    camera.Render();
    IsInsideRendering() = false;
    engine::Quality::SetPixelLights(pixelLights);
    // Uses the viewer's own matrices, not the mirrored ones: a point on the mirror plane is its
    // own mirror image, so both cameras see it at the same spot. OnTexture then turns -1 to 1 into
    // 0 to 1. The surface's scale is left out.
    eye.way = OnTexture * viewer.Projection() * viewer.View() *
              engine::Compose(surface.Position(), surface.Rotation(), Vector3(1));
}

void PlanarReflection::Show(const Eye& eye) const {
    for (const Ref<engine::Material>& material : GetComponent<Renderer>()->Materials()) {
        if (!material)
            continue;
        if (material->Has("_ReflectionTex"))
            material->Set("_ReflectionTex", Ref<engine::Texture>(eye.camera->target));
        material->Set("_ProjMatrix", *eye.way);
    }
}

void PlanarReflection::Fields(engine::FieldList& fields) {
    fields.Add("textureSize", &PlanarReflection::m_textureSize);
    fields.Add("clipPlaneOffset", &PlanarReflection::m_clipPlaneOffset);
    fields.Add("layers", &PlanarReflection::m_reflectLayers);
    fields.Add("disablesPixelLights", &PlanarReflection::m_disablePixelLights);
    fields.Add("interval", &PlanarReflection::TickInterval);
}

void SimpleWaterReflection::SetAllEnabled(bool bEnabled) {
    if (std::exchange(s_bAllEnabled.Get(), bEnabled) == bEnabled)
        return;
    for (const Ref<SimpleWaterReflection>& water : engine::Object::FindComponents<SimpleWaterReflection>()) {
        if (!water->IsWorking())
            continue;
        // Comes first even when switching on: water enabled while the setting was off has already
        // subscribed, and starts afresh this way.
        water->Disabled();
        if (bEnabled)
            water->Enabled();
    }
}

}

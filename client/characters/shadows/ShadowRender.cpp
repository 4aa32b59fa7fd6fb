/*
 * Draws one target's renderers from the light's side into a square map, and gives the map and its
 * matrix to the shaders as globals. OpenShadow creates the map and ties Draw to the camera on the
 * same object; before that camera draws, Draw looks for casters if need be, records the command
 * list anew and sets the globals. CloseShadow undoes all of it. Enabling the component only sets a
 * flag, and LateInFrame then opens with the target and light given last.
 */
#include "client/characters/shadows/ShadowRender.h"

#include "client/characters/effects/FxInstance.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/resources/typed/FxSetting.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/particles/ParticleRenderer.h"
#include "schema/codec/Records.h"

namespace Ombrin {

using engine::Graphics;
using engine::Matrix4;
using engine::Ref;
using engine::Transform;
using engine::Vector3;

namespace {

constexpr double SearchSeconds = 2;
// Stays white, so that the map's edge throws no shadow to the end of the world.
constexpr float EdgePixels = 2;
// The light's view starts at the target, so a near plane behind it keeps what stands up to 10
// units towards the light.
constexpr float NearPlane = -10, FarPlane = 50;
// Over the figure's feet; what stands higher gets no shadow.
constexpr float HighestShadow = 0.5f;

// The ground's shaders look for shadows while any renderer is open.
void CountOpen(int change) {
    struct Open {
        int count = 0;
    };
    // One count for all renderers, as the keyword is global: when one of two closes, 1 is left and
    // the keyword stays on.
    int& count = engine::Service<Open>::Get().count;
    count += change;
    Graphics::SetKeyword("USE_SHADOW_EFFECT", count > 0);
}

// A copy of the depth shader that leaves out what is see-through in the renderer's own material.
std::unique_ptr<engine::Material> DepthOf(const engine::Material& own) {
    auto depth = std::make_unique<engine::Material>(engine::Shader::Find("Xj/System/CommandShadowDepth"));
    depth->SetMainTexture(own.MainTexture());
    if (own.Has("_Color"))
        depth->SetMainColour(own.MainColour());
    if (own.Has("_Cutoff"))
        depth->Set("_Cutoff", own.Get<float>("_Cutoff"));
    return depth;
}

// FindCasters dereferences the main material of whatever passes here, so a renderer without one
// has to fail.
bool ThrowsShadow(const engine::Renderer& renderer) {
    return renderer.MainMaterial() && !dynamic_cast<const engine::ParticleRenderer*>(&renderer) &&
           !renderer.GetObject().GetComponentInParents<Common::FxSetting>();
}

}

void ShadowRender::SetCenterTarget(Ref<Transform> target) {
    m_target = std::move(target);
    updateShdowRenders();
}

void ShadowRender::updateShdowRenders() {
    m_searchesUntil = engine::Clock::Time() + SearchSeconds;
}

// While it is off, Draw still clears the map to white, so no old shadow stays in it.
void ShadowRender::SetRenderingActive(bool isActive) {
    m_isActive = isActive;
    if (isActive)
        updateShdowRenders();
    else
        m_casters.clear();
}

void ShadowRender::setShadowQuality(ShadowQuality quality) {
    if (std::exchange(m_quality, quality) == quality)
        return;
    useSoftShadow = false;
    // Has to be set before OpenShadow, which creates the map in this size.
    m_mapSize = quality == ShadowQuality::Low ? 256 : 512;
    SetViewDistance(m_distance);
    OpenShadow(m_target);
}

void ShadowRender::SetViewDistance(ViewDistance distance) {
    // Rows follow the order of ViewDistance, columns that of ShadowQuality, so the enums and this
    // table must change together. On foot with Medium it is {2.4, 1}: the map covers 4.8 units
    // each way, seen from 1 above the target.
    constexpr View Views[][3] = {{{10, 0}, {7, 0}, {7, 0}}, {{10, 0}, {2.4f, 1}, {2.2f, 0.8f}}};
    m_distance = distance;
    m_view = Views[static_cast<int>(distance)][static_cast<int>(m_quality)];
}

// The view set here lasts until SetViewDistance or a change of quality replaces it.
void ShadowRender::setUIShadowQuality(bool onlyUserLayer) {
    m_view = {1.2f, 1};
    useSoftShadow = false;
    m_mapSize = 256;
    if (onlyUserLayer)
        shadowLayers = engine::LayerMask::Of(LayerUtils::UserLayer);
}

void ShadowRender::OpenShadow(Ref<Transform> target, Ref<Transform> light) {
    // Opening twice would otherwise subscribe Draw and count this renderer twice.
    CloseShadow();
    m_opensLate = false;
    m_light = std::move(light);
    SetCenterTarget(std::move(target));
    const Ref<engine::Camera> camera = GetComponent<engine::Camera>();
    auto map = std::make_unique<engine::RenderTexture>(engine::TargetShape{m_mapSize, m_mapSize});
    if (!camera || !map->Create()) {
        engine::LogError("create shadow map texture fail !!!");
        SetEnabled(false);
        return;
    }
    SetEnabled(true);
    // SetEnabled can lead to Enabled, which sets the flag again; LateInFrame would then open
    // everything a second time.
    m_opensLate = false;
    m_map = std::move(map);
    m_drawing = camera->beforeDrawing.Subscribe(engine::Bind<&ShadowRender::Draw>(this));
    camera->commands.emplace_back(m_commands);
    CountOpen(1);
}

void ShadowRender::CloseShadow() {
    // The map marks the renderer as open. Closing again ends here, so the shared count goes down
    // once for each opening.
    if (!m_map)
        return;
    m_map.reset();
    m_casters.clear();
    m_commands.Clear();
    m_drawing.End();
    if (const Ref<engine::Camera> camera = GetComponent<engine::Camera>())
        std::erase(camera->commands, Ref<engine::CommandList>(m_commands));
    CountOpen(-1);
}

void ShadowRender::LateInFrame() {
    if (m_opensLate)
        OpenShadow(m_target, m_light);
}

// The light's own rotation plays no part; a light without a parent counts like no light.
engine::Quaternion ShadowRender::LightRotation() const {
    const Transform* const rig = m_light ? m_light->Parent() : nullptr;
    const engine::Quaternion own = engine::Euler(lightDirection);
    return rig ? rig->Rotation() * own : own;
}

void ShadowRender::FindCasters() {
    std::vector<Ref<engine::Renderer>> found;
    // Activity, layer and effect are checked on the direct children; the renderers below them only
    // have to pass ThrowsShadow.
    for (const Ref<Transform>& child : m_target->Children()) {
        const engine::Object& object = child->GetObject();
        if (!object.IsActive() || !shadowLayers.Has(object.Layer()) || object.GetComponent<Common::FxInstance>())
            continue;
        for (const Ref<engine::Renderer>& renderer : object.GetComponentsInChildren<engine::Renderer>()) {
            if (ThrowsShadow(*renderer))
                found.push_back(renderer);
        }
    }
    // Casters found again keep their depth material, so searching in each frame doesn't create new
    // ones.
    std::erase_if(m_casters, [&](const Caster& caster) { return !Contains(found, caster.renderer); });
    for (const Ref<engine::Renderer>& renderer : found) {
        const bool isKnown =
            std::ranges::any_of(m_casters, [&](const Caster& caster) { return caster.renderer == renderer; });
        if (!isKnown)
            m_casters.push_back({renderer, DepthOf(*renderer->MainMaterial())});
    }
}

void ShadowRender::Draw(engine::Camera& camera) {
    if (!m_target)
        return;
    // An empty list is searched even after the time is up, so a figure that loads late still gets
    // its shadow.
    if (m_isActive && (m_casters.empty() || engine::Clock::Time() < m_searchesUntil))
        FindCasters();

    const float size = m_view.size, side = static_cast<float>(m_mapSize), inner = side - 2 * EdgePixels;
    const Matrix4 view = engine::ViewMatrix(m_target->Position() + Vector3(0, m_view.height, 0), LightRotation());
    const Matrix4 projection = engine::Orthographic(-size, size, -size, size, NearPlane, FarPlane);
    m_commands.Clear();
    m_commands.SetTarget(*m_map);
    m_commands.ClearTarget(engine::Colour{1, 1, 1, 1}, true);
    m_commands.SetViewport({EdgePixels, EdgePixels, inner, inner});
    m_commands.SetMatrices(view, projection);
    for (const Caster& caster : m_casters) {
        // Whom the camera doesn't show has no shadow either.
        if (caster.renderer && camera.layers.Has(caster.renderer->GetObject().Layer()))
            m_commands.Draw(caster.renderer, *caster.material);
    }

    // Turns -1..1 into 0..1 on the map, less the white edge. With 512 pixels the inner part is 508
    // and the scale 0.496, so -1 lands at 0.0039, which is 2 pixels in, just where the viewport
    // begins.
    const Matrix4 onMap =
        engine::Compose(Vector3(0.5f), engine::NoRotation, Vector3(0.5f * inner / side, 0.5f * inner / side, 0.5f));
    engine::PropertyBlock& globals = Graphics::Globals();
    // Set anew before each drawing of this camera, since another open renderer writes the same
    // globals.
    globals.Set("_ShadowMapTex", Ref<engine::Texture>(*m_map));
    globals.Set("_LightViewProj", onMap * projection * view);
    globals.Set("_ShadowAltitude", m_target->Position().y + HighestShadow);
    // The shader gets what is left of the light: 0.35 taken away gives 0.65.
    globals.Set("_shadowAlpha", 1 - shadowAlpha);
    Graphics::SetKeyword("SOFT_SHADOW", useSoftShadow);
}

void ShadowRender::Fields(engine::FieldList& fields) {
    fields.Add("shadowAlpha", &ShadowRender::shadowAlpha);
    fields.Add("softShadow", &ShadowRender::useSoftShadow);
    fields.Add("lightDirection", &ShadowRender::lightDirection);
    fields.Add("shadowLayers", &ShadowRender::shadowLayers);
}

}

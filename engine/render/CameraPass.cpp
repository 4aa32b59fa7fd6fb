/*
 * Draws one camera into one target: it raises the hooks, picks what is in view, gathers the items
 * in one list and paints that list, directly or through a chain of image effects. FindVisible
 * works out the matrices, eye and direction that Sees, Collect and DrawScene read, so it has to
 * run before them. One object serves one Run, since m_visible and m_list are not emptied for a
 * second.
 */
#include "engine/render/CameraPass.h"

#include "engine/render/CommandList.h"
#include "engine/render/DrawingState.h"
#include "engine/render/Environment.h"
#include "engine/render/ImageEffect.h"
#include "engine/render/Projector.h"

namespace engine {

namespace {

// Says which camera draws, also while one is drawn from within another's hooks.
class CurrentCamera {
public:
    // Keeps the camera that was current until then, so nested passes unwind like a stack: A, then
    // B from a hook of A, then A again.
    explicit CurrentCamera(Camera& camera)
        : m_previous(std::exchange(DrawingState::Now().currentCamera, Ref<Camera>(camera))) {}
    ~CurrentCamera() { DrawingState::Now().currentCamera = m_previous; }

private:
    Ref<Camera> m_previous;
};

}

void CameraPass::Run() {
    const CurrentCamera current(m_camera);
    // Comes before FindVisible, so a hook can still move the camera or change its fields for this
    // very drawing.
    m_camera.beforeDrawing.Raise(m_camera);
    FindVisible();
    for (const Ref<Renderer>& renderer : m_visible) {
        // An earlier hook may have ended this renderer; Collect tests again for the same reason.
        if (renderer && !renderer->aboutToBeDrawn.IsEmpty())
            renderer->aboutToBeDrawn.Raise(m_camera);
    }
    Collect();
    // Without a visible screen only the painting is skipped: Collect has already marked the
    // renderers as seen, and afterDrawing is still raised.
    if (Screen::IsSeen() || &m_target != &Screen::Frame())
        Draw();
    m_camera.afterDrawing.Raise(m_camera, m_target);
}

void CameraPass::Draw() {
    std::vector<Ref<ImageEffect>> effects = m_camera.GetObject().GetComponents<ImageEffect>();
    std::erase_if(effects, [](const auto& effect) { return !effect->IsWorking() || !effect->HasEffect(); });
    const Rect viewport = m_camera.PixelRectOf(m_target);
    if (effects.empty())
        DrawScene(m_target, viewport);
    else
        DrawWithEffects(effects, viewport);
}

bool CameraPass::Sees(int layer, const Bounds& bounds) const {
    if (!m_frustum.Sees(bounds))
        return false;
    // A layer past the end of the list gets 0, which leaves only the frustum to decide.
    const auto index = static_cast<std::size_t>(layer);
    const float farthest = index < m_camera.cullDistances.size() ? m_camera.cullDistances[index] : 0;
    const Vector3 way = bounds.centre - m_eye;
    const float distance = m_camera.cullsInSphere ? Length(way) : Dot(way, m_direction);
    // The length of the extents is the radius of a ball around the box, so only what lies wholly
    // beyond the limit goes. With a limit of 50 and a radius of 12, a centre at 60 stays (48) and
    // one at 65 goes (53).
    return farthest <= 0 || distance - Length(bounds.extents) <= farthest;
}

void CameraPass::FindVisible() {
    m_view = m_camera.View();
    m_projection = m_camera.ProjectionFor(m_target);
    m_eye = Vector3(Inverse(m_view)[3]);
    // The third row of the view matrix is the camera's backward axis in the world, as it looks
    // along -z; hence the minus.
    m_direction = -Vector3(m_view[0][2], m_view[1][2], m_view[2][2]);
    m_frustum = Frustum(m_projection * m_view);
    for (Renderer* const renderer : DrawingState::Now().renderers) {
        // Null places are left by components that were removed during this frame.
        if (!renderer || renderer->IsLeftOut() || renderer->Space() != DrawSpace::World)
            continue;
        const int layer = renderer->GetObject().Layer();
        if (!m_camera.layers.Has(layer) || (m_camera.drawsShadowMap && !renderer->CastsShadows()))
            continue;
        const std::optional<Bounds> bounds = renderer->WorldBounds();
        // A renderer without bounds passes untested, by frustum and by cull distance alike.
        if (!bounds || Sees(layer, *bounds))
            m_visible.emplace_back(renderer);
    }
}

void CameraPass::Collect() {
    for (const Ref<Renderer>& renderer : m_visible) {
        if (!renderer || !renderer->IsWorking())
            continue;
        renderer->MarkSeen();
        m_list.Begin(renderer->Group());
        renderer->Draw(m_list, &m_camera);
    }
    for (const InstancedDrawing& drawing : DrawingState::Now().instanced) {
        if (!m_camera.layers.Has(drawing.layer) || !drawing.mesh || !drawing.material ||
            !Sees(drawing.layer, drawing.bounds))
            continue;
        m_list.Begin({.layer = drawing.layer, .bounds = drawing.bounds});
        // The item keeps a pointer to these values, so the instanced list must neither grow nor be
        // cleared before this pass has painted.
        m_list.Add(*drawing.mesh, drawing.subMesh, *drawing.material, drawing.places, &drawing.values);
    }
}

void CameraPass::DrawScene(RenderTexture& target, Rect viewport) {
    DrawingState& state = DrawingState::Now();
    state.lightSets.Begin(state.lights);
    Painter painter(state.lightSets, target, viewport);
    painter.SetMatrices(m_view, m_projection);
    const ClearMode mode = m_camera.clearMode;
    const bool clearsColour = mode == ClearMode::Sky || mode == ClearMode::Colour;
    // DepthOnly passes no colour and so keeps the picture that is there.
    if (mode != ClearMode::Nothing)
        painter.Clear(clearsColour ? std::optional(m_camera.clearColour) : std::nullopt, true);
    for (const Ref<CommandList>& commands : m_camera.commands) {
        if (!commands || commands->IsEmpty())
            continue;
        commands->Play(painter);
        // A command list may have changed target, viewport and matrices, so they are put back
        // after each one.
        painter.SetTarget(target, viewport);
        painter.SetMatrices(m_view, m_projection);
    }
    painter.Replace(m_camera.m_replacement, m_camera.m_replacementTag);

    // An orthographic camera sorts by depth along its direction, any other by the straight
    // distance from the eye.
    const auto& items = m_list.Sorted(m_eye, m_camera.isOrthographic ? std::optional(m_direction) : std::nullopt);
    const auto isOpaque = [](const DrawList::Item* item) { return item->material->GetQueue() <= Queue::LastOpaque; };
    // The sort key puts everything opaque first, so one border splits the list in two.
    const auto firstTransparent = std::find_if_not(items.begin(), items.end(), isOpaque);
    for (auto item = items.begin(); item != firstTransparent; ++item)
        painter.Draw(m_list, **item);
    // After what hides it, before what one sees it through.
    Ref<Material> sky = m_camera.backdrop;
    if (!sky && mode == ClearMode::Sky)
        sky = m_camera.sky ? m_camera.sky : Environment::Now().sky;
    if (sky && !m_camera.m_replacement) {
        DrawList skyList;
        skyList.Begin({});
        // This place cancels the view and projection, so the quad's corners reach clip space just
        // as they stand in the mesh.
        skyList.Add(Graphics::UnitQuad(), 0, *sky, Inverse(m_projection * m_view));
        // None without a shader.
        for (const DrawList::Item& item : skyList.Items())
            painter.Draw(skyList, item);
    }
    for (const Projector* const projector : state.projectors) {
        if (!projector || !projector->material || m_camera.m_replacement)
            continue;
        // Draws the opaque items in reach a second time with the projector's material, before
        // transparent things cover them.
        for (auto item = items.begin(); item != firstTransparent; ++item) {
            const DrawGroup& group = m_list.GroupOf(**item);
            if (projector->Reaches(group.layer, group.bounds))
                painter.Draw(m_list, **item, projector->material.Get());
        }
    }
    for (auto item = firstTransparent; item != items.end(); ++item)
        painter.Draw(m_list, **item);
}

void CameraPass::DrawWithEffects(const std::vector<Ref<ImageEffect>>& effects, Rect viewport) {
    TargetShape shape = m_target.Shape();
    // A viewport narrower than one pixel is cut to 0 by the cast; the target still needs at least
    // 1.
    shape.width = std::max(static_cast<int>(viewport.width), 1);
    shape.height = std::max(static_cast<int>(viewport.height), 1);
    shape.depthBits = 24;
    shape.format = m_camera.allowsHdr ? TargetFormat::Half : TargetFormat::Rgba8;
    shape.samples = m_camera.allowsSamples ? Screen::Samples() : 1;
    shape.showsDepth = std::ranges::any_of(effects, [](auto& effect) { return effect->NeedsDepth(); });
    const TemporaryTarget drawn(shape);
    // These modes keep the old colours, so the viewport's part of the target is copied in first.
    // For a viewport at x 400, 400 wide, in a target of 800, scale and offset are both 0.5 across.
    if (m_camera.clearMode == ClearMode::DepthOnly || m_camera.clearMode == ClearMode::Nothing) {
        Material part(Shader::Find("Engine/Copy"));
        const Vector2 size(m_target.Width(), m_target.Height());
        part.SetTextureScale(viewport.Size() / size);
        part.SetTextureOffset(Vector2(viewport.x, viewport.y) / size);
        Graphics::Copy(m_target, *drawn, &part);
    }
    DrawScene(*drawn, Painter::WholeOf(*drawn));

    if (shape.showsDepth) {
        PropertyBlock& globals = Graphics::Globals();
        globals.Set("_CameraDepth", drawn->Depth());
        globals.Set("_ToClip", m_projection);
        globals.Set("_FromClip", Inverse(m_projection));
        globals.Set("_CameraUp", m_view * Vector4(Up, 0));
    }
    // The effects pass on colour only: no depth, and what is not named here goes back to its
    // default.
    shape = {shape.width, shape.height, 0, shape.format};
    const TemporaryTarget first(shape), second(shape);
    const RenderTexture* source = &*drawn;
    // The last one goes straight to the target where it fills that.
    const bool fillsTarget = shape.width == m_target.Width() && shape.height == m_target.Height();
    for (const Ref<ImageEffect>& effect : effects) {
        const bool isLast = effect == effects.back() && fillsTarget;
        // The two targets take turns, so that no effect reads what it writes. Three effects go
        // drawn, first, second, target; if the viewport is smaller, the third writes to first
        // again and the copy below puts it in place.
        RenderTexture& destination = isLast ? m_target : source == &*first ? *second : *first;
        effect->Apply(*source, destination);
        source = &destination;
    }
    if (source != &m_target)
        Graphics::Copy(*source, m_target, nullptr, viewport);
}

}

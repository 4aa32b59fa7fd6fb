/*
 * Runs a frame: the working cameras, the screen layer on top of their picture, then the upkeep and
 * the showing. Components removed meanwhile leave null places in DrawingState; these are erased
 * before TellVisibility, which reads its entries without a test.
 */
#include "engine/render/Drawing.h"

#include "engine/base/Service.h"
#include "engine/graphics/Graphics.h"
#include "engine/render/DrawingState.h"
#include "engine/render/Frustum.h"
#include "engine/render/Painter.h"

namespace engine {

DrawingState& DrawingState::Now() {
    return Service<DrawingState>::Get();
}

void Drawing::DrawFrame() {
    DrawingState& state = DrawingState::Now();
    for (const Ref<Camera>& camera : Camera::All()) {
        // Tested again here, because the hooks of an earlier camera may have ended or disabled
        // this one.
        if (camera && camera->IsWorking())
            Guarded(camera->Describe(), [&] { camera->Render(); });
    }
    DrawScreenLayer();
    // Waits until the last camera is done, so each of them can draw the instances.
    state.instanced.clear();
    std::erase(state.renderers, nullptr);
    std::erase(state.cameras, nullptr);
    std::erase(state.lights, nullptr);
    std::erase(state.projectors, nullptr);
    TellVisibility();
    Graphics::Now().Show(Screen::Frame());
}

void Drawing::DrawScreenLayer() {
    DrawingState& state = DrawingState::Now();
    DrawList list;
    // By number: what draws itself may still bring up others.
    for (std::size_t i = 0; i < state.renderers.size(); ++i) {
        Renderer* const renderer = state.renderers[i];
        if (!renderer || renderer->Space() != DrawSpace::Screen)
            continue;
        // Marked before the test of the screen below, so visibility does not depend on whether the
        // screen is seen.
        renderer->MarkSeen();
        list.Begin(renderer->Group());
        renderer->Draw(list, nullptr);
    }
    if (list.Items().empty() || !Screen::IsSeen())
        return;
    RenderTexture& screen = Screen::Frame();
    Painter painter(state.lightSets, screen, Painter::WholeOf(screen));
    // Only the depth goes: the cameras' colours stay, and their depths cannot hide this layer.
    painter.Clear(std::nullopt, true);
    const auto width = static_cast<float>(screen.Width()), height = static_cast<float>(screen.Height());
    // One unit is one pixel: a point at (100, 50) lies 100 to the right of the left edge and 50
    // above the lower one.
    painter.SetMatrices(ViewMatrix(Vector3(0), NoRotation), Orthographic(0, width, 0, height, -10000, 10000));
    for (const DrawList::Item* const item : list.Sorted(Vector3(0), Forward))
        painter.Draw(list, *item);
}

void Drawing::TellVisibility() {
    const auto& renderers = DrawingState::Now().renderers;
    std::vector<Ref<Renderer>> changed;
    for (Renderer* const renderer : renderers) {
        // The exchange also resets the mark for the next frame, whether or not anything changed.
        if (renderer->m_isVisible != std::exchange(renderer->m_isSeenNow, false))
            changed.emplace_back(renderer);
    }
    // Raised in a second walk, since a handler may add or remove renderers and so alter the list
    // walked above. One that a handler switched off is passed over and keeps its old state.
    for (const Ref<Renderer>& renderer : changed) {
        if (!renderer || !renderer->IsWorking())
            continue;
        renderer->m_isVisible = !renderer->m_isVisible;
        (renderer->m_isVisible ? renderer->becameVisible : renderer->becameInvisible).Raise();
    }
}

void Drawing::DrawInstances(Ref<Mesh> mesh, int subMesh, Ref<Material> material, std::span<const Matrix4> places,
                            PropertyBlock values, int layer) {
    if (!mesh || !material || places.empty())
        return;
    places = places.first(std::min(places.size(), MostInstances));
    // Starts from the first place rather than an empty box, which could pull in the origin. The
    // sum of all is one box, so the instances are seen or left out together.
    Bounds bounds = TransformBounds(places.front(), mesh->GetBounds());
    for (const Matrix4& place : places) {
        const Bounds one = TransformBounds(place, mesh->GetBounds());
        bounds.Include(one.Min());
        bounds.Include(one.Max());
    }
    // The places are copied, as the span only borrows them from the caller.
    DrawingState::Now().instanced.push_back({std::move(mesh),
                                             subMesh,
                                             std::move(material),
                                             {places.begin(), places.end()},
                                             std::move(values),
                                             layer,
                                             bounds});
}

}

/*
 * Draws lines and trails as flat ribbons turned toward the camera. Both types bring their points
 * into world space and hand them to DrawRibbon with a mesh of their own. A line uses the points it
 * was given, while a trail gathers them in LateInFrame, drops them when their time is up and
 * starts its ribbon at the object.
 */
#include "engine/render/LineRenderer.h"

#include "engine/frame/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Frustum.h"

namespace engine {

namespace {

// The points are in the world before the mesh is built, so it must not be moved again.
const Matrix4 InWorld(1);

Bounds Around(std::span<const Vector3> points, float width) {
    if (points.empty())
        return {};
    Bounds bounds{points.front(), Vector3(0)};
    for (const Vector3 point : points)
        bounds.Include(point);
    // Half the width is added along each axis, since the ribbon can turn any way with the camera.
    bounds.extents += Vector3(width / 2);
    return bounds;
}

// The mesh is built anew for each camera; what a list draws without one keeps the last shape.
void DrawRibbon(const Renderer& renderer, Mesh& mesh, std::span<const Vector3> points, const RibbonLook& look,
                DrawList& list, const Camera* camera) {
    if (camera)
        BuildRibbon(mesh, points, look, camera->GetTransform().Position());
    if (const Ref<Material> material = renderer.MainMaterial(); material && mesh.SubMeshCount() > 0)
        list.Add(mesh, 0, *material, InWorld);
}

}

LineRenderer::LineRenderer() {
    m_mesh.MarkDynamic();
}

std::optional<Bounds> LineRenderer::WorldBounds() const {
    const Bounds bounds = Around(points, std::max(look.startWidth, look.endWidth));
    return usesWorldSpace ? bounds : TransformBounds(GetTransform().LocalToWorld(), bounds);
}

void LineRenderer::Fields(FieldList& fields) {
    Renderer::Fields(fields);
    fields.Add("look", &LineRenderer::look);
    fields.Add("points", &LineRenderer::points);
    fields.Add("usesWorldSpace", &LineRenderer::usesWorldSpace);
}

void LineRenderer::Draw(DrawList& list, const Camera* camera) {
    // A copy, so that the field keeps its points in the object's space.
    std::vector<Vector3> inWorld = points;
    if (!usesWorldSpace) {
        for (Vector3& point : inWorld)
            point = GetTransform().ToWorld(point);
    }
    DrawRibbon(*this, m_mesh, inWorld, look, list, camera);
}

TrailRenderer::TrailRenderer() {
    m_mesh.MarkDynamic();
}

void TrailRenderer::Enabled() {
    Renderer::Enabled();
    // Otherwise a ribbon could stretch from where the object was switched off to where it is now.
    Clear();
}

void TrailRenderer::LateInFrame() {
    std::erase_if(m_points, [](const Point& point) { return point.diesAt <= Clock::Time(); });
    const Vector3 place = GetTransform().Position();
    // With a step of 0.1, moves of 0.06 and 0.05 in one direction add a single point, after the
    // second. An object at rest gets a new point once its last one has died.
    if (m_points.empty() || Distance(m_points.back().place, place) >= step)
        m_points.push_back({place, Clock::Time() + time});
}

std::optional<Bounds> TrailRenderer::WorldBounds() const {
    // The object's place counts too, as the ribbon begins there and may be ahead of the newest
    // point.
    Bounds bounds{GetTransform().Position(), Vector3(0)};
    for (const Point& point : m_points)
        bounds.Include(point.place);
    bounds.extents += Vector3(std::max(look.startWidth, look.endWidth) / 2);
    return bounds;
}

void TrailRenderer::Fields(FieldList& fields) {
    Renderer::Fields(fields);
    fields.Add("look", &TrailRenderer::look);
    fields.Add("time", &TrailRenderer::time);
    fields.Add("step", &TrailRenderer::step);
}

void TrailRenderer::Draw(DrawList& list, const Camera* camera) {
    std::vector<Vector3> places{GetTransform().Position()};
    // From the newest to the oldest, so that startWidth and startColour lie at the object. Equal
    // neighbours are dropped because they give the ribbon no direction; if all points lie at the
    // object, one place is left and no ribbon is built.
    for (auto point = m_points.rbegin(); point != m_points.rend(); ++point) {
        if (point->place != places.back())
            places.push_back(point->place);
    }
    DrawRibbon(*this, m_mesh, places, look, list, camera);
}

}

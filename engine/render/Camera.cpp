/*
 * Works out a camera's matrices, converts points between world, viewport and screen, and starts
 * its drawing through CameraPass. Viewport places run from 0 to 1 across the camera's rectangle,
 * screen places are pixels of the target, and z is the distance in front of the eye in both.
 * Matrices set by hand replace the computed ones in the conversions too. Cameras are listed in
 * DrawingState while enabled, which is where All and Main find them.
 */
#include "engine/render/Camera.h"

#include <cmath>

#include "engine/render/CameraPass.h"
#include "engine/render/CommandList.h"
#include "engine/render/DrawingState.h"

namespace engine {

// With several tagged cameras the one with the lowest order wins; with none the result is empty.
Ref<Camera> Camera::Main() {
    for (const Ref<Camera>& camera : All()) {
        if (camera->GetObject().Tag() == "MainCamera")
            return camera;
    }
    return {};
}

Ref<Camera> Camera::Current() {
    return DrawingState::Now().currentCamera;
}

std::vector<Ref<Camera>> Camera::All() {
    std::vector<Ref<Camera>> all;
    for (Camera* const camera : DrawingState::Now().cameras) {
        if (camera)
            all.emplace_back(camera);
    }
    // Stable, so cameras of equal order keep their places in the list.
    std::ranges::stable_sort(all, [](auto& a, auto& b) { return a->order < b->order; });
    return all;
}

void Camera::SetReplacement(Ref<Shader> shader, std::string tag) {
    m_replacement = std::move(shader);
    m_replacementTag = std::move(tag);
}

RenderTexture& Camera::Target() const {
    return target ? *target : Screen::Frame();
}

// Edges are rounded, not sizes, so neighbours meet without gap or overlap: on a width of 101, the
// halves run from 0 to 51 and from 51 to 101.
Rect Camera::PixelRectOf(const RenderTexture& drawnTo) const {
    const auto width = static_cast<float>(drawnTo.Width()), height = static_cast<float>(drawnTo.Height());
    const float left = std::round(Clamp01(viewport.x) * width), right = std::round(Clamp01(viewport.Right()) * width);
    const float low = std::round(Clamp01(viewport.y) * height), top = std::round(Clamp01(viewport.Top()) * height);
    return {left, low, right - left, top - low};
}

Rect Camera::PixelRect() const {
    return PixelRectOf(Target());
}

Matrix4 Camera::View() const {
    return m_view ? *m_view : ViewMatrix(GetTransform().Position(), GetTransform().Rotation());
}

Matrix4 Camera::ProjectionFor(const RenderTexture& drawnTo) const {
    if (m_projection)
        return *m_projection;
    const Rect pixels = PixelRectOf(drawnTo);
    // A positive aspect overrides the shape of the rectangle. The lower limit of 1 avoids dividing
    // by zero when the rectangle is empty.
    const float shape = aspect > 0 ? aspect : pixels.width / std::max(pixels.height, 1.0f);
    if (!isOrthographic)
        return Perspective(fieldOfView, std::max(shape, 1e-4f), nearPlane, farPlane);
    // The orthographic size is half the height: 5 with a shape of 2 shows 20 by 10 units.
    const float width = orthographicSize * shape;
    return Orthographic(-width, width, -orthographicSize, orthographicSize, nearPlane, farPlane);
}

Matrix4 Camera::Projection() const {
    return ProjectionFor(Target());
}

// A given texture replaces the target for this call only, and the projection can be fitted to it
// through ProjectionFor.
void Camera::Render(Ref<RenderTexture> once) {
    CameraPass(*this, once ? *once : Target()).Run();
}

Vector3 Camera::WorldToViewport(Vector3 point) const {
    const Vector4 seen = View() * Vector4(point, 1);
    const Vector4 clip = Projection() * seen;
    // In the plane of the eye itself nothing has a place; what is just in front of it serves.
    const float depth = std::abs(clip.w) > 1e-6f ? clip.w : 1e-6f;
    // The eye looks along negative z, so the sign is turned to give a positive distance in front.
    return {clip.x / depth * 0.5f + 0.5f, clip.y / depth * 0.5f + 0.5f, -seen.z};
}

Vector3 Camera::ViewportToWorld(Vector3 point) const {
    // At a known depth the projection is linear in x and y: two equations, which hold at distance 0 as well.
    const Matrix4 rows = glm::transpose(Projection());
    // Clip x divided by w must be point.x * 2 - 1, so this row times the seen point must be 0. The
    // same goes for y below.
    const Vector4 across = rows[0] - rows[3] * (point.x * 2 - 1);
    const Vector4 upwards = rows[1] - rows[3] * (point.y * 2 - 1);
    const Vector4 depth(0, 0, -point.z, 1);
    // The known part, depth, moves to the right-hand side, leaving two equations for x and y.
    const float a = -glm::dot(across, depth), b = -glm::dot(upwards, depth);
    const float area = across.x * upwards.y - across.y * upwards.x;
    // The equations have no single solution, so the camera's own position is returned.
    if (area == 0)
        return GetTransform().Position();
    // Cramer's rule. For a square 90 degree perspective, the point (1, 0.5) at distance 2 gives a
    // = 2, b = 0 and area = 1, so x is 2 and y is 0.
    const Vector3 seen((a * upwards.y - b * across.y) / area, (b * across.x - a * upwards.x) / area, -point.z);
    return TransformPoint(Inverse(View()), seen);
}

Vector3 Camera::ViewportToScreen(Vector3 point) const {
    const Rect pixels = PixelRect();
    return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}

Vector3 Camera::ScreenToViewport(Vector3 point) const {
    const Rect pixels = PixelRect();
    return {(point.x - pixels.x) / std::max(pixels.width, 1.0f), (point.y - pixels.y) / std::max(pixels.height, 1.0f),
            point.z};
}

// Starts on the near plane, not at the eye, and aims at the same viewport place one unit deeper.
// That suits orthographic cameras too, whose rays are parallel.
Ray Camera::ViewportRay(Vector2 point) const {
    const Vector3 start = ViewportToWorld({point, nearPlane});
    return {start, glm::normalize(ViewportToWorld({point, nearPlane + 1}) - start)};
}

Ray Camera::ScreenRay(Vector2 point) const {
    return ViewportRay(ScreenToViewport({point, 0}));
}

void Camera::Enabled() {
    DrawingState::Add(&DrawingState::cameras, this);
}

void Camera::Disabled() {
    DrawingState::Remove(&DrawingState::cameras, this);
}

// The matrices set by hand and the replacement shader are not among the fields.
void Camera::Fields(FieldList& fields) {
    fields.Add("order", &Camera::order);
    fields.Add("layers", &Camera::layers);
    fields.Add("clearMode", &Camera::clearMode, {"sky", "colour", "depthOnly", "nothing"});
    fields.Add("clearColour", &Camera::clearColour);
    fields.Add("isOrthographic", &Camera::isOrthographic);
    fields.Add("fieldOfView", &Camera::fieldOfView);
    fields.Add("orthographicSize", &Camera::orthographicSize);
    fields.Add("nearPlane", &Camera::nearPlane);
    fields.Add("farPlane", &Camera::farPlane);
    fields.Add("aspect", &Camera::aspect);
    fields.Add("viewport", &Camera::viewport);
    fields.Add("target", &Camera::target);
    fields.Add("cullDistances", &Camera::cullDistances);
    fields.Add("cullsInSphere", &Camera::cullsInSphere);
    fields.Add("allowsHdr", &Camera::allowsHdr);
    fields.Add("allowsSamples", &Camera::allowsSamples);
    fields.Add("drawsShadowMap", &Camera::drawsShadowMap);
    fields.Add("sky", &Camera::sky);
}

}

/*
 * Turns items of a draw list into draw calls on Graphics. The constructor takes over time, ambient
 * light and fog for all that follows, while SetTarget and SetMatrices fill in the other camera
 * values. Draw joins these with the values of the item, its group, its material and the lights
 * that reach it. SetMatrices has to come before Draw, because the level of detail and the
 * mirroring depend on it.
 */
#include "engine/render/Painter.h"

#include <cmath>

#include "engine/frame/Clock.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Quality.h"
#include "engine/render/Environment.h"
#include "engine/render/Frustum.h"
#include "engine/render/LightSets.h"

namespace engine {

namespace {

// The sign of the determinant of the upper 3x3 part: a scale of (-1, 1, 1) gives -1 and mirrors,
// (-1, -1, 1) gives 1 and does not.
bool Mirrors(const Matrix4& matrix) {
    return Dot(Vector3(matrix[0]), Cross(Vector3(matrix[1]), Vector3(matrix[2]))) < 0;
}

// What remains of a colour at a distance d is clamp(x d + y), times exp(-z d), times exp(-(w d)²).
Vector4 FogRange(const Fog& fog) {
    // The clamp gives 1 and both exponents are 0, so the colour stays whole.
    if (!fog.isOn || Environment::IsFogHidden())
        return {0, 1, 0, 0};
    if (fog.mode == FogMode::Exponential)
        return {0, 1, fog.density, 0};
    if (fog.mode == FogMode::ExponentialSquared)
        return {0, 1, 0, fog.density};
    // With start 10 and end 30 the width is 20, x is -0.05 and y is 1.5: all remains at 10, half
    // at 20, nothing at 30. The lower limit avoids a division by zero when both are equal.
    const float width = std::max(fog.end - fog.start, 1e-3f);
    return {-1 / width, fog.end / width, 0, 0};
}

const PropertyBlock& WithoutShadows() {
    static const PropertyBlock block = [] {
        PropertyBlock made;
        made.Set("_WithoutShadows", 1);
        return made;
    }();
    return block;
}

}

Painter::Painter(LightSets& lights, RenderTexture& target, Rect viewport) : m_lights(lights), m_target(&target) {
    static const Property Time = "_Time", Ambient = "_Ambient", FogColour = "_FogColour", FogRangeName = "_FogRange",
                          PixelLights = "_PixelLights";
    const Environment& environment = Environment::Now();
    const auto seconds = static_cast<float>(Clock::Time());
    m_camera.Set(Time, Vector4(seconds, std::sin(seconds), Clock::FrameTime(), 0));
    m_camera.Set(Ambient, Vector4(environment.ambient));
    m_camera.Set(FogColour, Vector4(environment.fog.colour));
    m_camera.Set(FogRangeName, FogRange(environment.fog));
    m_camera.Set(PixelLights, static_cast<float>(Quality::PixelLights()));
    SetTarget(target, viewport);
}

Rect Painter::WholeOf(const RenderTexture& target) {
    return {0, 0, static_cast<float>(target.Width()), static_cast<float>(target.Height())};
}

// The size for the shaders is that of the whole target, even when the viewport covers a part of
// it; the viewport's height is kept for DetailOf.
void Painter::SetTarget(RenderTexture& target, Rect viewport) {
    static const Property TargetSize = "_TargetSize";
    const Vector2 size(target.Width(), target.Height());
    m_target = &target;
    m_height = viewport.height;
    m_camera.Set(TargetSize, Vector4(size, 1.0f / size));
    Graphics::Now().SetTarget(target, viewport);
}

void Painter::Clear(std::optional<Colour> colour, bool clearsDepth) {
    Graphics::Now().Clear(colour, clearsDepth);
}

void Painter::SetMatrices(const Matrix4& view, const Matrix4& projection) {
    static const Property View = "_View", ViewProjection = "_ViewProjection", CameraPosition = "_CameraPosition";
    m_projection = projection;
    m_viewProjection = projection * view;
    m_camera.Set(View, view);
    m_camera.Set(ViewProjection, m_viewProjection);
    // The inverse of the view leads from the camera to the world, so its fourth column is where
    // the camera stands.
    m_camera.Set(CameraPosition, Vector4(Vector3(Inverse(view)[3]), 1));
    // A plain view mirrors already, from the world's hand to the camera's.
    m_isMirrored = !Mirrors(view);
}

// An empty shader ends the replacement, and items are drawn with their materials' shaders again.
void Painter::Replace(Ref<Shader> shader, std::string tag) {
    m_replacement = std::move(shader);
    m_replacementTag = std::move(tag);
}

// Picks the coarser form of a sub-mesh by its size in pixels; 0 is the full one.
std::size_t Painter::DetailOf(const DrawList& list, const DrawList::Item& item) const {
    const std::size_t coarser = item.mesh->Part(item.subMesh).coarser.size();
    if (coarser == 0)
        return 0;
    // The picture is 2 units high in clip space, which cancels against taking a radius for a
    // diameter. A radius of 1 at depth 10, with a factor of 1.73 and 1000 pixels, gives 173
    // pixels.
    const float height = std::abs(m_projection[1][1]) * m_height;
    const auto sizeOf = [&](const Bounds& bounds) {
        const float depth = (m_viewProjection * Vector4(bounds.centre, 1)).w;
        return Length(bounds.extents) * height / std::max(depth, 1e-3f);
    };
    // The largest of many decides. What is alone may be carried by bones, away from its place.
    const std::span<const Matrix4> places = list.PlacesOf(item);
    float size = places.size() == 1 ? sizeOf(list.GroupOf(item).bounds) : 0;
    for (std::size_t i = 0; places.size() > 1 && i < places.size(); ++i)
        size = std::max(size, sizeOf(TransformBounds(places[i], item.mesh->GetBounds())));
    std::size_t detail = 0;
    // Stops at the first form that is meant for smaller sizes only. With largest sizes of 200 and
    // 100, 173 pixels give detail 1.
    while (detail < coarser && size < item.mesh->LargestSize(detail + 1))
        ++detail;
    return detail;
}

void Painter::Draw(const DrawList& list, const DrawList::Item& item, const Material* material) {
    const Material& used = material ? *material : *item.material;
    const Shader* shader = used.GetShader().Get();
    if (shader && m_replacement) {
        // A material whose shader has another value for the tag is skipped in this pass; without a
        // tag both sides are empty and everything is drawn.
        const std::string tag = m_replacementTag.empty() ? "" : shader->Tag(m_replacementTag);
        if (tag != (m_replacementTag.empty() ? "" : m_replacement->Tag(m_replacementTag)))
            return;
        shader = m_replacement.Get();
    }
    if (!shader)
        return;
    shader = &Quality::ForDetail(*shader);
    const DrawGroup& group = list.GroupOf(item);
    // The order matters: what holds for this item alone stands before its material, and the values
    // common to all come last.
    const PropertyBlock* const all[] = {item.values,
                                        group.overrides,
                                        group.receivesShadows ? nullptr : &WithoutShadows(),
                                        &used.Values(),
                                        &m_lights.For(group.layer, group.bounds),
                                        &m_camera,
                                        &Graphics::Globals()};
    // Holds only pointers, which must stay valid until the draw call below; absent and empty
    // blocks are left out.
    const PropertyBlock* values[std::size(all)];
    const auto end =
        std::ranges::copy_if(all, values, [](const PropertyBlock* block) { return block && !block->IsEmpty(); }).out;
    const std::span<const Matrix4> places = list.PlacesOf(item);
    // Two mirrorings cancel out, hence the comparison. The first place decides for all places of
    // the item, so there must be at least one.
    Graphics::Now().Draw({.mesh = *item.mesh,
                          .subMesh = item.subMesh,
                          .detail = DetailOf(list, item),
                          .shader = *shader,
                          .keywords = Graphics::KeywordsOf(*shader, used, group.keyword),
                          .values = {values, end},
                          .places = places,
                          .isMirrored = m_isMirrored != Mirrors(places.front())});
}

}

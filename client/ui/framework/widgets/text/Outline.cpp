/*
 * Outlines a graphic by drawing its triangles twice, first enlarged and then as they were, with a
 * mark in uv[2] that tells the two apart. Enabled sets the shared material and asks the canvas for
 * the extra texture coordinates in which Enlarge leaves its data for the shader. GetMaterial keeps
 * one material for each width and nearly equal colour.
 */
#include "client/ui/framework/widgets/text/Outline.h"

#include "engine/base/Service.h"
#include "engine/ui/Canvas.h"

namespace Xj::UI {

using engine::Colour;
using engine::Material;
using engine::Ref;
using engine::UiVertex;
using engine::Vector2;
using engine::Vector4;

namespace {

struct Materials {
    struct Info {
        int width;
        Colour color;
        Ref<Material> mat;
    };
    std::vector<Info> all;
};

// Applies to each channel, alpha too: 0.5 and 0.505 share a material, which has the colour of
// whoever came first.
constexpr float EqualChannel = 0.01f;

bool AreNear(Colour a, Colour b) {
    const auto isNear = [](float x, float y) { return std::abs(x - y) <= EqualChannel; };
    return isNear(a.r, b.r) && isNear(a.g, b.g) && isNear(a.b, b.b) && isNear(a.a, b.a);
}

Vector2 Uv(const UiVertex& corner) {
    return Vector2(corner.uv[0]);
}

// How far the texture moves for one unit along an axis, if this is the edge that follows it.
Vector2 StepAlong(Vector2 edge, Vector2 uvStep, int axis) {
    // An edge 20 long over which the texture moves 0.1 gives 0.005 a unit. The sign makes an edge
    // that runs left or down yield the same step as its opposite, and an edge without length gives
    // 0 instead of a division by zero.
    const float length = engine::Length(edge);
    return length > 0 ? uvStep / length * (edge[axis] > 0 ? 1.0f : -1.0f) : Vector2(0);
}

void EnlargeTriangle(std::span<UiVertex, 3> corners, float width) {
    const Vector2 a(corners[0].position), b(corners[1].position), c(corners[2].position);
    const Vector2 centre = (glm::min(glm::min(a, b), c) + glm::max(glm::max(a, b), c)) / 2.0f;
    const Vector2 uvMin = glm::min(glm::min(Uv(corners[0]), Uv(corners[1])), Uv(corners[2]));
    const Vector2 uvMax = glm::max(glm::max(Uv(corners[0]), Uv(corners[1])), Uv(corners[2]));
    // One of the first two edges is taken as the horizontal one.
    Vector2 across = b - a, up = c - b;
    Vector2 uvAcross = Uv(corners[1]) - Uv(corners[0]), uvUp = Uv(corners[2]) - Uv(corners[1]);
    // Compares directions, not lengths: after normalizing, the edge with the larger share of x is
    // the horizontal one. For (0, 30) followed by (20, 0) they are swapped.
    if (std::abs(engine::Normalized(across).x) <= std::abs(engine::Normalized(up).x)) {
        std::swap(across, up);
        std::swap(uvAcross, uvUp);
    }
    const Vector2 stepX = StepAlong(across, uvAcross, 0), stepY = StepAlong(up, uvUp, 1);
    const Vector2 unit(engine::Length(stepX), engine::Length(stepY));
    for (UiVertex& corner : corners) {
        // Away from the middle of the bounding box: with a width of 2 a triangle from 0 to 20
        // reaches from -2 to 22. At 0.005 a unit its texture moves 0.01 further on each side, so
        // the picture isn't stretched.
        const Vector2 shift(corner.position.x > centre.x ? width : -width,
                            corner.position.y > centre.y ? width : -width);
        corner.position.x += shift.x;
        corner.position.y += shift.y;
        corner.uv[0] = Vector4(Uv(corner) + stepX * shift.x + stepY * shift.y, 0, 0);
        // The bounds were taken before this loop moved any coordinates, so they still enclose the
        // triangle's own part of the texture.
        corner.uv[1] = Vector4(uvMin, unit);
        corner.uv[2] = Vector4(uvMax, 0, 0);
    }
}

}

void Outline::Fields(engine::FieldList& fields) {
    fields.Add("OutlineColor", &Outline::OutlineColor);
    fields.Add("OutlineWidth", &Outline::OutlineWidth);
}

Ref<Material> Outline::GetMaterial(int width, Colour color) {
    auto& all = engine::Service<Materials>::Get().all;
    for (const Materials::Info& each : all) {
        if (each.width == width && AreNear(each.color, color))
            return each.mat;
    }
    // A failed search stores nothing, so the next call looks again.
    const Ref<engine::Shader> shader = engine::Shader::Find("Xj/UI/OutlineEx");
    if (!shader)
        return {};
    const Ref<Material> made = engine::MakeAsset<Material>(shader);
    made->Set("_OutlineColor", color);
    made->Set("_OutlineWidth", static_cast<float>(width));
    all.push_back({width, color, made});
    return made;
}

void Outline::Enabled() {
    engine::Graphic* const graphic = GetGraphic();
    // Only the first time; enabling it again leaves the graphic's material alone.
    if (graphic && !std::exchange(m_inited, true))
        graphic->SetMaterial(GetMaterial(OutlineWidth, OutlineColor));
    // Added to the channels that are already on, which others on the canvas may need.
    if (engine::Canvas* const canvas = FindCanvas())
        canvas->SetChannels(canvas->Channels() | engine::VertexChannels::Uv1 | engine::VertexChannels::Uv2);
    MeshEffect::Enabled();
}

void Outline::ModifyMesh(engine::VertexList& mesh) {
    // First all lines, then all letters: no line covers the letter beside it.
    const std::vector<UiVertex> letters = mesh.Triangles();
    std::vector<UiVertex> corners = letters;
    Enlarge(corners, static_cast<float>(OutlineWidth));
    for (UiVertex corner : letters) {
        // The 1 marks an original letter; EnlargeTriangle leaves 0 there for the lines.
        corner.uv[2] = Vector4(0, 0, 1, 0);
        corners.push_back(corner);
    }
    mesh.SetTriangles(corners);
}

// One or two corners left over after the last whole triangle stay unchanged.
void Enlarge(std::span<UiVertex> corners, float width) {
    for (; corners.size() >= 3; corners = corners.subspan(3))
        EnlargeTriangle(corners.first<3>(), width);
}

}

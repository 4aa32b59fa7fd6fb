/*
 * Builds discs and rings out of triangles. AddCircle places points along the rim, takes their
 * texture coordinates from where they lie in the rectangle, and joins neighbours; both FillMesh
 * methods only turn the fields of their component into a CircleShape for it.
 */
#include "client/ui/framework/widgets/shapes/RivexCircleImage.h"

namespace Ombrin {

using engine::Rect;
using engine::Vector2;

void AddCircle(engine::VertexList& mesh, const CircleShape& shape, const Rect& place, const Rect& uv,
               engine::Colour8 colour) {
    // Rounded up, so that a small share still gives a point. Without segments the count is 0, and
    // the return below comes before the division by them.
    const int count = static_cast<int>(std::ceil(engine::Clamp01(shape.share) * static_cast<float>(shape.segments)));
    if (count <= 0 || place.width <= 0 || place.height <= 0)
        return;
    const int first = mesh.VertexCount();
    const auto add = [&](float radius, float angle) {
        const Vector2 point = shape.centre + Vector2(std::cos(angle), std::sin(angle)) * radius;
        // Position within the rectangle from 0 to 1: its centre is at 0.5 on both axes and shows
        // the middle of `uv`.
        const Vector2 part = (point - Vector2(place.x, place.y)) / place.Size();
        mesh.Add({point, 0}, colour, Vector2(uv.x, uv.y) + part * uv.Size());
    };
    // A disc has its centre at `first` and the rim from `first + 1` on. A ring has pairs instead,
    // the inner point of step k at `first + 2 * k` and the outer one right after it. The triangles
    // below rely on this order.
    const bool isRing = shape.thickness > 0;
    if (!isRing)
        add(0, 0);
    for (int k = 0; k < count; ++k) {
        const float angle = 2 * engine::Pi * static_cast<float>(k) / static_cast<float>(shape.segments);
        if (isRing)
            add(shape.radius - shape.thickness, angle);
        add(shape.radius, angle);
    }
    // A whole circle of 20 segments has 20 wedges, the last leading back to point 0 by the
    // remainder. A share of 0.5 has 10 points and the 9 wedges between them.
    for (int k = 0; k < (shape.share >= 1 ? count : count - 1); ++k) {
        const int next = (k + 1) % count;
        if (isRing) {
            mesh.AddTriangle(first + 2 * k + 1, first + 2 * k, first + 2 * next + 1);
            mesh.AddTriangle(first + 2 * k, first + 2 * next, first + 2 * next + 1);
        } else {
            mesh.AddTriangle(first + 1 + k, first, first + 1 + next);
        }
    }
}

void RivexCircleImage::Fields(engine::FieldList& fields) {
    Image::Fields(fields);
    fields.Add("FillPercent", &RivexCircleImage::FillPercent);
    fields.Add("Fill", &RivexCircleImage::IsFull);
    fields.Add("Thickness", &RivexCircleImage::Thickness);
    fields.Add("Segements", &RivexCircleImage::Segements);
}

void RivexCircleImage::FillMesh(engine::VertexList& mesh) {
    const Rect place = PixelAdjustedRect();
    const float thickness = IsFull ? 0 : std::min(Thickness, place.width / 2);
    // A ring without any is not to be seen, and no disc.
    if (!IsFull && thickness <= 0)
        return;
    AddCircle(mesh, {place.Centre(), std::min(place.width, place.height) / 2, thickness, Segements, FillPercent}, place,
              GetSprite() ? GetSprite()->OuterUv() : Rect(), GetColour().To8());
}

void RivexCircleRawImage::Fields(engine::FieldList& fields) {
    RawImage::Fields(fields);
    fields.Add("_segments", &RivexCircleRawImage::_segments);
}

void RivexCircleRawImage::SetSegments(int segments) {
    // The mesh is built anew only when the number really changes.
    if (std::exchange(_segments, segments) != segments)
        MarkVerticesDirty();
}

void RivexCircleRawImage::FillMesh(engine::VertexList& mesh) {
    const Rect place = PixelAdjustedRect();
    AddCircle(mesh, {place.Centre(), place.width / 2, 0, _segments, 1}, place, {0, 0, 1, 1}, GetColour().To8());
}

}

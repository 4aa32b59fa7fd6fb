/*
 * Builds a strip of two triangles between neighbouring points, with two corners at each point,
 * turned to face the eye. Width and colour run evenly by the number of the point, not by length.
 */
#include "engine/render/Ribbon.h"

#include "engine/base/Math.h"

namespace engine {

void RibbonLook::Fields(FieldList& fields) {
    fields.Add("startWidth", &RibbonLook::startWidth);
    fields.Add("endWidth", &RibbonLook::endWidth);
    fields.Add("startColour", &RibbonLook::startColour);
    fields.Add("endColour", &RibbonLook::endColour);
}

void BuildRibbon(Mesh& mesh, std::span<const Vector3> points, const RibbonLook& look, Vector3 eye) {
    mesh.Clear();
    // One point has no direction, and the division by size() - 1 below would fail.
    if (points.size() < 2)
        return;
    std::vector<Vector3> corners;
    std::vector<Vector2> uvs;
    std::vector<Colour8> colours;
    std::vector<std::uint32_t> indices;
    Vector3 side = Right;
    for (std::size_t i = 0; i < points.size(); ++i) {
        // From the point before to the point after, so that bends are shared by both pieces; the
        // ends use their one neighbour.
        const Vector3 along = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
        const Vector3 across = Normalized(Cross(along, eye - points[i]));
        // Seen straight from its end it keeps the side it had.
        side = across == Vector3(0) ? side : across;
        const float part = static_cast<float>(i) / static_cast<float>(points.size() - 1);
        const Vector3 half = side * (Lerp(look.startWidth, look.endWidth, part) / 2);
        corners.insert(corners.end(), {points[i] - half, points[i] + half});
        uvs.insert(uvs.end(), {{part, 0}, {part, 1}});
        colours.insert(colours.end(), 2, Lerp(look.startColour, look.endColour, part).To8());
        if (i == 0)
            continue;
        // At the second point last is 3, which gives the triangles 0, 1, 3 and 3, 2, 0.
        const auto last = static_cast<std::uint32_t>(corners.size() - 1);
        indices.insert(indices.end(), {last - 3, last - 2, last, last, last - 1, last - 3});
    }
    mesh.SetPositions(corners);
    mesh.SetUvs(0, uvs);
    mesh.SetColours(colours);
    mesh.SetIndices(0, indices);
}

}

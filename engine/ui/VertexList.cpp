/*
 * Builds a mesh in parallel arrays, one entry a corner, with indices that join corners into
 * triangles. The normal, tangent and further texture coordinates live in an array that stays empty
 * until a corner differs from the plain values. From then on it must be as long as the positions,
 * which both ways of adding a corner and Set take care of. Triangles and SetTriangles convert to
 * and from a flat list of corners.
 */
#include "engine/ui/VertexList.h"

namespace engine {

namespace {

VertexList::Extra ExtraOf(const UiVertex& vertex) {
    return {vertex.normal, vertex.tangent, {vertex.uv[1], vertex.uv[2], vertex.uv[3]}};
}

}

const VertexList::Extra& VertexList::PlainExtra() {
    static const Extra plain = ExtraOf(UiVertex());
    return plain;
}

// The checked access throws for an index outside the list, also for a negative one, which turns
// into a huge number. The unchecked ones rely on the arrays being equally long.
UiVertex VertexList::Get(int index) const {
    const auto i = static_cast<std::size_t>(index);
    const Extra& extra = m_extras.empty() ? PlainExtra() : m_extras.at(i);
    return {m_positions.at(i),
            extra.normal,
            extra.tangent,
            m_colours[i],
            {m_uvs[i], extra.uv[0], extra.uv[1], extra.uv[2]}};
}

void VertexList::Set(int index, const UiVertex& vertex) {
    const auto i = static_cast<std::size_t>(index);
    m_positions.at(i) = vertex.position;
    m_colours[i] = vertex.colour;
    m_uvs[i] = vertex.uv[0];
    const Extra extra = ExtraOf(vertex);
    // Plain values can be skipped just while there are no extras. Later they must be written, or
    // the corner would keep its former ones.
    if (m_extras.empty() && extra == PlainExtra())
        return;
    // The first time, this gives every other corner the plain values; afterwards the length
    // already fits.
    m_extras.resize(m_positions.size(), PlainExtra());
    m_extras[i] = extra;
}

void VertexList::Add(const UiVertex& vertex) {
    m_positions.emplace_back();
    m_colours.emplace_back();
    m_uvs.emplace_back();
    // Keeps the extras as long as the positions before Set writes to the new corner.
    if (!m_extras.empty())
        m_extras.push_back(PlainExtra());
    Set(VertexCount() - 1, vertex);
}

void VertexList::Add(Vector3 position, Colour8 colour, Vector2 uv) {
    m_positions.push_back(position);
    m_colours.push_back(colour);
    m_uvs.emplace_back(uv, 0, 0);
    if (!m_extras.empty())
        m_extras.push_back(PlainExtra());
}

// All three are checked before the first is stored, so the indices stay a multiple of three.
bool VertexList::AddTriangle(int a, int b, int c) {
    if (std::min({a, b, c}) < 0 || std::max({a, b, c}) >= VertexCount())
        return false;
    for (const int corner : {a, b, c})
        m_indices.push_back(static_cast<std::uint32_t>(corner));
    return true;
}

void VertexList::AddQuad(const Rect& place, const Rect& uv, Colour8 colour) {
    const int first = VertexCount();
    Add({place.x, place.y, 0}, colour, {uv.x, uv.y});
    Add({place.x, place.Top(), 0}, colour, {uv.x, uv.Top()});
    Add({place.Right(), place.Top(), 0}, colour, {uv.Right(), uv.Top()});
    Add({place.Right(), place.y, 0}, colour, {uv.Right(), uv.y});
    // Both triangles share the diagonal from the lower left to the upper right corner and turn the
    // same way.
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first + 2, first + 3, first);
}

void VertexList::Clear() {
    m_positions.clear();
    m_colours.clear();
    m_uvs.clear();
    m_extras.clear();
    m_indices.clear();
}

std::vector<UiVertex> VertexList::Triangles() const {
    std::vector<UiVertex> corners;
    corners.reserve(m_indices.size());
    for (const std::uint32_t index : m_indices)
        corners.push_back(Get(static_cast<int>(index)));
    return corners;
}

// Corners are not merged, so each triangle has three of its own. Seven corners give triangles at 0
// and 3, and the seventh joins none.
void VertexList::SetTriangles(std::span<const UiVertex> corners) {
    Clear();
    for (const UiVertex& corner : corners)
        Add(corner);
    for (int first = 0; first + 2 < VertexCount(); first += 3)
        AddTriangle(first, first + 1, first + 2);
}

}

/*
 * Stores the corners and index lists of a mesh, and derives bounds and normals from them. Setters
 * copy their input and raise a version number, one for corner data and one for lists, by which a
 * back end can tell what to upload again. Bounds are worked out when first asked for and dropped
 * when positions change, unless they were set by hand. Normals are computed only on request, so
 * they have to be computed again after positions or triangles change.
 */
#include "engine/graphics/Mesh.h"

#include <cmath>

#include "engine/base/Math.h"

namespace engine {

namespace {

template <class T>
void Assign(std::vector<T>& to, std::span<const T> from) {
    to.assign(from.begin(), from.end());
}

// Calls `visit` with the three corner numbers of every whole triangle whose corners exist.
void VisitTriangles(const Mesh& mesh, const auto& visit) {
    const auto count = static_cast<std::uint32_t>(mesh.VertexCount());
    for (int i = 0; i < mesh.SubMeshCount(); ++i) {
        const Mesh::SubMesh& part = mesh.Part(i);
        if (part.topology != Topology::Triangles)
            continue;
        // One or two indices left over at the end are skipped: with 7 indices, k takes 0 and 3,
        // and 6 ends the loop.
        for (std::size_t k = 0; k + 3 <= part.indices.size(); k += 3) {
            const std::uint32_t a = part.indices[k], b = part.indices[k + 1], c = part.indices[k + 2];
            // Callers use these numbers as unchecked indices into arrays of that many corners.
            if (std::max({a, b, c}) < count)
                visit(a, b, c);
        }
    }
}

}

void Mesh::SetPositions(std::span<const Vector3> positions) {
    Assign(m_positions, positions);
    if (!m_hasOwnBounds)
        m_bounds.reset();
    ++m_vertexVersion;
}
void Mesh::SetNormals(std::span<const Vector3> normals) {
    Assign(m_normals, normals);
    ++m_vertexVersion;
}
void Mesh::SetTangents(std::span<const Vector4> tangents) {
    Assign(m_tangents, tangents);
    ++m_vertexVersion;
}
void Mesh::SetColours(std::span<const Colour8> colours) {
    Assign(m_colours, colours);
    ++m_vertexVersion;
}
void Mesh::SetUvs(int set, std::span<const Vector4> uvs) {
    // A set outside 0 to 3 throws; a negative one becomes a huge number by the cast and throws as
    // well.
    Assign(m_uvs.at(static_cast<std::size_t>(set)), uvs);
    ++m_vertexVersion;
}
void Mesh::SetUvs(int set, std::span<const Vector2> uvs) {
    auto& to = m_uvs.at(static_cast<std::size_t>(set));
    to.clear();
    for (const Vector2 uv : uvs)
        to.emplace_back(uv, 0, 0);
    ++m_vertexVersion;
}

void Mesh::SetSubMeshCount(int count) {
    m_subMeshes.resize(static_cast<std::size_t>(std::max(count, 0)));
    ++m_indexVersion;
}

void Mesh::SetIndices(int subMesh, std::span<const std::uint32_t> indices, Topology topology) {
    // With two sub-meshes, number 2 makes the third, while 3 throws from at() below.
    if (subMesh == SubMeshCount())
        m_subMeshes.emplace_back();
    SubMesh& part = m_subMeshes.at(static_cast<std::size_t>(subMesh));
    Assign(part.indices, indices);
    part.topology = topology;
    // The coarser lists stood for the old indices. SetCoarser therefore has to come after
    // SetIndices.
    part.coarser.clear();
    ++m_indexVersion;
}

void Mesh::SetCoarser(int subMesh, std::vector<std::vector<std::uint32_t>> coarser) {
    m_subMeshes.at(static_cast<std::size_t>(subMesh)).coarser = std::move(coarser);
    ++m_indexVersion;
}

float Mesh::LargestSize(std::size_t halvings) const {
    // Smaller triangles cost more than they show.
    constexpr float PixelsOfTriangle = 48;
    std::size_t triangles = 0;
    for (const SubMesh& part : m_subMeshes)
        triangles += part.indices.size() / 3;
    // Takes the mesh as a square whose area is 48 pixels for each remaining triangle. With 1200
    // triangles and 2 halvings, 300 remain, which makes 14400 pixels and a side of 120.
    return std::sqrt(static_cast<float>(triangles >> halvings) * PixelsOfTriangle);
}

const Bounds& Mesh::GetBounds() const {
    // Fills the cache although the method is const. A mesh without positions gets default bounds;
    // otherwise they hold the middle and half the extent, so corners from 0 to 4 on an axis give 2
    // and 2.
    if (!m_bounds) {
        m_bounds.emplace();
        if (!m_positions.empty()) {
            Vector3 low = m_positions.front(), high = low;
            for (const Vector3 position : m_positions) {
                low = glm::min(low, position);
                high = glm::max(high, position);
            }
            *m_bounds = {(low + high) * 0.5f, (high - low) * 0.5f};
        }
    }
    return *m_bounds;
}

void Mesh::SetBounds(Bounds bounds) {
    m_bounds = bounds;
    // From now on neither SetPositions nor Clear drops the bounds.
    m_hasOwnBounds = true;
}

void Mesh::ComputeNormals() {
    m_normals.assign(m_positions.size(), Vector3(0));
    VisitTriangles(*this, [this](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        // As long as the triangle is large, which weighs the mean.
        const Vector3 normal = Cross(m_positions[b] - m_positions[a], m_positions[c] - m_positions[a]);
        m_normals[a] += normal;
        m_normals[b] += normal;
        m_normals[c] += normal;
    });
    for (Vector3& normal : m_normals) {
        // The sum is zero where no triangle uses the corner or where the normals cancel out.
        // Dividing by it would give no valid direction, so such a corner points up.
        const float length = Length(normal);
        normal = length > 0 ? normal / length : Up;
    }
    ++m_vertexVersion;
}

void Mesh::Clear() {
    m_positions.clear();
    m_normals.clear();
    m_tangents.clear();
    m_colours.clear();
    for (auto& set : m_uvs)
        set.clear();
    m_subMeshes.clear();
    if (!m_hasOwnBounds)
        m_bounds.reset();
    ++m_vertexVersion;
    ++m_indexVersion;
}

}

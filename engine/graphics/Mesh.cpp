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
        for (std::size_t k = 0; k + 3 <= part.indices.size(); k += 3) {
            const std::uint32_t a = part.indices[k], b = part.indices[k + 1], c = part.indices[k + 2];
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
    if (subMesh == SubMeshCount())
        m_subMeshes.emplace_back();
    SubMesh& part = m_subMeshes.at(static_cast<std::size_t>(subMesh));
    Assign(part.indices, indices);
    part.topology = topology;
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
    return std::sqrt(static_cast<float>(triangles >> halvings) * PixelsOfTriangle);
}

const Bounds& Mesh::GetBounds() const {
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
        const float length = Length(normal);
        normal = length > 0 ? normal / length : Up;
    }
    ++m_vertexVersion;
}

void Mesh::ComputeTangents() {
    const std::vector<Vector4>& uvs = m_uvs[0];
    if (uvs.size() != m_positions.size() || m_normals.size() != m_positions.size())
        return;
    std::vector<Vector3> alongU(m_positions.size(), Vector3(0)), alongV = alongU;
    VisitTriangles(*this, [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        const Vector3 side1 = m_positions[b] - m_positions[a], side2 = m_positions[c] - m_positions[a];
        const Vector4 step1 = uvs[b] - uvs[a], step2 = uvs[c] - uvs[a];
        const float area = step1.x * step2.y - step2.x * step1.y;
        if (area == 0)
            return;
        const Vector3 u = (side1 * step2.y - side2 * step1.y) / area;
        const Vector3 v = (side2 * step1.x - side1 * step2.x) / area;
        for (const std::uint32_t corner : {a, b, c}) {
            alongU[corner] += u;
            alongV[corner] += v;
        }
    });
    m_tangents.resize(m_positions.size());
    for (std::size_t i = 0; i < m_positions.size(); ++i) {
        const Vector3 normal = m_normals[i];
        const Vector3 tangent = Normalized(alongU[i] - normal * Dot(normal, alongU[i]));
        const float side = Dot(Cross(normal, tangent), alongV[i]) < 0 ? -1.0f : 1.0f;
        m_tangents[i] = Vector4(tangent == Vector3(0) ? Right : tangent, side);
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
